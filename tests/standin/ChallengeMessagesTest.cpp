/*
 * Plays a season of challenges through the requests a client sends. The fixture writes small data
 * files, and a test then boots the player and wins missions, which raises counts.
 * RequestChallengePoints turns a reached count into points, and RequestChallengeReward turns
 * points into goods. All of it ends up in the one shared ProfileManager, which the tests read.
 * SetFaults with secondsAhead and another Boot lead to later days.
 */
#include "player/CardRequests.h"
#include "player/InboxStore.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "standin/DataTimes.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Two pools, of which the second opens tomorrow, and a day with the same challenge.
class ChallengeMessagesTest : public StandInTest
{
protected:
    // Boots nobody, so that a test can still replace files such as NewPlayer.json before its own
    // Boot.
    ChallengeMessagesTest()
    {
        UseSample();
        Files::ReplaceInCache(serverFolder.path / "Testers.txt", "all"); // Any mission can begin.
        WriteDataFile("Challenges.JSON", R"([{"ID": "heads", "Challenges": ["headShots:M"]}, {"ID": "wins", "Challenges": ["wins:E"]}])");
        // The letter picks the place in Values and Points: E the first, M the second. So
        // headShots:M takes 5 head shots and pays 20 points, and wins:E takes one win and pays 30.
        WriteDataFile("ChallengePool.JSON", R"([{"ID": "headShots", "TrackingFID": "headShots", "Values": [1, 5, 9], "Points": [1, 20, 90]},
                                                {"ID": "wins", "TrackingFID": "missionWins", "Values": [1, 5, 9], "Points": [30, 40, 50]}])");
        WriteSeason("<date-1d>", "first");
        WriteDataFile("ChallengeRewards.JSON", R"([{"ID": "track", "Points": [20, 100], "Rewards": ["commodityCash:7", "commodityCash:9"],
                                                    "VIPPoints": [20], "VIPRewards": ["commodityHard:5"]}])");
        MetaConstsManager::isLoaded = true;
    }

    // SeasonOffset counts days from the date. If that is yesterday, offset 0 is open already,
    // offset 2 opens tomorrow, and the 9 days end 8 days from today. Doubled braces are fmt's way
    // to write single ones.
    void WriteSeason(const char* date, const char* name) const
    {
        WriteDataFile("ChallengeSeason.JSON",
                      fmt::format(R"([{{"Date": "{}", "Name": "{}", "Days": 9, "Daily": ["heads"], "Season": ["heads", "wins"],
                                       "SeasonOffset": [0, 2], "Rewards": "track"}}])",
                                  date, name));
    }
    static void Boot()
    {
        Player().BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
    }
    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        return request->ResponseState() == ResponseStatus::success;
    }
    // A failed ASSERT leaves only this function, and the test goes on with its next line.
    static void Win(std::int32_t headShots)
    {
        ASSERT_TRUE(Does(RequestStartMission("mdeRifle", "1", "", "", 0)));
        ASSERT_TRUE(Does(RequestEndMission2({.win = true, .objectives = std::vector{true}, .headShots = headShots}, "", "")));
    }
    static std::int64_t Score() { return Player().Commodity("commodityChallenge"); }
};

TEST_F(ChallengeMessagesTest, PayOnceAndOnlyForWhatIsDone)
{
    Boot();
    Win(4);
    EXPECT_FALSE(Does(RequestChallengePoints(1, 0, "headShots:M"))) << "One is missing.";
    Win(4);
    // The 8 head shots suffice by now, but their points aren't collected yet, so the score can't
    // pay for the step at 20.
    EXPECT_FALSE(Does(RequestChallengeReward(0, 20)));
    // Area 1 is the season, area 0 the day, and the section is the pool within it. The refused
    // rows name a pool that isn't open, pools and an area that don't exist, and a challenge of
    // another pool. Each of the two valid ones pays 20 points once, which makes 40.
    for (const auto& [area, section, id, does] : {std::tuple(1, 1, "wins:E", false),
                                                  {1, 7, "headShots:M", false},
                                                  {1, -1, "headShots:M", false},
                                                  {0, 1, "headShots:M", false},
                                                  {2, 0, "headShots:M", false},
                                                  {1, 0, "wins:E", false},
                                                  {1, 0, "headShots:M", true},
                                                  {1, 0, "headShots:M", false},
                                                  {0, 0, "headShots:M", true},
                                                  {0, 0, "headShots:M", false}})
        EXPECT_EQ(Does(RequestChallengePoints(area, section, id)), does) << area << " " << section << " " << id;
    EXPECT_EQ(Score(), 40);

    const std::int64_t cash = Player().Cash();
    for (const auto& [line, points, does] :
         {std::tuple(0, 30, false), {0, 100, false}, {5, 20, false}, {0, 20, true}, {0, 20, false}, {1, 20, false}})
        EXPECT_EQ(Does(RequestChallengeReward(line, points)), does) << line << " " << points;
    EXPECT_EQ(Player().Cash(), cash + 7);
}

TEST_F(ChallengeMessagesTest, TheSecondLineAsksForThePass)
{
    Files::ReplaceInCache(
        serverFolder.path / "content/server/NewPlayer.json",
        R"({"profile": {"Name": "Mila"}, "cards": [{"fID": "commodityHard", "value": 30}, {"fID": "commodityEnergy", "value": 9}, {"fID": "weaponRifle"}]})");
    Boot();
    Win(5);
    ASSERT_TRUE(Does(RequestChallengePoints(1, 0, "headShots:M")));
    EXPECT_FALSE(Does(RequestChallengeReward(1, 20)));
    ASSERT_TRUE(Does(RequestOffer("GoldPass", {})));
    ASSERT_TRUE(Does(RequestOfferBuy("goldPass")));
    EXPECT_TRUE(Does(RequestChallengeReward(1, 20)));
    EXPECT_EQ(Player().Hard(), 5);
    const ServerTime end(std::chrono::floor<std::chrono::days>(server->GetTime()) + std::chrono::days(8));
    EXPECT_EQ(Player().FindCard("miscCrown_GoldPass")->timeStamps, std::vector{end}) << "The season's.";
}

TEST_F(ChallengeMessagesTest, ANewDayAndANewSeasonBeginAnew)
{
    Boot();
    Win(5);
    // A day in seconds. The count of the season's challenge outlasts it, that of the day's
    // doesn't.
    SetFaults(R"({"secondsAhead": 86400})");
    Boot();
    EXPECT_FALSE(Does(RequestChallengePoints(0, 0, "headShots:M"))) << "That was yesterday.";
    EXPECT_TRUE(Does(RequestChallengePoints(1, 0, "headShots:M")));
    Win(0);
    EXPECT_TRUE(Does(RequestChallengePoints(1, 1, "wins:E"))) << "The second pool has opened.";
    // 20 for the head shots and 30 for the win.
    EXPECT_EQ(Score(), 50);
    // Only the name differs from the season before, and that is enough to drop the score.
    WriteSeason("<date-1d>", "second");
    Boot();
    EXPECT_EQ(Score(), 0);
}

TEST_F(ChallengeMessagesTest, WhatIsLeftOfASeasonComesByPost)
{
    // Without other post, events and leader boards, the season's message is the only one to expect
    // among the rewards.
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]");
    for (const char* file : {"LBEvents.JSON", "LeaderBoards.JSON"})
        WriteDataFile(file, "[]");
    Boot();
    Win(5); // Whose points he doesn't collect.
    // Ten days, while the season ends after eight. His 5 head shots are worth enough for the step
    // at 20, but not for the one at 100.
    SetFaults(R"({"secondsAhead": 864000})");
    Boot();
    const auto fetch = [] {
        EXPECT_TRUE(Does(RequestPostBox()));
        return inboxStore->GetMessages(MetaMessage::InBoxGroup::Rewards);
    };
    ASSERT_EQ(fetch().size(), 1U);
    EXPECT_EQ(fetch().front().rewards, std::vector<std::string>{"commodityCash:7"}) << "He had no pass.";
    Boot();
    EXPECT_EQ(fetch().size(), 1U) << "It comes once.";
}

} // namespace
