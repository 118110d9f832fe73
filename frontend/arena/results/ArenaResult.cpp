/*
 * Turns a finished arena match into the sums for its results: the rank, the cash paid, the points,
 * and lines that tell what the cash was for. The paid cash is fixed first, and the lines then draw
 * on it one after the other, so their order decides which come out short when it doesn't cover
 * them. Points aren't shared out like this: they go whole to the place, if the match pays for
 * places.
 */
#include "frontend/arena/results/ArenaResult.h"

#include "frontend/arena/ArenaRows.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/ArenaPayout.h"
#include "missions/play/arena/ArenaRewardTable.h"
#include "missions/play/arena/ArenaRewards.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

ArenaResult ReviewArena(const MissionInstance& mission)
{
    constexpr int lastRank = static_cast<int>(ArenaMatch::maxOpponents);

    const ArenaMatch& match = *mission.arenaMatch;
    const int place = mission.scorecard.GetPlayerScorecardIndex();
    // A negative index counts as the last place.
    ArenaResult result{.rank = place < 0 ? lastRank : place};
    // A declined mission keeps its rank, but has no cash, points or lines.
    if (mission.isDeclined)
        return result;
    const ProfileManager& player = *ProfileManager::Instance();
    const ArenaRewardTable table(*MetaConstsManager::metaConsts);
    const int pickupCash = GetArenaRewardPickups(match, mission.numArenaCashPickups);
    result.cash = GetPaidCash(match, mission.extraCashBonus + mission.arenaHeadShotBonus + pickupCash);
    result.areClanPointsDoubled = player.IsMiscCardActive("miscCrown_ClanBst");
    result.areHeroPointsDoubled = player.IsMiscCardActive("miscCrown_HeroBst");
    result.clanPoints = table.GetClanPoints(result.rank, match.winStreak, match.clanPointsFactor, mission.clanPointsBonusPercent) *
                        (result.areClanPointsDoubled ? 2 : 1);
    result.heroPoints = table.GetHeroPoints(result.rank, match.winStreak, match.pot < 1, mission.heroPointsBonusPercent) *
                        (result.areHeroPointsDoubled ? 2 : 1);

    int left = result.cash; // Thus all sums make up the total, also if the pot had less.
    // With 100 left, a claim of 80 gets 80, the next one of 50 gets 20, and one of 10 after it
    // gets 0. Lines with 0 are still listed.
    const auto take = [&left](int cash) {
        const int taken = std::min(cash, left);
        left -= taken;
        return taken;
    };
    const int withoutPerks = GetArenaRewardRank(match, place, false);
    const bool isRankPaid = ArenaRewardTable::Includes(match.includeRewards, "RANK");
    if (isRankPaid)
        result.forRank = {
            .cash = take(withoutPerks + match.firstPlayBonus), .heroPoints = result.heroPoints, .clanPoints = result.clanPoints};
    const struct {
        const char* kind;
        ArenaResult::Line line;
    } lines[] = {{"ZERODEATHS", {"TX_ARENA_Rewards_ZeroDeaths", mission.noDeathCash}},
                 {"KILLINGSPREE", {"TX_ARENA_Rewards_KillStreak", mission.killingSpreeCash}},
                 {"WINSTREAK", {"TX_ARENA_Rewards_WinningStreak", mission.winStreakCash}},
                 {"HEADSHOTS", {"TX_ARENA_Rewards_HeadShot", mission.headShotCash}},
                 {"PICKUPS", {"TX_ARENA_Rewards_Pickups", pickupCash}}};
    // A kind that the match doesn't pay for takes nothing, so more is left for those after it.
    for (const auto& [kind, line] : lines)
        if (ArenaRewardTable::Includes(match.includeRewards, kind))
            result.lines.push_back({line.label, take(line.cash)});
    // What the rank brought beyond its sum without perks: 120 against 100 asks for 20.
    result.lines.push_back({"TX_ARENA_Rewards_Perks", take(mission.rankCash - withoutPerks)});
    // With a paid rank this bonus is already in the sum for the place, so a line of its own would
    // count it twice.
    if (!isRankPaid && match.firstPlayBonus > 0)
        result.lines.push_back({"TX_ARENA_Rewards_FirstPlay", take(match.firstPlayBonus)});
    return result;
}
