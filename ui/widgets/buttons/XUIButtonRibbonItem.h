// XUIButtonRibbonItem.h: a button of an XUIButtonRibbon. The highlighted one is wider, rises above the others and shows its label.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIButton;
class UIControl;
class UIGrid;

class XUIButtonRibbonItem final : public Widget
{
    REFLECTED_OBJECT(XUIButtonRibbonItem)

public:
    void SetClickDelegate(int newUserData, Callback<void(int userData)> onClick);
    void InstallEventHandlers();
    void RemoveEventHandlers();

    /// It goes there with UpdateAnimation.
    void HighlightButton(bool highlightButton) { isHighlighted = highlightButton; }
    /// By that share of the way. Returns whether it changes.
    bool UpdateAnimation(float step);
    /// Of its column, in stars.
    float GetButtonStarWidth() const;

    /// Touches do nothing while it's disabled, but it can be highlighted.
    void EnableButton(bool enableButton = true);
    void DisableButton() { EnableButton(false); }
    bool IsEnabled() const { return isEnabled; }

    void SetActive(bool active) { GetSceneObject().SetActive(active); }
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    UIElement::VisibilityType GetVisibility() const { return GetUI().GetVisibility(); }
    void SetVisibility(UIElement::VisibilityType visibility) { GetUI().SetVisibility(visibility); }
    UIButton* GetUIButton() const { return uiButton; }

    Ref<UIButton> uiButton;
    Ref<UIGrid> uiGridLayout; ///< its second row has the label
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageTop;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageTopOutline;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderTop;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockBottom;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderBottom;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderShadowLeft;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderShadowRight;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageSeparator;
    MARKED(SafeUIAttribute) std::vector<Ref<UIBorder>> uiBorderOutlines;
    /// Lies behind the top while it's highlighted.
    MARKED(SafeUIAttribute) Ref<SceneObject> backgroundAnimation;

    void EachFrameLate() override;

protected:
    void WhenBound() override;

private:
    void OnRelease(UIControl& control);
    void OnHold(UIControl& control);
    void OnLeave(UIControl& control);
    void Press(bool pressed);

    int userData = 0;
    Callback<void(int userData)> onClickDelegate;
    bool isEnabled = true;
    bool isHighlighted = false;
    std::optional<float> height; ///< how far it is highlighted, from 0 to 1. Nothing until it's first shown
};
