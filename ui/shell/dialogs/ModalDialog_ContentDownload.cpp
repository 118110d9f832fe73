/*
 * Leads the player through a download in one dialog, with answer as its state. The first press of
 * the positive button starts UpdateContent, which waits for the download bar and stores the
 * result; once answer is true, the same button closes the dialog. The other button and the back
 * key go through OnAndroidBackButton, which asks first while a download runs. All these ways out
 * meet in Dismiss, and OnPreHide stops the download.
 */
#include "ui/shell/dialogs/ModalDialog_ContentDownload.h"

#include "core/Restart.h"
#include "flow/menus/MenuController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIDownloadBar.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr auto prefab = &UIPrefabContainer::prefabDialogDownload;
constexpr DialogBasePayload options{.fader = DialogBasePayload::FaderType::Dark, .delayBeforePossibleClosing = 0.4f};

} // namespace

ModalDialog_ContentDownload* ModalDialog_ContentDownload::Show(std::vector<std::string> contentPacks, Callback<void()> onDismiss)
{
    return ModalDialogPrefabBase::Show<ModalDialog_ContentDownload>(prefab, {std::move(contentPacks), std::move(onDismiss)}, options);
}

Task<bool> ModalDialog_ContentDownload::Ask(std::vector<std::string> contentPacks)
{
    return Await<ModalDialog_ContentDownload>(prefab, {std::move(contentPacks)}, options);
}

ModalDialog_ContentDownload* ModalDialog_ContentDownload::GetInstance()
{
    return FindOpen<ModalDialog_ContentDownload>();
}

void ModalDialog_ContentDownload::ForceRemove()
{
    if (ModalDialog_ContentDownload* dialog = GetInstance())
        dialog->ForceRemoveI();
}

void ModalDialog_ContentDownload::WhenBound()
{
    buttonPositiveAction->WhenClicked(Bind<&ModalDialog_ContentDownload::OnPositive>(this));
    buttonNegativeAction->WhenClicked(Bind<&ModalDialog_ContentDownload::OnAndroidBackButton>(this));
}

void ModalDialog_ContentDownload::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg("TX_DIALOG_Download_Title"));
    SetPrompt(TextManager::Msg("TX_DIALOG_Download_PromptA"));
    buttonPositiveAction->SetManagedText("TX_GENERIC_OK");
    buttonNegativeAction->SetManagedText("TX_GENERIC_CANCEL");
}

void ModalDialog_ContentDownload::SetPrompt(const std::string& text)
{
    uiTextBlockPrompt->SetText(text);
}

void ModalDialog_ContentDownload::OnPositive()
{
    if (answer)
        Dismiss();
    else
        StartRoutine(UpdateContent());
}

Task<> ModalDialog_ContentDownload::UpdateContent()
{
    // Otherwise a second press would start another download, as answer is still false.
    buttonPositiveAction->DisableButton();
    SetPrompt(TextManager::Msg("TX_DIALOG_Download_PromptB"));
    const bool isThere = co_await downloadBar->Download(MenuController::CreateUISession("RegionNYC"), payload.contentPacks);
    if (*Restart::forced)
        Dismiss();
    // The dialog may have begun to close during the download, by Dismiss above or by the player.
    // Then answer and texts stay as they are.
    if (IsBusy())
        co_return;
    answer = isThere;
    SetPrompt(TextManager::Msg(isThere ? "TX_DIALOG_Download_PromptC" : "TX_DIALOG_Download_PromptD"));
    // After a success just the positive button is left, which now closes. After a failure it stays
    // disabled, and the negative one closes with answer false.
    buttonNegativeAction->SetActive(!isThere);
    buttonPositiveAction->EnableButton(isThere);
}

void ModalDialog_ContentDownload::OnAndroidBackButton()
{
    if (downloadBar->IsDownloading())
        StartRoutine(AskToStop());
    else
        Dismiss();
}

Task<> ModalDialog_ContentDownload::AskToStop()
{
    // Nothing here halts the download while the question is open. If it finishes meanwhile, a yes
    // still closes the dialog, with answer already true.
    if (co_await ShowDownloadCancelDialog())
        Dismiss();
}

void ModalDialog_ContentDownload::Dismiss()
{
    if (IsBusy())
        return;
    // Handed over here and not in Populate, so that a dialog removed by ForceRemove without a
    // Dismiss before doesn't call it.
    if (payload.onDismiss)
        SetOnClosedDelegate(payload.onDismiss);
    HideI();
}

void ModalDialog_ContentDownload::OnPreHide()
{
    // Stands here because HideI and ForceRemoveI both come through OnPreHide, so the bar may also
    // be idle.
    downloadBar->Stop();
    ModalDialogPrefabBase::OnPreHide();
}

#include "ui/shell/dialogs/ModalDialog_ContentDownload.described.h"
