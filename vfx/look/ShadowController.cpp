/*
 * Sets shadows once at the start for the renderers below an object, and for a light whenever it is
 * enabled. In torch levels it also swaps materials for copies that it owns and destroys at its
 * end.
 */
#include "vfx/look/ShadowController.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "vfx/EffectServices.h"

void ShadowController::WhenStarted()
{
    for (Renderer* renderer : GetSceneObject().GetComponentsInChildren<Renderer>(true)) {
        renderer->shadowCastingMode = castShadows;
        // The override turns the level's choice round: with receiveShadows false, a marked
        // renderer gets true, and with true it gets false.
        renderer->receiveShadows = receiveShadows != (renderer->GetSceneObject().GetComponent<ShadowControllerOverride>() != nullptr);
        if (torchLevel)
            std::ranges::for_each(renderer->materials, [this](Ref<Material>& shown) { LightByTorch(shown); });
    }
}

void ShadowController::WhenDestroyed()
{
    for (const auto& [name, material] : spotMaterials)
        World::Destroy(material);
}

void ShadowController::LightByTorch(Ref<Material>& shown)
{
    const Shader* shader = shown ? shown->GetShader() : nullptr;
    if (!shader)
        return;
    // Materials are told apart by name alone, so all that share a name get the copy of the first
    // one met.
    if (const Ref<Material>* known = spotMaterials.TryGet(shown->GetName())) {
        shown = *known;
        return;
    }
    // A shader that already ends with "Spot" is left alone, as is one without a variant.
    Shader* variant = shader->GetName().ends_with("Spot") ? nullptr : Shader::Find(shader->GetName() + "Spot");
    if (!variant)
        return;
    Material& copy = World::CreateAsset<Material>(*shown);
    copy.SetShader(variant);
    spotMaterials[shown->GetName()] = &copy;
    shown = &copy;
}

void LightShadowController::WhenEnabled()
{
    if (Light* light = GetSceneObject().GetComponent<Light>())
        light->shadows = EffectServices::canShowShadows() ? Light::ShadowType::Hard : Light::ShadowType::None;
}

#include "vfx/look/ShadowController.described.h"
