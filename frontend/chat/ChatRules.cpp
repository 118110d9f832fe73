/*
 * Sets the limits and the form of chat texts on their way out and in. What the player types passes
 * through GetWrittenMessage() and then WriteChatLine(), while texts from others are only shortened
 * by CutForeignText(). Limits are read from the tuning at each call, and the player's role picks
 * between two of them, so they can change with the profile.
 */
#include "frontend/chat/ChatRules.h"

#include "engine/Utf8.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

bool MayWriteMore()
{
    const std::int32_t role = ProfileManager::Instance()->GetProfile().role;
    return role == 4730 || role == 5148 || role == 8514;
}

} // namespace

int GetMaxMessageLength()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return MayWriteMore() ? consts.chatMaxMessageLength_Zub : consts.chatMaxMessageLength;
}

int GetMaxPrivateMessageLength()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return MayWriteMore() ? consts.chatPMMaxMessageLength_Zub : consts.chatPMMaxMessageLength;
}

std::string GetWrittenMessage(std::string_view typed)
{
    constexpr std::string_view blanks = " \t\r\n";
    std::string text = BadWordChecker::Replace(typed);
    std::erase_if(text, [](char letter) { return letter == '\x1F' || letter == '\x12'; });
    // Trimming comes last, so that blanks next to a removed sign go too. From "  hi " begin is 2
    // and the last letter 3, so two letters stay.
    const std::size_t begin = text.find_first_not_of(blanks);
    return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(blanks) + 1 - begin);
}

std::string CutForeignText(std::string_view text)
{
    constexpr std::int32_t enough = 1000; // In code points: more than a row has room for.
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    std::size_t end = 0;
    // The larger limits count here whatever this player's own role is, since the sender may have
    // had them. Whole code points are skipped, so no letter is cut in two.
    for (std::int32_t left = std::max({enough, consts.chatMaxMessageLength_Zub, consts.chatPMMaxMessageLength_Zub});
         left > 0 && end < text.size(); --left)
        NextCodePoint(text, end);
    return std::string(text.substr(0, end));
}

CardMessage::Texts WriteChatLine(std::string_view text)
{
    return {MetaUTF8String::Encode("TX_CHATMESSAGE_Player"), MetaUTF8String::Encode(text)};
}

void TellIfDeclined(Outcome sending)
{
    if (sending == Outcome::Declined)
        ModalDialog_GenericConfirmation::ShowOneButtonNegative({.title = "TX_CHAT_NotSent_Title",
                                                                .prompts = {"TX_CHAT_NotSent_Prompt"},
                                                                .positivePrompt = "TX_GENERIC_OK",
                                                                .fader = DialogBasePayload::FaderType::Dark});
}

std::string FormatMessageAge(ServerTime time)
{
    // The span has no sign, so a time slightly ahead of the server's is "now" too. 59 seconds are
    // "now", 60 go to FormatTimeAgo().
    const ServerTime::Span ago = time.AbsSpanFromServer();
    return ago < std::chrono::minutes(1) ? TextManager::Msg("TX_CHAT_Now") : FormatTimeAgo(ago);
}
