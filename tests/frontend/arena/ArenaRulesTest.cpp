/*
 * Checks the arena's rules without its screens: how a payout is shared between places and streak,
 * how match definitions are joined with their timetable, and how made-up opponents get their
 * scores. The tests set constants or data files and then call WorkOutPayout() or the ArenaManager
 * directly. The fixture resets the world for each test, so that changes made by one don't reach
 * the next.
 */
#include "cards/CardDefinitionManager.h"
#include "data/PackageFileProvider.h"
#include "engine/World.h"
#include "frontend/arena/ArenaManager.h"
#include "missions/play/arena/ArenaPayout.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/ProfileManager.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"

namespace
{

MetaConsts& Consts()
{
    return *MetaConstsManager::metaConsts;
}

class ArenaRulesTest : public testing::Test
{
protected:
    // The package folder is a member and thus exists before this body runs, so the reset happens
    // with the folder in place.
    ArenaRulesTest() { World::Reset(); }

    const TemporaryPackageFolder package;
};

TEST_F(ArenaRulesTest, NothingIsPromisedThatThePotLacks)
{
    Consts().arenaRankRewards2 = {"commodityCash:500", "commodityCash:45"};
    Consts().arenaWinningStreakReward = {"commodityCash:0", "commodityCash:30"};
    Consts().arenaHeroRewards = {"commodityArenaHero:15", "commodityArenaHero:9"};
    Consts().arenaHeroRewardsEmpty = {"commodityArenaHero:20"};
    Consts().arenaHeroRewardsStreakBonus = {"commodityArenaHero:3"};
    Consts().arenaRankClanRewardBase = {"commodityClanPoints:8"};
    Consts().arenaFirstPlaceReward = {"commodityClanPoints:0", "commodityClanPoints:2"};
    // The pot of 120 caps the cash. First place would get 500 + 100 = 600 and second 45 + 100 =
    // 145, so both end at 120; the third has no reward of its own and keeps the bonus of 100.
    // After the first place nothing is left for the streak's 30.
    ArenaMatch match{.includeRewards = "RANK+WINSTREAK", .pot = 120, .firstPlayBonus = 100, .winStreak = 1};

    const ArenaPayout payout = WorkOutPayout(match);
    EXPECT_EQ(payout.places[0].cash, 120);
    EXPECT_EQ(payout.places[1].cash, 120);
    EXPECT_EQ(payout.places[2].cash, 100) << "Only the bonus.";
    EXPECT_EQ(payout.streak.cash, 0) << "The place alone takes all.";
    EXPECT_EQ(payout.total.cash, 120);
    EXPECT_EQ(payout.places[0].heroPoints, 15);
    // 15 for the place and 3 for the streak; the clan points below are 8 + 2.
    EXPECT_EQ(payout.total.heroPoints, 18);
    EXPECT_EQ(payout.total.clanPoints, 10);

    // Without WINSTREAK the 3 points move to the place instead of being lost.
    match.includeRewards = "RANK";
    EXPECT_EQ(WorkOutPayout(match).places[0].heroPoints, 18) << "The streak has no line of its own.";
    EXPECT_EQ(WorkOutPayout(match).streak.heroPoints, 0);
    // With an empty pot even the bonus isn't paid. Hero points then come from
    // arenaHeroRewardsEmpty, whose single entry also serves the second place.
    match.pot = 0;
    EXPECT_EQ(WorkOutPayout(match).total.cash, 0);
    EXPECT_EQ(WorkOutPayout(match).places[1].heroPoints, 20);
}

TEST_F(ArenaRulesTest, MatchesAndTimetableMayComeInAnyOrder)
{
    const std::pair<std::string, std::string> files[] = {
        {"ArenaMatchDefs.JSON", R"([{"friendlyID": "a", "missionUID": "pit"}, {"friendlyID": "unused"}])"},
        {"ArenaMatchSchedule.JSON",
         R"([{"matchFID": "a", "startDate": "2020-1-1", "durationHours": 1, "contexts": "Arena,ArenaShowcase"}])"}};
    for (const auto& [name, json] : files)
        Files::ReplaceInCache(package.path / "data" / name, json);
    PackageFileProvider provider("Boot");
    ArenaManager::Instance()->LoadData(provider);
    const auto request = provider.Finalize();
    World::Frame(0);
    EXPECT_FALSE(request->AckResponse());

    const auto match = ArenaManager::GetArenaMatchDefinition("Arena", "a");
    ASSERT_TRUE(match);
    // A match that is scheduled for two contexts gets a definition for each, so that each can
    // carry its own context. A context or match without a schedule entry yields none.
    EXPECT_NE(match, ArenaManager::GetArenaMatchDefinition("ArenaShowcase", "a"));
    EXPECT_EQ(match->context, "Arena");
    EXPECT_FALSE(ArenaManager::GetArenaMatchDefinition("ArenaOnboarding", "a"));
    EXPECT_FALSE(ArenaManager::GetArenaMatchDefinition("Arena", "unused"));
    EXPECT_EQ(MatchScheduleManager::ScheduledMatch("Arena"), match);
}

TEST_F(ArenaRulesTest, MadeUpOpponentsAlwaysHaveTheirScores)
{
    Consts().arenaModeOpponentScoreMinIncrement = 25;
    ArenaMatchDefinition definition;
    definition.missionStage = "2";
    definition.fakeScoreMin = 1000;
    definition.fakeScoreMax = 2000;
    definition.fakeKillsMin = 9;
    definition.fakeKillsMax = 3; // The first one counts.
    ArenaManager& arena = *ArenaManager::Instance();
    ArenaMatch match;
    arena.AddOpponents(match, definition);
    EXPECT_TRUE(match.opponents.empty()) << "There is nobody.";

    arena.SetFakeOpponents({{.name = "Ada", .seed = 1}, {.name = "Bob", .seed = 2}});
    std::map<std::string, std::set<int>> scores;
    for (int i = 0; i < 10; ++i) {
        // The real opponent stays in front and the made-up ones are appended, which is why the
        // checks skip the first.
        ArenaMatch each{.opponents = {{.name = {"Real"}}}};
        arena.AddOpponents(each, definition);
        ASSERT_EQ(each.opponents.size(), 3U);
        EXPECT_EQ(each.opponents[0].name.text, "Real");
        for (const MetaArenaScores& opponent : std::span(each.opponents).subspan(1)) {
            scores[opponent.name.text].insert(opponent.score);
            // The upper bound is excluded. Steps of 25 from 1000 to 1975 leave 40 possible scores.
            EXPECT_TRUE(opponent.score >= 1000 && opponent.score < 2000 && opponent.score % 25 == 0) << opponent.score;
            EXPECT_EQ(opponent.kills, 9);
        }
    }
    // Ten rounds with one distinct score: it comes from the opponent and the stage and isn't drawn
    // anew.
    EXPECT_EQ(scores["Ada"].size(), 1U);
    EXPECT_NE(scores["Ada"], scores["Bob"]);
    definition.missionStage = "3";
    arena.SetFakeOpponents({{.name = "Ada", .seed = 1}});
    // The match is still empty from the first call, so Ada is at the front. Only the stage differs
    // for her, and it has to change her score.
    arena.AddOpponents(match, definition);
    EXPECT_FALSE(scores["Ada"].contains(match.opponents.front().score));
}

} // namespace
