// AIAction_Turret.h: turns a gun towards what level scripts name, and fires it.
#pragma once

#include <limits>

#include "ai/combat/AIAction_AimAndFire.h"

class TankTurret;

/// It needs a TankTurret on its figure, or below it. One that aims at what its brain attacks fires without a script, too.
class AIAction_Turret : public AIAction_AimAndFire
{
    REFLECTED_OBJECT(AIAction_Turret)

public:
    float turretTurn = 180;  ///< in degrees a second
    float turretPitch = 180; ///< in degrees a second
    bool turretTurnThenPitch = true;
    float postFireDelay = 0.5f;    ///< before a tank tells that it has fired, in seconds
    float fireFacingTolerance = 5; ///< in degrees
    float firePitchTolerance = 5;  ///< in degrees
    float fireDelay = 2;           ///< from when it points at its target, in seconds
    std::string turretAudio;       ///< empty: the turret's own
    std::string cannonAudio;

    /// Fires at it once it has pointed at it for so many seconds; below 0, for its own fireDelay. Null for no target. False then.
    bool SetTarget(AIBrain* target, float newFireDelay);
    /// Follows it, and fires whenever it points at it. False without a target.
    bool SetTrackTarget(AIBrain* target);
    /// In degrees a second. Those below 0 stay as they are.
    void SetTurretProperties(float turnRate, float pitchRate, bool turnThenPitch);

    void PostWeaponAdd() override;
    int EvaluateWeight() override;
    void BrainUpdate() override;
    void BrainAwakeUpdate() override;
    std::string ActionName() override { return "AIAction_Turret"; }
    std::string ActionStatus() override;

protected:
    /// It points at its target, and will fire.
    virtual void SetPreppingFireMessage() {}
    virtual void Fire();

    void UpdateTurret();
    void DoAimAndFire();

    TRANSIENT Ref<TankTurret> tankTurret;                          ///< these two may be null
    TRANSIENT Ref<AIBrain> targetBrain;                            ///< that a script has named
    TRANSIENT float fireTimer = std::numeric_limits<float>::max(); ///< in seconds. At first it fires whenever it can
    TRANSIENT bool isAimingAtTarget = false;
    TRANSIENT bool hasOrder = false; ///< a script has named somebody, at whom it hasn't fired yet
};
