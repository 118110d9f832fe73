#include "engine/Files.h"
#include "player/CardRequests.h"
#include "player/InboxStore.h"
#include "player/MissionRequests.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Who plays the first mission gains experience, which one event counts, and cash, which another one does. A third hides a target in it.
class EventMessagesTest : public StandInTest
{
protected:
    EventMessagesTest()
    {
        UseSample();
        Files::ReplaceInCache(serverFolder.path / "Testers.txt", "all");
        // Both events began a day ago and last two days, so they have at most a day left. Tests
        // that move the clock by 36 hours or more rely on that.
        WriteDataFile("LBEvents.JSON", R"([
            {"Code": "week", "Type": "PointsTarget", "Cat": "Personal", "pinIndex": 1, "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 2,
                "FID": "commodityXP", "localTextID": "MarketWeek", "RewardTable": "week"},
            {"Code": "hunt", "Type": "HiddenTarget", "Cat": "Personal", "pinIndex": 2, "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 2,
                "missions": ["mdeRifle:1"], "hiddenTargetID": "lantern"}])");
        WriteDataFile("LBRewards.JSON", R"([{"Name": "week", "Places": [1, 999], "Rewards": ["commodityCash:7"]}])");
        // Collect reaches region 3 as the kind hidden and region 4 as points. The four amounts
        // differ, so that what arrives tells which step has paid. The last step is out of reach on
        // purpose.
        WriteDataFile("ZombBar.JSON", R"([{"region": 3, "index": 0, "stars": 1, "rewards": ["commodityHard:2"]},
                                          {"region": 3, "index": 1, "stars": 2, "rewards": ["commodityHard:20"]},
                                          {"region": 4, "index": 0, "stars": 10, "rewards": ["commodityHard:3"]},
                                          {"region": 4, "index": 1, "stars": 100000, "rewards": ["commodityHard:300"]}])");
        RestartServer();
        MetaConstsManager::isLoaded = true;
        ProfileManager::Instance()->BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
    }

    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
        return request->Acknowledge() == Outcome::Done;
    }
    // A failed ASSERT_TRUE leaves only this function. The test that called it goes on.
    static void Win(const char* mission, int hiddenTargets)
    {
        ASSERT_TRUE(Does(RequestStartMission("mdeRifle", mission, "", "", 0)));
        EXPECT_TRUE(Does(RequestEndMission2({.win = true, .objectives = std::vector{true}, .hiddenTargets = hiddenTargets}, "", "")));
    }
    /// What it brings, in hard currency. 0 if it's declined.
    static std::int64_t Collect(int kind, int index)
    {
        // Read before the request, so that the difference is what this one step has brought.
        const std::int64_t before = ProfileManager::Instance()->Hard();
        EXPECT_EQ(Does(RequestEventStarBarReward(kind, index)), ProfileManager::Instance()->Hard() > before);
        return ProfileManager::Instance()->Hard() - before;
    }
    static std::int32_t CountPost()
    {
        const auto request = RequestPostBoxNum();
        Await(*request);
        return request->returnParam;
    }
    // Takes the first value on the card for that of the event that counts experience. Before any
    // mission there may be no card or no value, which counts as 0.
    static std::int64_t GetPoints()
    {
        const SharedCard card = ProfileManager::Instance()->FindCard("commodityXP");
        return card && !card->lBValues.empty() ? card->lBValues.front().value : 0;
    }

    // The kinds that RequestEventStarBarReward expects. They aren't the pinIndex of the events:
    // "week" has pinIndex 1, but its bar is kind 2.
    static constexpr int hidden = 1, points = 2;
};

} // namespace

TEST_F(EventMessagesTest, MissionsFillBarsThatPayOnce)
{
    EXPECT_EQ(Collect(points, 0), 0) << "He hasn't done anything.";
    // Five targets are reported, but the mission hides one. If all five counted, the second step
    // of the hidden bar, which needs two, would open below.
    Win("1", 5);
    const std::int64_t first = GetPoints();
    // The first step of the points bar needs 10, so this makes sure that the next line can
    // succeed. The second needs 100000 and has to stay shut.
    EXPECT_GT(first, 10);
    EXPECT_EQ(Collect(points, 0), 3);
    EXPECT_EQ(Collect(points, 0), 0);
    EXPECT_EQ(Collect(points, 1), 0);
    EXPECT_EQ(Collect(hidden, 0), 2);
    // Kinds that have no bar and indexes beyond its two steps. Each must be declined without an
    // error, or Does fails.
    for (const auto& [kind, index] : {std::pair(-1, 0), {4, 0}, {0, 0}, {points, -1}, {points, 64}, {points, 7}})
        EXPECT_EQ(Collect(kind, index), 0) << kind << " " << index;

    Win("1", 1);
    Win("2", 1);
    EXPECT_EQ(Collect(hidden, 1), 0) << "The first counts once, and the second mission hides none.";

    // With a boost, the same mission brings more.
    const std::int64_t before = GetPoints();
    EXPECT_TRUE(Does(RequestTargetBoost()));
    EXPECT_FALSE(Does(RequestTargetBoost())) << "It's on already.";
    const std::int64_t gained = ProfileManager::Instance()->XP();
    Win("3", 0);
    EXPECT_GT(ProfileManager::Instance()->XP(), gained);
    // Without a boost, experience counts one for one, as the present of 500 in the next test
    // shows. Points that rise by more than the experience therefore come from the boost.
    EXPECT_GT(GetPoints() - before, ProfileManager::Instance()->XP() - gained);
}

/// Such as that of a present, which no mission has brought.
TEST_F(EventMessagesTest, PointsCountWhenNobodyLooksAtTheBoard)
{
    Win("1", 0);
    const std::int64_t before = GetPoints();
    ASSERT_TRUE(Does(SendRequest("DebugAddPost", {.s = CardMessage::Texts{"a", "b", "commodityXP:500"}, .i = CardMessage::Numbers{1, 0}})));
    // Fetches the post into inboxStore, from which the next line takes the id of the last message.
    // Without it the new present wouldn't be there to be found.
    ASSERT_TRUE(Does(RequestPostBox()));
    ASSERT_TRUE(Does(RequestActionPost({inboxStore->GetMessages(MetaMessage::InBoxGroup::Rewards).back().internalID})));
    EXPECT_EQ(GetPoints() - before, 500);
}

TEST_F(EventMessagesTest, TheBestFindTheirRewardInTheInbox)
{
    Win("1", 0);
    const std::int32_t before = CountPost();
    // 36 hours, by which the event is over. The prize table covers the places 1 to 999.
    SetFaults(R"({"secondsAhead": 129600})");
    EXPECT_EQ(CountPost(), before + 1);
    EXPECT_EQ(CountPost(), before + 1) << "It comes once.";
    EXPECT_FALSE(Does(RequestTargetBoost())) << "There is nothing left to boost.";
}

TEST_F(EventMessagesTest, RewardsWaitForWhoComesLate)
{
    // Without the sample's own post the inbox starts empty, so the counts below are totals and not
    // differences.
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]");
    Win("1", 0);
    EXPECT_EQ(CountPost(), 0);
    // The player's points must outlive the description of the event, so the server can't look up
    // here any more what it owes him.
    WriteDataFile("LBEvents.JSON", "[]"); // Which forgets what is over.
    WriteDataFile("LeaderBoards.JSON", "[]");
    SetFaults(R"({"secondsAhead": 864000})");
    // The place brings what the table "week" promises. The bar brings its step of 10 points, which
    // he has reached and never collected. The hunt adds nothing, since he hit no hidden target.
    EXPECT_EQ(CountPost(), 2) << "One for his place, and one for what he had reached on the bar.";
    EXPECT_EQ(CountPost(), 2) << "They come once.";
}

/// On the map another one of its kind comes first, which only begins afterwards.
TEST_F(EventMessagesTest, AnEventWithoutABarPaysNone)
{
    // Both are of the same type. The first starts in two days but can be previewed three days
    // ahead, so it's already on the map while the second one runs and counts. Neither has a
    // RewardTable, so a place can't bring any post either.
    WriteDataFile("LBEvents.JSON", R"([
        {"Code": "next", "Type": "PointsTarget", "Cat": "Personal", "pinIndex": 1, "Date": "<date+2d>", "StartHour": "0", "Days": 2,
            "PreviewDays": 3, "FID": "commodityXP", "localTextID": "MarketWeek"},
        {"Code": "week", "Type": "PointsTarget", "Cat": "Personal", "pinIndex": 2, "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 2,
            "FID": "commodityXP", "localTextID": "MarketWeek"}])");
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]");
    WriteDataFile("LeaderBoards.JSON", "[]");
    Win("1", 0);
    EXPECT_EQ(Collect(points, 0), 0);
    EXPECT_EQ(CountPost(), 0);
    // Ten days on, both events are over, also the one that started later.
    SetFaults(R"({"secondsAhead": 864000})");
    EXPECT_EQ(CountPost(), 0);
}

TEST_F(EventMessagesTest, WhoJoinsTheBestCartelAfterwardsGetsNothing)
{
    WriteDataFile("LBEvents.JSON", R"([{"Code": "race", "Type": "PointsTarget", "Cat": "Cartel", "pinIndex": 1, "Date": "<date-1d>",
        "StartHour": "<hour-1d>", "Days": 2, "FID": "commodityXP", "localTextID": "MarketWeek", "RewardTable": "week"}])");
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]");
    // Two days on the race is over, and only then does he join. He has played no mission for it.
    SetFaults(R"({"secondsAhead": 172800})");
    ASSERT_TRUE(Does(SendRequest("JoinCartel", {.u = CardMessage::Ids{MetaID("cartelOwls")}})));
    const auto post = RequestPostBoxNum();
    // Checked as well, unlike in CountPost, so that the 0 below is known to come from a request
    // that was done.
    EXPECT_TRUE(Does(post));
    EXPECT_EQ(post->returnParam, 0);
}

TEST_F(EventMessagesTest, WhoHasLeftHisCartelStillGetsWhatHeHadReached)
{
    // With no RewardTable there are no prizes for places, so each message counted at the end
    // belongs to a bar.
    WriteDataFile("LBEvents.JSON", R"([
        {"Code": "race", "Type": "PointsTarget", "Cat": "Cartel", "pinIndex": 1, "ClanHop": true, "Date": "<date-1d>", "StartHour": "<hour-1d>",
            "Days": 2, "FID": "commodityXP", "localTextID": "MarketWeek"},
        {"Code": "hunt", "Type": "HiddenTarget", "Cat": "Cartel", "pinIndex": 2, "ClanHop": true, "Date": "<date-1d>", "StartHour": "<hour-1d>",
            "Days": 2, "missions": ["mdeRifle:1"], "hiddenTargetID": "lantern"}])");
    WriteDataFile("LeaderBoards.JSON", "[]");
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]");
    ASSERT_TRUE(Does(SendRequest("JoinCartel", {.u = CardMessage::Ids{MetaID("cartelOwls")}})));
    // One hidden target is enough for the first step of that bar, and the experience of the
    // mission is enough for the first step of the other. Both are earned before he leaves.
    Win("1", 1);
    ASSERT_TRUE(Does(SendRequest("LeaveCartel")));
    SetFaults(R"({"secondsAhead": 864000})");
    EXPECT_EQ(CountPost(), 2) << "One for each bar.";
}

/// Before, only his cartel's card told what he had done.
TEST_F(EventMessagesTest, PointsOfAnEarlierVersionStillCount)
{
    WriteDataFile("LBEvents.JSON", R"([
        {"Code": "race", "Type": "PointsTarget", "Cat": "Cartel", "pinIndex": 1, "ClanHop": true, "Date": "<date-1d>", "StartHour": "<hour-1d>",
            "Days": 2, "FID": "commodityXP", "localTextID": "MarketWeek"}])");
    WriteDataFile("LeaderBoards.JSON", "[]");
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]");
    ASSERT_TRUE(Does(SendRequest("JoinCartel", {.u = CardMessage::Ids{MetaID("cartelOwls")}})));
    Win("1", 0);
    int notes = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(serverFolder.path)) {
        std::string text = file.is_regular_file() ? Files::Read(file.path()).value_or("") : "";
        const std::size_t place = text.find("forCartels");
        if (place == std::string::npos)
            continue;
        // Spoils the name of the entry without changing the length of the file, so that the server
        // no longer finds under it what he did for his cartel.
        text[place] = '_';
        Files::Replace(file.path(), text);
        ++notes;
    }
    // If the entry were ever renamed, nothing would be spoilt and the test would prove nothing.
    // This makes it fail instead.
    EXPECT_EQ(notes, 1);
    // Makes the server start from the altered files.
    RestartServer();
    SetFaults(R"({"secondsAhead": 864000})");
    EXPECT_EQ(CountPost(), 1);
}
