/*
 * Turns its object a little each frame, normalizing the rotation so that rounding errors don't add
 * up.
 */
#include "frontend/rewards/RotateObject.h"

#include "engine/Time.h"
#include "engine/Transform.h"

void RotateObject::EachFrame()
{
    const float seconds = inRealTime ? Time::unscaledDelta : Time::delta;
    GetTransform().SetLocalRotation(Normalize(GetTransform().GetLocalRotation() * Quaternion::AngleAxis(speed * seconds, Vector3::up)));
}

#include "frontend/rewards/RotateObject.described.h"
