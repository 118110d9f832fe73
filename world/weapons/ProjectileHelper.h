// ProjectileHelper.h: where thrown things fly.
//
//     body.SetVelocity(ProjectileHelper::ComputeVelocityToHitTargetAtTime(hand, target, -9.8f, 1.5f));
#pragma once

#include "engine/Math.h"

/// Gravity is in metres per second, each second, and negative where things fall. Times are in seconds.
struct ProjectileHelper {
    static Vector3 ComputePositionAtTimeAhead(Vector3 currentPosition, Vector3 velocity, float gravity, float timeAhead);
    /// Zero, with a line in the log, if there is no time for it.
    static Vector3 ComputeVelocityToHitTargetAtTime(Vector3 startPosition, Vector3 targetPosition, float gravity,
                                                    float timeToTargetPosition);
};
