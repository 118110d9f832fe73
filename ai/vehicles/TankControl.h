// TankControl.h: the turret and wheels of a tank without a brain.
#pragma once

#include <vector>

#include "engine/Component.h"

/// TankTurret and TankWheelControls are for those that have one.
class TankControl final : public Component
{
    REFLECTED_OBJECT(TankControl)

public:
    // Any of these may be null.
    Ref<Transform> turret;
    Ref<Transform> cannon;
    Ref<Transform> target;
    std::vector<Ref<Transform>> wheelsLeft; ///< always roll, the right ones backwards
    std::vector<Ref<Transform>> wheelsRight;

    bool turnThenPitch = true;       ///< the cannon waits until the turret is that near to its target:
    float facingTargetTolerance = 2; ///< in degrees
    float facingTime = 0.75f;        ///< until it points there, about, in seconds, like the next
    float pitchTime = 0.75f;

    void EachFrame() override;

private:
    // In degrees, and see SmoothDamp.
    float facingRot = 0;
    float facingAcc = 0;
    float pitchRot = 0;
    float pitchAcc = 0;
};
