// DroneJetControl.h: tilts a part of a drone as that moves.
#pragma once

#include "ai/vehicles/MovementSpring.h"
#include "engine/Component.h"

/// Speeds are in metres a second over the ground, angles in degrees, times in seconds.
class DroneJetControl final : public Component
{
    REFLECTED_OBJECT(DroneJetControl)

public:
    Ref<Transform> targetTransform;  ///< that is turned; may be null
    Ref<Transform> sourceOfVelocity; ///< null for its own object

    bool usePitch = true;
    float maxSpeedForward = 2;   ///< at which it has the first of these pitches,
    float maxSpeedBackward = -1; ///< and the second
    float angleForward = 45;
    float angleBackward = -20;
    float pitchSpeed = 0.1f; ///< how long it takes, about, like the others

    bool useBanking = true;
    float sideSpeedMax = 2;
    float maxBankAngle = 45;
    float bankSpeed = 0.1f;

    bool useHeading = false; ///< only with one of the others
    float headingSpeedMax = 2;
    float headingMax = 0;
    float headingSpeed = 0.1f;

    bool useSpring = true;      ///< goes by what is dragged along behind it
    float eSpringConst = 0.15f; ///< see MovementSpring, like the next two
    float eSpringInertia = 0.5f;
    float eSpringMaxExtent = 0.5f;

    bool useTestMovement = false; ///< keys move it, for developers: the arrows, and Q and A
    float testSpeed = 10;

    void SetTransformSource(Transform& source);

    void WhenStarted() override;
    void EachFrame() override;
    void EachFrameLate() override;

private:
    struct Angle {
        float current = 0;
        float velocity = 0; ///< see SmoothDamp

        void Approach(float target, float seconds);
    };

    /// Of the spring, which then takes its next step, or of the source.
    Vector3 MeasureVelocity();
    void StepSpring(float seconds);

    Angle pitch;
    Angle bank;
    Angle heading;
    Vector3 vPreviousPos;
    MovementSpring moveSpring;
};
