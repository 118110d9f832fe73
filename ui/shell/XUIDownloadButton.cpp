/*
 * Turns a button into a loop of press, download and, after a failure, another press, until the
 * content is there or somebody calls Stop. Two task sources steer it: answer wakes the coroutine,
 * and stopped tells it that its turn is over. The end of the screen, the button's destruction and
 * a newer Download all go through Stop.
 */
#include "ui/shell/XUIDownloadButton.h"

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIDownloadButton::WhenBound()
{
    button = &GetSceneObject().RequireComponent<XUIButtonHelper>();
    button->WhenClicked(Bind<&XUIDownloadButton::OnClick>(this));
}

void XUIDownloadButton::OnClick()
{
    // While Download waits, a press only wakes it. Otherwise it goes to onClick, except during a
    // download, when it's ignored. The answer is emptied before it's set, so it can't be set
    // twice.
    if (answer)
        std::exchange(answer, {})->Set();
    else if (const Callback<void()> action = IsDownloading() ? Callback<void()>() : onClick)
        action();
}

Task<bool> XUIDownloadButton::Download(std::shared_ptr<GameSession> session)
{
    // Ends an earlier Download that still waits, or two would share this button.
    Stop();
    // The coroutine keeps this turn's source for itself, as the next Download puts a new one into
    // the member.
    const TaskSource<> thisTime = stopped = {};
    screen = MenuController::GetMode();
    MenuController::screenEnded->Add(Bind<&XUIDownloadButton::OnScreenEnded>(this));
    button->SetManagedText("TX_GENERIC_DOWNLOAD");
    while (!thisTime.IsDone()) {
        // Stop wakes this as well as a press does, hence the test that follows.
        co_await answer.emplace();
        if (thisTime.IsDone())
            break;
        button->ShowText(false);
        const bool isThere = co_await downloadBar->Download(session, session->SessionContentPacks());
        if (thisTime.IsDone())
            break;
        button->ShowText(true);
        // Stop is also the way out after a success: it takes the listener off and marks the turn
        // as done.
        if (isThere) {
            Stop();
            co_return true;
        }
        co_await ModalDialog_GenericConfirmation::Tell("TX_DIALOG_Download_Title", "TX_DIALOG_Download_PromptD");
    }
    co_return false;
}

void XUIDownloadButton::Stop()
{
    if (stopped.IsDone())
        return;
    // Set before the answer, because the coroutine that the answer wakes looks at this to tell a
    // Stop from a press.
    stopped.Set();
    MenuController::screenEnded->Remove(Bind<&XUIDownloadButton::OnScreenEnded>(this));
    if (answer)
        std::exchange(answer, {})->Set();
    // The bar and the button may be gone already when this is called from WhenDestroyed.
    if (downloadBar)
        downloadBar->Stop();
    if (button)
        button->ShowText(true);
}

Task<bool> XUIDownloadButton::TryStop(Ref<XUIDownloadButton> self)
{
    if (!self->IsDownloading())
        co_return true;
    if (!co_await ShowDownloadCancelDialog())
        co_return false;
    self->Stop();
    co_return true;
}

bool XUIDownloadButton::IsChangeAllowed(MenuModes nextMode)
{
    if (!IsDownloading())
        return true;
    // While he is being asked, further attempts don't ask again, and the mode of the first one
    // counts.
    if (!leaving.IsRunning())
        leaving = World::StartTask(LeaveForMode(this, nextMode));
    return false;
}

Task<> XUIDownloadButton::LeaveForMode(Ref<XUIDownloadButton> self, MenuModes nextMode)
{
    if (co_await TryStop(self) && nextMode != MenuModes::inGame) // What he wanted to play has been forgotten.
        MenuController::TransitionToRefusedMode(nextMode);
}

void XUIDownloadButton::OnScreenEnded(MenuModes mode)
{
    // The ends of other screens are reported here too and don't concern this download.
    if (mode == screen)
        Stop();
}

#include "ui/shell/XUIDownloadButton.described.h"
