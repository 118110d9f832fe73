// ModalDialog_ContentDownload.h: offers to download content packs, and does it.
//
//     const bool isThere = co_await ModalDialog_ContentDownload::Ask({"island", "coast"});
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIDownloadBar;

/// The download ends with it. There is one at a time.
class ModalDialog_ContentDownload final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_ContentDownload)

public:
    struct Payload {
        std::vector<std::string> contentPacks;
        Callback<void()> onDismiss = {}; ///< called when it's gone because the player has closed it
    };
    static constexpr bool isSingle = true;
    /// Null if it can't be shown, or if there is one.
    static ModalDialog_ContentDownload* Show(std::vector<std::string> contentPacks, Callback<void()> onDismiss);
    using Answer = bool; ///< whether all is there
    static Task<bool> Ask(std::vector<std::string> contentPacks);

    static bool IsActive() { return GetInstance(); }
    /// The one that is shown, or null.
    static ModalDialog_ContentDownload* GetInstance();
    static void ForceRemove();

    void SetPrompt(const std::string& text);

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<XUIButtonHelper> buttonPositiveAction;
    Ref<XUIButtonHelper> buttonNegativeAction;
    Ref<XUIDownloadBar> downloadBar;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnPreHide() override;
    void OnAndroidBackButton() override;

private:
    void OnPositive();
    void Dismiss();
    Task<> UpdateContent();
    Task<> AskToStop();
};
