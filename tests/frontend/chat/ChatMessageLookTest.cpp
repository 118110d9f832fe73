/*
 * Checks how a chat message becomes the text on screen, above all that players can't write markup
 * and can't make a text huge. The fixture loads a few small templates, and GetText() builds a
 * message from type, role and strings and makes the invisible characters comparable. The first
 * string may name a template, and the others fill its places.
 */
#include "frontend/chat/ChatMessageLook.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

namespace
{

using enum MetaChatType;
using Role = MetaChatUserRole;

class ChatMessageLookTest : public testing::Test
{
protected:
    ChatMessageLookTest()
    {
        World::Reset();
        TextManager::Load({{"TX_CHATMESSAGE_Player", "\"<RawText:0>\""},
                           {"TX_CARTELMESSAGE_JoinRequest_Message", "<RawText:0>"},
                           {"TX_Tag", "<b><Tag:0></>"},
                           {"TX_Many", "<Tag:0><Tag:0><Tag:0><Tag:0><Tag:0><Tag:0><Tag:0><Tag:0><Tag:0><RawText:1>"},
                           {"TX_Gifts", "<TroopDonations:0>"}},
                          "en");
    }

    /// With a "|" where a tag was made harmless.
    static std::string GetText(MetaChatType type, Role role, const std::vector<std::string>& strings)
    {
        MetaChatMessage message{.msgType = type, .memberFlags = MetaChatMessage::PackFlags(MetaCartelRank::Member, 0, role, false)};
        for (const std::string& string : strings)
            message.strs.push_back({string});
        std::string text = ChatMessageLook::Of(message).text;
        // A word joiner inside a tag is what keeps it from being read as markup, so it is made
        // visible here. The other invisible characters are removed, as the cases don't deal with
        // them.
        ReplaceAll(text, "\u2060", "|");
        for (const char* invisible : {"\u200B", "\u2068", "\u2069"})
            ReplaceAll(text, invisible, "");
        return text;
    }
};

TEST_F(ChatMessageLookTest, OnlyTheGameAndItsStaffWriteMarkup)
{
    // Both role and type decide. A player's "<b>" is broken up in NewGlobal but kept in AdminChat
    // and SeekCartel, and a ChatModerator is treated like a player. For CustomerSupport the first
    // string keeps its markup, while the "<i>" put into it is still broken up.
    const struct {
        MetaChatType type;
        Role role;
        std::vector<std::string> strings;
        const char* text;
    } cases[]{
        {NewGlobal, Role::Player, {"TX_CHATMESSAGE_Player", "<b>Hi"}, "\"<|b>Hi\""},
        {NewGlobal, Role::Player, {"TX_CHATMESSAGE_Player", "<b>Jun: \x1FHi"}, "<|b>Jun: \x1F\"Hi\""},
        {NewGlobal, Role::ZubMember, {"TX_CHATMESSAGE_Player", "<b>Hi"}, "\"<b>Hi\""},
        {NewGlobal, Role::Player, {"<T:Neg><C:R><RawText:0>", "a"}, "<|T:Neg><|C:R><|RawText:0>"},
        {NewCartel, Role::ChatModerator, {"<b>Hi"}, "<|b>Hi"},
        {NewCartel, Role::CustomerSupport, {"<b><RawText:0>", "<i>"}, "<b><|i>"},
        {AdminChat, Role::Player, {"Title", "<b>Hi"}, "<b>Hi"},
        {SeekCartel, Role::Player, {"<b>Hi"}, "<b>Hi"},
        {NewCartel, Role::Player, {"TX_Tag", "<i><Tag:0><RawText:0>"}, "<b><|i><|Tag:0><|RawText:0></>"},
        {NewCartel, Role::Player, {"TX_Gifts", "<b>:2"}, "2x TX_CTITLE_<|b>"},
    };
    for (const auto& [type, role, strings, text] : cases)
        EXPECT_EQ(GetText(type, role, strings), text);
}

TEST_F(ChatMessageLookTest, OnlyTheProfilesOfTheStaffAreHidden)
{
    for (const Role role : {Role::Player, Role::ZubMember, Role::CustomerSupport, Role::ChatModerator, Role::GameAdmin, Role::ZubHelper}) {
        // The role is packed into the flags and read back through RoleCode(), so this covers the
        // packing as well.
        const MetaChatMessage message{.memberFlags = MetaChatMessage::PackFlags(MetaCartelRank::Member, 0, role, false)};
        EXPECT_EQ(ModalDialog_ProfileView::GetCanViewPlayer(message.RoleCode()), role != Role::ZubMember && role != Role::CustomerSupport)
            << static_cast<int>(role);
    }
}

TEST_F(ChatMessageLookTest, NobodyMakesItHuge)
{
    const std::string huge(100'000, 'x');
    EXPECT_EQ(GetText(CartelJoinRequest, Role::Player, {"Mallory", huge}), huge.substr(0, 1000));
    // The template names itself nine times, so unfolding it without a limit would multiply the
    // text by nine at each level.
    EXPECT_LT(GetText(NewCartel, Role::Player, {"TX_Many", "TX_Many", huge}).size(), 21'000U);
    std::vector<std::string> gifts(100'000, "gun:1");
    // The first entry becomes the template, which leaves 99,999 gifts to list. Each is short, so
    // here the limit has to hold for their sum.
    gifts.front() = "TX_Gifts";
    EXPECT_LT(GetText(NewCartel, Role::Player, gifts).size(), 21'000U);
}

} // namespace
