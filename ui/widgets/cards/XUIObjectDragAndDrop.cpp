/*
 * Follows a finger that is already down and reports where it is and which target lies under it.
 * StartDrag keeps the targets and callbacks and shows the object; EachFrame then turns Waiting
 * into Dragging once the finger has gone far enough, and calls Track until the finger lifts or is
 * lost. Release ends the drag and calls onRelease, whereas CleanUp alone calls nobody. The
 * highlighted pointer points into dropTargets, so both are reset together.
 */
#include "ui/widgets/cards/XUIObjectDragAndDrop.h"

#include <algorithm>
#include <optional>

#include "engine/sound/Sound.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/view/UIUtility.h"

using Zub::InputManager;

XUIObjectDragAndDrop::DropTarget::DropTarget(UIElement& ui, std::string userGroup, std::int32_t userData)
    : ui(&ui), userGroup(std::move(userGroup)), userData(userData), rect(UIUtility::CalculateRenderRect2(ui, true))
{
}

void XUIObjectDragAndDrop::WhenCreated()
{
    // A drag that has begun before this runs keeps its object shown.
    if (!GetIsActive())
        GetSceneObject().SetActive(false);
}

void XUIObjectDragAndDrop::StartDrag(std::vector<DropTarget> targets, OnTrack onTrack, OnRelease onRelease, bool dragAlreadyStarted)
{
    if (GetIsActive() || targets.empty())
        return;
    state = State::Waiting;
    dropTargets = std::move(targets);
    onTrackAction = std::move(onTrack);
    onReleaseAction = std::move(onRelease);
    finger = InputManager::FingerID(0);
    // Needs the targets and the finger set above: the root for the coordinates comes from the
    // first target.
    startPosition = GetTouchInUI();
    // With 0 the test in EachFrame holds at once, so dragging begins in the first frame in which
    // the finger is still down.
    waitDragDelta = dragAlreadyStarted ? 0 : UIUtility::AdjustForDefinition(10.f);
    highlighted = nullptr;
    GetSceneObject().SetActive(true);
    Sound::Play("Hud/Card/Select");
    if (onTrackAction)
        onTrackAction(startPosition, FindTarget(startPosition));
}

Vector2 XUIObjectDragAndDrop::GetTouchInUI() const
{
    const UIElement* target = dropTargets.empty() ? nullptr : dropTargets.front().ui.Get();
    const UIElement* root = target ? target->GetRoot() : nullptr;
    return root ? UIHelper::GetTouchPositionToControlPoint(*root, std::max(InputManager::FingerIndex(finger), 0)) : Vector2();
}

void XUIObjectDragAndDrop::CleanUp()
{
    state = State::Idle;
    dropTargets.clear();
    onTrackAction = nullptr;
    onReleaseAction = nullptr;
    highlighted = nullptr;
    GetSceneObject().SetActive(false);
}

const XUIObjectDragAndDrop::DropTarget* XUIObjectDragAndDrop::FindTarget(Vector2 point) const
{
    const DropTarget* nearest = nullptr;
    const auto distance = [&](const DropTarget& target) { return Length(target.rect.GetCenter() - point); };
    for (const DropTarget& target : dropTargets)
        if (target.rect.Contains(point) && (!nearest || distance(target) < distance(*nearest)))
            nearest = &target;
    return nearest;
}

void XUIObjectDragAndDrop::EachFrame()
{
    if (!GetIsActive())
        return;
    const int index = InputManager::FingerIndex(finger);
    // A lost or cancelled touch ends the drag without a target, even if the finger was over one.
    if (index < 0 || InputManager::GetTouch(index).phase == TouchPhase::Canceled) {
        Release(nullptr);
        return;
    }
    const Vector2 position = GetTouchInUI();
    if (InputManager::TouchActive(index)) {
        if (state == State::Waiting && Length(position - startPosition) >= waitDragDelta)
            state = State::Dragging;
        if (state == State::Dragging)
            Track(position);
        return;
    }
    // A finger that lifts while still Waiting has its target reported too, just without the sound.
    const DropTarget* target = FindTarget(position);
    if (target && state == State::Dragging)
        Sound::Play("Hud/Card/Place");
    Release(target);
}

void XUIObjectDragAndDrop::Track(Vector2 position)
{
    const DropTarget* target = FindTarget(position);
    // Sounds when the finger comes onto another target, but not when it leaves one for empty
    // space.
    if (std::exchange(highlighted, target) != target && target)
        Sound::Play("Hud/Card/Move");
    if (onTrackAction)
        onTrackAction(position, target);
}

void XUIObjectDragAndDrop::Release(const DropTarget* target)
{
    // CleanUp clears the targets and the callback, and the target given here may point into that
    // list, so both are copied first.
    const auto found = target ? std::optional(*target) : std::nullopt;
    const OnRelease action = onReleaseAction;
    CleanUp(); // The screen may begin another one.
    if (action)
        action(found ? &*found : nullptr);
}

#include "ui/widgets/cards/XUIObjectDragAndDrop.described.h"
