// TiltOnSpeed.h: tilts parts of a vehicle, the more the faster it drives.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

/// Speeds are in metres a second over the ground, below 0 backwards; angles are in degrees.
struct TiltControl {
    REFLECTED(TiltControl)

    Ref<Transform> tiltTargetTransform;
    Vector3 tiltMin; ///< at minSpeed and below
    Vector3 tiltMax; ///< at maxSpeed and above
    float minSpeed = 0;
    float maxSpeed = 0;
    float tiltTime = 0; ///< how long it takes, about, in seconds

    void UpdateTilt(float currentSpeed);

    TRANSIENT Vector3 tiltAcc; ///< see SmoothDamp
};

class TiltOnSpeed final : public Component
{
    REFLECTED_OBJECT(TiltOnSpeed)

public:
    static constexpr int frameOrder = MissionOrder::paths; ///< after the brain, which drives

    std::vector<TiltControl> tiltTargets;

    void WhenEnabled() override;
    void EachFrame() override;

private:
    Vector3 vPreviousPosition;
};
