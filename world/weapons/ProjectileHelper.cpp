/*
 * Solves the arc of constant gravity both ways, so that the velocity from one function, given to
 * the other, leads back to the target.
 */
#include "world/weapons/ProjectileHelper.h"

#include "engine/Log.h"

Vector3 ProjectileHelper::ComputePositionAtTimeAhead(Vector3 currentPosition, Vector3 velocity, float gravity, float timeAhead)
{
    return currentPosition + velocity * timeAhead + Vector3::up * (gravity * timeAhead * timeAhead / 2);
}

Vector3 ProjectileHelper::ComputeVelocityToHitTargetAtTime(Vector3 startPosition, Vector3 targetPosition, float gravity,
                                                           float timeToTargetPosition)
{
    if (timeToTargetPosition <= 0) {
        Log::Error("ComputeStartVelocity called with invalid timeToTargetPosition");
        return {};
    }
    // At -9.8 and 1.5 seconds this adds 7.35 upwards, which the fall uses up on the way.
    return (targetPosition - startPosition) / timeToTargetPosition - Vector3::up * (gravity * timeToTargetPosition / 2);
}
