// TimelineTransformProxy.h: lets a timeline move an object of another hierarchy.
#pragma once

#include "engine/SceneObject.h"

/// In each frame, the target takes the place of this object.
class TimelineTransformProxy final : public Component
{
    REFLECTED_OBJECT(TimelineTransformProxy)

public:
    bool scale = true; ///< the target's local scale becomes that of this object in the world
    std::string targetName;

    /// The first object of that name, at the root or below it.
    void BindTarget(const SceneObject& targetRoot);
    void ReleaseTarget() { targetTransform = nullptr; }

    void EachFrameLate() override;

private:
    Ref<Transform> targetTransform;
};
