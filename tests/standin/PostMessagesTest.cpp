/*
 * Checks how post is claimed, dismissed, counted and sent to everybody, by sending real requests
 * and comparing the answers and the cash. The fixture writes the server's post file, boots a
 * player and fetches the box, so each test starts with four messages. Boot comes before Fetch, and
 * titles are looked up in the fetched store, so a new player or new post needs both again before
 * IdOf.
 */
#include "player/AccountRequests.h"
#include "player/InboxStore.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/RequestHandle.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using Ids = CardMessage::Ids;
using Group = MetaMessage::InBoxGroup;

/// A new player with post.
class PostMessagesTest : public StandInTest
{
protected:
    PostMessagesTest()
    {
        MetaConstsManager::isLoaded = true;
        // The amounts differ so that the balance shows which card paid: 50 at once, 7 only after a
        // day, 900 only within two hours. The text carries no reward.
        Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", R"([
            {"type": "MsgTypeNewCard", "posted": "<time>", "texts": ["now"], "rewards": ["commodityCash:50"]},
            {"type": "MsgTypeNewCard", "posted": "<time>", "texts": ["later"], "claimable": "<time+1d>", "rewards": ["commodityCash:7"]},
            {"type": "MsgTypeNewCard", "posted": "<time>", "texts": ["short"], "expires": "<time+2h>", "rewards": ["commodityCash:900"]},
            {"type": "MsgTypeNewText", "posted": "<time>", "texts": ["text"], "expires": "<time+2h>"}])");
        Boot();
        Fetch();
    }
    static void Boot()
    {
        // Resets the profile first, so that a second Boot within a test starts over from the
        // identity file and the server's files.
        ProfileManager::Instance()->BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        EXPECT_TRUE(boot.GetResult() && !*boot.GetResult());
    }
    // Tells a refusal from a breakdown: a response error fails the test, while an answer other
    // than Done just returns false. EXPECT_FALSE(Does(...)) therefore still demands a proper
    // answer.
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
        return request->Acknowledge() == Outcome::Done;
    }
    static void Fetch() { EXPECT_TRUE(Does(RequestPostBox())); }
    // Searches by first text and takes the first match. An unknown title gives a default MetaID,
    // so callers check Valid() before expecting a refusal.
    static MetaID IdOf(std::string_view title)
    {
        const auto& messages = inboxStore->GetMessages(Group::Default);
        const auto found = std::ranges::find(messages, title, [](const MetaMessage& each) { return std::string_view(each.Text(0)); });
        return found == messages.end() ? MetaID() : found->internalID;
    }
    static std::int64_t Cash() { return ProfileManager::Instance()->Cash(); }
};

TEST_F(PostMessagesTest, CheatsGetNothing)
{
    const MetaID now = IdOf("now"), later = IdOf("later"), tooLate = IdOf("short");
    ASSERT_TRUE(now.Valid() && later.Valid() && tooLate.Valid());
    // One bad ID spoils the whole batch: Ids{now, later} must not even pay the 50 for the card
    // that is due.
    for (const Ids& ids : {Ids{now, now}, Ids{now, later}, Ids{now, MetaID("somebody else's")}, Ids(1000, now)})
        EXPECT_FALSE(Does(RequestActionPost(ids)));
    EXPECT_EQ(Cash(), 1000);
    EXPECT_TRUE(Does(RequestActionPost({now})));
    EXPECT_FALSE(Does(RequestActionPost({now})));
    EXPECT_EQ(Cash(), 1050);

    // 10000 seconds is past the two-hour expiry (7200) but short of the day that the later card
    // waits (86400).
    SetFaults(R"({"secondsAhead": 10000})");
    EXPECT_FALSE(Does(RequestActionPost({tooLate})));
    EXPECT_TRUE(Does(RequestActionPost({IdOf("text")}))) << "A text is only over.";
    EXPECT_TRUE(Does(RequestDismissPost({tooLate})));
    const auto count = RequestPostBoxNum();
    EXPECT_TRUE(Does(count));
    // Only the later card is left: the first was claimed, the text acted on and the short one
    // dismissed.
    EXPECT_EQ(count->returnParam, 1);
    // 90000 seconds is past 86400, so the card now pays its 7: 1050 + 7 = 1057.
    SetFaults(R"({"secondsAhead": 90000})");
    EXPECT_TRUE(Does(RequestActionPost({later})));
    EXPECT_EQ(Cash(), 1057);

    const MetaID own = ProfileManager::Instance()->GetAnalID();
    // Without its identity file the next Boot makes a different player, who starts at 1000 again
    // and gets IDs of his own.
    PlayerIdentity::DeleteUIDFile();
    Boot();
    Fetch();
    const MetaID others = IdOf("now");
    EXPECT_NE(ProfileManager::Instance()->GetAnalID(), own);
    EXPECT_TRUE(Does(RequestActionPost({others}))) << "Everybody has his own.";
    EXPECT_FALSE(Does(RequestActionPost({later})));
    EXPECT_EQ(Cash(), 1050);
}

TEST_F(PostMessagesTest, OurPeopleWriteToEverybody)
{
    EXPECT_FALSE(Does(RequestShoutEveryone("Title", "Text", "Button", "https://tolvo.example")));

    std::string post = R"([{"type": "MsgTypeNewCard", "posted": "<time>", "texts": ["present"], "rewards": ["commodityCash:50"]})";
    // 199 texts and the one card make 200 messages.
    for (int i = 0; i < 199; ++i)
        post += R"(, {"posted": "<time>", "texts": ["old"]})";
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", post + "]");
    PlayerIdentity::DeleteUIDFile();
    Boot(); // Another player, whose box is full.
    const std::string adminID = ProfileManager::Instance()->GetProfile().adminID;
    Files::Replace(serverFolder.path / "Staff.txt", adminID + " 4730\n");
    WriteDataFile("TweakG_WW500061.JSON", R"({"permit4730F": 4})");
    // The identity file is kept this time, so this is the same player, booted again with the staff
    // entry and permit in place.
    Boot();
    EXPECT_TRUE(Does(RequestShoutEveryone("Grüße", "Text", "Button", "https://tolvo.example")));
    Fetch();
    EXPECT_TRUE(IdOf("Grüße").Valid());
    EXPECT_TRUE(IdOf("present").Valid()) << "It doesn't go for a text.";

    Files::Replace(serverFolder.path / "Testers.txt", adminID + "\n");
    // Standing in both lists doesn't get this request through; it must be answered with a refusal.
    EXPECT_FALSE(Does(SendRequest("DebugAddPost", {.s = CardMessage::Texts{"Title"}, .i = CardMessage::Numbers{1, 0}})));
}

} // namespace
