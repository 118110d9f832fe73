/*
 * Measures how fast the object moved over the ground since the last frame and leans each listed
 * part to match. WhenEnabled sets the starting position, EachFrame works out a signed speed, and
 * UpdateTilt eases each part's local rotation towards the angles for it.
 */
#include "ai/vehicles/TiltOnSpeed.h"

#include "core/ScalarMath.h"
#include "core/SmoothDamp.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "flow/sessions/PauseManager.h"

void TiltControl::UpdateTilt(float currentSpeed)
{
    if (!tiltTargetTransform)
        return;
    // With speeds from 0 to 20 and tiltMin.x and tiltMax.x of 0 and 8, a speed of 5 gives a share
    // of 0.25 and a target of 2 degrees.
    const float share = InverseLerp(minSpeed, maxSpeed, currentSpeed);
    Vector3 tilt = tiltTargetTransform->GetLocalRotation().GetEuler();
    for (float Vector3::* axis : {&Vector3::x, &Vector3::y, &Vector3::z})
        tilt.*axis = SmoothDampAngle(tilt.*axis, LerpAngle(tiltMin.*axis, tiltMax.*axis, share), tiltAcc.*axis, tiltTime, Time::delta);
    tiltTargetTransform->SetLocalRotation(Quaternion::Euler(tilt));
}

void TiltOnSpeed::WhenEnabled()
{
    vPreviousPosition = GetTransform().GetPosition();
}

void TiltOnSpeed::EachFrame()
{
    // The speed is a division by the frame time, which mustn't be 0.
    constexpr float shortestFrame = 0.0001f;
    if (Time::delta < shortestFrame || PauseManager::GamePaused())
        return;
    const Vector3 position = GetTransform().GetPosition();
    const Vector3 way = Zub::Math::XZ(position - std::exchange(vPreviousPosition, position));
    const float speed = Length(way) / Time::delta;
    const bool isBackwards = Dot(GetTransform().GetForward(), way) < 0;
    for (TiltControl& part : tiltTargets)
        part.UpdateTilt(isBackwards ? -speed : speed);
}

#include "ai/vehicles/TiltOnSpeed.described.h"
