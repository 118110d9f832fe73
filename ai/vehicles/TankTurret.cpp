/*
 * Aims a turret and its cannon at a target, or straight ahead without one. Each late frame
 * UpdateAiming first takes the target from the brain, if it is to ask one, then moves the two axes
 * and switches their motor sounds. The turret goes before the cannon, because the cannon's rate
 * depends on how far the turret is still off. OKToFire reads the errors that the latest pass has
 * left in the two axes.
 */
#include "ai/vehicles/TankTurret.h"

#include "ai/brain/AIBrain.h"
#include "core/ScalarMath.h"
#include "core/SmoothDamp.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "timeline/TimelineController.h"

namespace
{

constexpr float heardFrom = 2; ///< so many degrees from its target, a motor falls silent

/// From -180 to 180.
float GetBipolar(float degrees)
{
    // Euler angles may come as 350 where -10 is needed for sums and limits.
    return DeltaAngle(0, degrees);
}

} // namespace

float TankTurret::Axis::GetError() const
{
    return std::abs(DeltaAngle(current, target));
}

// ---- Its target

void TankTurret::WhenStarted()
{
    hasTarget = targetItem != nullptr;
    auto* brain = interogateBrainForTarget ? GetSceneObject().GetComponent<AIBrain>() : nullptr;
    if (brain && weaponReparent)
        brain->ReparentWeapon(*weaponReparent);
}

void TankTurret::SetTargetItem(Transform* newTarget)
{
    // Setting the same target again returns here, so it doesn't undo a ToggleHasTarget.
    if (targetItem == newTarget)
        return;
    targetItem = newTarget;
    hasTarget = newTarget != nullptr;
    UpdateAiming(0); // OKToFire goes by the new one.
}

bool TankTurret::OKToFire() const
{
    return GetTarget() && canonActive && facing.GetError() <= fireFacingTolerance && pitch.GetError() <= firePitchTolerance;
}

// ---- How it aims

void TankTurret::EachFrameLate()
{
    UpdateAiming(Time::delta);
}

void TankTurret::UpdateAiming(float seconds)
{
    // With a brain to ask, its answer replaces in every pass what SetTargetItem or ToggleHasTarget
    // has set.
    if (auto* brain = interogateBrainForTarget ? GetSceneObject().GetComponent<AIBrain>() : nullptr) {
        targetItem = brain->GetAttackTargetTransform();
        hasTarget = targetItem != nullptr;
    }
    const Transform* target = GetTarget();
    if (testQuickUpdate && target && cannon && turret)
        return AimAtOnce(*target);
    if (turret)
        AimTurret(seconds);
    if (cannon && canonActive)
        AimCannon(seconds);
    UpdateSound(facing, turret && facing.GetError() > heardFrom, turretAudio, turret);
    UpdateSound(pitch, cannon && canonActive && pitch.GetError() > heardFrom, cannonAudio, cannon);
}

void TankTurret::AimTurret(float seconds)
{
    const Transform* target = GetTarget();
    // Read back from the transform, so that the smoothing starts from where the turret really is,
    // even if something else has turned it.
    facing.current = turret->GetLocalRotation().GetEuler().y;
    facing.target = 0;
    // The angle is taken from the hull's forward, not the turret's own, because it is written as a
    // local rotation.
    if (target && tankHull)
        facing.target = SignedAngleBetween(Zub::Math::XZ(tankHull->GetForward()),
                                           Zub::Math::XZ(target->GetPosition() - turret->GetPosition()), Vector3::up);
    facing.current = SmoothDampAngle(facing.current, facing.target, facing.velocity, rotateTime, seconds, autoTurnRate);
    turret->SetLocalRotation(Quaternion::Euler(0, facing.current, 0));
}

void TankTurret::AimCannon(float seconds)
{
    const Transform* target = GetTarget();
    pitch.current = cannon->GetLocalRotation().GetEuler().x;
    pitch.target = 0;
    float rate = cannonPitchRate;
    if (target) {
        const Vector3 way = target->GetPosition() - cannon->GetPosition();
        const float height = std::atan2(way.y, Zub::Math::MagnitudeXZ(way)) * RadiansToDegrees;
        // Negative looks up. The turret's own tilt is taken off, as the cannon inherits it: for a
        // target 30 degrees up and a turret tilted up by 10, that is -30 - (-10) = -20.
        pitch.target = -height - (turret ? GetBipolar(turret->GetRotation().GetEuler().x) : 0);
        // With a pitchAdjustRateByFacing of 1, a turret 0.25 degrees off leaves 67.5 of 90 degrees
        // a second, and one a full degree off leaves none. So the cannon waits for the turret.
        rate *= 1 - InverseLerp(0, pitchAdjustRateByFacing, facing.GetError());
    }
    pitch.current = SmoothDampAngle(pitch.current, pitch.target, pitch.velocity, cannonPitchTime, seconds, rate);
    cannon->SetLocalRotation(Quaternion::Euler(pitch.current, 0, 0));
}

void TankTurret::AimAtOnce(const Transform& target)
{
    const Vector3 angles = Quaternion::LookRotation(target.GetPosition() - cannon->GetPosition(), turret->GetUp()).GetEuler();
    turret->SetRotation(Quaternion::Euler(0, angles.y, 0));
    // Without GetBipolar, a slight upward 350 would be limited to maxPitch instead of counting as
    // -10.
    cannon->SetLocalRotation(Quaternion::Euler(Zub::Math::Limit(GetBipolar(angles.x), minPitch, maxPitch), 0, 0));
    // This makes both errors 0, so OKToFire finds the axes on target.
    facing.current = facing.target;
    pitch.current = pitch.target;
}

// ---- What one sees and hears of it

void TankTurret::UpdateSound(Axis& axis, bool isMoving, const std::string& sound, const Transform* source)
{
    // The exchange stores the new state and returns the old one, so a loop is started or stopped
    // only when the state changes, not in each frame.
    if (std::exchange(axis.isSounding, isMoving) == isMoving || !source)
        return;
    if (isMoving)
        Sound::Play(sound, &source->GetSceneObject());
    else
        Sound::Stop(sound, &source->GetSceneObject());
}

void TankTurret::WhenDisabled()
{
    // Stops the loops that are still sounding; for a silent axis this does nothing.
    UpdateSound(facing, false, turretAudio, turret);
    UpdateSound(pitch, false, cannonAudio, cannon);
}

void TankTurret::FireBlast()
{
    if (tlcBlast)
        tlcBlast->PlayRange("Fire", true);
}

void TankTurret::OpenHatch(bool instantOpen)
{
    if (tlcHatch)
        tlcHatch->PlayRange(instantOpen ? "Opened" : "Open", true);
}

#include "ai/vehicles/TankTurret.described.h"
