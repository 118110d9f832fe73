// UIControl.h: the base of elements that can be touched.
#pragma once

#include "ui/framework/element/UISingleChildElement.h"

class UICollisionPlane;

/// Touches reach it through its root, which calls the operations below. Their positions are in scaled units from the control's upper
/// left corner, y downwards.
class UIControl : public UISingleChildElement
{
    REFLECTED_OBJECT(UIControl)

public:
    enum class StateType : std::int8_t {
        Normal,
        Disabled,
        Focus, ///< the last one touched in its panel
        Pressed
    };

    UIControl() : UISingleChildElement(true) {}

    CALLABLE int GetTabIndex() const { return tabIndex; }
    CALLABLE void SetTabIndex(int value) { Change(tabIndex, value, UIProperty::TabIndex); }
    StateType GetState() const { return state; }
    void SetState(StateType value) { state = value; }

    /// The touch went down on it.
    virtual void OnClick(Vector2 position);
    /// In each frame in which the touch is held.
    virtual void OnDrag(Vector2 /*position*/) {}
    /// The touch ended on it.
    virtual void OnRelease(Vector2 position);
    /// The touch ended elsewhere or was cancelled, or a scroll viewer took it over.
    virtual void OnLeave(Vector2 position);
    /// Whether a scroll viewer behind it may take the touch over.
    virtual bool CanRaycastThrough() const { return true; }

    /// Who touches the same place again means what was there before, if that has changed so few seconds ago: see UIRoot::ExpectTouch.
    /// Short enough for who hastens through several dialogs. What costs something asks for more.
    float reactionTime = usualReactionTime;
    static constexpr float usualReactionTime = 0.2f;

    void WhenEnabled() override;

protected:
    void RenderOverride() override;
    void RefreshChildren() override { RefreshChild(true); }

    int tabIndex = 0;

private:
    void TakeFocus();

    static const UIPropertyHandlers<UIControl> propertyHandlers;

    StateType state = StateType::Normal;
    Ref<UICollisionPlane> planeCollider;
};
