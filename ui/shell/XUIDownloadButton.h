// XUIDownloadButton.h: a button that first downloads what its screen needs.
//
//     buttonActionRight->onClick = Bind<&MenuMode_EventMission::Play>(this);
//     if (session->ContentUpdateRequired() && !co_await buttonActionRight->Download(session))
//         co_return; // The player has left the screen.
//     buttonActionRight->GetButton()->SetManagedText("TX_MISSIONINTRO_Button_Next");
//
// The player may want to leave the screen meanwhile. Its end ends the download, so it asks him before:
//
//     bool IsChangeAllowed(MenuModes nextMode) override { return elements.buttonActionRight->IsChangeAllowed(nextMode); }
//     Task<bool> TryCancelDownload() override { return elements.buttonActionRight->TryStop(); }
#pragma once

#include "core/MenuModes.h"
#include "engine/Callback.h"
#include "ui/shell/XUIDownloadBar.h"

class XUIButtonHelper;

/// Stands beside an XUIButtonHelper, whose touches are its own.
class XUIDownloadButton final : public Widget
{
    REFLECTED_OBJECT(XUIDownloadButton)

public:
    /// The label says that there is something to download, until the player has pressed the button and all is there. If that fails he can
    /// press it again. False if the screen ends before, or Stop is called.
    Task<bool> Download(std::shared_ptr<GameSession> session);
    bool IsDownloading() const { return downloadBar->IsDownloading(); }
    void Stop();
    /// Whether nothing is downloading, or the player gives it up.
    Task<bool> TryStop() { return TryStop(this); }
    /// False while something is: then he is asked, and goes there if he gives it up.
    bool IsChangeAllowed(MenuModes nextMode);

    XUIButtonHelper* GetButton() const { return button; }
    TRANSIENT Callback<void()> onClick; ///< not for the download

    Ref<XUIDownloadBar> downloadBar;

    void WhenDestroyed() override { Stop(); }

protected:
    void WhenBound() override;

private:
    void OnClick();
    void OnScreenEnded(MenuModes mode);
    static Task<bool> TryStop(Ref<XUIDownloadButton> self);
    static Task<> LeaveForMode(Ref<XUIDownloadButton> self, MenuModes nextMode);

    Ref<XUIButtonHelper> button;
    MenuModes screen = MenuModes::undefined;
    TaskSource<> stopped;               ///< of the latest download, also when all is there
    std::optional<TaskSource<>> answer; ///< while it waits for the player to press it
    TaskHandle leaving;                 ///< while he is asked
};
