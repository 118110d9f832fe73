// MovementSpring.h: a place that is dragged along behind a target.
#pragma once

#include "engine/Math.h"

/// It is made for steps of 1/60 s, but lags as far behind whatever the frames last.
class MovementSpring
{
    REFLECTED(MovementSpring)

public:
    void InitialiseSpringPosition(Vector3 target);
    /// Returns the new position. It moves no further than maxSpeed in 1/60 s.
    Vector3 UpdateSpring(Vector3 target, float maxSpeed, float seconds);
    Vector3 GetPosition() const { return position; }

    float springConstant = 0.8f; ///< part of its distance to the target by which it gets faster in each step
    float springInertia = 0.3f;  ///< part of its speed that is left after each
    float springMaxExtents = -1; ///< how far it may be behind, in metres. Any distance for 0 or less

private:
    void Step(Vector3 to, float maxSpeed, float share);

    TRANSIENT Vector3 targetPosition;
    TRANSIENT Vector3 position;
    TRANSIENT Vector3 velocity; ///< in each step
};
