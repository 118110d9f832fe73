// AIAction_HelicopterDeath.h: a helicopter that was shot down spins into one of the level's covers.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class MarkUp;
class SplineFollower;
class TimelineController;

/// Its timeline shows the range "Spiral" meanwhile, and "Dead" in place of its body when it has crashed. Without a cover it spins in its
/// place.
class AIAction_HelicopterDeath final : public AIAction
{
    REFLECTED_OBJECT(AIAction_HelicopterDeath)

public:
    float spinRate = 180;    ///< in degrees a second
    float pitchSpeed = 0.5f; ///< in radians a second, like the next but one
    float pitchAmount = 30;  ///< in degrees
    float bankSpeed = 2;
    float bankAmount = 30;
    std::string coverWildcard; ///< a part of the names of its covers. Empty for those of its spawn point
    // In seconds:
    float comeToRestTime = 0.25f;
    float toPosXZ = 3; ///< how long it takes to get over its cover, about
    float toPozY = 2;  ///< and down to it
    float toPosXZDelay = 2;
    float toPosYDelay = 4;

    void LateInit() override;
    void OnRemove() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    std::string ActionStatus() override;

private:
    /// A value that approaches another one.
    struct Smooth {
        float current = 0;
        float velocity = 0; ///< see SmoothDamp

        void Approach(float target, float seconds);
    };

    void BeginFall();
    std::vector<MarkUp*> FindCrashPoints() const;
    void Spin();
    void Glide();
    void Explode();

    TRANSIENT Ref<SplineFollower> splineFollower; ///< these may be null
    TRANSIENT Ref<TimelineController> timeline;
    TRANSIENT Ref<MarkUp> crashPoint;
    TRANSIENT float crashRadius = 1; ///< in metres
    TRANSIENT bool hasBegun = false;
    TRANSIENT bool dropping = false;
    TRANSIENT float deathTimer = 0; ///< in seconds since it was hit
    TRANSIENT Smooth spin;          ///< in degrees a second
    TRANSIENT Smooth pitch;         ///< in degrees, like the next
    TRANSIENT Smooth bank;
    TRANSIENT Vector3 glideVelocity; ///< see SmoothDamp, like the next
    TRANSIENT float dropVelocity = 0;
};
