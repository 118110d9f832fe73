#include "missions/play/arena/ArenaRewards.h"

#include <algorithm>
#include <cmath>

#include "cards/buffs/BuffManager.h"
#include "missions/play/Rounding.h"
#include "missions/play/arena/ArenaMatch.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr std::string_view clanPoints = "commodityClanPoints", heroPoints = "commodityArenaHero";

bool Includes(const ArenaMatch& match, std::string_view kind)
{
    return fmt::format("+{}+", match.includeRewards).find(fmt::format("+{}+", kind)) != std::string::npos;
}

/// Of "commodityCash:100". 0 for another commodity, or for a text that is no such thing.
float GetQuantity(std::string_view commodity, std::string_view reward)
{
    const std::optional<CardAmount> amount = CardAmount::Read(reward);
    return amount && amount->friendlyID == commodity ? static_cast<float>(amount->count) : 0;
}

/// That of the nearest entry, as the server's lists may be short. 0 without any.
float GetNearest(std::string_view commodity, const std::vector<std::string>& rewards, int index)
{
    return rewards.empty() ? 0 : GetQuantity(commodity, rewards[static_cast<std::size_t>(std::clamp(index, 0, int(rewards.size()) - 1))]);
}

float Buff(float value, std::int32_t stat)
{
    return BuffManager::Instance()->ModifyStat(value, stat);
}

const MetaConsts& Consts()
{
    return *MetaConstsManager::metaConsts;
}

/// For a kind of reward.
int GetCash(const ArenaMatch& match, std::string_view kind, float cash)
{
    return Includes(match, kind) ? RoundUp(match.rewardFactor * cash) : 0;
}

int GetCashForEach(const ArenaMatch& match, std::string_view kind, const std::string& reward, int count)
{
    return GetCash(match, kind, static_cast<float>(count) * GetQuantity(ProfileManager::commodityCashS, reward));
}

} // namespace

// ---- Cash

int GetArenaRewardRank(const ArenaMatch& match, int rank, bool includePerks)
{
    const std::vector<std::string>& rewards = Consts().arenaRankRewards2;
    if (rank < 0 || std::size_t(rank) >= rewards.size()) // Worse places get nothing.
        return 0;
    const int cash = GetCash(match, "RANK", GetQuantity(ProfileManager::commodityCashS, rewards[std::size_t(rank)]));
    const bool hasPerks = rank == 0 && includePerks && Includes(match, "RANK");
    return hasPerks ? RoundUp(Buff(static_cast<float>(cash), BuffManager::ArenaFirstPlaceHash)) : cash;
}

int GetArenaRewardPerk(const ArenaMatch& match, int rank)
{
    return GetArenaRewardRank(match, rank, true) - GetArenaRewardRank(match, rank, false);
}

int GetArenaRewardWinStreak(const ArenaMatch& match)
{
    constexpr std::string_view kind = "WINSTREAK";
    const int cash = GetCash(match, kind, GetNearest(ProfileManager::commodityCashS, Consts().arenaWinningStreakReward, match.winStreak));
    return Includes(match, kind) ? RoundUp(Buff(static_cast<float>(cash), BuffManager::WinStreakRewardHash)) : 0;
}

int GetArenaRewardKillingSpree(const ArenaMatch& match, int tier)
{
    return tier < 1
               ? 0
               : GetCash(match, "KILLINGSPREE", GetNearest(ProfileManager::commodityCashS, Consts().arenaKillingSpreeReward, tier - 1));
}

int GetArenaRewardZeroDeaths(const ArenaMatch& match)
{
    return GetCashForEach(match, "ZERODEATHS", Consts().arenaNoDeathReward, 1);
}

int GetArenaRewardHeadshots(const ArenaMatch& match, int numHeadshots)
{
    return GetCashForEach(match, "HEADSHOTS", Consts().arenaHeadShotReward, numHeadshots);
}

int GetArenaRewardPickups(const ArenaMatch& match, int numArenaCashPickups)
{
    return GetCashForEach(match, "PICKUPS", Consts().arenaPickupReward, numArenaCashPickups);
}

// ---- Points

int GetArenaRewardClanPoints(const ArenaMatch& match, int rank)
{
    float points = GetNearest(clanPoints, Consts().arenaRankClanRewardBase, rank);
    if (rank == 0)
        points += GetNearest(clanPoints, Consts().arenaFirstPlaceReward, match.winStreak);
    return RoundUp(match.clanPointsFactor * (points + std::ceil(Buff(0, BuffManager::ClanPointsPercentHash) * points / 100)));
}

int GetArenaRewardArenaHero(const ArenaMatch& match, int rank)
{
    const MetaConsts& consts = Consts();
    const float points = GetNearest(heroPoints, match.isPotEmpty ? consts.arenaHeroRewardsEmpty : consts.arenaHeroRewards, rank);
    float bonus = 0;
    if (rank == 0 && match.winStreak > 0)
        bonus = GetNearest(heroPoints, match.isPotEmpty ? consts.arenaHeroRewardsStreakBonusEmpty : consts.arenaHeroRewardsStreakBonus,
                           match.winStreak - 1);
    const auto percent = static_cast<float>(RoundToNearest(Buff(0, BuffManager::HeroPointsPercentHash)));
    return ToInteger(points + bonus) + RoundUp(points * percent / 100) + RoundUp(bonus * percent / 100);
}

int GetArenaRewardCPWinStreak(const ArenaMatch& match)
{
    ArenaMatch first = match;
    first.winStreak = 0;
    return GetArenaRewardClanPoints(match, 0) - GetArenaRewardClanPoints(first, 0);
}

int GetArenaRewardHPWinStreak(const ArenaMatch& match)
{
    ArenaMatch first = match;
    first.winStreak = 0;
    return GetArenaRewardArenaHero(match, 0) - GetArenaRewardArenaHero(first, 0);
}
