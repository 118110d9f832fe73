/*
 * Turns touches into the place of a camera that circles a pivot. Update must run once a frame
 * before Place: it reads the pinch and the drag, lets the drag change a speed and the speed change
 * the angles, and then moves the view and the field of view part of the way to their targets.
 * Position and rotation aren't stored but worked out from these values when asked for.
 */
#include "frontend/rewards/ModelOrbit.h"

#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIRoot.h"

using Zub::InputManager;

ModelOrbit::ModelOrbit(UIElement& touchArea, TiltAxis tiltAxis) : tiltAxis(tiltAxis), region(&touchArea)
{
    region.SetTolerance(1);
}

void ModelOrbit::SetView(const View& view, Pace pace)
{
    target = view;
    if (pace == Pace::AtOnce)
        current = target;
}

void ModelOrbit::Reset()
{
    angles = speed = {};
    pinch.reset();
    targetFieldOfView = fieldOfView = usualFieldOfView;
}

void ModelOrbit::Update()
{
    const float seconds = Time::unscaledDelta;
    region.Update();
    UpdatePinch();
    UpdateDrag();
    // The turn runs on after the finger has gone and fades: a frame of 1/60 s keeps 95% of the
    // speed. The lower bound keeps a very long frame from reversing it.
    speed *= std::max(0.5f, 1 - 3 * seconds);
    angles += speed * seconds;
    angles *= std::max(0.f, 1 - comeBack * seconds);
    angles.y = std::clamp(angles.y, -85.f, 85.f);
    // Keeps the angle from -180 up to 180, so 190 becomes -170 and comeBack takes the shorter way
    // round.
    angles.x -= 360 * std::floor((angles.x + 180) / 360);

    const float part = std::min(4 * seconds, 0.5f);
    current = {.pivot = Lerp(current.pivot, target.pivot, part),
               .distance = Lerp(current.distance, target.distance, part),
               .direction = Slerp(current.direction, target.direction, part)};
    fieldOfView = Lerp(fieldOfView, targetFieldOfView, part);
}

void ModelOrbit::UpdatePinch()
{
    constexpr float smallestDistance = 10; ///< in pixels

    const bool areTwo = InputManager::TouchCount() == 2 && InputManager::TouchActive(0) && InputManager::TouchActive(1);
    const float distance = areTwo ? Distance(InputManager::TouchPosition(0), InputManager::TouchPosition(1)) : 0;
    // The field of view goes against the distance of the fingers: begun at 100 pixels and 30
    // degrees, a spread to 200 pixels aims at 15 degrees. Fingers that are too close change
    // nothing, which also avoids a division by almost zero.
    if (!areTwo)
        pinch.reset();
    else if (distance > smallestDistance && !pinch)
        pinch = {.distance = distance, .fieldOfView = fieldOfView};
    else if (distance > smallestDistance)
        targetFieldOfView = std::clamp(pinch->fieldOfView * pinch->distance / distance, minFieldOfView, maxFieldOfView);
    if (!canEnlarge)
        targetFieldOfView = usualFieldOfView;
}

void ModelOrbit::UpdateDrag()
{
    constexpr float gain = 1000; ///< degrees in a second for a finger that has crossed the screen

    if (region.TouchPressed()) {
        isDragging = true;
        dragPosition = region.TouchPosition();
        // Cleared at a press, not at the release, so that GetDragLength can still tell a tap from
        // a drag afterwards.
        drag = {};
    }
    if (!region.TouchHeld())
        isDragging = false;
    const UIRoot* root = region.GetUIElement() ? region.GetUIElement()->GetRoot() : nullptr;
    if (!isDragging || !root || root->GetRenderSize().width <= 0)
        return;
    const Vector2 move = region.TouchPosition() - std::exchange(dragPosition, region.TouchPosition());
    const Size size = root->GetRenderSize();
    drag += {move.x / size.width, move.y / size.height};
    // Both directions are divided by the width, so the same way of the finger turns and tilts
    // equally fast.
    speed += Vector2{move.x, -move.y} * (gain / size.width); // In the interface, y grows downwards.
}

Quaternion ModelOrbit::GetTurn() const
{
    return Quaternion::AngleAxis(angles.x, Vector3::up) *
           Quaternion::AngleAxis(-angles.y, tiltAxis == TiltAxis::Right ? Vector3::right : Vector3::forward);
}

Vector3 ModelOrbit::GetPosition() const
{
    // The shift shrinks with the field of view, so the model keeps about its place on the screen
    // when enlarged: at 15 degrees it is half of that at 30.
    const Vector2 shift = aside * (fieldOfView / usualFieldOfView);
    return current.pivot + GetRotation() * (Vector3{shift.x, shift.y, -1} * current.distance);
}

Quaternion ModelOrbit::GetRotation() const
{
    return GetTurn() * current.direction;
}

void ModelOrbit::Place(Camera& camera) const
{
    camera.GetTransform().SetPosition(GetPosition());
    camera.GetTransform().SetRotation(GetRotation());
    camera.fieldOfView = fieldOfView;
}
