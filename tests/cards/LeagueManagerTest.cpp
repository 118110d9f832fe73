/*
 * Checks how a trophy count is matched to a league, what the player's league card tells, and when
 * the monthly period ends. The fixture loads a small league table through the same JSON route for
 * each test. Leagues come back as pointers that may be null, so the tests compare their indices
 * instead.
 */
#include "cards/LeagueManager.h"

#include "engine/Json.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"

namespace
{

/// Three leagues, of which the lowest has no rewards.
class LeagueManagerTest : public CardsTest
{
protected:
    LeagueManagerTest()
    {
        // The ranges include both ends and leave no gap, and a promotion of -1 leaves the last one
        // open. The JSON names no index: it follows from the position in the list.
        LeagueManager::SetLeagues(FromJson<std::vector<LeagueItem>>(R"([
            {"demotion": 0, "promotion": 99, "colour": "no colour"},
            {"demotion": 100, "promotion": 199, "Rewards": ["commodityCash:100"], "colour": "FF0000"},
            {"demotion": 200, "promotion": -1, "Rewards": ["commodityCash:200"]}
        ])"));
    }
    // Turns null into -1, which is no index, so that a missing league can be compared like the
    // others.
    static int IndexOf(const LeagueItem* league) { return league ? league->index : -1; }
};

} // namespace

TEST_F(LeagueManagerTest, TrophiesBringAPlayerIntoOne)
{
    // Both ends of each range are tried, a count below the lowest, and one that doesn't fit into
    // 32 bits.
    const std::pair<std::int64_t, int> cases[] = {{-1, -1}, {0, 0}, {99, 0}, {100, 1}, {199, 1}, {200, 2}, {5'000'000'000, 2}};
    for (const auto& [trophies, index] : cases)
        EXPECT_EQ(IndexOf(LeagueManager::GetFromTrophyCount(trophies)), index) << trophies;
    EXPECT_EQ(IndexOf(LeagueManager::GetFirstRewardedLeague()), 1);
    EXPECT_EQ(IndexOf(LeagueManager::GetAt(3)), -1);
    EXPECT_EQ(IndexOf(LeagueManager::GetAt(-1)), -1);
    // A text that can't be read as a colour gives magenta.
    EXPECT_EQ(LeagueManager::GetAt(0)->GetColourBG(), (Color{1, 0, 1, 1}));
    EXPECT_EQ(LeagueManager::GetAt(1)->GetColourBG(), (Color{1, 0, 0, 1}));
}

TEST_F(LeagueManagerTest, ThePlayersCardTellsHis)
{
    EXPECT_EQ(LeagueManager::GetPlayerLeague(), nullptr);
    EXPECT_EQ(LeagueManager::GetPlayerLeagueTrophyCount(), 0);
    EXPECT_FALSE(LeagueManager::GetHasLeagueRewardsToCollect());
    // The card holds 250 trophies in genericI and the league of the waiting rewards in genericI2.
    // That is why the rewards can belong to league 1 while the player is in league 2.
    ProfileManager::Instance()->AddCard(
        {.fID = "miscLeagueLevel", .iID = MetaID("league"), .value = 2, .rewards = {"commodityCash:100"}, .genericI = 250, .genericI2 = 1});
    EXPECT_EQ(IndexOf(LeagueManager::GetPlayerLeague()), 2);
    EXPECT_EQ(LeagueManager::GetPlayerLeagueTrophyCount(), 250);
    EXPECT_TRUE(LeagueManager::GetHasLeagueRewardsToCollect());
    EXPECT_EQ(IndexOf(LeagueManager::GetPlayerRewardsLeague()), 1);
}

TEST_F(LeagueManagerTest, AMonthEndsByTheServersClock)
{
    using namespace std::chrono_literals;
    // The last hour of a year, so the end of the period lies in the next one. The tolerance below
    // is for the seconds that pass during the test.
    ServerClock::SetServerTime(std::chrono::sys_days(2031y / 12 / 31) + 23h);
    EXPECT_EQ(LeagueManager::GetPeriodIndex(), 12);
    EXPECT_NEAR(std::chrono::duration<double>(LeagueManager::GetPeriodRemaining()).count(), 3600, 5);
}
