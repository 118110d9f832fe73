/*
 * Lets the player write one private message to another and keeps the dialog open until the server
 * has taken it. Write first turns away a player who has opted out of private chat or is banned,
 * then opens the dialog with the other's ID and name as payload. WhenBound ties the return key and
 * the button to the same Send, and Populate sets the title and the empty field. Send starts
 * SendAsync, which sets answer and hides the dialog if the outcome is Done; otherwise it stays
 * open.
 */
#include "frontend/chat/ModalDialog_MessagePlayer.h"

#include "engine/World.h"
#include "flow/boot/GameFlowController.h"
#include "frontend/chat/ChatBan.h"
#include "frontend/chat/ChatMessageMenu.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/social/PlayerMenu.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

const PlayerMenuOption message(
    PlayerMenuOption::Place::Message, "TX_CHAT_PopupMenu_Message",
    [](const PlayerMenuSubject& who) {
        // The opt-out isn't tested here but in Write, so the option still shows and he is told why
        // he can't write.
        return who.player.Valid() && ProfileManager::Instance()->CanDirectPM() && !IsHiddenFromPlayer(ChatRoom::Kind::Private);
    },
    [](PlayerMenuSubject who) { World::StartTask(ModalDialog_MessagePlayer::Write(std::move(who.player), std::move(who.name))); });

} // namespace

Task<> ModalDialog_MessagePlayer::Write(MetaID player, std::string name)
{
    if (ProfileManager::Instance()->GetProfile().pmStatus == PrivateChatStatus::OptOut) {
        co_await ModalDialog_GenericConfirmation::Tell("TX_CHAT_PMOptedOut_Title", "TX_CHAT_PMOptedOut_Prompt",
                                                       "TX_CHAT_PMOptedOut_ButtonText");
        co_return;
    }
    if (!TellIfBannedFromChat())
        co_await Await<ModalDialog_MessagePlayer>(&UIPrefabContainer::prefabDialogMessagePlayer,
                                                  {.player = std::move(player), .name = std::move(name)},
                                                  {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_MessagePlayer::WhenBound()
{
    buttonStartMessage->onReturn = Bind<&ModalDialog_MessagePlayer::Send>(this);
    // The button follows the raw text, while Send tests what GetWrittenMessage makes of it.
    buttonStartMessage->onChange =
        Bind(this, [](ModalDialog_MessagePlayer& self) { self.buttonSend->EnableButton(!self.buttonStartMessage->GetText().empty()); });
    buttonSend->WhenClicked(Bind<&ModalDialog_MessagePlayer::Send>(this));
    buttonCancel->WhenClicked(Bind<&ModalDialog_MessagePlayer::HideI>(this));
}

void ModalDialog_MessagePlayer::Populate()
{
    uiTextBlockHeaderTitle->SetText(
        TextManager::Msg("TX_DIALOG_MessagePlayer_Title", {{"<NAME>", UITextBlock::EscapeTags(payload.name, true)}}));
    // Nothing is typed yet, so the button stays off until onChange finds some text.
    buttonSend->DisableButton();
    buttonStartMessage->Show({.placeholder = TextManager::Msg("TX_CHAT_EnterTextPrompt"),
                              .maxLength = GetMaxPrivateMessageLength(),
                              .maxWordLength = MetaConstsManager::metaConsts->languageTextEntryMaxWordLength});
}

void ModalDialog_MessagePlayer::Send()
{
    const std::string text = GetWrittenMessage(buttonStartMessage->GetText());
    // The return key and the button both end up here, so a second press while the first message is
    // under way must not send it again.
    if (!IsBusy() && !text.empty())
        StartRoutine(SendAsync(text));
}

Task<> ModalDialog_MessagePlayer::SendAsync(std::string text)
{
    GameFlowController::ResetInactivityTimeOut();
    buttonStartMessage->StopTyping();
    Outcome outcome = Outcome::Failed;
    {
        // The block ends the wait before TellIfDeclined can show anything.
        const UIHelper::ServerWaitScope wait;
        const auto request = SendRequest("PrivateChatDirectPM", {.s = WriteChatLine(text), .u = CardMessage::Ids{payload.player}});
        outcome = (co_await Replied(request)).outcome;
    }
    TellIfDeclined(outcome);
    answer = outcome == Outcome::Done;
    if (!answer)
        co_return;
    // Started but not awaited, so the dialog closes without waiting for the rooms.
    World::StartTask(ChatRooms::Instance()->RefreshPrivateRooms());
    HideI();
}

void ModalDialog_MessagePlayer::OnPreHide()
{
    buttonStartMessage->StopTyping();
    ModalDialogPrefabBase::OnPreHide();
}

#include "frontend/chat/ModalDialog_MessagePlayer.described.h"
