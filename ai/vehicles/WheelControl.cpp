/*
 * Rolls each wheel by the distance its object moved since the last frame, steers it towards the
 * spline's direction and scales its dust with the drift. InitialiseWheels has to find the parts by
 * name first, and runs both on enabling and on starting.
 */
#include "ai/vehicles/WheelControl.h"

#include <numbers>

#include "core/Helper.h"
#include "core/ScalarMath.h"
#include "core/SmoothDamp.h"
#include "engine/particles/ParticleSystem.h"
#include "levelscript/markers/SplineFollower.h"

void WheelControl::WhenEnabled()
{
    InitialiseWheels();
    vPreviousPos = GetTransform().GetPosition();
}

void WheelControl::InitialiseWheels()
{
    if (!splineFollower)
        splineFollower = GetSceneObject().GetComponent<SplineFollower>();
    for (Wheel& wheel : wheelList) {
        wheel.wheelObj = Helper::FindInChildren<Transform>(this, wheel.wheelName);
        auto* dust = wheel.vfxName.empty() ? nullptr : Helper::FindInChildren<ParticleSystem>(this, wheel.vfxName);
        // RaiseDust overwrites the emission rate, so the full rate is read only from a system that
        // is new here. A repeated call would otherwise take a scaled rate for the full one.
        if (dust && dust != wheel.vfx)
            wheel.vfxEmitRate = dust->GetEmissionRate();
        wheel.vfx = dust;
    }
}

void WheelControl::EachFrame()
{
    const Vector3 position = GetTransform().GetPosition();
    const float distance = Distance(position, std::exchange(vPreviousPos, position));
    const float steering = GetSteering();
    for (Wheel& wheel : wheelList) {
        if (!wheel.wheelObj || wheel.radius <= 0)
            continue;
        // Distance over radius is an angle in radians: 0.5 metres on a radius of 0.5 make 1
        // radian, about 57.3 degrees.
        wheel.rotX = std::fmod(wheel.rotX + distance / wheel.radius * RadiansToDegrees, 360.f);
        wheel.wheelObj->SetLocalRotation(Quaternion::Euler(wheel.rotX, Zub::Math::Limit(steering, -wheel.maxTurn, wheel.maxTurn), 0));
    }
    RaiseDust();
}

float WheelControl::GetSteering() const
{
    const Vector3 ahead = splineFollower ? Zub::Math::XZ(splineFollower->vDirAhead) : Vector3();
    return SignedAngleBetween(Zub::Math::XZ(GetTransform().GetForward()), ahead, Vector3::up);
}

void WheelControl::RaiseDust()
{
    if (!splineFollower)
        return;
    // With a minimum of 0.25, a drift of 0.625 to either side gives half the full rate.
    const float share = InverseLerp(normalisedDriftEmitMin, 1, std::abs(splineFollower->normalisedDrift));
    for (const Wheel& wheel : wheelList)
        if (wheel.vfx)
            wheel.vfx->SetEmissionRate(share * wheel.vfxEmitRate);
}

#include "ai/vehicles/WheelControl.described.h"
