/*
 * Shows a dialog with the remaining time while the profile's chat ban lasts, so that a caller can
 * stop when it gets true.
 */
#include "frontend/chat/ChatBan.h"

#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

bool TellIfBannedFromChat()
{
    const ServerTime::Span left = ProfileManager::Instance()->GetProfile().chatBanUntil.SpanToServer();
    if (left <= ServerTime::Span::zero())
        return false;
    // The time that is left decides, not the ban's whole length: if the minimum were 1000 days,
    // 1000 left would read as permanent and 999 wouldn't.
    const bool isForGood = left >= std::chrono::days(MetaConstsManager::metaConsts->chatLifetimeBanMinDays);
    const std::string prompt = isForGood ? "TX_CHAT_BanMessage_Prompt_Permanent" : "TX_CHAT_BanMessage_Prompt";
    // Rounding up makes the last half second read as 1 second instead of 0.
    ModalDialog_GenericConfirmation::ShowOneButtonPositive(
        {.title = "TX_CHAT_BanMessage_Title",
         .prompts = {TextManager::Msg(prompt, {{"<REMAINING>", FormatTimeLong(std::chrono::ceil<std::chrono::seconds>(left))}})},
         .positivePrompt = "TX_CHAT_BanMessage_ButtonText",
         .fader = DialogBasePayload::FaderType::Dark});
    return true;
}
