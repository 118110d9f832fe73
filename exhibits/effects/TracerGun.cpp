/*
 * Casts a ray through the pointer, sends one tracer particle towards the hit and throws splinters
 * there as it arrives. The hit is settled at once, and the flight only shows it.
 */
#include "exhibits/effects/TracerGun.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/Input.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "exhibits/effects/Splinters.h"

void TracerGun::EachFrame()
{
    if (Input::WentDown(KeyCode::Mouse0))
        Shoot(GetSceneObject().RequireComponent<Camera>().ScreenToRay(Input::GetMousePosition()));
}

void TracerGun::Shoot(const Ray& line)
{
    constexpr float range = 60;
    const std::optional<CastHit> hit = Physics::Cast(line, range);
    const Vector3 start = tracers->GetTransform().GetPosition();
    const Vector3 way = (hit ? hit->point : line.GetPoint(range)) - start;
    // At a speed of 60, a way of 30 metres takes 0.5 seconds. As the lifetime is the same, the
    // tracer ends where it arrives.
    const float seconds = Length(way) / speed;
    tracers->Emit({.position = start, .velocity = way / seconds, .startLifetime = seconds}, 1);
    if (hit)
        StartRoutine(Arrive(*hit, seconds));
}

Task<> TracerGun::Arrive(CastHit hit, float seconds)
{
    co_await Seconds{seconds};
    // What was hit may have been destroyed during the flight, or may have no renderer. Neither
    // gives splinters.
    if (const auto* surface = hit.collider ? hit.collider->GetSceneObject().GetComponentInChildren<Renderer>() : nullptr)
        ThrowSplinters(*splinters, *surface, hit.point, hit.normal);
}

#include "exhibits/effects/TracerGun.described.h"
