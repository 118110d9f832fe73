/*
 * Turns its object a little each frame, scaled by the frame's time, about its own axes.
 */
#include "program/range/Windmill.h"

#include "engine/Time.h"
#include "engine/Transform.h"

void Spinner::EachFrame()
{
    const Quaternion turn = Quaternion::Euler(degreesPerSecond * Time::delta);
    GetTransform().SetLocalRotation(GetTransform().GetLocalRotation() * turn);
}

#include "program/range/Windmill.described.h"
