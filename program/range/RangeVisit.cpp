/*
 * Leads the player from the menus into the level of the range and out again. VisitRange sets the
 * next session and changes the menu mode; the mode registered here then handles the back key while
 * the level runs. That key pauses the game and asks whether to go on. Leaving takes one of two
 * ways: a mission is given up, while a plain visit returns to the map.
 */
#include "program/range/RangeVisit.h"

#include "flow/level/LevelController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "missions/play/MissionInstance.h"
#include "player/ServerDialog.h"
#include "ui/text/TextManager.h"

namespace
{

/// While the player is in a level. It has no screen of its own.
class MenuMode_Range final : public MenuMode
{
public:
    void Begin(int prevMode) override
    {
        DoInitTransitions();
        MenuMode::Begin(prevMode);
        MenuController::Instance()->PushBackButtonDelegate(Bind(&MenuMode_Range::Pause));
    }
    void End(int nextMode) override
    {
        // Undoes Begin in reverse order. The bound function must be the same one that was pushed.
        MenuController::Instance()->PopBackButtonDelegate(Bind(&MenuMode_Range::Pause));
        MenuMode::End(nextMode);
    }

    /// The next visit to a level without a mission begins anew. That of a mission is loaded again at once.
    Task<> ProcessExit_Async() override
    {
        // Holds the session beyond its release, since it is still awaited afterwards.
        const auto session = GameSessionController::ActiveSession();
        if (session && session->MissionInstance())
            co_return;
        GameSessionController::ReleaseSession(true);
        if (session)
            co_await session;
    }

private:
    // Static, as is the task it starts, so the question doesn't depend on this mode object while
    // it waits for an answer.
    static void Pause() { World::StartTask(AskToGoOn()); }

    static void GiveUp(MissionInstance& mission)
    {
        mission.quit = true;
        mission.showMissionComplete = false;
        GameSessionController::OnMissionComplete(false, MenuModes::map, "quit");
        LevelController::SetMode(LevelController::Mode::ui);
    }

    static Task<> AskToGoOn()
    {
        // These shared pointers keep session and mission alive while the player thinks.
        const std::shared_ptr<GameSession> session = GameSessionController::ActiveSession();
        const std::shared_ptr<SessionMission> mission = session ? session->MissionInstance() : nullptr;
        if (mission && mission->missionEnding)
            co_return;
        PauseManager::PauseGame(true, false);
        const int answer = co_await AskPlayer(TextManager::Msg(mission ? "TX_MISSION_Title" : "TX_RANGE_Title"),
                                              TextManager::Msg(mission ? "TX_MISSION_Pause" : "TX_RANGE_Pause"),
                                              {TextManager::Msg("TX_RANGE_GoOn"), TextManager::Msg("TX_RANGE_Leave")});
        // Ends the pause before any of the ways out below, so that none of them leaves the game
        // paused.
        PauseManager::PauseGame(false, false);
        if (answer == 0 || MenuController::GetMode() != MenuModes::inGame || // There may have been a restart meanwhile,
            (mission && mission->missionEnding))                             // or the mission was over as the question came.
            co_return;
        if (mission) {
            // The cast to a reference throws if the mission is of another type.
            GiveUp(dynamic_cast<MissionInstance&>(*mission));
            co_return;
        }
        // The session must be set before the transition, as in VisitRange.
        GameSessionController::SetNextSession(MenuController::CreateUISession("Mission UI"));
        MenuController::TransitionToMode(MenuModes::map);
    }
};

const MenuModeRegistration<MenuMode_Range> inGame(MenuModes::inGame);

} // namespace

void VisitRange()
{
    GameSessionController::SetNextSession(std::make_shared<GameSession>("Range"));
    MenuController::TransitionToMode(MenuModes::inGame);
}
