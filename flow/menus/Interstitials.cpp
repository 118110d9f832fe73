/*
 * Decides whether an advert is due when the player leaves a mission: the mode he goes to selects
 * which result counters are added up, their sum must be a multiple of a period from the server's
 * constants, and the player must be eligible.
 */
#include "flow/menus/Interstitials.h"

#include <fmt/format.h>

#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

namespace
{

// One condition is enough: a listed mission with a count above zero, or enough whole days since
// the first login. The floor makes 47 hours count as 1 day.
bool IsPlayerEligible()
{
    auto& player = *ProfileManager::Instance();
    for (const std::string& mission : MetaConstsManager::metaConsts->interstitialsEnableAfterMission)
        if (!mission.empty() && player.EvaluateExpressionBool(fmt::format("{}>0", mission)))
            return true;
    return std::chrono::floor<std::chrono::days>(ServerClock::GetServerTime() - player.FirstLogin()).count() >=
           MetaConstsManager::metaConsts->interstitialsEnableAfterDays;
}

} // namespace

bool IsInterstitialDue(MenuModes thisMode, MenuModes nextMode)
{
    if (thisMode != MenuModes::inGame)
        return false;
    std::vector<const char*> results;
    std::int32_t period = 0;
    const auto& consts = *MetaConstsManager::metaConsts;
    switch (nextMode) {
    case MenuModes::pvp1v1Lobby:
        results = {"commodityWinPvP", "commodityDrawPvP", "commodityLosePvP", "commodityQuitPvP"};
        period = consts.interstitialsShowEveryN_PvP;
        break;
    case MenuModes::arenaMission:
        results = {"commodityWinArena", "commodityLoseArena", "commodityQuitArena"};
        period = consts.interstitialsShowEveryN_Arena;
        break;
    case MenuModes::armory:
        results = {"commodityWinSingle", "commodityLoseSingle", "commodityQuitSingle"};
        period = consts.interstitialsShowEveryN_Campaign;
        break;
    case MenuModes::eventMission:
        results = {"commodityWinZomb", "commodityLoseZomb", "commodityQuitZomb"};
        period = consts.interstitialsShowEveryN_Event;
        break;
    default:
        return false;
    }
    std::int64_t missions = 0;
    for (const char* result : results)
        missions += ProfileManager::Instance()->Commodity(result);
    // Testing the period first keeps a zero out of the modulo and turns adverts off for that kind.
    // With a period of 3, 4 wins and 2 losses make 6, so one is due; at 7 it isn't.
    return period > 0 && missions % period == 0 && IsPlayerEligible();
}
