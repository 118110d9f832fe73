#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

float ProjectileCameraTimeline::TimeToImpact() const
{
    return 0;
}

bool ProjectileCameraTimeline::RequiresTargetTransformDelay() const
{
    return false;
}

Projectile* ProjectileCameraTimeline::TrackingProjectile() const
{
    return nullptr;
}

#include "world/weapons/killcamera/ProjectileCameraTimeline.described.h"
