// ProjectileCoreHoming.h: a missile that turns towards its target.
#pragma once

#include "world/weapons/ProjectileCore.h"

class ProjectileCoreHoming final : public ProjectileCore
{
public:
    // The share of the way to its target by which it turns in a 60th of a second.
    float turnRateFar = 0.1f;
    float turnRateNear = 1;
    // The distances at which these hold, in metres.
    float far = 20;
    float near = 10;

    void PostUpdate(const std::vector<RCHit>* hits) override;
};
