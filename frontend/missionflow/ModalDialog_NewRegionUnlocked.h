// ModalDialog_NewRegionUnlocked.h: tells the player that a region of the campaign is open to him.
//
//     co_await ModalDialog_NewRegionUnlocked::Tell(1);
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIImage;

class ModalDialog_NewRegionUnlocked final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_NewRegionUnlocked)

public:
    struct Payload {
        std::int64_t regionIndex = 0; ///< among MissionManager::RegionIDs
    };
    struct Answer {
    };
    /// The action is called when it begins to go.
    static void Show(std::int64_t regionIndex, Callback<void()> actionContinue);
    /// Ends when it's gone.
    static Task<> Tell(std::int64_t regionIndex);

    Ref<UIImage> uiImageLocation;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockInfo1;
    Ref<UITextBlock> uiTextBlockInfo2;
    Ref<XUIButtonHelper> buttonContinue;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    XUIImageLoader imageLocationLoader;
};
