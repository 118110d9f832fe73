/*
 * Flies each step straight on as the base class does, and then turns towards the target for the
 * next one.
 */
#include "world/weapons/ProjectileCoreHoming.h"

#include "engine/Transform.h"

void ProjectileCoreHoming::PostUpdate(const std::vector<RCHit>* hits)
{
    ProjectileCore::PostUpdate(hits);
    if (!targetTransform || state.life <= 0)
        return;
    const Vector3 way = targetTransform->GetPosition() - state.pos;
    if (Normalize(way) == Vector3::zero)
        return;
    const float rate = Lerp(turnRateNear, turnRateFar, (Length(way) - near) / (far - near));
    // Makes the turn independent of the frame rate: 0.1 over a 30th of a second gives 1 - 0.9 *
    // 0.9 = 0.19.
    const float share = 1 - std::pow(1 - std::clamp(rate, 0.f, 1.f), GetTimestep() * 60);
    state.rot = Lerp(state.rot, Quaternion::LookRotation(way), share);
    state.dir = state.rot * Vector3::forward;
}
