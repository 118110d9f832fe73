/*
 * Looks up rewards in lists of texts such as "commodityCash:100", by rank, streak, tier, plays or
 * energy. Most lookups go through GetNearest, which picks an entry, and GetQuantity, which reads
 * it. Neither fails on tuning data that is short, empty or of another commodity.
 */
#include "missions/play/arena/ArenaRewardTable.h"

#include <ranges>

#include "missions/play/Rounding.h"
#include "player/CardAmount.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr std::string_view cash = "commodityCash", clanPoints = "commodityClanPoints", heroPoints = "commodityArenaHero";

/// Of "commodityCash:100". 0 for another commodity, or for a text that is no such thing.
float GetQuantity(std::string_view commodity, std::string_view reward)
{
    const std::optional<CardAmount> amount = CardAmount::Read(reward);
    return amount && amount->friendlyID == commodity ? static_cast<float>(amount->count) : 0;
}

// Clamps the index at both ends: of three entries, index 7 gives the last and -1 the first.
// Callers for whom an index out of range means nothing must check it themselves.
template<class T>
T GetNearest(const std::vector<T>& list, std::int64_t index, const T& otherwise)
{
    return list.empty() ? otherwise : list[static_cast<std::size_t>(std::clamp<std::int64_t>(index, 0, std::ssize(list) - 1))];
}

float GetNearest(std::string_view commodity, const std::vector<std::string>& rewards, int index)
{
    return GetQuantity(commodity, GetNearest<std::string>(rewards, index, ""));
}

} // namespace

bool ArenaRewardTable::Includes(std::string_view kinds, std::string_view kind)
{
    return std::ranges::any_of(std::views::split(kinds, '+'),
                               [&](const auto each) { return std::string_view(each.begin(), each.end()) == kind; });
}

float ArenaRewardTable::GetRank(int rank) const
{
    // Without this check, GetNearest would pay the last place's cash to ranks beyond the list, and
    // the first's to -1.
    return rank < 0 || rank >= std::ssize(consts.arenaRankRewards2) ? 0 : GetNearest(cash, consts.arenaRankRewards2, rank);
}

float ArenaRewardTable::GetWinStreak(int winStreak) const
{
    return GetNearest(cash, consts.arenaWinningStreakReward, winStreak);
}

float ArenaRewardTable::GetKillingSpree(int tier) const
{
    return tier < 1 ? 0 : GetNearest(cash, consts.arenaKillingSpreeReward, tier - 1);
}

float ArenaRewardTable::GetZeroDeaths() const
{
    return GetQuantity(cash, consts.arenaNoDeathReward);
}

float ArenaRewardTable::GetHeadshot() const
{
    return GetQuantity(cash, consts.arenaHeadShotReward);
}

float ArenaRewardTable::GetPickup() const
{
    return GetQuantity(cash, consts.arenaPickupReward);
}

int ArenaRewardTable::GetFirstPlayBonus(std::int64_t plays) const
{
    const std::vector<std::int32_t>& bonuses = consts.arenaFirstPlayCashBonus;
    // The first match ever has 0 plays and takes entry 0. A negative entry counts as 0, so that a
    // bonus never costs cash.
    return plays >= 0 && plays < std::ssize(bonuses) ? std::max(bonuses[static_cast<std::size_t>(plays)], 0) : 0;
}

float ArenaRewardTable::GetEnergyFactor(std::int32_t energy) const
{
    constexpr std::int32_t smallest = 1;
    // Energy 1 takes entry 0, and less does, too. An empty list leaves the rewards as they are.
    return GetNearest<float>(consts.arenaStaminaWinMultipliers, energy - smallest, 1);
}

int ArenaRewardTable::GetClanPoints(int rank, int winStreak, float factor, int percent) const
{
    // The streak indexes its list directly, so even a streak of 0 adds entry 0 for the first
    // place. With 50 + 5 points, 10 per cent and a factor of 2, the buff is 5.5, raised to 6, and
    // the result 2 * 61 = 122.
    float points = rank < 0 ? 0 : GetNearest(clanPoints, consts.arenaRankClanRewardBase, rank);
    if (rank == 0)
        points += GetNearest(clanPoints, consts.arenaFirstPlaceReward, winStreak);
    return RoundUp(factor * (points + std::ceil(static_cast<float>(percent) * points / 100)));
}

int ArenaRewardTable::GetHeroPoints(int rank, int winStreak, bool isPotEmpty, int percent) const
{
    const float points = rank < 0 ? 0 : GetNearest(heroPoints, isPotEmpty ? consts.arenaHeroRewardsEmpty : consts.arenaHeroRewards, rank);
    float bonus = 0;
    // Unlike the cartel's list, this one begins at a streak of 1, and a streak of 0 adds nothing.
    if (rank == 0 && winStreak > 0)
        bonus = GetNearest(heroPoints, isPotEmpty ? consts.arenaHeroRewardsStreakBonusEmpty : consts.arenaHeroRewardsStreakBonus,
                           winStreak - 1);
    const auto buff = static_cast<float>(percent);
    // The two buffs are rounded apart, so that the streak's share doesn't depend on the rank's: 15
    // and 5 points with 10 per cent make 20 + 2 + 1 = 23.
    return ToInteger(points + bonus) + RoundUp(points * buff / 100) + RoundUp(bonus * buff / 100);
}
