/*
 * Turns the touch calls of a control into the button's events. OnClick opens a touch, OnDrag
 * measures how long it is held, and OnRelease or OnLeave closes it through EndTouch. WatchTouch
 * runs beside them and closes a touch whose end was never reported. They share isPressed, which is
 * true while a touch is open, and longClickTimer, which at -1 rules out a long click or pressure
 * event until the next OnClick.
 */
#include "ui/framework/controls/UIButton.h"

#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"

using Zub::InputManager;

void UIButton::OnClick(Vector2 position)
{
    if (IgnoresTouches())
        return;
    longClickTimer = 0;
    isPressed = true;
    inPressureTouch = false; // The last touch may have ended while the button was switched off.
    // The old routine looks at the same isPressed, so it would take the new touch for its own and
    // run on beside the new routine.
    watching.Stop();
    watching = StartRoutine(WatchTouch());
    UIControl::OnClick(position);
    UpdateDisplayState(true);
    onClickEvent.Broadcast("onClickEvent", *this);
}

void UIButton::OnDrag(Vector2 /*position*/)
{
    if (longClickTimer < 0)
        return;
    if (!onLongClickEvent.IsEmpty()) {
        // This adds one frame's time per call. With longClickTime at 1 and frames of 0.25 seconds,
        // the fourth call reaches 1, which isn't more than 1, and the fifth fires at 1.25.
        longClickTimer += UIManager::GetDeltaTime();
        if (longClickTimer > longClickTime) {
            longClickTimer = -1;
            onLongClickEvent.Broadcast("onLongClickEvent", *this);
            return;
        }
    }
    if (!onPressureTouchEvent.IsEmpty() && GetHasPressureTouch()) {
        longClickTimer = -1;
        inPressureTouch = true;
        onPressureTouchEvent.Broadcast("onPressureTouchEvent", *this);
    }
}

void UIButton::OnRelease(Vector2 position)
{
    longClickTimer = -1;
    if (!isPressed || IgnoresTouches()) // The finger may have come down while events were blocked, perhaps on another screen.
        return;
    UIControl::OnRelease(position);
    if (EndTouch())
        onReleaseEvent.Broadcast("onReleaseEvent", *this);
}

void UIButton::OnLeave(Vector2 position)
{
    longClickTimer = -1;
    if (!isPressed || IgnoresTouches())
        return;
    UIControl::OnLeave(position);
    if (EndTouch())
        onLeaveEvent.Broadcast("onLeaveEvent", *this);
}

void UIButton::ForceReleaseEvent()
{
    if (IgnoresTouches())
        return;
    // OnRelease ignores a button that isn't pressed.
    isPressed = true;
    OnRelease(GetFinalRect().GetCenter());
}

void UIButton::WhenEnabled()
{
    UIControl::WhenEnabled();
    if (!isPressed)
        return;
    watching.Stop();
    watching = StartRoutine(WatchTouch()); // That of before ended if its object was switched off.
}

Task<> UIButton::WatchTouch()
{
    // While the button isn't enabled the loop just waits, whatever the root says of the touch.
    do
        co_await NextFrame{};
    while (isPressed && (!IsEnabled() || UIRoot::HoldsTouch(*this)));
    if (!isPressed)
        co_return;
    // Nobody need have told it, as while events were blocked. Its listeners may still show it pressed, or drag something.
    longClickTimer = -1;
    // UIControl::OnLeave isn't called here, so the button doesn't take the focus of its panel.
    SetState(StateType::Normal);
    if (EndTouch())
        onLeaveEvent.Broadcast("onLeaveEvent", *this);
}

bool UIButton::EndTouch()
{
    isPressed = false;
    UpdateDisplayState(false);
    // False after a pressure touch, which holds back the release or leave event. The flag is
    // cleared for the next touch.
    return !std::exchange(inPressureTouch, false);
}

bool UIButton::GetHasPressureTouch()
{
    // The threshold lies halfway between 1 and the maximum: a maximum of 7 asks for 4.
    return Input::touchPressureSupported && InputManager::TouchCount() == 1 &&
           InputManager::TouchPressure(0) >= (InputManager::TouchPressureMax(0) + 1) / 2;
}

void UIButton::UpdateDisplayState(bool pressed)
{
    UIBorder* border = updateBorder ? GetSceneObject().GetComponentInChildren<UIBorder>() : nullptr;
    if (!border)
        return;
    constexpr std::string_view suffix = " down";
    const std::string sprite = border->GetAtlasSprite();
    // Looking for the suffix first makes repeated calls harmless: "buy" becomes "buy down", and
    // never "buy down down".
    if (pressed && !sprite.ends_with(suffix))
        border->SetAtlasSprite(sprite + std::string(suffix));
    else if (!pressed && sprite.ends_with(suffix))
        border->SetAtlasSprite(sprite.substr(0, sprite.size() - suffix.size()));
}

void UIButton::ResetAllEvents()
{
    UIControl::ResetAllEvents();
    for (TouchListeners* listeners : {&onClickEvent, &onReleaseEvent, &onLeaveEvent, &onLongClickEvent, &onPressureTouchEvent})
        listeners->Clear();
}

#include "ui/framework/controls/UIButton.described.h"
