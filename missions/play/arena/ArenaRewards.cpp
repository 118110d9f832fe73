/*
 * Turns the entries of ArenaRewardTable into what this match gives this player. Cash passes
 * through GetCash, which drops kinds that the match doesn't include and applies its factor, and
 * buffs come after that. Points don't depend on the included kinds; their buffs go into the table
 * as a percentage.
 */
#include "missions/play/arena/ArenaRewards.h"

#include "cards/buffs/BuffManager.h"
#include "missions/play/Rounding.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/ArenaRewardTable.h"
#include "tuning/MetaConsts.h"

namespace
{

float Buff(float value, std::int32_t stat)
{
    return BuffManager::Instance()->ModifyStat(value, stat);
}

ArenaRewardTable GetTable()
{
    // Made anew for each call, as the table only refers to the constants and must not outlive
    // them.
    return ArenaRewardTable(*MetaConstsManager::metaConsts);
}

/// For a kind of reward.
int GetCash(const ArenaMatch& match, std::string_view kind, float cash)
{
    return ArenaRewardTable::Includes(match.includeRewards, kind) ? RoundUp(match.rewardFactor * cash) : 0;
}

int GetCashForEach(const ArenaMatch& match, std::string_view kind, float cash, int count)
{
    // Multiplies before rounding, so that it rounds once: three at 5 with a factor of 1.5 are
    // 22.5, hence 23, not 3 * 8 = 24.
    return GetCash(match, kind, static_cast<float>(count) * cash);
}

} // namespace

// ---- Cash

int GetArenaRewardRank(const ArenaMatch& match, int rank, bool includePerks)
{
    constexpr std::string_view kind = "RANK";
    const int cash = GetCash(match, kind, GetTable().GetRank(rank));
    // The kind is checked again because a buff may add to 0, and would then pay for a reward that
    // the match leaves out.
    const bool hasPerks = rank == 0 && includePerks && ArenaRewardTable::Includes(match.includeRewards, kind);
    return hasPerks ? RoundUp(Buff(static_cast<float>(cash), BuffManager::ArenaFirstPlaceHash)) : cash;
}

int GetArenaRewardPerk(const ArenaMatch& match, int rank)
{
    // Both calls agree for places other than the first, which makes this 0.
    return GetArenaRewardRank(match, rank, true) - GetArenaRewardRank(match, rank, false);
}

int GetArenaRewardWinStreak(const ArenaMatch& match)
{
    constexpr std::string_view kind = "WINSTREAK";
    const int cash = GetCash(match, kind, GetTable().GetWinStreak(match.winStreak));
    // Buffs are always in here, unlike in the rank's cash, where the caller chooses. A streak of 0
    // reads the first entry of its list.
    return ArenaRewardTable::Includes(match.includeRewards, kind)
               ? RoundUp(Buff(static_cast<float>(cash), BuffManager::WinStreakRewardHash))
               : 0;
}

int GetArenaRewardKillingSpree(const ArenaMatch& match, int tier)
{
    return GetCash(match, "KILLINGSPREE", GetTable().GetKillingSpree(tier));
}

int GetArenaRewardZeroDeaths(const ArenaMatch& match)
{
    return GetCash(match, "ZERODEATHS", GetTable().GetZeroDeaths());
}

int GetArenaRewardHeadshots(const ArenaMatch& match, int numHeadshots)
{
    return GetCashForEach(match, "HEADSHOTS", GetTable().GetHeadshot(), numHeadshots);
}

int GetArenaRewardPickups(const ArenaMatch& match, int numArenaCashPickups)
{
    return GetCashForEach(match, "PICKUPS", GetTable().GetPickup(), numArenaCashPickups);
}

// ---- Points. The server is told the same whole percentages.

int GetArenaRewardClanPoints(const ArenaMatch& match, int rank)
{
    // Applied to 0, the buffs yield just the percentage that they add.
    return GetTable().GetClanPoints(rank, match.winStreak, match.clanPointsFactor,
                                    RoundToNearest(Buff(0, BuffManager::ClanPointsPercentHash)));
}

int GetArenaRewardArenaHero(const ArenaMatch& match, int rank)
{
    // A pot of 0 or less selects the lists for an empty pot.
    return GetTable().GetHeroPoints(rank, match.winStreak, match.pot < 1, RoundToNearest(Buff(0, BuffManager::HeroPointsPercentHash)));
}

int GetArenaRewardCPWinStreak(const ArenaMatch& match)
{
    ArenaMatch first = match;
    first.winStreak = 0;
    // The difference of two whole results, rounding included, so that adding it to the points
    // without a streak gives exactly those with it.
    return GetArenaRewardClanPoints(match, 0) - GetArenaRewardClanPoints(first, 0);
}

int GetArenaRewardHPWinStreak(const ArenaMatch& match)
{
    ArenaMatch first = match;
    first.winStreak = 0;
    return GetArenaRewardArenaHero(match, 0) - GetArenaRewardArenaHero(first, 0);
}
