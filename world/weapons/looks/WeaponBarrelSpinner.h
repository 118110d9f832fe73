// WeaponBarrelSpinner.h: the barrels of a weapon that turn while it fires.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

/// They spin up with the first shot, and run down after the last.
class WeaponBarrelSpinner final : public Component
{
    REFLECTED_OBJECT(WeaponBarrelSpinner)

public:
    static constexpr int frameOrder = MissionOrder::weapons;

    Vector3 vRotationAxis{0, 0, 1};
    Ref<Transform> spinBarrel; ///< without it nothing happens
    float minSpinSpeed = 0;    ///< in degrees per second
    float maxSpinSpeed = 100;
    float accelerationTime = 0.25f; ///< in seconds
    float decelerationTime = 2;
    float forceFiringTime = 0;      ///< above 0 it spins on
    TRANSIENT float timeScalar = 1; ///< how fast the weapon is, compared with the game

    /// The next one may follow after so many seconds.
    void DoShot(float bulletFireTime);

    void EachFrame() override;
    void WhenDisabled() override;

private:
    void UpdateSpinnerActive();

    float shotDuration = 0; ///< in seconds, until it runs down
    bool spinnerActive = false;
    float currentSpinSpeed = 0;
    float spinAcc = 0; ///< see SmoothDamp
};
