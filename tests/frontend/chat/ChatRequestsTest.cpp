/*
 * Checks requests about private rooms and mutes against prepared replies, without screens. It
 * follows the list of rooms as replies are taken in, and at the end compares the exact text of all
 * that was sent, in its order.
 */
#include "frontend/chat/ChatRequests.h"

#include "data/PlayerPrefsHelper.h"
#include "frontend/chat/ChatRooms.h"
#include "tests/support/AnswersTest.h"

using ChatRequestsTest = AnswersTest;

TEST_F(ChatRequestsTest, ARoomComesWithHisConsentAndGoesWhenHeHandsItOver)
{
    PlayerPrefsHelper::WriteInt("UI_CUSM_RoomCount", std::numeric_limits<std::int32_t>::max()); // A damaged count holds nobody up.
    const MetaID a("a"), b("b");
    const MetaPrivateChatRoom room{.roomType = PrivateChatRoomType::Group, .uids = {a, b}};
    // A reference to the living list, so the later expectations see what the replies have changed.
    const auto& rooms = ChatRooms::Instance()->PrivateRooms();
    // The content in D is JSON within a string, so its quotes are escaped once more.
    replies["PrivateChatApprove"] = R"([{"CID": 6, "D": "{\"Rooms\": [{\"RoomType\": 1, \"UIDs\": [\"a\", \"b\"]}]}"}])";
    replies["PrivateChatAssigneesQ"] = R"([{"CID": 6, "D": "[{\"InternalID\": \"c\", \"Name\": \"cE_,G\"}]"}])";
    Await(*RequestPrivateChatApprove(room));
    EXPECT_EQ(rooms.size(), 1U);

    const auto staff = RequestPrivateChatAssignees();
    Await(*staff);
    const MetaPrivateChatUser other = staff->returnParam.value().at(0);
    EXPECT_EQ(other.name.text, "Zoë");
    // The new assignee goes before the members, as "c", "a", "b" below. Success takes the room off
    // his own list.
    Await(*RequestPrivateChatAssignRoom(room, other.internalID));
    EXPECT_TRUE(rooms.empty());

    // Names travel encoded: "Zoë" has to leave as the same "cE_,G" that was read above.
    RequestPrivateChatCreateGroup("Zoë", {a, b});
    RequestChatSetMutes({a}, {"Ann"});
    // The two requests weren't awaited one by one, so their replies are collected before the
    // comparison.
    AwaitReplies();
    EXPECT_EQ(sent, (std::vector<std::string>{R"(PrivateChatApprove {"s":[],"i":[1],"u":["a","b"]})", "PrivateChatAssigneesQ }",
                                              R"(PrivateChatAssignRoom {"s":null,"i":[1],"u":["c","a","b"]})",
                                              R"(PrivateChatCreateGroup {"s":["cE_,G"],"i":null,"u":["a","b"]})",
                                              R"(ChatSetMutes {"s":["Ann"],"i":[],"u":["a"]})"}));
}
