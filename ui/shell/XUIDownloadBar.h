// XUIDownloadBar.h: shows how far a download of content is, and does it. It's hidden otherwise.
//
//     if (co_await downloadBar->Download(session, session->SessionContentPacks()))
//         ...
//
// sample/templates/widgets/DownloadBar.json is what it looks like.
#pragma once

#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"

class ContentApplySession;
class GameSession;
class ProgressData;
class UIElement;
class UIImage;
class UITextBlock;

/// On an element. A download ends with it.
class XUIDownloadBar final : public Widget
{
    REFLECTED_OBJECT(XUIDownloadBar)

public:
    /// Ends when the player has seen the bar reach its end. False if it failed or was stopped, of which he is told where that is due. There
    /// is one at a time.
    Task<bool> Download(std::shared_ptr<GameSession> session, std::vector<std::string> packs);
    bool IsDownloading() const { return running != nullptr; }
    void Stop();

    TRANSIENT Callback<void()> onStarted;
    TRANSIENT Callback<void(const std::string& kindOfError)> onFailed;

    bool tellsPercent = false;            ///< to everybody
    Ref<UITextBlock> uiTextBlockProgress; ///< otherwise only some players see it
    Ref<UIElement> uiBorderProgressBar;   ///< in a grid: its place depends on whether the text shows
    Ref<UIImage> uiImageProgressBar;

    void EachFrame() override;
    void WhenDestroyed() override { Stop(); }

protected:
    void WhenBound() override;

private:
    void Show(bool isShown);

    std::shared_ptr<ContentApplySession> running;
    std::shared_ptr<ProgressData> progressData;
};

/// Asks whether the player wants to stop a download, as when he leaves the screen that it belongs to.
Task<bool> ShowDownloadCancelDialog();
