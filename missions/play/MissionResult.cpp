/*
 * Tells the player how a mission has ended and takes him out of it. ShowMissionResult hands the
 * mission to a display set in MissionServices or, without one, to a plain dialog that lists the
 * rewards, moves the mission's end on and opens the map.
 */
#include "missions/play/MissionResult.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardNames.h"
#include "flow/level/LevelController.h"
#include "flow/menus/MenuController.h"
#include "missions/MissionServices.h"
#include "missions/play/MissionInstance.h"
#include "player/CardAmount.h"
#include "player/ServerDialog.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

/// Each reward in a line of its own. The sum of them is what the server gives.
std::string DescribeRewards(const MissionInstance& mission)
{
    std::string text;
    for (const std::string& reward : mission.GetRewards())
        text += "\n" + DescribeReward(reward);
    // Without an accepted result the bonus cash isn't listed, only the rewards above.
    if (mission.quit || mission.isDeclined)
        return text;
    // Base and bonus are told as one sum, 40 and 10 as 50. Kinds that brought nothing get no line.
    for (const auto& [key, cash] : {std::pair("TX_MISSION_HeadShots", mission.headShotBase + mission.headShotBonus),
                                    {"TX_MISSION_MultiKills", mission.multiKillBase + mission.multiKillBonus},
                                    {"TX_MISSION_VIP", mission.vipCashBonus}})
        if (cash > 0)
            text += "\n" + TextManager::Msg(key, {{"<CASH>", FormatNumber(cash)}});
    return text;
}

// Holds the mission by shared pointer, so that it outlives the wait for the player's answer.
Task<> AskToLeave(std::shared_ptr<MissionInstance> mission)
{
    // A refusal comes before the result: a won mission that was declined isn't told as won.
    const char* result = mission->isDeclined ? "TX_MISSION_Declined" : mission->missionSuccess ? "TX_MISSION_Won" : "TX_MISSION_Lost";
    std::string text = TextManager::Msg(result) + DescribeRewards(*mission);
    co_await AskPlayer(TextManager::Msg("TX_MISSION_Title"), std::move(text), {TextManager::Msg("TX_MISSION_GoOn")});
    mission->AdvanceMissionEnd();
    if (MenuController::GetMode() != MenuModes::inGame) // There may have been a restart meanwhile.
        co_return;
    LevelController::SetMode(LevelController::Mode::ui);
    MenuController::TransitionToMode(MenuModes::map);
}

} // namespace

std::string DescribeReward(std::string_view reward)
{
    const std::optional<CardAmount> amount = CardAmount::Read(reward);
    const CardDefinition* definition = amount ? CardDefinitionManager::CardDefinition(amount->friendlyID) : nullptr;
    // Text that can't be read as an amount, or names an unknown card, is shown as it is.
    return definition ? fmt::format("{} {}", FormatNumber(amount->count), TextManager::Msg(GetNameKey(*definition))) : std::string(reward);
}

Task<> ShowMissionResult(std::shared_ptr<MissionInstance> mission)
{
    return *MissionServices::showResult ? (*MissionServices::showResult)(std::move(mission)) : AskToLeave(std::move(mission));
}
