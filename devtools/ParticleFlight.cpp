/*
 * Moves effects along straight lines, or spawns them at the pointer, and clears them away when
 * they are done. The first two components chain calls of Advance, each of which returns early
 * until its timer is full, so the phases follow one another. The third keeps a list of its copies
 * and tests them for living particles.
 */
#include "devtools/ParticleFlight.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/particles/ParticleSystem.h"

namespace
{

/// Whether it has reached its end.
bool Advance(float& time, float end)
{
    // The cap keeps a full timer full, so it reports true in later frames too: 0.98 + 0.05 with an
    // end of 1 gives 1.
    time = std::min(time + Time::delta, end);
    return time >= end;
}

bool HasParticles(const SceneObject& effect)
{
    return std::ranges::any_of(effect.GetComponentsInChildren<ParticleSystem>(),
                               [](const ParticleSystem* system) { return system->IsAlive(false); });
}

} // namespace

void psController::EachFrame()
{
    PlaceObject();
    if (!Advance(flyTime, flyTimeMax) || !Advance(stopTime, stopTimeMax))
        return;
    psObj->SetActive(false);
    if (!Advance(deadTime, deadTimeMax))
        return;
    flyTime = stopTime = deadTime = 0;
    // The lane numSteps is used as well: 10 gives eleven lanes, 0 to 10, before it begins again.
    step = step < numSteps ? step + 1 : 0;
    // This needs the new step and flyTime, and comes before the object shows again.
    if (resetPosition)
        PlaceObject();
    psObj->SetActive(true);
}

void psController::PlaceObject()
{
    psObj->GetTransform().SetLocalPosition({stepScale * static_cast<float>(step), 0, flyTime * flyScale});
}

void psController2::WhenStarted()
{
    startPos = psObj->GetTransform().GetPosition();
    startDir = psObj->GetTransform().GetForward();
}

void psController2::EachFrame()
{
    psObj->GetTransform().SetPosition(startPos + startDir * (flyTime * flyScale));
    if (!Advance(flyTime, flyTimeMax))
        return;
    const auto burst = [&](Ref<SceneObject>& copy, const Ref<SceneObject>& original) {
        // This runs in each frame of the pause; a copy that is still there prevents another.
        if (!copy && original)
            copy = &World::Instantiate(*original, psObj->GetTransform().GetPosition(), original->GetTransform().GetRotation());
    };
    burst(go2, psObj2);
    burst(go3, psObj3);
    if (!Advance(stopTime, stopTimeMax))
        return;
    World::Destroy(go2);
    World::Destroy(go3);
    World::Destroy(&GetSceneObject());
}

void psTest2::EachFrame()
{
    // This comes before the button is asked for, so that finished effects go even when nothing is
    // held.
    std::erase_if(effects, [](const Ref<SceneObject>& effect) {
        if (effect && HasParticles(*effect))
            return false;
        World::Destroy(effect);
        return true;
    });
    if (!Input::IsHeld(KeyCode::Mouse0))
        return;
    SceneObject& effect = World::Instantiate(*psObj);
    effects.emplace_back(&effect);
    for (ParticleSystem* system : effect.GetComponentsInChildren<ParticleSystem>(true))
        system->main.loop = false; // Otherwise it would never end.
    if (!viewCamera)
        return;
    const Ray line = viewCamera->ScreenToRay(Input::GetMousePosition());
    effect.GetTransform().SetPosition(line.origin);
    effect.GetTransform().SetRotation(Quaternion::LookRotation(line.direction, viewCamera->GetTransform().GetUp()));
}

#include "devtools/ParticleFlight.described.h"
