// ProjectileCameraParts.h: what an author puts beside the threads of a kill camera's timeline. While the projectile flies, the timeline
// goes from its first key to the event "ImpactMarker", however long the flight is.
#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Math.h"

class TimelineThread;

/// A key: the thread's object stands to the timeline's as the camera to the projectile, which flies forward.
class ProjectileCameraTransform final : public Component
{
    REFLECTED_OBJECT(ProjectileCameraTransform)
};

/// During the thread's span, the camera goes from one key to the other, and turns towards what it follows.
class ProjectileCameraInterp final : public Component
{
    REFLECTED_OBJECT(ProjectileCameraInterp)

public:
    Ref<TimelineThread> interpFrom;
    Ref<TimelineThread> interpTo;
    // If they differ, its keys turn from the direction of the shot into the level.
    std::string interpSpaceFrom;
    std::string interpSpaceTo;
};

/// Until the thread ends, one of the contexts of GameTimeManager has this speed. Of several for the same one, the last counts.
class ProjectileCameraTime final : public Component
{
    REFLECTED_OBJECT(ProjectileCameraTime)

public:
    std::string context;
    float minTimeScale = 0;
    float maxTimeScale = 1;
    float timeScalePercent = 100; ///< from the least to the greatest scale
    bool changeMinScaleOnHit = false;
    float minTimeScalePostHit = 0; ///< the least from the impact on, if it changes then

    TRANSIENT float currentMinTimeScale = 0;
};

/// The picture trembles by up to half of it to each side.
class ProjectileCameraShake final : public Component
{
    REFLECTED_OBJECT(ProjectileCameraShake)

public:
    Vector3 shakeMagnitude; ///< in metres
    float shakeScale = 0;
};
