/*
 * Lets the player change his name, for a price if the tuning data has one. A click on either
 * button starts a routine that checks the name, asks for confirmation, sends the request and shows
 * the result. An invalid name, a refusal to confirm or a failed request ends the routine but
 * leaves the dialog open for another try. Any other reply stores the answer and closes it. A
 * separate entry point looks at the cooldown first.
 */
#include "ui/shell/dialogs/ModalDialog_RenamePlayer.h"

#include "analytics/AnalyticsDataManager.h"
#include "player/AccountRequests.h"
#include "player/PlayerNames.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/PlayerNaming.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

constexpr auto prefab = &UIPrefabContainer::prefabDialogRenamePlayer;
constexpr DialogBasePayload options{.fader = DialogBasePayload::FaderType::Dark};

} // namespace

ModalDialog_RenamePlayer* ModalDialog_RenamePlayer::Show(Callback<void()> onProfileRenamed)
{
    return ModalDialogPrefabBase::Show<ModalDialog_RenamePlayer>(prefab, {std::move(onProfileRenamed)}, options);
}

void ModalDialog_RenamePlayer::ShowIfAllowed(Callback<void()> onProfileRenamed)
{
    // The time left until the next renaming is allowed; zero or less means now.
    const ServerTime::Span left = ProfileManager::Instance()->GetProfile().renameCool.SpanToServer();
    if (left <= ServerTime::Span::zero()) {
        Show(std::move(onProfileRenamed));
        return;
    }
    // In this case the callback is dropped: the player only reads how long he has to wait.
    ModalDialog_GenericConfirmation::ShowOneButtonPositive(
        {.title = "TX_DIALOG_RenamePlayer_Cooldown_Title",
         .prompts = {TextManager::Msg("TX_DIALOG_RenamePlayer_Cooldown_Message", {{"<VALUE>", FormatTimeShort(left)}})},
         .positivePrompt = "TX_DIALOG_RenamePlayer_Cooldown_ButtonText",
         .fader = DialogBasePayload::FaderType::Dark});
}

Task<bool> ModalDialog_RenamePlayer::Ask()
{
    // The payload has no callback, as the caller gets the result from the task.
    return Await<ModalDialog_RenamePlayer>(prefab, {}, options);
}

void ModalDialog_RenamePlayer::WhenBound()
{
    buttonAction->WhenClicked(Bind<&ModalDialog_RenamePlayer::OnClickAction>(this));
    buttonPurchase->onClick = Bind<&ModalDialog_RenamePlayer::OnClickAction>(this);
    buttonCancel->WhenClicked(Bind<&ModalDialog_RenamePlayer::HideI>(this));
}

void ModalDialog_RenamePlayer::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg("TX_DIALOG_RenamePlayer_Title"));
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Only the first entry counts. An empty list means that renaming is free, which selects the
    // plain button below.
    const std::string cost = consts.renameCost.empty() ? "" : consts.renameCost.front();
    buttonAction->SetActive(cost.empty());
    buttonPurchase->GetSceneObject().SetActive(!cost.empty());
    buttonPurchase->Show({.cost = cost});
    // Who can't pay still sees the price, but the button is disabled.
    buttonPurchase->Enable(XUIPurchaseButton::CanAfford(cost));
    buttonEditText->Show(GetPlayerNameOptions());
}

void ModalDialog_RenamePlayer::OnPreHide()
{
    buttonEditText->StopTyping();
    ModalDialogPrefabBase::OnPreHide();
}

void ModalDialog_RenamePlayer::OnClickAction()
{
    if (!IsBusy())
        StartRoutine(RenameProfile());
}

Task<> ModalDialog_RenamePlayer::RenameProfile()
{
    using Confirmation = ModalDialog_GenericConfirmation;
    // Copied once, so that the name that was checked is also the one confirmed and sent.
    const std::string newName = buttonEditText->GetText();
    if (!ValidatePlayerName(newName)) {
        co_await Confirmation::Tell("TX_STORY_InvalidNameTitle", "TX_STORY_InvalidNameDesc");
        co_return;
    }
    // The name goes into playerTexts and not into the prompt, so that it is shown as it was typed.
    if (!co_await Confirmation::Ask({.title = "TX_DIALOG_RenamePlayer_Title",
                                     .prompts = {"TX_DIALOG_RenamePlayer_Confirmation_Message"},
                                     .playerTexts = {{"<VALUE>", newName}},
                                     .positivePrompt = "TX_GENERIC_OK",
                                     .negativePrompt = "TX_GENERIC_CANCEL",
                                     .fader = DialogBasePayload::FaderType::Dark}))
        co_return;

    constexpr float usualDelay = -1;
    // Optional so that the wait can be ended before the routine is over. If the routine is
    // destroyed while the request runs, its destructor still ends the wait.
    std::optional<UIHelper::ServerWaitScope> wait(usualDelay);
    // Has to be taken before the request: the amounts spent that are logged below are measured
    // against it.
    const auto before = PurchasePreCommodities::PrepareForPurchase();
    const Outcome outcome = (co_await Replied(RequestProfileRenameCost(newName))).outcome;
    // Otherwise the wait would last through the message dialogs that follow.
    wait.reset();
    if (outcome == Outcome::Failed)
        co_return; // The player has been told.
    if (outcome == Outcome::Done) {
        // Logged only for a renaming that was carried out, so a refused one doesn't count as
        // spending.
        AnalyticsDataManager::Instance()->LogCurrencySpent(
            {.purchase = "profileRenameCost", .currencyUsed = before.GetPurchaseDeltas(), .quantityPurchased = 1});
        co_await Confirmation::Tell("TX_DIALOG_RenamePlayer_Success_Title", "TX_DIALOG_RenamePlayer_Success_Message",
                                    "TX_DIALOG_RenamePlayer_Success_ButtonText");
    } else {
        co_await Confirmation::Tell("TX_DIALOG_RenamePlayer_Fail_Title", "TX_DIALOG_RenamePlayer_Fail_Message");
    }
    // Set before HideI, as is the delegate, so that both are in place when the dialog closes.
    // Failed never gets here, so false means that the request was answered but not carried out.
    answer = outcome == Outcome::Done;
    SetOnClosedDelegate(payload.onProfileRenamed);
    HideI();
}

#include "ui/shell/dialogs/ModalDialog_RenamePlayer.described.h"
