/*
 * Checks the data behind the challenges without opening a screen: how far the road is filled, how
 * a player's saved counts are read, which set belongs to a day, and how rewards are grouped into
 * ranks. The tests hand literal values or JSON straight to the functions and compare what comes
 * back. The season test also sets the global server clock, and has to do so before it asks for the
 * time remaining.
 */
#include "frontend/challenges/ChallengeData.h"

#include "frontend/challenges/ChallengeState.h"
#include "frontend/challenges/ChallengeTrack.h"
#include "server/ServerClock.h"
#include "server/ServerTime.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

DateTime At(const char* day, int hour = 0)
{
    return SafeExtractServerTime(day, hour)->Time();
}

// The lists are matched by index: index 0 asks for 1 win and gives 10 points, index 1 asks for 5
// and gives 20. Saved data knows these two as "wins:E" and "wins:M".
const ChallengeDefinition wins{.id = "wins", .values = {1, 5, 10}, .points = {10, 20, 30}, .textInfo = "win <VALUE>"};

TEST(ChallengeDataTest, TheRoadFillsFromRewardToReward)
{
    const std::vector<int> two{100, 300}, one{50}, fromZero{0, 100};
    struct Case {
        std::span<const int> thresholds;
        float score;
        TrackTiles tiles;
        float filled;
        int reached;
    };
    using enum TrackTiles;
    // With Rewards a reward sits in the middle of its tile, and reaching the last one fills the
    // road: 250 is three quarters of the way from 100 to 300, so 0.5 + 0.75 = 1.25. With Gaps the
    // first 25 points fill a tile and the next 75 another 1.5, so 90 gives 1 + 65 / 50 = 2.3.
    for (const Case& each :
         {Case{two, 0, Rewards, 0, -1}, Case{two, 50, Rewards, 0.25f, -1}, Case{two, 100, Rewards, 0.5f, 0},
          Case{two, 250, Rewards, 1.25f, 0}, Case{two, 300, Rewards, 2, 1}, Case{two, 9000, Rewards, 2, 1},
          Case{one, 10, Rewards, 0.1f, -1}, Case{fromZero, 0, Rewards, 0.5f, 0}, Case{{}, 10, Rewards, 0, -1},
          Case{two, 10, Gaps, 0.4f, -1}, Case{two, 25, Gaps, 1, -1}, Case{two, 90, Gaps, 2.3f, -1}, Case{two, 100, Gaps, 2.5f, 0},
          Case{two, 130, Gaps, 2.8f, 0}, Case{two, 300, Gaps, 4.5f, 1}, Case{two, 9000, Gaps, 5, 1}, Case{{}, 10, Gaps, 0, -1}}) {
        const TrackPoint point = GetTrackPoint(each.thresholds, each.score, each.tiles);
        EXPECT_NEAR(point.filled, each.filled, 0.001f) << each.score << " of " << each.thresholds.size();
        EXPECT_EQ(point.reached, each.reached) << each.score;
    }
    EXPECT_FLOAT_EQ(GetTileFill(GetTrackPoint(two, 250), 1), 0.25f);
    EXPECT_FLOAT_EQ(GetTileFill(GetTrackPoint(two, 250), 0), 1);
    EXPECT_GT(GetTrackPoint(two, 0).vehicle, 0) << "It's seen from the start.";
}

TEST(ChallengeDataTest, EachSetCountsAChallengeForItself)
{
    const ChallengeInstance challenge = *ChallengeInstance::Make(wins, 1);
    // The daily set and both pools use the same key, so a mix-up would show. A count may come as a
    // string, and under "R" a -1 means collected while 20 means points still waiting.
    const auto state = CardChallengeData::Read(
        R"({"DC": {"C": {"wins:M": 2}}, "SC": [{"C": {"wins:M": "7"}, "R": {"wins:M": -1}}, {"R": {"wins:M": 20}}], "NRT": [100], "VRT": null})",
        5'000'000'000);
    EXPECT_EQ(GetProgress(state, challenge, {}), 2);
    EXPECT_EQ(GetProgress(state, challenge, {0}), 7);
    EXPECT_TRUE(IsComplete(state, challenge, {0})) << "More than enough is enough.";
    EXPECT_FALSE(IsComplete(state, challenge, {}));
    EXPECT_EQ(GetPoints(state, challenge, {0}), ChallengePoints::Collected);
    EXPECT_EQ(GetPoints(state, challenge, {1}), ChallengePoints::Waiting);
    EXPECT_EQ(GetPoints(state, challenge, {2}), ChallengePoints::None) << "The server knows no such pool yet.";
    EXPECT_TRUE(state.RewardClaimed(ChallengeLine::Free, 100));
    EXPECT_FALSE(state.RewardClaimed(ChallengeLine::Pass, 100));
    EXPECT_EQ(state.score, std::numeric_limits<std::int32_t>::max());
}

TEST(ChallengeDataTest, WhatCantBeReadIsLeftOut)
{
    const ChallengeInstance challenge = *ChallengeInstance::Make(wins, 0);
    for (const char* json : {"", "{", "[]", "7", R"({"DC": 5, "SC": {"C": 1}, "NRT": "x"})"}) {
        const auto state = CardChallengeData::Read(json, 3);
        EXPECT_EQ(GetProgress(state, challenge, {}) + GetProgress(state, challenge, {0}), 0) << json;
        EXPECT_EQ(state.score, 3) << json;
    }
    // The 7 is no record but still takes up place 0, so the readable one stays at place 1.
    const auto state = CardChallengeData::Read(R"({"SC": [7, {"C": {"wins:E": 1, "other:E": "many"}}], "NRT": ["no", 5]})", 0);
    EXPECT_EQ(GetProgress(state, challenge, {1}), 1) << "One bad record costs only itself, and the others keep their places.";
    EXPECT_TRUE(state.RewardClaimed(ChallengeLine::Free, 5));
    EXPECT_FALSE(ChallengeInstance::Make({.id = "short", .values = {1}, .points = {1}}, 1));
}

TEST(ChallengeDataTest, ASeasonHasASetForEachDay)
{
    const ChallengeSeason season{
        .date = "2024-3-1", .name = "s", .days = 4, .daily = {"a", "b"}, .season = {"p", "q"}, .seasonOffset = {0, 2}};
    EXPECT_EQ(season.FindFault(), "");
    // The daily sets take turns: 4 March is day 3 counted from 0, and 3 % 2 = 1 gives "b". 29
    // February is the day before the start and has no set.
    for (const auto& [day, hour, set] :
         {std::tuple("2024-3-1", 0, "a"), {"2024-3-1", 23, "a"}, {"2024-3-2", 0, "b"}, {"2024-3-4", 5, "b"}, {"2024-2-29", 23, ""}})
        EXPECT_EQ(season.GetDailySet(At(day, hour)), set) << day << " " << hour;
    EXPECT_EQ(season.GetPoolStart(1), At("2024-3-3"));
    ServerClock::SetServerTime(At("2024-3-4", 23));
    EXPECT_EQ(duration_cast<minutes>(season.TimeRemaining()), hours(1));
    ServerClock::SetServerTime(At("2024-3-9"));
    EXPECT_EQ(season.TimeRemaining(), DateTime::duration::zero());

    ChallengeSeason bad = season;
    bad.seasonOffset.pop_back();
    EXPECT_NE(bad.FindFault(), "");
    bad = season;
    bad.date = "soon";
    EXPECT_NE(bad.FindFault(), "");
}

TEST(ChallengeDataTest, RewardsForTheSamePointsAreOneRank)
{
    // The points are out of order, and vipRewards is one short. The pass tier at 300 still appears
    // with an empty reward, which prints as the lone "+".
    const ChallengeRewards track{.points = {300, 100}, .rewards = {"c", "a"}, .vipPoints = {200, 300}, .vipRewards = {"b"}};
    std::string all;
    for (const ChallengeRewards::Rank& rank : track.GetRanks()) {
        all += fmt::format("{}:", rank.points);
        for (const RewardTier& tier : rank.tiers)
            all += tier.reward + (tier.vip ? "+" : "") + " ";
    }
    EXPECT_EQ(all, "100:a 200:b+ 300:c + ");
}

} // namespace
