/*
 * Counts down to the next strike, turns the object by chance and casts a ray along its forward
 * direction. What the ray hits decides whether the flash shows and where target and particle go; a
 * miss leaves those two alone. Enabling strikes at once, even if active is false, but then the
 * next frame hides the flash.
 */
#include "vfx/Lightning.h"

#include "core/Layers.h"
#include "core/Rand.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Physics.h"

void Lightning::WhenEnabled()
{
    Strike();
    timer = timeToStrike;
}

void Lightning::EachFrame()
{
    if (active) {
        timer -= Time::delta;
        if (timer <= 0) {
            Strike();
            timer = timeToStrike;
        }
    }
    // With timeToStrike 3 and timeActive 1, the flash shows for two seconds and is dark for the
    // last one.
    if (lightning && (!active || timer < timeActive))
        lightning->SetActive(false);
}

void Lightning::Strike()
{
    const auto draw = [&] { return Rand::RandomFastFloat(-randomRotation, randomRotation); };
    const Vector3 angles = GetTransform().GetRotation().GetEuler();
    // Added to the present angles, so the turns pile up from strike to strike.
    GetTransform().SetRotation(Quaternion::Euler(angles + Vector3{draw(), draw(), 0}));
    const std::optional<CastHit> hit =
        Physics::Cast({GetTransform().GetPosition(), GetTransform().GetForward()}, range, 1u << int(Layers::Default));
    if (lightning) {
        lightning->GetTransform().SetRotation(GetTransform().GetRotation());
        lightning->SetActive(hit.has_value());
    }
    if (!hit)
        return;
    const Quaternion outwards = Quaternion::LookRotation(hit->normal);
    if (target) {
        target->SetPosition(hit->point);
        target->SetRotation(outwards);
    }
    if (ps) {
        ps->GetTransform().SetRotation(outwards);
        ps->Emit({.position = hit->point, .applyShapeToPosition = true}, 1);
        ps->Play();
    }
}

#include "vfx/Lightning.described.h"
