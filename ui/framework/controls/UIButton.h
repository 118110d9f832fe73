// UIButton.h: the control that screens and widgets listen to.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/controls/UIControl.h"

class UIButton final : public UIControl
{
    REFLECTED_OBJECT(UIButton)

public:
    using TouchListeners = Event<void(UIControl& button)>;

    TRANSIENT TouchListeners onClickEvent;         ///< the touch went down on it: too early for "Buy"
    TRANSIENT TouchListeners onReleaseEvent;       ///< it ended there: what a button does belongs here
    TRANSIENT TouchListeners onLeaveEvent;         ///< it ended elsewhere
    TRANSIENT TouchListeners onLongClickEvent;     ///< once, when it has been held for longer than longClickTime
    TRANSIENT TouchListeners onPressureTouchEvent; ///< once, when it's pressed hard. Then neither release nor leave follows.

    float longClickTime = 1;   ///< in seconds
    std::int32_t UserData = 0; ///< whatever its owner wants to know again

    /// Whether its border shows another sprite while it's pressed: that of the same name with " down" behind it.
    CALLABLE bool GetUpdateBorder() const { return updateBorder; }
    CALLABLE void SetUpdateBorder(bool value) { Change(updateBorder, value, UIProperty::UpdateBorder); }
    /// Whether it ignores touches.
    CALLABLE bool GetDisabled() const { return disabled; }
    CALLABLE void SetDisabled(bool value) { Change(disabled, value, UIProperty::Disabled); }
    /// Whether it takes them all the same: it then only looks disabled.
    CALLABLE bool GetOperateDisabled() const { return operateDisabled; }
    CALLABLE void SetOperateDisabled(bool value) { Change(operateDisabled, value, UIProperty::OperateDisabled); }

    void UpdateDisplayState(bool pressed);
    /// As if a touch had ended on it.
    void ForceReleaseEvent();
    /// Whether the only finger on the screen presses hard.
    static bool GetHasPressureTouch();

    void OnClick(Vector2 position) override;
    void OnDrag(Vector2 position) override;
    void OnRelease(Vector2 position) override;
    void OnLeave(Vector2 position) override;
    /// Forgets all listeners.
    void ResetAllEvents() override;
    void WhenEnabled() override;

protected:
    bool updateBorder = false;
    bool disabled = false;
    bool operateDisabled = false;

private:
    bool IgnoresTouches() const { return disabled && !operateDisabled; }
    /// Returns whether the listeners are to hear of it.
    bool EndTouch();
    /// Sees to it that each touch ends.
    Task<> WatchTouch();
    void LetGo() override { ResetAllEvents(); }

    float longClickTimer = -1; ///< seconds since the touch went down; -1 if nothing more can come of it
    bool isPressed = false;    ///< it heard of the beginning of a touch, and not yet of its end
    bool inPressureTouch = false;
    TaskHandle watching;
};
