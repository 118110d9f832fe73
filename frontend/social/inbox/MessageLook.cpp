/*
 * Turns a message into the texts, button states and picture that its panel shows. MessageLook::Of
 * picks a describing function by the message's type, and these share the helpers for titles,
 * bodies and times. Expanding a body also fills a TokenData, from which the picture and the pack
 * setup are taken, so the body has to be made first. The times are worked out at the moment of the
 * call, so the look must be made anew for a countdown to move.
 */
#include "frontend/social/inbox/MessageLook.h"

#include "cards/CardDefinitionManager.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/chat/ChatMessageTokeniser.h"
#include "player/MetaCard.h"
#include "player/PostRequests.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"

using enum MetaMessageType;
using TokenData = ChatMessageTokeniser::TokenData;

namespace
{

std::string FormatTitleText(const std::string& raw)
{
    return UIPalette::Expand(TextManager::Msg(raw));
}

/// Behind the first four strings are those for its tokens.
std::string FormatBodyText(const std::string& raw, const MetaMessage& message, TokenData& data)
{
    // Strings 0 to 3 are the title, the body, the button's text and the link, so the first token's
    // string is number 4.
    constexpr std::int32_t tokenIndexBase = 4;
    std::string text = TextManager::MsgPlatform(raw);
    // Line breaks are replaced before the tokens are expanded, so a <cr> inside a token's string
    // isn't replaced here.
    ReplaceAll(text, "<cr>", "\n");
    ReplaceAll(text, "<CR>", "\n");
    return UIPalette::Expand(ChatMessageTokeniser::ExpandTokens(std::move(text), tokenIndexBase, message.strs, data));
}

std::chrono::milliseconds AtLeastZero(ServerTime::Span span)
{
    // A date that has passed, or clocks that differ slightly, can give a negative span: -5 seconds
    // becomes 0.
    return std::max(span, ServerTime::Span::zero());
}

std::string DescribeTimes(const MetaMessage& message)
{
    const std::string received =
        TextManager::Msg("TX_INBOXMESSAGE_ReceivedTime", {{"<VALUE>", FormatTimeAgo(AtLeastZero(message.timeStamp.SpanFromServer()))}});
    const std::string expires = message.expireDate
                                    ? TextManager::Msg("TX_INBOXMESSAGE_ExpiresTime",
                                                       {{"<VALUE>", FormatTimeCountdown(AtLeastZero(message.expireDate->SpanToServer()))}})
                                    : TextManager::Msg("TX_INBOXMESSAGE_ExpiresTime_Never");
    // The dot is put between two texts. If one is empty, the sum is simply the other.
    return received.empty() || expires.empty() ? received + expires : fmt::format("{}  ·  {}", received, expires);
}

/// With the cartel's name, which players have chosen.
MessageLook DescribeCartelMessage(const MetaMessage& message, std::string_view kind)
{
    // Escaped before it goes into the texts, or else tags in a chosen name would be read as
    // markup.
    const std::string name = UITextBlock::EscapeTags(message.CartelName(), true);
    const auto text = [&](std::string_view part) {
        // The kind "CartelInvite" with the part "Title" gives the key
        // "TX_INBOXMESSAGE_CartelInvite_Title".
        return TextManager::Msg(fmt::format("TX_INBOXMESSAGE_{}_{}", kind, part), {{"<CARTELNAME>", name}});
    };
    MessageLook look{.title = text("Title"), .body = text("Desc"), .sprite = "Cartel"};
    // A refusal can just be acknowledged, so it has one button and no times.
    if (message.msgType == MsgTypeCartelJoinDeny) {
        look.positive = text("ButtonText");
        return look;
    }
    look.positive = text("ButtonText_Accept");
    look.negative = text("ButtonText_Reject");
    look.times = DescribeTimes(message);
    return look;
}

MessageLook DescribeCards(const MetaMessage& message)
{
    TokenData data;
    MessageLook look{.title = FormatTitleText(message.Text(0)),
                     .body = FormatBodyText(message.Text(1), message, data),
                     .times = DescribeTimes(message),
                     .positive = TextManager::Msg("TX_INBOXMESSAGE_ButtonText_Collect")};
    if (message.claimDate) {
        const std::string finalKey = message.Text(1) + "_ZeroTime";
        const bool isEarly = message.claimDate->IsInTheFuture();
        const std::string time = FormatTimeCountdown(AtLeastZero(message.claimDate->SpanToServer()));
        // With two hours to go this holds the formatted time, and the panel shows it in place of
        // the button. Once the date has come it's empty and the button returns.
        look.countdown = isEarly ? time : "";
        // The final text replaces the body alone. The icon and pack setup still come from the
        // tokens of the first body.
        TokenData ignored;
        if (!isEarly && TextManager::GetHasMessage(finalKey))
            look.body = FormatBodyText(finalKey, message, ignored);
        else
            ReplaceAll(look.body, "<VALUE>", time);
    }
    // Can't be collected while the countdown runs, nor when a message that stays after the action
    // has been read and holds no rewards.
    look.isPositiveEnabled = look.countdown.empty() && !(message.PersistAfterAction() && message.IsRead() && message.rewards.empty());

    if (data.icon.empty())
        look.packSetup = data.packSetup.value_or(CardLayoutPackSetup());
    const std::string card = message.PreviewCard();
    // An icon from the body comes first, then the preview card, then the pack's picture. For the
    // card "abc:5" the definition is looked up as "abc", but the whole string is kept. If nothing
    // fits, both stay empty and the panel shows a mystery card.
    if (!data.icon.empty())
        look.sprite = data.icon;
    else if (CardDefinitionManager::DummyCardFromFriendlyID(card.substr(0, card.find(':'))))
        look.card = card;
    else if (data.packSetup)
        look.sprite = data.packSetup->GetSprite();
    const std::string further =
        !message.rewards.empty() && look.card == message.rewards.front() ? DescribeFurtherRewards(message.rewards) : "";
    if (!further.empty())
        look.body += "\n" + further;
    return look;
}

MessageLook DescribeText(const MetaMessage& message)
{
    TokenData data;
    const std::string& button = message.Text(2);
    return {.title = FormatTitleText(message.Text(0)),
            .body = FormatBodyText(message.Text(1), message, data),
            .positive = TextManager::Msg(button.empty() ? "TX_GENERIC_OK" : button),
            .isPositiveEnabled = !message.Text(3).empty() || !message.IsRead(),
            .sprite = data.icon.empty() ? "Info" : data.icon};
}

} // namespace

std::optional<MessageLook> MessageLook::Of(const MetaMessage& message)
{
    switch (message.msgType) {
    case MsgTypeCartelInvite:
        return DescribeCartelMessage(message, "CartelInvite");
    case MsgTypeCartelJoinAccept:
        return DescribeCartelMessage(message, "CartelJoinAccepted");
    case MsgTypeCartelJoinDeny:
        return DescribeCartelMessage(message, "CartelJoinDenied");
    case MsgTypeNewCard:
        return DescribeCards(message);
    case MsgTypeNewText:
        return DescribeText(message);
    default:
        return std::nullopt;
    }
}
