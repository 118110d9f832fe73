/*
 * Drives the dissolve value of a figure's materials and reports when they are gone. The set
 * gathers the dissolvers around it; its StartDissolve gives them fresh materials, the death's
 * keyword and look, and a callback. After that, values come in through OverrideCurveValue, and the
 * first one of at least 1 ends the dissolve. ResetDissolver drops the callback and the keyword, so
 * that the figure can be used again.
 */
#include "world/characters/death/MaterialDissolver.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "world/characters/FigureObjects.h"
#include "world/characters/death/DeathMatrixManager.h"

void MaterialDissolver::UpdateMaterialValues(float value)
{
    const PropertyId property(materialVariableName);
    for (const Ref<Material>& material : dissolveMaterials)
        if (material)
            material->SetFloat(property, value);
}

// Going on with values of 1 does no harm: the callback has been taken out by then.
void MaterialDissolver::OverrideCurveValue(float value)
{
    overrideCurveValue = value;
    UpdateMaterialValues(value);
    if (value >= 1)
        HandleDissolveComplete();
}

void MaterialDissolver::MaterialDissolverUpdate()
{
    // Goes through OverrideCurveValue, so a repeated value of 1 can also end a dissolve.
    if (overrideCurveValue >= 0)
        OverrideCurveValue(overrideCurveValue);
}

void MaterialDissolver::StartDissolve(Callback<void()> onComplete, float initialValue)
{
    onDissolveComplete = std::move(onComplete);
    // Doesn't test for the end, so a figure that is to appear can begin at 1 without calling back
    // at once.
    UpdateMaterialValues(initialValue);
}

void MaterialDissolver::HandleDissolveComplete()
{
    // The member is emptied before the call, so the callback may start the next dissolve without
    // its new callback being lost.
    if (const auto callback = std::exchange(onDissolveComplete, {}))
        callback();
}

void MaterialDissolver::ActivateDissolverKeyword(std::string_view keyword)
{
    for (const Ref<Material>& material : dissolveMaterials)
        if (material)
            for (const std::string& each : DeathMatrixManager::GetDeathShaderKeywords())
                material->SetKeyword(each, each == keyword);
}

void MaterialDissolver::ResetDissolver()
{
    constexpr float whole = 0.01f;
    // Dropped without being called: a figure that is reset hasn't dissolved.
    onDissolveComplete = {};
    UpdateMaterialValues(whole);
    ActivateDissolverKeyword("");
}

void MaterialDissolver::Initialise(const SceneObject& owner)
{
    if (dissolveMaterials.empty())
        TakeMaterials(owner);
    UpdateMaterialValues(0);
}

void MaterialDissolver::TakeMaterials(const SceneObject& owner)
{
    // Cleared first, or materials from an earlier life would stay in the list.
    dissolveMaterials.clear();
    for (auto* renderer : owner.GetComponentsInChildren<Renderer>())
        for (std::size_t i = 0; i < renderer->materials.size(); ++i)
            if (Material* material = renderer->GetOwnMaterial(i))
                dissolveMaterials.emplace_back(material);
}

void MaterialDissolverSetManager::Initialise()
{
    materialDissolvers.clear();
    const Transform* parent = GetTransform().GetParent();
    // Must run before StartDissolve fills the lists, because a dissolver that has materials counts
    // as one that names its own and is left out.
    for (auto* dissolver : (parent ? parent : &GetTransform())->GetSceneObject().GetComponentsInChildren<MaterialDissolver>(true))
        if (dissolver->dissolveMaterials.empty())
            materialDissolvers.emplace_back(dissolver);
}

void MaterialDissolverSetManager::StartDissolve(std::string_view dissolverID, const Callback<void()>& onComplete, float initialValue)
{
    if (materialDissolvers.empty())
        Initialise();
    if (dissolverID.empty())
        return;
    const std::string keyword = DeathMatrixManager::GetDeathShaderKeyword(dissolverID);
    for (const Ref<MaterialDissolver>& dissolver : materialDissolvers) {
        if (!dissolver)
            continue;
        // Taken anew for each death, and before the keyword and the look, which go to the
        // materials in this list.
        dissolver->TakeMaterials(dissolver->GetSceneObject());
        dissolver->ActivateDissolverKeyword(keyword);
        for (const Ref<Material>& material : dissolver->dissolveMaterials)
            DeathMatrixManager::SetPlayerMaterial(*material, dissolverID, initialValue);
        // With three dissolvers the callback runs three times, so it must bear being repeated.
        dissolver->StartDissolve(onComplete, initialValue);
    }
}

void MaterialDissolverSetManager::OverrideCurveValue(float value)
{
    // Works on a copy, since a callback at the value 1 may change the list during the loop.
    for (const Ref<MaterialDissolver>& dissolver : std::vector(materialDissolvers))
        if (dissolver)
            dissolver->OverrideCurveValue(value);
}

void MaterialDissolverSetManager::ResetDissolvers()
{
    for (const Ref<MaterialDissolver>& dissolver : materialDissolvers)
        if (dissolver)
            dissolver->ResetDissolver();
}

#include "world/characters/death/MaterialDissolver.described.h"
