// XUIInGameControl.h: lets a control of the HUD be placed, sized and faded: see ControlLayoutManager.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/framework/motion/XUIAlphaState.h"

class UIButton;

class XUIInGameControl final : public Widget
{
    REFLECTED_OBJECT(XUIInGameControl)

public:
    std::string layoutID;                   ///< such as "FIRE"; several controls may share one
    bool isMasterControlForLayoutID = true; ///< of these, the first such one says how all are stored
    bool canAlpha = true;
    bool canScale = false;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElement;   ///< what is moved; its own, if the template names none
    MARKED(SafeUIAttribute) Ref<UIButton> uiButtonDrag; ///< by which the player moves it, where he may

    /// What players call it.
    std::string GetDescription() const;

    /// In layout units, from where it usually is.
    Vector2 GetOffset() const { return uiElement->GetOffset(); }
    void SetOffset(Vector2 offset) { uiElement->SetOffset(offset); }
    float GetScale() const { return uiElement->GetScale().x; }
    /// Nothing unless it may change.
    void SetScale(float scale);
    float GetAlpha() const { return alphaScaler; }
    /// By which that of each of its parts is multiplied. Nothing unless it may change.
    void SetAlpha(float alpha);
    /// For what came below it since: it fades with the rest.
    void RebakeAlpha();

protected:
    void WhenBound() override;

private:
    float alphaScaler = 1;
    std::optional<XUIAlphaState> alphaState;
};
