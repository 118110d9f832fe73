// What players can write to each other, and what a hostile client can't.
#include "frontend/chat/MetaChatMessage.h"
#include "player/LoginRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/RequestHandle.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;

// Texts travel encoded, so whatever a player types goes through here. A plain one is refused, as
// WhatIsntAllowedChangesNothing shows.
Texts Encode(std::initializer_list<std::string> texts)
{
    Texts encoded;
    std::ranges::transform(texts, std::back_inserter(encoded), &MetaUTF8String::Encode);
    return encoded;
}
// A chat message is a key followed by its parameters. This key is the one for typed text, which is
// why the tests find the words themselves at Text(1).
Texts Typed(const std::string& text)
{
    return Encode({"TX_CHATMESSAGE_Player", text});
}

/// Two players take turns on this device: Olga leads a cartel, and Anna is in none.
class ChatMessagesTest : public StandInTest
{
protected:
    // Anna begins first and Olga last, so each test starts as Olga, who has just founded the
    // cartel. Both identities are kept, so that a test can return to either with Begin.
    ChatMessagesTest()
    {
        UseSample();
        RestartServer();
        MetaConstsManager::isLoaded = true;
        anna = Begin(nullptr);
        annaID = Player().GetAnalID();
        olga = Begin(nullptr);
        olgaID = Player().GetAnalID();
        EXPECT_TRUE(Does("CreateCartel4",
                         {.s = Texts{MetaUTF8String::Encode("Bakers"), MetaUTF8String::Encode("We rise."), "1"}, .i = Numbers{0, 1, 0}}));
        cartel = Player().GetProfile().cartelUID;
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    /// Null for a new one.
    static PlayerIdentity Begin(const PlayerIdentity* identity)
    {
        // The saved identity decides who logs in at the boot. It goes first, so that without a new
        // one the server creates a player.
        PlayerIdentity::DeleteUIDFile();
        if (identity)
            identity->SaveUID();
        Player().BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        // The boot has to have finished with a result, and that result has to be empty. The first
        // check also keeps the second from reading a result that isn't there.
        EXPECT_TRUE(boot.GetResult() && !*boot.GetResult());
        return {.profileID = Player().GetUID(), .profileSecret = Player().GetSecret()};
    }
    // A refusal is an outcome other than Done and simply gives false. An error of the response is
    // something else and fails the test, so that an EXPECT_FALSE around this can't pass because of
    // a broken request.
    static bool Does(const std::string& type, CardMessage message)
    {
        const auto request = SendRequest(type, std::move(message));
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << type << " " << request->ResponseErrorString();
        return request->Acknowledge() == Outcome::Done;
    }
    template<class T>
    static T Get(const std::string& type, CardMessage message)
    {
        const auto request = SendRecordRequest<T>(type, std::move(message));
        Await(*request);
        request->Acknowledge();
        return request->returnParam.value_or(T());
    }

    static std::vector<MetaChatMessage> GetCartelChat()
    {
        return Get<MetaChatMessageAll>("CartelChatGetAllQ", {.s = Texts{""}, .i = Numbers{100}}).messages;
    }
    static std::vector<MetaChatMessage> GetGlobalChat()
    {
        return Get<MetaChatMessageAll>("ChatGetAllQ", {.s = Texts{""}, .i = Numbers{100}, .u = Ids{MetaID("global.en")}}).messages;
    }
    // With a stamp from an earlier answer, only rooms with something new since then come back. The
    // default asks for all.
    static MetaPrivateChatRoomResp GetRooms(const std::string& stamp = "0")
    {
        return Get<MetaPrivateChatRoomResp>("PrivateChatGetRoomsQ", {.s = Texts{stamp}, .i = Numbers{20}});
    }
    static bool FindRoom() { return Does("ChatFindChatRoom3", {.s = Texts{"en", "", ""}}); }

    PlayerIdentity anna, olga;
    MetaID annaID, olgaID, cartel;
};

} // namespace

TEST_F(ChatMessagesTest, WhoAsksToJoinIsLetInByTheChat)
{
    EXPECT_TRUE(Does("CartelChatPut2", {.s = Typed("Only Anna"), .i = Numbers{0, 0}, .u = Ids{olgaID}}));
    Begin(&anna);
    // Sent through Does, as GetCartelChat would give an empty list either way.
    EXPECT_FALSE(Does("CartelChatGetAllQ", {.s = Texts{""}, .i = Numbers{100}}));
    EXPECT_FALSE(Does("CartelChatPut2", {.s = Typed("Hello"), .i = Numbers{0, 0}, .u = Ids()})) << "She is in none.";
    // A thousand letters are too many for a request. The count of 2 below shows that it left no
    // message behind.
    EXPECT_FALSE(Does("CartelChatRequestJoin", {.s = Encode({std::string(1000, 'x')}), .u = Ids{cartel}}));
    ASSERT_TRUE(Does("CartelChatRequestJoin", {.s = Encode({"Please"}), .u = Ids{cartel}}));
    Begin(&olga);
    const std::vector<MetaChatMessage> messages = GetCartelChat();
    // Olga's own message and the one request that was accepted, in the order in which they were
    // written.
    ASSERT_EQ(messages.size(), 2U);
    EXPECT_EQ(messages[1].SenderID(), annaID);
    EXPECT_EQ(messages[1].Text(1), "Please");
    Begin(&anna);
    // The id is the right one, so it's the sender who is refused: only the cartel's side may
    // answer.
    EXPECT_FALSE(Does("CartelActionRequest", {.i = Numbers{1}, .u = Ids{messages[1].internalID}})) << "She lets herself in.";
    Begin(&olga);
    EXPECT_TRUE(Does("CartelActionRequest", {.i = Numbers{1}, .u = Ids{messages[1].internalID}}));
    EXPECT_FALSE(Does("CartelActionRequest", {.i = Numbers{1}, .u = Ids{messages[1].internalID}})) << "It's answered.";
    // The answered request no longer counts, so one message is left of the two.
    EXPECT_EQ(GetCartelChat().size(), 1U);
}

TEST_F(ChatMessagesTest, WhatIsntAllowedChangesNothing)
{
    ASSERT_TRUE(FindRoom());
    // Compared with the chat after all attempts, so that a message which was refused but stored
    // anyway would show up. More than 10 have to be there, or the comparison would say little.
    const std::vector<MetaChatMessage> before = GetGlobalChat();
    ASSERT_GT(before.size(), 10U);
    const Ids global{MetaID("global.en")};
    const std::string tooLong(201, 'a');
    // In turn: nothing, only blanks, too many letters, too many line breaks, two keys that belong
    // into a cartel's chat, a text without its key, no text at all, and one that isn't encoded.
    for (const Texts& texts :
         {Typed(""), Typed("  "), Typed(tooLong), Typed("a" + std::string(50, '\n') + "b"), Encode({"TX_CARTELMESSAGE_JoinCartel", "Anna"}),
          Encode({"TX_CARTELMESSAGE_Brag_Gacha", "weaponRifle"}), Encode({"Hello"}), Texts(), Texts{"\"no Base85\""}})
        EXPECT_FALSE(Does("ChatPut2", {.s = texts, .u = global})) << texts.size();
    EXPECT_FALSE(Does("ChatPut2", {.s = Typed("Hello"), .u = Ids{MetaID("cartel.cartelOwls")}})) << "Of others.";
    // The key would make the chat tell of something that didn't happen, so a player can't send it
    // herself, not even as the leader.
    EXPECT_FALSE(Does("CartelChatPut2", {.s = Encode({"TX_CARTELMESSAGE_PlayerKicked", "Anna"}), .i = Numbers{0, 0}, .u = Ids()}));
    // The key is allowed, as the same one with weaponRifle shows below. Here the parameter isn't a
    // card.
    EXPECT_FALSE(Does("CartelChatPut2", {.s = Encode({"TX_CARTELMESSAGE_Brag_Gacha", "<b>"}), .i = Numbers{0, 0}, .u = Ids()}));
    EXPECT_FALSE(Does("CartelChatPut2", {.s = Typed("Hello"), .i = Numbers{0, 0}, .u = Ids{annaID}})) << "She isn't in it.";
    // The three Admin requests are refused to her, although she leads a cartel: that gives her no
    // rights in the global room.
    EXPECT_FALSE(Does("AdminDeleteChatMessage", {.i = Numbers{0}, .u = Ids{before[0].internalID, global[0]}}));
    EXPECT_FALSE(Does("AdminSnapshotGlobalChatRoomQ", {.s = Encode({"Name"}), .u = global}));
    EXPECT_FALSE(Does("AdminChatPutRecruitRoom", {.s = Typed("Hello"), .u = global}));
    // The message exists, but Anna didn't write it. With its real author the report is accepted
    // below.
    EXPECT_FALSE(Does("ReportChatAbuse", {.i = Numbers{0, 0}, .u = Ids{annaID, before[0].internalID, global[0]}})) << "Not hers.";
    EXPECT_FALSE(Does("PrivateChatDirectPM", {.s = Typed("Hello"), .u = Ids{olgaID}})) << "To herself.";
    // Anna is a real player, but no room has the second id.
    EXPECT_FALSE(Does("PrivateChatPutMsg", {.s = Typed("Hello"), .i = Numbers{0}, .u = Ids{annaID, MetaID("madeupAda")}}));
    EXPECT_EQ(GetGlobalChat(), before);
    EXPECT_TRUE(GetCartelChat().empty());

    // From here on requests succeed, so they have to come after the comparisons above.
    EXPECT_TRUE(Does("ReportChatAbuse", {.i = Numbers{0, 1}, .u = Ids{before[0].profileID, before[0].internalID, global[0]}}));
    EXPECT_TRUE(Does("CartelChatPut2", {.s = Encode({"TX_CARTELMESSAGE_Brag_Gacha", "weaponRifle"}), .i = Numbers{0, 10}, .u = Ids()}));
    EXPECT_EQ(GetCartelChat().size(), 1U);
    // Stops at the first refusal. The bound ends the loop if none comes, and then written is 20
    // and the check fails.
    int written = 0;
    while (written < 20 && Does("CartelChatPut2", {.s = Typed("Again"), .i = Numbers{0, 0}, .u = Ids()}))
        ++written;
    EXPECT_LT(written, 20) << "That was too often.";
}

TEST_F(ChatMessagesTest, WhoGreetsNewPlayersSpeaksTheirLanguage)
{
    ASSERT_TRUE(Does("ProfileLanguageChange", {.s = Texts{"2"}}));
    EXPECT_TRUE(GetRooms().rooms.empty()) << "Not at once.";
    // Five minutes later the greeting is there, and it's in German, the language set above.
    SetFaults(R"({"secondsAhead": 300})");
    const MetaPrivateChatRoomResp rooms = GetRooms();
    ASSERT_EQ(rooms.rooms.size(), 1U);
    EXPECT_TRUE(rooms.rooms[0].lastMessage.text.starts_with("Hallo")) << rooms.rooms[0].lastMessage.text;
}

TEST_F(ChatMessagesTest, PrivateRoomsAreForTheirTwoPlayers)
{
    ASSERT_TRUE(Does("PrivateChatDirectPM", {.s = Typed("Hello Anna"), .u = Ids{annaID}}));
    // The request made the room as well, and she who wrote first owns it.
    MetaPrivateChatRoomResp rooms = GetRooms();
    ASSERT_EQ(rooms.rooms.size(), 1U);
    EXPECT_TRUE(rooms.rooms[0].owner);
    EXPECT_TRUE(GetRooms(rooms.timeStamp).rooms.empty()) << "Nothing is new.";
    Begin(&anna);
    rooms = GetRooms();
    ASSERT_EQ(rooms.rooms.size(), 1U);
    EXPECT_EQ(rooms.rooms[0].lastMessage.text, "Hello Anna");
    EXPECT_EQ(rooms.rooms[0].otherID, olgaID);
    // These ids name the room in each request below, whoever sends it.
    const Ids uids = rooms.rooms[0].uids;
    const CardMessage getAll{.s = Texts{""}, .i = Numbers{0, 50}, .u = uids};
    EXPECT_EQ(Get<MetaChatMessageAll>("PrivateChatGetAllMsgQ", getAll).messages.size(), 1U);
    // The third player sends exactly the ids that worked for Anna. Knowing them isn't enough to
    // read or to write.
    Begin(nullptr);
    EXPECT_FALSE(Does("PrivateChatGetAllMsgQ", getAll)) << "A third one.";
    EXPECT_FALSE(Does("PrivateChatPutMsg", {.s = Typed("Hello"), .i = Numbers{0}, .u = uids}));

    Begin(&anna);
    ASSERT_TRUE(Does("ChatUpdateMutes", {.s = Encode({"Olga"}), .i = Numbers{1}, .u = Ids{olgaID}}));
    Begin(&olga);
    EXPECT_FALSE(Does("PrivateChatPutMsg", {.s = Typed("Hello"), .i = Numbers{0}, .u = uids})) << "Anna doesn't want to hear her.";
    Begin(&anna);
    // Olga is unmuted before Anna opts out, so that the next refusal can only come from the
    // status.
    ASSERT_TRUE(Does("ChatUpdateMutes", {.s = Texts(), .i = Numbers{0}, .u = Ids{olgaID}}));
    ASSERT_TRUE(Does("PrivateChatSetPMStatus", {.i = Numbers{static_cast<std::int32_t>(PrivateChatStatus::OptOut)}}));
    Begin(&olga);
    EXPECT_FALSE(Does("PrivateChatDirectPM", {.s = Typed("Hello"), .u = Ids{annaID}})) << "Nor anybody.";
    // Leaving is still possible after Anna has opted out, and it takes the room from Olga's list.
    EXPECT_TRUE(Does("PrivateChatLeave", {.i = Numbers{0, 0}, .u = uids}));
    EXPECT_TRUE(GetRooms().rooms.empty());
}
