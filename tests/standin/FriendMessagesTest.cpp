#include "engine/Files.h"
#include "frontend/friends/FriendGifts.h"
#include "frontend/friends/FriendManager.h"
#include "player/InboxStore.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerClock.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using Status = FriendManager::Status;

/// Two players on one server, who take turns on this device.
class FriendMessagesTest : public StandInTest
{
protected:
    FriendMessagesTest()
    {
        UseSample();
        Files::ReplaceInCache(serverFolder.path / "Testers.txt", "all");
        RestartServer(); // The made-up players come with it.
        MetaConstsManager::isLoaded = true;
        // The tests count on these numbers. A gift is worth 20, the next one to the same friend
        // has to wait two minutes, and ten candidates are offered.
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        consts.friendsEnabled = true;
        consts.friendsShareURL = "https://tolvo.example/[invite_code]";
        consts.friendsMaxCount_Game = 5;
        consts.friendsPingMinutes = 2;
        consts.friendsRequestTimeout = 60;
        consts.friendsSendPerDay = 3;
        consts.friendsUseInvitePoint = 3;
        consts.friendsCandidateCount = 10;
        consts.friendsCommodityPerRegion = {20};
    }
    // Play leaves the shared path in a player's folder. It's put back before the base class cleans
    // up.
    ~FriendMessagesTest() override { Files::persistentFolder = folder.path; }

    /// Returns by which id the others know him.
    MetaID Play(const char* name)
    {
        // The same name leads to the same folder, so a second Play goes on with that player rather
        // than making a new one.
        Files::persistentFolder = folder.path / name;
        std::filesystem::create_directories(Files::persistentFolder);
        ProfileManager::Instance()->BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
        Await(World::StartTask(Manager().OnProfileReady(0)));
        return ProfileManager::Instance()->GetAnalID();
    }
    static FriendManager& Manager() { return *FriendManager::Instance(); }
    static Outcome Do(Task<Outcome> task)
    {
        const auto running = World::StartTask(std::move(task));
        Await(running);
        // A task that ended without a result counts as failed, so that a test sees an outcome in
        // any case.
        return running.GetResult() ? *running.GetResult() : Outcome::Failed;
    }
    static Outcome Do(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        return request->Acknowledge();
    }
    // The status comes from what the device knows, so the list is fetched first. Otherwise the
    // other player's doings wouldn't show.
    static Status Look(const MetaID& player)
    {
        Do(RequestCFInfo());
        return Manager().GetFriendStatus(player);
    }
    // Null if the player isn't in the list. The pointer leads into the list itself, so don't keep
    // it across a request that may replace that.
    static const MetaCashFriend* Find(const MetaID& player)
    {
        const auto& list = (*cashFriendData)->cashFriends;
        const auto found = std::ranges::find(list, player, &MetaCashFriend::profileID);
        return found == list.end() ? nullptr : &*found;
    }
};

} // namespace

TEST_F(FriendMessagesTest, BothSidesAgree)
{
    // The order matters: Two is set up first, so One is the player when the invitations go out.
    const MetaID two = Play("Two"), one = Play("One");
    EXPECT_EQ(Do(Manager().InvitePlayer(two)), Outcome::Done);
    EXPECT_EQ(Manager().GetFriendStatus(two), Status::Invited);
    EXPECT_EQ(Do(Manager().InvitePlayer(two)), Outcome::Declined) << "He has asked already.";

    Play("Two");
    EXPECT_EQ(Look(one), Status::Requested);
    // At least one, since a made-up player may have asked too.
    EXPECT_GE(FriendManager::GetNotifyCount_FriendRequests(), 1);
    EXPECT_EQ(Do(Manager().AcceptFriend(one)), Outcome::Done);
    EXPECT_EQ(Manager().GetFriendStatus(one), Status::GameFriend);
    EXPECT_EQ(Do(Manager().AcceptAndSendGift(one)), Outcome::Done);
    EXPECT_EQ(GetSendCount(), 1);
    const GiftState state = GetGiftState(*Find(one));
    EXPECT_EQ(state.status, GiftState::Status::Waiting);
    // Of the 120 seconds that he has to wait, 20 are left for a slow test run.
    EXPECT_GT(state.left, std::chrono::seconds(100));
    EXPECT_EQ(Do(RequestCFAction(one)), Outcome::Declined) << "Not twice in two minutes.";

    Play("One");
    EXPECT_EQ(Look(two), Status::GameFriend);
    EXPECT_EQ(GetWaitingValue(*Find(two)), 20);
    // Nine quintillion gifts of 20 each don't fit into 64 bits, and three billion doesn't fit into
    // a signed 32-bit number. The value still has to stay above 0.
    EXPECT_GT(
        GetWaitingValue(FromJson<MetaCashFriend>(
            R"({"Commodity": 9000000000000000000, "Counter": 3000000000, "League": 3000000000, "Level": 3000000000, "XP": 3000000000})")),
        0)
        << "Whatever a server tells.";
    const std::int64_t cash = ProfileManager::Instance()->Cash();
    // Takes the gift of 20 and sends one back. That one is still waiting for Two when the
    // friendship ends below.
    EXPECT_EQ(Do(Manager().AcceptAndSendGiftsToAll()), Outcome::Done);
    EXPECT_EQ(ProfileManager::Instance()->Cash(), cash + 20);
    EXPECT_EQ(Do(RequestCFActionAll()), Outcome::Declined) << "There is nothing more.";
    EXPECT_EQ(Do(Manager().RemoveFriend(two)), Outcome::Done);

    Play("Two");
    EXPECT_EQ(Look(one), Status::Unknown);
    Do(RequestPostBox());
    const auto& gifts = inboxStore->GetMessages(MetaMessage::InBoxGroup::Rewards);
    EXPECT_EQ(gifts.back().rewards, std::vector<std::string>{"commodityCash:20"}) << "What he hadn't taken isn't lost.";
    // 25 hours, which passes midnight whatever the time is now.
    SetFaults(R"({"secondsAhead": 90000})");
    Play("Two");
    EXPECT_EQ(GetSendCount(), 0) << "Another day.";
}

TEST_F(FriendMessagesTest, EachGiftArrivesOnceHoweverBadTheLineIs)
{
    const MetaID two = Play("Two"), one = Play("One");
    Do(Manager().InvitePlayer(two));
    Play("Two");
    ASSERT_EQ(Do(Manager().AcceptFriend(one)), Outcome::Done);
    int sent = 0;
    for (int day = 1; day <= 12; ++day) {
        constexpr std::array faults{R"("failure": "RequestLost")", R"("failure": "ReplyLost")", R"("error": "GracefulFail:Busy")",
                                    R"("failure": "CutOff")"};
        // Every third day has a fault, which hits one CFAction: day 3 takes the first of the list
        // and day 12 the last. On the other days the list of faults is empty.
        const std::string fault =
            day % 3 ? "" : fmt::format(R"({{"message": "CFAction", "times": 1, {}}})", faults.at(std::size_t(day / 3 - 1)));
        SetFaults(fmt::format(R"({{"secondsAhead": {}, "faults": [{}]}})", day * 86400, fault));
        Play("One");
        // When only the reply was lost, the server may have booked the gift already. Trying again
        // after a new boot must then not add a second one.
        if (Do(Manager().AcceptAndSendGift(two)) != Outcome::Done) { // He tries again.
            Play("One");
            Do(Manager().AcceptAndSendGift(two));
        }
        // One more on the same day, which must not count, whether or not the day had a fault.
        Do(Manager().AcceptAndSendGift(two));
        ++sent;
    }
    Play("Two");
    EXPECT_EQ(Look(one), Status::GameFriend);
    // One gift for each of the 12 days, though each day saw two or three attempts.
    EXPECT_EQ(Find(one)->commodity, sent);
}

TEST_F(FriendMessagesTest, MadeUpPlayersAnswer)
{
    Play("One");
    Do(RequestCFInfo());
    EXPECT_EQ(FriendManager::GetNotifyCount_FriendRequests(), 1) << "One of them asks by himself.";
    Await(World::StartTask(Manager().ValidateCandidateCache()));
    ASSERT_EQ(Manager().GetCandidates().size(), 10U);
    const MetaID other = Manager().GetCandidates().front().profileID;
    EXPECT_EQ(Manager().GetFriendStatus(other), Status::Unknown);
    EXPECT_EQ(Do(Manager().InvitePlayer(other)), Outcome::Done);
    // Nobody plays this one, so the server has to accept in his name by the time the list is
    // fetched.
    EXPECT_EQ(Look(other), Status::GameFriend);
    EXPECT_EQ(Do(Manager().AcceptAndSendGift(other)), Outcome::Done);
    Do(RequestCFInfo());
    Do(RequestCFInfo()); // It may come twice.
    EXPECT_EQ(Find(other)->commodity, 1);
}

TEST_F(FriendMessagesTest, ALinkRewardsBothOnce)
{
    const MetaID one = Play("One");
    const auto link = RequestCFCreateLink();
    ASSERT_EQ(Do(link), Outcome::Done);
    ASSERT_FALSE(link->returnParam.empty());
    EXPECT_EQ(Do(RequestCFStoreLink(link->returnParam)), Outcome::Declined) << "His own.";

    Play("Two");
    EXPECT_EQ(Do(RequestCFStoreLink("nothing")), Outcome::Declined);
    EXPECT_EQ(Do(RequestCFStoreLink(link->returnParam)), Outcome::Done);
    EXPECT_EQ(Do(RequestCFStoreLink(link->returnParam)), Outcome::Declined);
    EXPECT_EQ(Look(one), Status::LinkFriend);
    EXPECT_EQ(Do(RequestCFUseLink()), Outcome::Declined) << "He hasn't reached the level.";
    Do(SendRequest("DebugAddReward", {.s = CardMessage::Texts{"commodityXP:1000"}}));
    // Read after the experience has arrived, so that the difference below is the invitation's
    // alone.
    const std::int64_t hard = ProfileManager::Instance()->Hard();
    Await(World::StartTask(FriendManager::UseInvite(2, 3)));
    EXPECT_EQ(ProfileManager::Instance()->Hard(), hard + 5);
    EXPECT_TRUE(ProfileManager::Instance()->GetProfile().inviteUsed);
    EXPECT_EQ(Do(RequestCFUseLink()), Outcome::Declined);

    Play("One");
    Do(RequestCFInfo());
    // The one friend who came by the link opens the first step of the bar, but not the second.
    EXPECT_EQ((*cashFriendData)->installs, 1);
    EXPECT_EQ(Do(RequestFriendBarReward(0)), Outcome::Done);
    EXPECT_EQ(Do(RequestFriendBarReward(0)), Outcome::Declined);
    EXPECT_EQ(Do(RequestFriendBarReward(1)), Outcome::Declined);
}

TEST_F(FriendMessagesTest, DeclinesWhatNoGameSends)
{
    using Ids = CardMessage::Ids;
    using Numbers = CardMessage::Numbers;
    const MetaID own = Play("One");
    Do(RequestCFInfo());
    const std::string before = ToJson(**cashFriendData);
    // The first exists but is no friend and hasn't asked to be one. The second is written like a
    // path and belongs to no player.
    const MetaID stranger("madeupFreya"), nobody("../../players");
    const std::pair<const char*, CardMessage> messages[] = {
        {"CFRequest", {.u = Ids{own}}},
        {"CFRequest", {.u = Ids{nobody}}},
        {"CFAccept", {.u = Ids{stranger}}},
        {"CFAccept", {.u = Ids{own}}},
        {"CFRemove", {.u = Ids{stranger}}},
        {"CFAction", {.u = Ids{stranger}}},
        {"CFAction", {.u = Ids{own}}},
        {"CFStoreLink", {.s = {{""}}}},
        {"FindFriendCandidates", {.i = Numbers{1'000'000}}},
        {"FriendBarReward", {.i = Numbers{-1}}},
        {"FriendBarReward", {.i = Numbers{64}}},
    };
    // Declined or failed, both will do here. What counts is that nothing is done.
    for (const auto& [type, message] : messages)
        EXPECT_NE(Do(SendRequest(type, message)), Outcome::Done) << type;
    // Boots again and fetches the list anew, so the comparison is with what the server has kept
    // and not with what was left on the device.
    Play("One");
    Do(RequestCFInfo());
    EXPECT_EQ(ToJson(**cashFriendData), before);
}
