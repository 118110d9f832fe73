/*
 * Copies this object's position and rotation in the world to the target found by BindTarget, late
 * in each frame, and does nothing while there is no target.
 */
#include "timeline/TimelineTransformProxy.h"

#include "core/Helper.h"

void TimelineTransformProxy::BindTarget(const SceneObject& targetRoot)
{
    targetTransform = Helper::FindInChildren<Transform>(&targetRoot, targetName);
}

void TimelineTransformProxy::EachFrameLate()
{
    Transform* target = targetTransform;
    if (!target)
        return;
    target->SetPosition(GetTransform().GetPosition());
    target->SetRotation(GetTransform().GetRotation());
    if (scale)
        target->SetLocalScale(GetTransform().GetWorldScale());
}

#include "timeline/TimelineTransformProxy.described.h"
