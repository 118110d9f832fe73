/*
 * Decides whether a mission may be played, and starts one straight from the menus. IsMissionOpen
 * only answers. PlayMission doesn't ask it, so callers who care must do so first.
 */
#include "program/MissionStart.h"

#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/ProfileManager.h"

bool IsMissionOpen(const std::string& region, const MetaMissionData& mission)
{
    for (const std::string& earlier : MissionManager::Instance()->GetRegionMissions(region)->GetPrevMissions(mission)) {
        // Entries read "set:mission". Without a colon, the whole text serves as both, since npos +
        // 1 wraps around to 0.
        const std::size_t colon = earlier.find(':');
        const auto data = MissionManager::Instance()->MissionData(region, earlier.substr(0, colon), earlier.substr(colon + 1));
        if (!data || !data->GetObjectiveState(0))
            return false;
    }
    return mission.showCriteria.empty() || ProfileManager::Instance()->EvaluateExpressionBool(mission.showCriteria);
}

bool PlayMission(const std::string& region, const std::string& set, const std::string& mission)
{
    if (!MenuController::IsChangeAllowed(MenuModes::inGame))
        return false;
    try {
        // The session must be in place before the mode changes. If the constructor refuses the
        // names, the menus stay as they are.
        GameSessionController::SetNextSession(std::make_shared<GameSession>(MissionInstance(region, set, mission)));
    } catch (const std::invalid_argument&) {
        Log::Exception("PlayMission");
        return false;
    }
    MenuController::TransitionToMode(MenuModes::inGame);
    return true;
}
