/*
 * Runs one content download at a time and draws how far it is. Download starts the session's
 * update, keeps it in running and then waits frame by frame, while EachFrame copies the progress
 * into the image and the text. Stop empties running and aborts the update, and the waiting
 * coroutine sees from the changed pointer that its download is no longer the current one.
 */
#include "ui/shell/XUIDownloadBar.h"

#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "content/ProgressData.h"
#include "core/Restart.h"
#include "engine/TypeName.h"
#include "flow/sessions/GameSession.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"

void XUIDownloadBar::WhenBound()
{
    Show(false);
}

void XUIDownloadBar::Show(bool isShown)
{
    using enum UIElement::VisibilityType;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(isShown ? Visible : Hidden);
    const GameAssetManager* content = isShown ? GameAssetManager::Instance() : nullptr;
    // While the bar is hidden content is null, so the text is hidden with it.
    const bool hasText = content && (tellsPercent || content->ProgressExperimentSize() || content->ProgressExperimentPct());
    uiTextBlockProgress->SetText("");
    uiTextBlockProgress->SetVisibility(hasText ? Visible : Hidden);
    uiBorderProgressBar->SetRow(hasText ? 3 : 1);
    uiImageProgressBar->SetFillAmount(0);
}

Task<bool> XUIDownloadBar::Download(std::shared_ptr<GameSession> session, std::vector<std::string> packs)
{
    // A second call gets false at once and leaves the download that runs alone.
    if (IsDownloading())
        co_return false;
    const auto progress = std::make_shared<ProgressData>();
    const auto download = session->UpdateSessionContent(packs, progress);
    if (!download)
        co_return true; // This build has all its content.
    // Both are set before onStarted is called, so that IsDownloading is true for whoever asks from
    // there. EachFrame relies on progressData whenever running is set.
    running = download;
    progressData = progress;
    Show(true);
    if (onStarted)
        onStarted();
    // An error ends the wait as soon as the update is over. A success goes on until the progress
    // is complete too, so that the bar isn't taken away before its end.
    while (running == download && (download->KeepWaiting() || !(download->Error() || progress->ProgressComplete()))) {
        if (*Restart::forced)
            Stop();
        co_await NextFrame{};
    }
    // It's compared with its own download, not with null, because another one may have been
    // started after a Stop.
    if (running != download)
        co_return false;
    // Emptied before onFailed is called, which therefore finds the bar hidden and free for a new
    // download.
    running = nullptr;
    Show(false);
    if (download->Error() && onFailed) {
        const std::exception_ptr error = download->Exception();
        onFailed(error ? TypeName(error) : "no exception"); // There is none if the player has declined it.
    }
    co_return !download->Error();
}

void XUIDownloadBar::Stop()
{
    // Emptied before Abort, so that a second Stop does nothing and this download no longer counts
    // as running.
    const auto stopped = std::exchange(running, nullptr);
    if (!stopped)
        return;
    stopped->Abort();
    // WhenDestroyed comes here too, and by then the image may be gone.
    if (uiImageProgressBar)
        Show(false);
}

void XUIDownloadBar::EachFrame()
{
    if (!IsDownloading())
        return;
    progressData->Update();
    const float progress = progressData->ProgressCurrent();
    uiImageProgressBar->SetFillAmount(progress);
    // The fraction is rounded to whole percents: 0.426 becomes 43.
    if (tellsPercent)
        uiTextBlockProgress->SetText(FormatNumberAsPercentage(std::lround(progress * 100)));
    else if (uiTextBlockProgress->GetVisibility() == UIElement::VisibilityType::Visible)
        uiTextBlockProgress->SetText(GameAssetManager::Instance()->ResolveProgressText(*progressData));
}

Task<bool> ShowDownloadCancelDialog()
{
    return ModalDialog_GenericConfirmation::Ask({.title = "TX_DLG_DownloadCancel_Title",
                                                 .prompts = {"TX_DLG_DownloadCancel_Body"},
                                                 .positivePrompt = "TX_DLG_DownloadCancel_Yes",
                                                 .negativePrompt = "TX_DLG_DownloadCancel_No",
                                                 .fader = DialogBasePayload::FaderType::Dark});
}

#include "ui/shell/XUIDownloadBar.described.h"
