/*
 * Shows the rules of an event in a dialog and, if a session came with it, downloads that session's
 * content meanwhile. Both ways in use the same prefab and options, and payload.session alone
 * decides on the button's text and on whether OnShowComplete starts the download. The answer
 * starts as false and is set only after a successful download, so closing the dialog earlier
 * leaves it false.
 */
#include "frontend/events/map/ModalDialog_EventPinInfo.h"

#include "frontend/events/EventPhase.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr auto prefab = &UIPrefabContainer::prefabDialogEventPinInfo;
constexpr DialogBasePayload options{.fader = DialogBasePayload::FaderType::Dark};

} // namespace

Task<> ModalDialog_EventPinInfo::ShowRules(LiveEvent event)
{
    co_await Await<ModalDialog_EventPinInfo>(prefab, {std::move(event)}, options);
}

Task<bool> ModalDialog_EventPinInfo::Download(LiveEvent event, std::shared_ptr<GameSession> session)
{
    return Await<ModalDialog_EventPinInfo>(prefab, {std::move(event), std::move(session)}, options);
}

void ModalDialog_EventPinInfo::WhenBound()
{
    buttonDownload->onClick = Bind<&ModalDialog_EventPinInfo::HideI>(this);
}

void ModalDialog_EventPinInfo::Populate()
{
    const EventItem::Rules rules = payload.event->GetRules();
    SafeUI::SetText(uiTextBlockHeaderTitle, rules.title);
    const bool isAhead = GetPhase(*payload.event).state == EventItem::ActiveState::Preview;
    // Before the start the countdown follows the rules after a blank line. It is written once here
    // and doesn't run on.
    uiTextBlockPrompt->SetText(UIPalette::Expand(rules.body) + (isAhead ? "\n\n" + GetCountdownText(*payload.event) : ""));
    buttonDownload->GetButton()->SetManagedText(payload.session ? "TX_GENERIC_DOWNLOAD" : "TX_GENERIC_OK");
}

void ModalDialog_EventPinInfo::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    if (payload.session)
        StartRoutine(DownloadAndClose());
}

/// If it fails he can try again.
Task<> ModalDialog_EventPinInfo::DownloadAndClose()
{
    if (!co_await buttonDownload->Download(payload.session) || IsBusy())
        co_return;
    // Set before hiding, so that the answer is in place when the dialog closes.
    answer = true;
    HideI();
}

void ModalDialog_EventPinInfo::OnAndroidBackButton()
{
    // While a download runs, going back asks first; otherwise the dialog closes at once.
    if (buttonDownload->IsDownloading())
        StartRoutine(AskToStop());
    else
        HideI();
}

Task<> ModalDialog_EventPinInfo::AskToStop()
{
    // Nothing is stopped here, as OnPreHide does that; if he declines, the dialog stays as it is.
    if (co_await ShowDownloadCancelDialog())
        HideI();
}

void ModalDialog_EventPinInfo::OnPreHide()
{
    buttonDownload->Stop();
    ModalDialogPrefabBase::OnPreHide();
}

#include "frontend/events/map/ModalDialog_EventPinInfo.described.h"
