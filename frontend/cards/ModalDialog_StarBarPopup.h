// ModalDialog_StarBarPopup.h: tells what a reward of a star bar is, and what it takes, or lets the player collect it.
#pragma once

#include "cards/StarBarManager.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIBorder;
class UIImage;
class XUIImageSourceHelper;
class XUIMiniCard;

/// There is one at a time: the next reward takes the place of the one before.
class ModalDialog_StarBarPopup final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_StarBarPopup)

public:
    struct Payload {
        Ref<UIElement> uiFocus = {};     ///< at which it points
        std::string criteriaImage = {};  ///< a sprite or a picture of the server, of what has to be collected; may be empty
        std::string criteriaPrefix = {}; ///< before the amount
        bool showCriteriaBorder = false;
        StarBarManager::RegionRewardInfo rewardInfo = {};
        bool canCollect = false;
        Callback<void()> onClick = {};                    ///< he wants it; called when this has gone
        Ref<UIElement> uiElementPromoteToForeground = {}; ///< stands before what is dimmed meanwhile; may be null
        bool useHighestLayer = false;                     ///< above all other dialogs
        Callback<void()> onDismiss = {};                  ///< he has closed it
    };
    static void Show(const Payload& payload);
    static bool GetIsActive() { return FindOpen<ModalDialog_StarBarPopup>() != nullptr; }
    /// Without telling anybody. Returns where the picture of the reward was: see UIUtility::CalculateRenderRect2. Empty if none was open.
    static Rect Close();

    Ref<UIElement> uiCanvasItem; ///< all of it
    Ref<XUIButtonHelper> buttonAction;
    Ref<UIElement> uiElementPrompt;
    Ref<XUIImageSourceHelper> uiImagePrompt;
    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UIImage> uiImageReward;
    Ref<XUIMiniCard> miniCardUI; ///< in place of the image, if the reward is a card
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementTabBelow;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return payload.useHighestLayer ? Layers::ZubUI_ConfirmationOverlay : Layers::ZubUI_Overlay; }
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnPreHide() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowPrompt();
    void ShowReward();
    void ShowSprite(std::string_view sprite);
    void OnClickAction();
    void OnClickPreview();

    bool isPlaced = false;
    bool isLeaving = false;
    /// How the promoted element was before.
    struct Promoted {
        Ref<UIElement> element;
        int zIndex;
        int layer;
    };
    std::optional<Promoted> promoted;
};
