/*
 * Turns a chat message into the texts, buttons and colours that its row shows. Of works on a
 * shortened copy and builds the text in one of two ways, from what was typed or from a template,
 * while the tokens found on the way fill look.tokens. Only then can it decide whether the name
 * goes into the text or into a separate sender, because the type among the tokens matters for
 * that. JoinReply and SplitReply belong together: one puts the separator in, the other cuts there.
 */
#include "frontend/chat/ChatMessageLook.h"

#include "frontend/chat/ChatRules.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

using enum MetaChatType;
using TokenData = ChatMessageTokeniser::TokenData;

namespace
{

std::optional<PlayerInfo> DescribeSender(const MetaChatMessage& message, const std::string& name)
{
    if (message.msgType == AdminChat)
        return PlayerInfo{.name = name, .isHouse = true};
    PlayerInfo info{
        .name = name, .crowns = GetCrowns(static_cast<std::uint64_t>(message.cb)), .league = message.League(), .xp = message.SenderXP()};
    // At most one of trophies, cartel rank and cartel is set, according to the kind of message.
    // The cartel stays unset if its name is empty.
    if (message.msgType == SeekCartel)
        info.trophies = message.Trophies();
    else if (message.msgType == NewCartel || message.msgType == CartelRequestCards)
        info.cartelRank = message.Rank();
    else if (!message.cartelName.text.empty())
        info.cartel = PlayerCartel{.state = PlayerCartel::State::Known, .name = message.cartelName.text, .iconCodex = message.cartelIcon};
    return info;
}

MetaChatMessage Cut(MetaChatMessage message)
{
    // Cutting comes before any markup is added, since a later cut could end in the middle of a
    // tag. The message is a copy, so the caller's keeps its full strings.
    for (MetaUTF8String& string : message.strs)
        string.text = CutForeignText(string.text);
    message.name.text = CutForeignText(message.name.text);
    message.cartelName.text = CutForeignText(message.cartelName.text);
    return message;
}

/// What a player has written gives the whole text its direction.
std::string WritePlain(const std::string& written)
{
    return UITextBlock::EscapeTags(written, false);
}

std::string WriteWithMarkup(const std::string& written)
{
    return written;
}

/// With whom he answers in front, which says nothing about the direction of the rest.
std::string FormatTyped(const MetaChatMessage& message, TokenData& tokens)
{
    const auto [beginning, rest] = SplitReply(message.Text(1));
    const std::string& key = message.Text(0);
    // The rest of the message is the only string handed over, with a base of 0, so the token with
    // number 0 means it. If the first string is no known key, the template consists of the raw
    // text alone.
    const std::string text = ChatMessageTokeniser::ExpandTokens(TextManager::GetHasMessage(key) ? TextManager::Msg(key) : "<RawText:0>", 0,
                                                                {{rest}}, tokens, message.IsZubMember() ? &WriteWithMarkup : &WritePlain);
    if (beginning.empty())
        return text;
    const std::size_t colon = beginning.rfind(": ");
    // The last ": " ends the name, so "a: b: " gives "a: b". Without one, or with one at the very
    // start, the whole beginning is taken, so the name doesn't end up empty.
    std::string name = UITextBlock::EscapeTags(beginning.substr(0, colon == 0 ? std::string::npos : colon), true);
    // A width of 0 or less means no limit. The tag is put round the name after the escaping, which
    // would otherwise turn the tag itself into plain text.
    if (const std::int32_t width = MetaConstsManager::metaConsts->chatMaxPlayerNameWidth; width > 0)
        name = fmt::format("<!{}>{}</>", width, name);
    return fmt::format("{}: {}{}", name, replySeparator, text);
}

std::string FindTemplate(const MetaChatMessage& message)
{
    // An admin message has its title in string 0, its template in string 1 and the text of its
    // button in string 2. A join request has a fixed template.
    switch (message.msgType) {
    case CartelJoinRequest:
        return "TX_CARTELMESSAGE_JoinRequest_Message";
    case AdminChat:
        return message.Text(1);
    default:
        return message.Text(0);
    }
}

/// Any client can send a first string that is no key. It has markup only if our own people or the server have written it.
std::string FormatTemplate(const MetaChatMessage& message, TokenData& tokens)
{
    const std::string key = FindTemplate(message);
    const bool isOurs = message.IsZubMember() || message.msgType == AdminChat || message.IsRecruiting();
    if (!isOurs && !TextManager::GetHasMessage(key))
        return WritePlain(key);
    // String 0 is usually the key, so counting begins behind it: a token with number 0 means
    // strs[1], and one with number 2 means strs[3].
    return ChatMessageTokeniser::ExpandTokens(TextManager::Msg(key), 1, message.strs, tokens);
}

} // namespace

std::string JoinReply(const std::string& written, const std::string& beginning)
{
    // If the player has changed the beginning, the text goes out as an ordinary message. Otherwise
    // "Bob: hi" with the beginning "Bob: " becomes "Bob: ", the separator and "hi".
    if (beginning.empty() || !written.starts_with(beginning))
        return written;
    return beginning + replySeparator + written.substr(beginning.size());
}

std::pair<std::string, std::string> SplitReply(const std::string& message)
{
    const std::size_t end = message.find(replySeparator);
    if (end == std::string::npos)
        return {"", message};
    // Only the first separator counts and is dropped; a further one stays in the rest.
    return {message.substr(0, end), message.substr(end + 1)};
}

ChatMessageLook ChatMessageLook::Of(const MetaChatMessage& whole)
{
    constexpr Color none{0, 0, 0, 0};
    const MetaChatMessage message = Cut(whole);
    ChatMessageLook look;
    // Must be set before the text is formatted, because a colour token overwrites these only if it
    // can be read.
    look.tokens.textColour = look.tokens.panelColour = none;
    look.name = message.msgType == AdminChat ? TextManager::Msg(message.Text(0)) : message.SenderName();
    look.text = UIPalette::Expand(message.IsTyped() ? FormatTyped(message, look.tokens) : FormatTemplate(message, look.tokens));

    // The name is escaped here because it becomes part of a text with markup; look.name keeps it
    // as it is. The sender stays empty in this case, so the name isn't shown twice.
    if (message.IsFoundBoss() || look.tokens.type != TokenData::Type::Unknown)
        look.text = fmt::format("{} {}", UITextBlock::EscapeTags(look.name, true), look.text);
    else
        look.sender = DescribeSender(message, look.name);

    switch (message.msgType) {
    case CartelRecruit:
        look.positive = TextManager::Msg("TX_CHAT_Cartel_ViewPrompt");
        break;
    case SeekCartel:
        look.positive = TextManager::Msg("TX_CHAT_Cartel_InvitePrompt");
        break;
    case AdminChat:
        look.positive = message.Text(2).empty() ? "" : TextManager::Msg(message.Text(2));
        break;
    case CartelJoinRequest:
        look.positive = TextManager::Msg("TX_CARTELMESSAGE_JoinRequest_ButtonText_Accept");
        look.negative = TextManager::Msg("TX_CARTELMESSAGE_JoinRequest_ButtonText_Reject");
        break;
    default:
        break;
    }
    return look;
}

const UIColourContainerChatType& ChatMessageLook::GetColours(const UIColourContainerChat& scheme, const MetaChatMessage& message,
                                                             TokenData::Type type)
{
    // The first match wins: the type of the text comes before the sender's role, and the role
    // before the question whose message it is. A moderator thus sees his own messages in the
    // moderators' colours.
    if (type != TokenData::Type::Unknown)
        return type == TokenData::Type::Negative ? scheme.typeNegative : scheme.typePositive;
    if (message.msgType == AdminChat || message.IsZubMember())
        return scheme.typeAdmin;
    if (message.IsChatModerator())
        return scheme.typeModerator;
    if (message.IsZubHelper())
        return scheme.typeHelper;
    return message.SenderID() == ProfileManager::Instance()->GetAnalID() ? scheme.typeOwn : scheme.typeDefault;
}
