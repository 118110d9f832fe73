// AIAction_VehicleJudder.h: shakes what one sees of a vehicle.
#pragma once

#include <array>
#include <vector>

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class SplineFollower;

/// It moves the driftObject of the vehicle's SplineFollower, up and down in waves, and at random. Lists that are too short go on with 0.
class AIAction_VehicleJudder final : public AIAction
{
    REFLECTED_OBJECT(AIAction_VehicleJudder)

public:
    // Of each wave:
    std::vector<float> wRate;   ///< in radians a second. There are as many waves as rates
    std::vector<float> wAmount; ///< in metres
    std::vector<float> wHeight; ///< it is only felt above that height in the world
    std::vector<int> wSpeed;    ///< 1 the faster the more, -1 the faster the less, 0 always the same
    /// The same as wSpeed; how far it shakes along x, y and z, in metres; and the shortest and the longest time of a shake, in seconds.
    /// Nothing shakes for any other number of values.
    std::vector<float> shake;
    bool enabled = true;

    void InitialiseAction() override;
    void LateInit() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    std::string ActionStatus() override;

private:
    Vector3 UpdateWaves(float normalisedSpeed);
    Vector3 UpdateShake(float normalisedSpeed);
    std::string SetShakeScale(std::string_view scale);

    TRANSIENT Ref<SplineFollower> splineFollower;
    TRANSIENT std::vector<float> phases; ///< of the waves, in radians
    TRANSIENT Vector3 shakeCurrent;
    TRANSIENT Vector3 shakeTarget;
    TRANSIENT Vector3 shakeVelocity; ///< see SmoothDamp
    TRANSIENT float shakeTime = 0;   ///< of the current shake, in seconds
    TRANSIENT float shakeTimer = 0;  ///< until the next one
    TRANSIENT float shakeScale = 1;  ///< as the level's script wants it
};
