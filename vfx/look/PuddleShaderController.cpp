/*
 * Takes a puddle through three phases once RunController has been called, and destroys its object
 * after the last. EachFrame changes one value per phase and hands it, clamped, to the shared
 * material. The clock restarts when a phase ends.
 */
#include "vfx/look/PuddleShaderController.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"

void PuddleShaderController::RunController()
{
    time = 0;
    isRunning = true;
    const Renderer* renderer = GetSceneObject().GetComponent<Renderer>();
    mat = renderer ? renderer->GetMaterial() : nullptr;
    // The last puddle has left the material invisible.
    ShowEdge();
    ShowAlpha();
}

void PuddleShaderController::EachFrame()
{
    if (!isRunning)
        return;
    time += Time::delta;
    const auto enter = [this](Phase next) {
        time = 0;
        phase = next;
    };
    switch (phase) {
    case Phase::Expanding:
        // The speed grows with the phase's clock, so about 0.45 * t * t is gone after t seconds:
        // the 0.9 at the start lasts some 1.4 seconds.
        edgeMinVal -= time * 0.9f * Time::delta;
        if (edgeMinVal < 0)
            enter(Phase::Waiting);
        ShowEdge();
        break;
    case Phase::Waiting:
        if (time > 10)
            enter(Phase::FadingOut);
        break;
    case Phase::FadingOut:
        // Speeds up in the same way: from 1, it takes about 8 seconds.
        alphaVal -= time * 0.03f * Time::delta;
        if (alphaVal < 0)
            World::Destroy(&GetSceneObject());
        ShowAlpha();
        break;
    }
}

void PuddleShaderController::ShowEdge()
{
    static const PropertyId edgeMin = "_EdgeMin";
    if (mat)
        mat->SetFloat(edgeMin, std::clamp(edgeMinVal, 0.f, 2.f));
}

void PuddleShaderController::ShowAlpha()
{
    static const PropertyId alpha = "_Alpha";
    if (mat)
        mat->SetFloat(alpha, std::clamp(alphaVal, 0.f, 1.f));
}

#include "vfx/look/PuddleShaderController.described.h"
