/*
 * Turns a gun to its target and fires once it has pointed there long enough. SetTarget sets the
 * target and the delay, and DoAimAndFire asks the TankTurret whether it is aligned, runs fireTimer
 * down and calls Fire. A derived class can replace Fire and SetPreppingFireMessage and keep this
 * timing. The settings reach the TankTurret through UpdateTurret, which has to run again after a
 * change.
 */
#include "ai/vehicles/AIAction_Turret.h"

#include "ai/brain/AIBrain.h"
#include "ai/vehicles/TankTurret.h"
#include "engine/Time.h"
#include "world/weapons/WeaponController.h"

namespace
{

const AIActionRegistration<AIAction_Turret> turret("turret");

constexpr float tracking = 999'999.9f; ///< from so many seconds on, it doesn't wait at all

} // namespace

// ---- Its turret

void AIAction_Turret::PostWeaponAdd()
{
    AIAction_AimAndFire::PostWeaponAdd();
    UpdateTurret();
}

void AIAction_Turret::OnRemove()
{
    AIAction_AimAndFire::OnRemove();
    if (tankTurret)
        tankTurret->targetItem = nullptr; // Without a sound, as SetTargetItem would make one.
}

void AIAction_Turret::UpdateTurret()
{
    constexpr float nearlyAligned = 5, anywhere = 360;
    tankTurret = OwnerBrain().GetSceneObject().GetComponentInChildren<TankTurret>(true);
    if (!tankTurret)
        return;
    tankTurret->autoTurnRate = turretTurn;
    tankTurret->cannonPitchRate = turretPitch;
    // No two directions are 360 degrees apart, so that value sets no limit, while 5 asks the
    // turret to face its target nearly before it pitches.
    tankTurret->pitchAdjustRateByFacing = turretTurnThenPitch ? nearlyAligned : anywhere;
    tankTurret->fireFacingTolerance = fireFacingTolerance;
    tankTurret->firePitchTolerance = firePitchTolerance;
    if (!turretAudio.empty())
        tankTurret->turretAudio = turretAudio;
    if (!cannonAudio.empty())
        tankTurret->cannonAudio = cannonAudio;
}

void AIAction_Turret::SetTurretProperties(float turnRate, float pitchRate, bool turnThenPitch)
{
    if (turnRate >= 0)
        turretTurn = turnRate;
    if (pitchRate >= 0)
        turretPitch = pitchRate;
    turretTurnThenPitch = turnThenPitch;
    UpdateTurret();
}

// ---- Its target

bool AIAction_Turret::SetTarget(AIBrain* target, float newFireDelay)
{
    targetBrain = target;
    // With -1 it takes fireDelay, by default 2 seconds. With 0 it fires in the first frame in
    // which it is aligned.
    fireTimer = newFireDelay >= 0 ? newFireDelay : fireDelay;
    // The preparing message is thus sent for the new target too, even if the gun already points
    // there. It also stops a DoAimAndFire that is just sending that message, so the old delay
    // isn't used.
    isAimingAtTarget = false;
    hasOrder = target;
    if (tankTurret)
        tankTurret->SetTargetItem(target ? &target->GetTransform() : nullptr);
    return target;
}

bool AIAction_Turret::SetTrackTarget(AIBrain* target)
{
    return SetTarget(target, std::numeric_limits<float>::max());
}

// ---- Its frame

int AIAction_Turret::EvaluateWeight()
{
    if (!OwnerBrain().IsDead())
        return Evaluation(ActionWeights::BACKGROUND, "AIMS");
    if (tankTurret)
        tankTurret->ClearTargetItem();
    return Evaluation(ActionWeights::INACTIVE, "DEAD");
}

void AIAction_Turret::BrainUpdate()
{
    if (!OwnerBrain().IsDead())
        vTargetPosition = UpdateTarget();
}

void AIAction_Turret::BrainAwakeUpdate()
{
    // A target that is already set goes first. The named brain steps in where there is none.
    if (targetBrain && !targetTransform)
        targetTransform = &targetBrain->GetTransform();
    if (targetTransform)
        DoAimAndFire();
}

void AIAction_Turret::DoAimAndFire()
{
    AIBrain& brain = OwnerBrain();
    if (brain.GetShotsLeft() == 0)
        brain.ReloadWeapon();
    const bool wasAiming = std::exchange(isAimingAtTarget, tankTurret && tankTurret->OKToFire());
    if (!isAimingAtTarget)
        return;
    // The largest float, which SetTrackTarget passes, lies above this limit, so a tracking gun
    // skips both the message and the wait.
    if (fireTimer < tracking) {
        if (!wasAiming)
            SetPreppingFireMessage();
        if (!HasBrain() || !isAimingAtTarget) // The script has thought of something else.
            return;
        // The timer runs while the gun is aligned and keeps its value otherwise: after 0.5 of 2
        // seconds on target, 1.5 are left when it finds the target again. Once it has run out,
        // Fire is called in each aligned frame, and CanFire sets the pace.
        fireTimer -= Time::delta;
        if (fireTimer > 0)
            return;
    }
    Fire();
}

void AIAction_Turret::Fire()
{
    WeaponController* weapon = OwnerBrain().GetWeapon();
    if (!weapon)
        return;
    weapon->SetBoltActionRequired(false); // Nobody stands there to move it.
    if (!weapon->CanFire())
        return;
    weapon->FireBurst(DrawBurstSize(*weapon), vTargetPosition);
    weapon->SetTargetChar(targetChar, targetCharOnly);
    weapon->SetTargetTransform(targetTransform);
}

std::string AIAction_Turret::ActionStatus()
{
    return fmt::format("{}\nTurret: {}\nTarget {}, in its sights: {}\nFires in {}", AIAction_Attack::ActionStatus(),
                       tankTurret ? tankTurret->GetName() : "NONE", targetBrain ? targetBrain->GetName() : "NONE", isAimingAtTarget,
                       fireTimer < tracking ? fmt::format("{:.1f} s", fireTimer) : "no time");
}

#include "ai/vehicles/AIAction_Turret.described.h"
