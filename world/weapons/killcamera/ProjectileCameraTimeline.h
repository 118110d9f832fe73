// ProjectileCameraTimeline.h: the kill camera's way along the shot that decides a mission, and around its victims.
#pragma once

#include "engine/Component.h"

class Projectile;

/// Lies on the camera CameraManager::cameraProjectile.
class ProjectileCameraTimeline final : public Component
{
    REFLECTED_OBJECT(ProjectileCameraTimeline)

public:
    /// In seconds of its timeline; 0 or less afterwards.
    float TimeToImpact() const;
    /// The victim first turns into what it was in disguise.
    bool RequiresTargetTransformDelay() const;
    /// Null without one, or once it is gone.
    Projectile* TrackingProjectile() const;
};
