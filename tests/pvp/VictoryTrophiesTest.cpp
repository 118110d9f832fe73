/*
 * Checks how trophies follow from the server's tables and a tweak factor: without lists, with
 * them, and with the largest numbers they can hold.
 */
#include "pvp/match/VictoryTrophies.h"

#include <gtest/gtest.h>

#include "tuning/MetaConsts.h"

namespace
{

TEST(VictoryTrophiesTest, RatesGoByTheServersTables)
{
    MetaConsts consts;
    consts.pvpBaseWinTrophies = 25;
    const TrophyRates bare{consts, 1};
    EXPECT_EQ(bare.GetOfStake(3), 25) << "Without a list, each stake brings the same.";
    EXPECT_EQ(bare.GetOfStreak(0), 0);
    EXPECT_EQ(bare.GetOfRegion(2), -1);

    consts.pvpStaminaWinMultipliers = {1, 2.1f};
    consts.pvpWinStreakTrophies2 = {0, 3, 5};
    consts.pvpRegionBonusTrophies = {0, 4};
    const TrophyRates live{consts, 1.5f};
    EXPECT_EQ(live.GetOfStake(1), 38) << "37.5: a half goes to the even neighbour.";
    // The tweaked 37.5 is rounded to 38 first, and 38 * 2.1 = 79.8 gives 80; unrounded, 78.75
    // would give 79.
    EXPECT_EQ(live.GetOfStake(2), 80) << "The tweak counts before the stake.";
    EXPECT_EQ(live.GetOfStake(9), 80) << "The nearest one.";
    EXPECT_EQ(live.GetOfStake(0), 38);
    EXPECT_EQ(live.GetOfStreak(1), 4);
    // A streak beyond the list brings nothing, while a stake or region takes the last entry.
    EXPECT_EQ(live.GetOfStreak(3), 0);
    EXPECT_EQ(live.GetOfRegion(7), 6);

    consts.pvpWinStreakTrophies2 = consts.pvpRegionBonusTrophies = {std::numeric_limits<std::int32_t>::max()};
    // The tables have changed since live was made, and it has to see that: the old first entries
    // were both 0.
    const VictoryTrophies huge{.region = live.GetOfRegion(0), .streak = live.GetOfStreak(0), .isDoubled = true};
    EXPECT_GT(huge.GetSure(), 1'000'000) << "Nothing overflows.";
}

} // namespace
