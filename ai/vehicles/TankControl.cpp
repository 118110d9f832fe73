/*
 * Turns the turret and tilts the cannon towards the target with smoothing, and rolls the wheels at
 * a fixed rate whether or not the tank moves. Without a turret or a target, both angles ease back
 * to 0.
 */
#include "ai/vehicles/TankControl.h"

#include "core/ScalarMath.h"
#include "core/SmoothDamp.h"
#include "engine/Time.h"
#include "engine/Transform.h"

namespace
{

void Roll(const std::vector<Ref<Transform>>& wheels, float degrees)
{
    for (Transform* wheel : wheels)
        if (wheel)
            wheel->SetLocalRotation(wheel->GetLocalRotation() * Quaternion::AngleAxis(degrees, Vector3::right));
}

} // namespace

void TankControl::EachFrame()
{
    const Vector3 way = turret && target ? target->GetPosition() - turret->GetPosition() : Vector3::forward;
    const float facing = std::atan2(way.x, way.z) * RadiansToDegrees;
    facingRot = SmoothDampAngle(facingRot, facing, facingAcc, facingTime, Time::delta);
    if (turret)
        turret->SetLocalRotation(Quaternion::Euler(0, facingRot, 0));
    if (!turnThenPitch || std::abs(DeltaAngle(facingRot, facing)) <= facingTargetTolerance) {
        // A positive angle about x looks down, hence the minus: a target 3 m up and 3 m away gives
        // -45 degrees.
        const float pitch = -std::atan2(way.y, Zub::Math::MagnitudeXZ(way)) * RadiansToDegrees;
        pitchRot = SmoothDampAngle(pitchRot, pitch, pitchAcc, pitchTime, Time::delta);
        if (cannon)
            cannon->SetLocalRotation(Quaternion::Euler(pitchRot, 0, 0));
    }
    constexpr float turnRate = 600; // In degrees a second.
    Roll(wheelsLeft, turnRate * Time::delta);
    Roll(wheelsRight, -turnRate * Time::delta);
}

#include "ai/vehicles/TankControl.described.h"
