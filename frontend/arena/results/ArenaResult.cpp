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
    ArenaResult result{.rank = place < 0 ? lastRank : place};
    if (mission.isDeclined)
        return result;
    const ProfileManager& player = *ProfileManager::Instance();
    const ArenaRewardTable table(*MetaConstsManager::metaConsts);
    const int pickupCash = GetArenaRewardPickups(match, mission.numArenaCashPickups);
    result.cash = GetPaidCash(match, mission.extraCashBonus + mission.arenaHeadShotBonus + pickupCash);
    result.areClanPointsDoubled = player.IsMiscCardActive("miscCrown_ClanBst");
    result.areHeroPointsDoubled = player.IsMiscCardActive("miscCrown_HeroBst");
    const int clanPoints = table.GetClanPoints(result.rank, match.winStreak, match.clanPointsFactor, mission.clanPointsBonusPercent);
    const int heroPoints = table.GetHeroPoints(result.rank, match.winStreak, match.pot < 1, mission.heroPointsBonusPercent);
    result.clanPoints = clanPoints * (result.areClanPointsDoubled ? 2 : 1);
    result.heroPoints = heroPoints * (result.areHeroPointsDoubled ? 2 : 1);

    const int withoutPerks = GetArenaRewardRank(match, place, false);
    if (ArenaRewardTable::Includes(match.includeRewards, "RANK"))
        result.forRank = {.cash = std::min(withoutPerks, std::max(match.pot, 0)), .heroPoints = heroPoints, .clanPoints = clanPoints};
    const struct {
        const char* kind;
        ArenaResult::Line line;
    } lines[] = {{"ZERODEATHS", {"TX_ARENA_Rewards_ZeroDeaths", mission.noDeathCash}},
                 {"KILLINGSPREE", {"TX_ARENA_Rewards_KillStreak", mission.killingSpreeCash}},
                 {"WINSTREAK", {"TX_ARENA_Rewards_WinningStreak", mission.winStreakCash}},
                 {"HEADSHOTS", {"TX_ARENA_Rewards_HeadShot", mission.headShotCash}},
                 {"PICKUPS", {"TX_ARENA_Rewards_Pickups", pickupCash}}};
    for (const auto& [kind, line] : lines)
        if (ArenaRewardTable::Includes(match.includeRewards, kind))
            result.lines.push_back(line);
    result.lines.push_back({"TX_ARENA_Rewards_Perks", mission.rankCash - withoutPerks});
    if (match.firstPlayBonus > 0)
        result.lines.push_back({"TX_ARENA_Rewards_FirstPlay", match.firstPlayBonus});
    return result;
}
