// ModalDialog_GetGoldPass.h: tells the player what the gold pass of the season would bring him.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class TimelineController;
class UIStackPanel;
class XUIPurchaseButton;

class ModalDialog_GetGoldPass final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_GetGoldPass)

public:
    struct Payload {
        bool isLarge = true;        ///< with the rewards that he has reached already
        bool showForRankUp = false; ///< first of all, he has reached another rank
        Callback<void()> onComplete = {};
    };
    static void Show(Payload payload);
    static bool IsOpen() { return FindOpen<ModalDialog_GetGoldPass>(); }
    static constexpr bool isSingle = true;

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockRank;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockSeasonRemain;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockGoldRewards;
    MARKED(SafeUIAttribute) Ref<UIStackPanel> uiStackPanelGoldRewards;
    Ref<XUIPurchaseButton> buttonGoldPass;
    Ref<UITextBlock> uiTextBlockOffers; ///< in place of the button, if it isn't for sale now
    // Only one of them shows. Each timeline has a range "Play".
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementGetNow;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementRankUp;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineGetNow;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineRankUp;
    Ref<SceneObject> prefabRewardPanel;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    Task<> FindOffer();
    void Buy();
    static Task<> Purchase(std::string offerID, Ref<ModalDialog_GetGoldPass> self);

    std::string offerID; ///< empty if it isn't for sale
    TaskHandle purchase;
};

/// How the season's road works.
void ShowChallengeInfo();
