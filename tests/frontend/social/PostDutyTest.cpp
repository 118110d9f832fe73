/*
 * Checks what becomes of post: whether a message is shown, collected, dismissed or taken out, how
 * tokens in chat texts are expanded, when a present can be collected, and how a news text is laid
 * out. A table of messages and expected duties goes through GetPostDuty at one fixed moment, so
 * the results don't depend on the clock. The tests begin with World::Reset(), because texts and
 * the inbox store are shared state that an earlier test may have filled.
 */
#include "engine/Log.h"
#include "frontend/chat/ChatMessageTokeniser.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/inbox/MessageLook.h"
#include "frontend/social/news/NewsArticle.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

using enum MetaMessageType;
using enum PostDuty;
using Group = MetaMessage::InBoxGroup;

const DateTime now{std::chrono::hours(500'000)};

/// So many days before or after now.
ServerTime Day(double days)
{
    // The product needs 64 bits: 900 days are 77,760,000,000 ms. Fractions count as well, so -9.9
    // days become -855,360,000 ms and lie just inside a limit of ten.
    return ServerTime(now + std::chrono::milliseconds(std::int64_t(days * 86'400'000)));
}

constexpr std::int32_t automatic = 0x10, keptUntilExpiry = 0x200, persistsAfterAction = 0x1000;

std::int32_t In(Group group)
{
    return static_cast<std::int32_t>(group);
}

} // namespace

TEST(PostDutyTest, EachMessageIsShownOrDone)
{
    World::Reset();
    MetaConsts consts;
    // Four different lifetimes, in days, show which one was applied: an unread text five days old
    // is collected as news (limit 4), though elsewhere it would stay until ten.
    consts.inboxUnreadMessageLifetime = 10;
    consts.inboxReadMessageLifetime = 5;
    consts.inboxUnreadNewsMessageLifetime = 4;
    consts.inboxReadNewsMessageLifetime = 2;
    consts.inboxClientCheckMsgCriteria = true;
    const MetaUTF8String unmet{"commodityCash>=5"}, damaged{"commodityCash>=((5"};

    // Must exist before the first GetPostDuty call, since the damaged criteria are reported while
    // the loop runs.
    const LogCapture log;
    // Limits are inclusive: what expires at Day(0) has expired, and a text of exactly ten days is
    // done while one of 9.9 is shown. An opened text ages from its opening, not its sending, so
    // one sent 30 days ago and opened 4.9 days ago stays. An expiry date still ahead keeps an
    // unread text beyond ten days, but one opened too long ago only with the 0x200 bit. Unmet
    // criteria dismiss a present, collect an unread text and leave an opened one alone.
    const std::pair<MetaMessage, PostDuty> cases[]{
        {{.timeStamp = Day(-900), .msgType = MsgTypeRequestedCard}, Collect},
        {{.expireDate = Day(-1), .msgType = MsgTypeAdvertCard}, Collect},
        {{.msgType = MsgTypeCashFriendSignal}, Collect},
        {{.expireDate = Day(1), .msgType = MsgTypeCartelInvite}, Show},
        {{.expireDate = Day(0), .msgType = MsgTypeCartelInvite}, Dismiss},
        {{.expireDate = Day(-1), .msgType = MsgTypeCartelJoinAccept}, Dismiss},
        {{.msgType = MsgTypeCartelJoinDeny}, Show},
        {{.msgType = MsgType_FREE2}, Nothing},
        {{.msgType = MsgTypeForceAnalytics, .flags = automatic}, Collect},
        {{.msgType = static_cast<MetaMessageType>(99)}, Nothing},

        {{.msgType = MsgTypeNewCard}, Show},
        {{.msgType = MsgTypeNewCard, .flags = automatic}, Collect},
        {{.claimDate = Day(1), .msgType = MsgTypeNewCard, .flags = automatic}, Nothing}, // The server would decline.
        {{.expireDate = Day(-1), .msgType = MsgTypeNewCard}, Dismiss},
        {{.msgType = MsgTypeNewCard, .criteria = unmet}, Dismiss},
        {{.msgType = MsgTypeNewCard, .criteria = damaged}, Nothing},

        {{.timeStamp = Day(-9.9), .msgType = MsgTypeNewText}, Show},
        {{.timeStamp = Day(-10), .msgType = MsgTypeNewText}, Collect},
        {{.timeStamp = Day(-30), .openedDate = Day(-4.9), .msgType = MsgTypeNewText}, Show},
        {{.timeStamp = Day(-30), .openedDate = Day(-5), .msgType = MsgTypeNewText}, Collect},
        {{.timeStamp = Day(-30), .expireDate = Day(1), .msgType = MsgTypeNewText}, Show},
        {{.timeStamp = Day(-30), .openedDate = Day(-9), .expireDate = Day(1), .msgType = MsgTypeNewText}, Collect},
        {{.timeStamp = Day(-30), .openedDate = Day(-9), .expireDate = Day(1), .msgType = MsgTypeNewText, .flags = keptUntilExpiry}, Show},
        {{.timeStamp = Day(-1), .expireDate = Day(0), .msgType = MsgTypeNewText, .flags = keptUntilExpiry}, Collect},
        {{.timeStamp = Day(-5), .msgType = MsgTypeNewText, .flags = In(Group::News)}, Collect},
        {{.timeStamp = Day(-5), .openedDate = Day(-1.9), .msgType = MsgTypeNewText, .flags = In(Group::News)}, Show},
        {{.timeStamp = Day(-11), .msgType = MsgTypeNewText, .flags = In(Group::Chat)}, TakeOut},
        {{.timeStamp = Day(-1), .msgType = MsgTypeNewText, .criteria = unmet}, Collect},
        {{.timeStamp = Day(-1), .openedDate = Day(0), .msgType = MsgTypeNewText, .criteria = unmet}, Show}, // He was one of them.
    };
    for (const auto& [message, duty] : cases)
        EXPECT_EQ(static_cast<int>(GetPostDuty(message, now, consts)), static_cast<int>(duty)) << &message - &cases[0].first;
    EXPECT_GT(log.Count(LogLevel::Error) + log.Count(LogLevel::Warning), 0) << "Somebody has mistyped criteria.";
    consts.inboxClientCheckMsgCriteria = false;
    // The same message was dismissed above; without the client's check its unmet criteria no
    // longer count.
    EXPECT_EQ(GetPostDuty({.msgType = MsgTypeNewCard, .criteria = unmet}, now, consts), Show);
}

TEST(ChatMessageTokeniserTest, TokensStandForStrings)
{
    World::Reset();
    // TX_LOOP contains a tag that leads back to itself, so expansion has to stop at some depth:
    // four pairs of brackets come out, and the innermost tag vanishes.
    TextManager::Load({{"TX_LOOP", "(<Tag:1>)"}, {"TX_CTITLE_gun", "Gun"}, {"TX_CTITLE_med", "Medicine"}}, "en");
    const ChatMessageTokeniser::Strings strings{{"TX_Key"}, {"Bob"}, {"TX_LOOP"}, {"mdeRifle:3"}, {"gun_a:2"}, {"med:15"}, {""}};
    // A number that can't be read or is negative gives no text. Of two icons only the last stays,
    // and a token without its closing bracket is left as it was.
    const std::pair<const char*, const char*> cases[]{
        {"<RawText:0> and <RawText:x><RawText:5><RawText:-9>", "Bob and "},
        {"a<Tag:1>b", "a(((())))b"},
        {"Given: <TroopDonations:3>", "Given: 2x Gun\n15x Medicine"},
        {"<Icon:A><Icon:B>", "<Icon:B>"},
        {"<TCol:F00>red <T:Pos", "red <T:Pos"},
    };
    for (const auto& [text, expanded] : cases) {
        // The 1 shifts the numbers in tokens past the first string: <RawText:0> is Bob, <Tag:1> is
        // TX_LOOP, and <TroopDonations:3> starts at gun_a:2 and goes on to the strings behind it.
        std::string shown = ChatMessageTokeniser::ExpandTokens(text, 1, strings);
        // Bytes of a multi-byte UTF-8 character have their top bit set. Without the cast, a signed
        // char would be negative there and never reach 0x80.
        std::erase_if(shown, [](char letter) { return static_cast<unsigned char>(letter) >= 0x80; }); // Around foreign texts.
        EXPECT_EQ(shown, expanded);
    }
    ChatMessageTokeniser::TokenData data;
    // This overload fills data from the tokens and takes them out of the text. <Mission:2> finds
    // mdeRifle:3, which is split at the colon into the UID and stage 3.
    EXPECT_EQ(ChatMessageTokeniser::ExpandTokens("<T:Neg><TCol:FF0000><PackType:Clan><Mission:2><CardFID:0>!", 1, strings, data), "!");
    EXPECT_EQ(data.type, ChatMessageTokeniser::TokenData::Type::Negative);
    EXPECT_EQ(data.textColour, Color(1, 0, 0, 1));
    EXPECT_EQ(data.packSetup.value().packType, CardLayout::PackType::Cardpack_Clan);
    EXPECT_EQ(data.missionUID.value() + std::to_string(data.missionStage), "mdeRifle3");
    EXPECT_EQ(data.cardFID, "Bob");
}

TEST(MessageLookTest, WhatStaysIsCollectedOnce)
{
    World::Reset();
    const MetaID id("present");
    inboxStore->AddMessage(
        {.internalID = id, .timeStamp = Day(-1), .msgType = MsgTypeNewCard, .strs = {{"Present"}}, .flags = persistsAfterAction});
    // Makes a new look from the store at each call. The message has to be there still after
    // MarkAsDone, which is why it carries persistsAfterAction.
    const auto canCollect = [&] { return MessageLook::Of(*inboxStore->FindMessage(id)).value().isPositiveEnabled; };
    EXPECT_TRUE(canCollect()) << "Only the server knows what it brings.";
    inboxStore->MarkAsDone(id, Day(0));
    EXPECT_FALSE(canCollect());
}

TEST(NewsArticleTest, TokensPlaceTheText)
{
    World::Reset();
    TextManager::Load({{"TX_Wide", "<TextMarginPcnt:10><TextWidthPcnt:80>Word<CR>two"}}, "en");
    const auto getShares = [](const NewsArticle& article) {
        std::string shares;
        for (const UIGridColumn& column : article.GetColumns())
            shares += fmt::format("{:.0f} ", column.width.value);
        return shares;
    };
    const NewsArticle wide({.strs = {{"Title"}, {"TX_Wide"}, {"Go"}, {"GOTO:SHOP"}}});
    EXPECT_EQ(wide.body, "Word\ntwo");
    // The margin comes off first, and the text gets its share of what is left: 10, then 80% of 90
    // = 72, then the remaining 18.
    EXPECT_EQ(getShares(wide), "10 72 18 ");
    EXPECT_EQ(wide.buttonText, "Go");
    EXPECT_EQ(getShares(NewsArticle({.strs = {{"Title"}, {"Text"}}})), "0 65 35 ");
    // Shares are held between 0 and 100: -20 counts as 0 and 900 as 100, so no column gets a
    // negative width.
    EXPECT_EQ(getShares(NewsArticle({.strs = {{""}, {"<TextMarginPcnt:-20><TextWidthPcnt:900>"}}})), "0 100 0 ");
    EXPECT_EQ(NewsArticle({.strs = {{"Title"}, {"Text"}, {"Go"}}}).buttonText, "") << "It leads nowhere.";
}
