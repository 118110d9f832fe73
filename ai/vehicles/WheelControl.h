// WheelControl.h: lets the wheels of a car roll and steer, and raise dust.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

class ParticleSystem;
class SplineFollower;

struct Wheel {
    REFLECTED(Wheel)

    std::string wheelName = "WheelName"; ///< of its object, which turns about x to roll and about y to steer
    std::string vfxName;                 ///< of its dust; empty for none
    float radius = 0.5f;                 ///< in metres
    float maxTurn = 0;                   ///< how far it steers, in degrees

    TRANSIENT Ref<Transform> wheelObj; ///< null until it is found, like the next
    TRANSIENT Ref<ParticleSystem> vfx;
    TRANSIENT float vfxEmitRate = 1; ///< at full drift, in particles a second
    TRANSIENT float rotX = 0;        ///< how far it has rolled, in degrees
};

/// It goes by how far its object moves, and finds its wheels below that by their names.
class WheelControl final : public Component
{
    REFLECTED_OBJECT(WheelControl)

public:
    static constexpr int frameOrder = MissionOrder::paths; ///< after the brain, which drives

    Ref<SplineFollower> splineFollower; ///< which way to steer. Null for the one beside it
    std::vector<Wheel> wheelList;
    float normalisedDriftEmitMin = 0.25f; ///< with so much drift dust begins, from 0 to 1

    /// Again, if its object gets others while it drives.
    void InitialiseWheels();

    void WhenEnabled() override;
    void WhenStarted() override { InitialiseWheels(); }
    void EachFrame() override;

private:
    /// In degrees, to the right.
    float GetSteering() const;
    void RaiseDust();

    Vector3 vPreviousPos;
};
