/*
 * Moves a group of elements between two offsets, one for on the screen and one for off it. Start
 * notes for each item where it is now and sets its timer below 0 by its delay; Update first lets
 * the group's delay run out, then advances the items. An item's action is queued on arrival and
 * called in the next update, while Set jumps to the end and queues nothing.
 */
#include "ui/widgets/motion/XUIElementTransitionHelper.h"

#include "engine/Time.h"
#include "ui/framework/element/UIElement.h"

float XUIElementTransitionHelper::Move::GetOffset() const
{
    if (!item.uiRoot || item.orientation == Orientation::None)
        return 0;
    const Vector2 offset = item.uiRoot->GetOffset();
    return item.orientation == Orientation::Horizontal ? offset.x : offset.y;
}

void XUIElementTransitionHelper::Move::SetOffset(float value) const
{
    if (!item.uiRoot || item.orientation == Orientation::None)
        return;
    Vector2 offset = item.uiRoot->GetOffset();
    (item.orientation == Orientation::Horizontal ? offset.x : offset.y) = value;
    item.uiRoot->SetOffset(offset);
}

void XUIElementTransitionHelper::Move::Update()
{
    // Emptied before the call, so it runs once, and the action may itself start a new transition.
    if (const auto action = std::exchange(queuedAction, {}))
        action();
    if (!isMoving)
        return;
    timer += Time::delta;
    if (timer < 0)
        return;
    const StateData& target = GetState(toOnScreen);
    // A duration of 0 is over at once, so nothing is divided by it, and the end offset is hit
    // exactly.
    const bool isOver = timer >= item.duration;
    const float share = isOver ? 1 : timer / item.duration;
    const float eased = isOver ? 1 : EaseValue{target.animation}.Calculate(timer, item.duration);
    SetOffset(startOffset + (target.offset - startOffset) * eased);
    if (isOver) {
        queuedAction = target.action;
        isMoving = false;
    }
    // Gets the share without easing. After 0.25 of 1 s it's 0.25 on the way in and 0.75 on the way
    // out.
    if (const auto action = item.actionTransition)
        action(toOnScreen ? share : 1 - share);
}

void XUIElementTransitionHelper::Set(bool isOn)
{
    delay = 0;
    for (const auto& move : items) {
        move->isMoving = false;
        move->SetOffset(move->GetState(isOn).offset);
    }
}

void XUIElementTransitionHelper::Start(bool isOn, float groupDelay)
{
    delay = groupDelay;
    for (const auto& move : items) {
        move->isMoving = true;
        move->toOnScreen = isOn;
        move->startOffset = move->GetOffset();
        move->timer = -move->GetState(isOn).delay;
    }
}

// Items run side by side, so the longest counts: 0.25 s with a delay of 0.1 s outlasts 0.3 s
// without one. The group's own delay isn't included.
float XUIElementTransitionHelper::GetDuration(bool isOn) const
{
    float longest = 0;
    for (const auto& move : items)
        longest = std::max(longest, move->item.duration + move->GetState(isOn).delay);
    return longest;
}

bool XUIElementTransitionHelper::GetTransitionIsActive() const
{
    return std::ranges::any_of(items, [](const auto& move) { return move->isMoving; });
}

void XUIElementTransitionHelper::Update()
{
    // Actions still queued from an earlier move wait during this delay too.
    if (delay > 0) {
        delay -= Time::delta;
        return;
    }
    for (const auto& move : std::vector(items)) // What they call may change the list.
        move->Update();
}
