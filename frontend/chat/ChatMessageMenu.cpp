/*
 * Lists what the player can do about a chat message and carries out his choice.
 * ListChatMessageMenu starts from the general player menu and appends further options under their
 * conditions. Each appended action holds copies of what it needs, since it runs only when the
 * player chooses. Muting and reporting are tasks that wait for dialogs, and a report also waits
 * for the server's reply. IsHiddenFromPlayer and CanReplyTo hold the rules about answering.
 */
#include "frontend/chat/ChatMessageMenu.h"

#include "core/EnumHelper.h"
#include "engine/World.h"
#include "engine/platform/Clipboard.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/chat/ChatMutes.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/StaffActions.h"
#include "frontend/social/PlayerMenu.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/BlackSpotMask.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

using Option = ModalDialog_PopupMenu::Option;

namespace
{

void Append(const std::string& text)
{
    const std::string old = Clipboard::GetText();
    // The line break is added only behind existing text, so the first piece doesn't begin with an
    // empty line.
    Clipboard::SetText(old.empty() ? text : old + "\r\n" + text);
}

// ---- Reports

/// So many each day. A time in the future is that of a player who has reported too much.
bool HasReportsLeft()
{
    // Without a card or any time stamps, nothing counts against the player.
    const SharedCard card = ProfileManager::Instance()->FindCard("miscChatAbuse");
    if (!card || card->timeStamps.empty())
        return true;
    // Comes before the counting, because a single time in the future blocks reports whatever the
    // quota is.
    if (std::ranges::any_of(card->timeStamps, &ServerTime::IsInTheFuture))
        return false;
    // Both sides are reduced to their day, taken from the server's time. With a quota of 5, five
    // stamps from today end the reports, as 5 is not below 5, while those of yesterday no longer
    // count.
    const DateTime today = QuantiseToDay(ServerClock::GetServerTime());
    return std::ranges::count_if(card->timeStamps, [&](const ServerTime& each) { return QuantiseToDay(each.Time()) == today; }) <
           MetaConstsManager::metaConsts->chatAbuseDailyQuota;
}

/// Only what players have typed, and not by those who can ban them.
bool CanReport(const MetaChatMessage& message)
{
    // The quota is checked last, so the time stamps are gone through only if all the other
    // conditions hold.
    return MetaConstsManager::metaConsts->chatAbuseReportEnabled && !ProfileManager::CheckPermit(MetaUserPermitIndex::ChatBan) &&
           !ProfileManager::CheckPermit(MetaUserPermitIndex::ProfileBan) && message.IsTyped() && !message.IsZubMember() && HasReportsLeft();
}

// The subject is taken by value because the task is suspended during dialogs and the request; what
// a reference points to could be gone by then.
Task<> Report(ChatMessageSubject subject)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // With this setting off, the question is skipped and the categories come at once.
    if (consts.chatAbuseCheckConfirm &&
        !co_await ModalDialog_GenericConfirmation::Ask(
            {.title = "TX_CHAT_ReportAbuseConfirm_Title",
             .prompts = {"TX_CHAT_ReportAbuseConfirm_Prompt"},
             .playerTexts = {{"<USERNAME>", subject.name}, {"<MSG>", CutForeignText(subject.message.Text(1))}},
             .positivePrompt = "TX_GENERIC_CONTINUE",
             .negativePrompt = "TX_GENERIC_NO",
             .fader = DialogBasePayload::FaderType::Dark}))
        co_return;
    std::vector<Option> categories;
    // Only the number of the choice is sent, not the name of the category, so the options must
    // keep the order of the setting and none may be left out.
    for (const std::string& category : consts.chatAbuseCategories)
        categories.push_back({.text = TextManager::Msg("TX_CHAT_PopupMenu_Abuse" + category)});
    const auto chosen = co_await ModalDialog_PopupMenu::Choose({.uiFocus = subject.row,
                                                                .optionList = std::move(categories),
                                                                .footer = TextManager::Msg("TX_CHAT_PopupMenu_ChooseAbuseCategory"),
                                                                .layout = ModalDialog_PopupMenu::Layout::RightItem,
                                                                .uiFadeAround = subject.row,
                                                                .fadeAroundTopStrip = true});
    if (!chosen)
        co_return;
    // Kept in an optional so that the waiting can end before the function does: reset must come
    // before the dialog below, which the player has to answer.
    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    const Reply reply = co_await Replied(subject.room->Report(subject.message, static_cast<std::int32_t>(*chosen)));
    wait.reset();
    // A failed request ends here without a dialog of its own. Any other outcome but Done counts as
    // a refusal.
    if (reply.outcome == Outcome::Failed)
        co_return;
    // The error text becomes part of a key: "Quota" would give "TX_CHAT_ReportAbuseQuota_Prompt".
    // If there is no such text, the general one is shown.
    const std::string reason = fmt::format("TX_CHAT_ReportAbuse{}_Prompt", reply.errorText);
    const bool isDone = reply.outcome == Outcome::Done;
    co_await ModalDialog_GenericConfirmation::Tell(isDone ? "TX_CHAT_ReportAbuseSuccess_Title" : "TX_CHAT_ReportAbuseFail_Title",
                                                   isDone                               ? "TX_CHAT_ReportAbuseSuccess_Prompt"
                                                   : TextManager::GetHasMessage(reason) ? reason
                                                                                        : "TX_CHAT_ReportAbuseFail_Prompt");
}

// Nothing is muted unless the player agrees. The name is a copy, since the task goes on after the
// menu's action has returned.
Task<> Mute(MetaID player, std::string name)
{
    if (co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_CHAT_Mute_Title",
                                                       .prompts = {"TX_CHAT_Mute_Prompt"},
                                                       .positivePrompt = "TX_CHAT_Mute_ButtonText",
                                                       .negativePrompt = "TX_GENERIC_CANCEL",
                                                       .fader = DialogBasePayload::FaderType::Dark}))
        co_await AddMute(player, name);
}

void OpenStaffMenu(const ChatMessageSubject& subject)
{
    // Checked again because time has passed since the menu was made, and the row is dereferenced
    // below. The staff options are also listed anew, as they are at this moment.
    if (!subject.row)
        return;
    ModalDialog_PopupMenu::Show({.uiFocus = subject.row,
                                 .title = TextManager::Msg("TX_CHAT_PopupMenu_AdminMenu"),
                                 .optionList = ListStaffMenu(subject.room, subject.message, *subject.row),
                                 .layout = ModalDialog_PopupMenu::Layout::RightItem});
}

} // namespace

bool IsHiddenFromPlayer(ChatRoom::Kind kind)
{
    // Every kind other than Global and Cartel falls under the private bit.
    const std::int32_t bit = kind == ChatRoom::Kind::Global   ? bsMaskChatGlobal
                             : kind == ChatRoom::Kind::Cartel ? bsMaskChatCartel
                                                              : bsMaskChatPrivate;
    // Both are needed, the flag in the profile and the bit in the mask, so a mask of 0 hides
    // nothing from anybody.
    return ProfileManager::Instance()->GetProfile().specere && (MetaConstsManager::metaConsts->uiBlackSpotMask & bit);
}

bool CanReplyTo(const ChatRoom& room, const MetaChatMessage& message)
{
    // What the game has written and what recruits for a cartel isn't talk, so there is nobody to
    // answer.
    const bool isTalk = message.msgType != MetaChatType::AdminChat && !message.IsRecruiting();
    return isTalk && message.SenderID() != ProfileManager::Instance()->GetAnalID() && !IsHiddenFromPlayer(room.GetKind());
}

std::vector<Option> ListChatMessageMenu(const ChatMessageSubject& subject)
{
    const MetaChatMessage& message = subject.message;
    if (message.msgType == MetaChatType::AdminChat)
        return {};
    const bool isOwn = message.SenderID() == ProfileManager::Instance()->GetAnalID();
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel(); // Made-up members write only there.
    // Null if no cartel is cached or the sender isn't in it; he then counts as not made up.
    const MetaCartelMember* member = cartel ? cartel->FindMember(message.SenderID()) : nullptr;
    std::vector<Option> options = ListPlayerMenu({.player = message.SenderID(),
                                                  .cartel = message.cartelID,
                                                  .name = subject.name,
                                                  .role = message.RoleCode(),
                                                  .isMadeUp = member && member->isMadeUp,
                                                  .canBeHimself = true,
                                                  .canBeInvitedToCartel = message.msgType == MetaChatType::NewGlobal});
    // Options appear in the order of these calls, behind those of the player menu.
    const auto add = [&](const char* text, auto action) {
        options.push_back({.text = TextManager::Msg(text), .action = Bind(std::move(action))});
    };
    // Muting is offered only for messages of this one kind, and not for the player's own.
    if (!isOwn && GetIsMuteSystemEnabled() && message.msgType == MetaChatType::NewGlobal)
        add("TX_CHAT_PopupMenu_MutePlayer", [player = message.SenderID(), name = subject.name] { World::StartTask(Mute(player, name)); });
    if (!message.IsRecruiting()) {
        add("TX_CHAT_PopupMenu_CopyToClipboard", [text = subject.shownText] { Clipboard::SetText(text); });
        add("TX_CHAT_PopupMenu_AppendToClipboard", [text = subject.shownText] { Append(text); });
    }
    if (!isOwn && CanReport(message))
        add("TX_CHAT_PopupMenu_ReportAbuse", [subject] { World::StartTask(Report(subject)); });
    // The staff options are listed here only to see whether there are any, so that the entry never
    // leads to an empty menu. ListStaffMenu needs a row, so that is checked first.
    if (subject.row && !ListStaffMenu(subject.room, message, *subject.row).empty())
        add("TX_CHAT_PopupMenu_AdminMenu", [subject] { OpenStaffMenu(subject); });
    return options;
}
