/*
 * Turns the tank about its y axis and, in the two modes for developers, also drives it. BeginTurn
 * plans a turn from the present heading, and Turn takes one smoothed step of it a frame until the
 * rest is within facingTolerance. In Path mode TurnOnSpot starts this and doPathTurn keeps it
 * going; in Auto mode moveToChanged starts it.
 */
#include "ai/vehicles/TankMove.h"

#include <algorithm>

#include "core/ScalarMath.h"
#include "core/SmoothDamp.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/input/Input.h"

namespace
{

/// 1, -1 or 0.
float GetPress(KeyCode ahead, KeyCode back)
{
    return Input::IsHeld(ahead) ? 1.f : Input::IsHeld(back) ? -1.f : 0.f;
}

} // namespace

void TankMove::SetActiveComponents(const std::vector<std::string>& componentNames)
{
    for (SceneObject* part : targetComponents)
        if (part)
            part->SetActive(std::ranges::find(componentNames, part->GetName()) != componentNames.end());
}

void TankMove::EachFrame()
{
    if (Time::delta <= 0)
        return;
    if (tankControlMode == TankControlMode::Manual)
        DriveByKeys();
    else if (tankControlMode == TankControlMode::Auto)
        DriveByItself();
    else if (doPathTurn)
        doPathTurn = Turn();
}

// ---- On the spot

void TankMove::TurnOnSpot(Vector3 vTargetPosition)
{
    BeginTurn(vTargetPosition);
    doPathTurn = true;
}

void TankMove::BeginTurn(Vector3 target)
{
    const Transform& hull = GetTransform();
    const float angle = SignedAngleBetween(Zub::Math::XZ(hull.GetForward()), Zub::Math::XZ(target - hull.GetPosition()), Vector3::up);
    currentRotation = hull.GetRotation().GetEuler().y;
    // This may pass 180, as 170 + 30 = 200 does; Turn measures what is left with DeltaAngle, which
    // wraps around.
    targetRotation = currentRotation + angle;
    accRotation = 0;
    // At 90 degrees a second, a turn of 45 degrees gets a smoothing time of 0.5 s.
    rotateTime = std::abs(angle) / autoTurnRate;
    turnOnSpot = std::abs(angle) >= turnOnSpotAngleTolerance;
}

bool TankMove::Turn()
{
    currentRotation = SmoothDampAngle(currentRotation, targetRotation, accRotation, rotateTime, Time::delta);
    GetTransform().SetRotation(Quaternion::Euler(0, currentRotation, 0));
    return std::abs(DeltaAngle(currentRotation, targetRotation)) > facingTolerance;
}

// ---- For developers

void TankMove::DriveByKeys()
{
    Transform& hull = GetTransform();
    const float forwardPress = GetPress(KeyCode::UpArrow, KeyCode::DownArrow);
    const float rotatePress = -GetPress(KeyCode::LeftArrow, KeyCode::RightArrow);
    hull.SetPosition(hull.GetPosition() + hull.GetForward() * (forwardPress * moveSpeed * Time::delta));
    hull.SetLocalRotation(hull.GetLocalRotation() * Quaternion::AngleAxis(rotatePress * rotationForce * 60 * Time::delta, Vector3::up));
}

void TankMove::DriveByItself()
{
    if (!moveTo)
        return;
    Transform& hull = GetTransform();
    // Clearing the flag makes it plan once for each change. This frame only plans, the next one
    // starts to move.
    if (std::exchange(moveToChanged, false))
        return BeginTurn(moveTo->GetPosition());
    const bool isTurning = Turn();
    // Once false, it stays so until the next BeginTurn. By default a turn of 60 degrees is
    // finished on the spot first, while one of 30 goes on during the drive.
    turnOnSpot = turnOnSpot && isTurning;
    if (turnOnSpot)
        return;
    const float distance = Zub::Math::MagnitudeXZ(moveTo->GetPosition() - hull.GetPosition());
    // The distance itself is the speed to reach, so the tank slows down as it gets near. Here
    // moveSpeed limits how fast the speed changes, not the speed.
    currentMoveSpeed = SmoothDamp(currentMoveSpeed, distance, moveVelocity, moveSmooth, Time::delta, moveSpeed);
    hull.SetPosition(hull.GetPosition() + hull.GetForward() * (currentMoveSpeed * Time::delta));
}

#include "ai/vehicles/TankMove.described.h"
