/*
 * Keeps the list of enabled renderers and the ownership of materials that were copied for single
 * renderers. Disabling leaves a null in the list, which GetEnabled removes before it hands the
 * list out. The materials of a destroyed renderer wait in leftMaterials until TidyUp gives them to
 * a renderer that still shows them, or destroys them. GetOwnMaterial makes such copies, or refills
 * a spare one.
 */
#include "engine/graphics/Renderer.h"

#include "engine/GlobalState.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace
{

/// Each knows its place, so that it leaves at once; the gaps are closed before the next use.
struct EnabledRenderers {
    std::vector<Renderer*> list;
    bool hasGaps = false;
};
Global<EnabledRenderers> enabledRenderers;
/// Of renderers that were destroyed. Others may show them.
Global<std::vector<Ref<Material>>> leftMaterials;

} // namespace

void Renderer::WhenEnabled()
{
    place = enabledRenderers->list.size();
    enabledRenderers->list.push_back(this);
}

void Renderer::WhenDisabled()
{
    // Erasing here would shift the places of those behind it.
    enabledRenderers->list[place] = nullptr;
    enabledRenderers->hasGaps = true;
}

void Renderer::WhenDestroyed()
{
    leftMaterials->insert(leftMaterials->end(), ownMaterials.begin(), ownMaterials.end());
}

void Renderer::TidyUp()
{
    GetEnabled();
    if (leftMaterials->empty())
        return;
    std::set<Material*> unused(leftMaterials->begin(), leftMaterials->end());
    leftMaterials->clear();
    for (Renderer* renderer : World::FindAllLoaded<Renderer>()) {
        // A copy of the scene object shows the same material, and inherits it.
        for (Material* material : renderer->materials) {
            // This succeeds once for each material, so that the first renderer found showing it
            // becomes its one owner.
            if (unused.erase(material))
                renderer->ownMaterials.push_back(material);
        }
    }
    for (Material* material : unused)
        World::Destroy(material);
}

Bounds Renderer::GetBounds()
{
    const Mesh* mesh = GetMesh();
    return mesh ? mesh->GetBounds().Transformed(GetTransform().GetLocalToWorld()) : Bounds{GetTransform().GetPosition(), {}};
}

Material* Renderer::GetMaterial() const
{
    return materials.empty() ? nullptr : materials.front().Get();
}

void Renderer::SetMaterial(Material* material)
{
    materials = {material};
}

Material* Renderer::FindSpareMaterial() const
{
    for (Material* material : ownMaterials) {
        // A copy of the scene object may show it.
        const auto isShown = [=](const Renderer* renderer) {
            return std::ranges::any_of(renderer->materials, [=](const Ref<Material>& shown) { return shown == material; });
        };
        // This renderer is asked separately, as it may be disabled and so missing from
        // GetEnabled().
        if (material && !isShown(this) && std::ranges::none_of(GetEnabled(), isShown))
            return material;
    }
    return nullptr;
}

Material* Renderer::GetOwnMaterial(std::size_t part)
{
    Material* material = part < materials.size() ? materials[part].Get() : nullptr;
    if (!material || std::find(ownMaterials.begin(), ownMaterials.end(), material) != ownMaterials.end())
        return material;
    // After SetMaterial(A), this method and SetMaterial(B), the copy of A is no longer shown; the
    // next call fills it from B instead of making a second one.
    Material* copy = FindSpareMaterial();
    if (copy)
        copy->CopyFrom(*material);
    else
        ownMaterials.emplace_back(copy = &World::CreateAsset<Material>(*material));
    materials[part] = copy;
    return copy;
}

std::span<Renderer* const> Renderer::GetEnabled()
{
    if (std::exchange(enabledRenderers->hasGaps, false)) {
        std::erase(enabledRenderers->list, nullptr);
        // Of [A, null, C], C moves from 2 to 1, and must know that when it is disabled.
        for (std::size_t i = 0; i < enabledRenderers->list.size(); ++i)
            enabledRenderers->list[i]->place = i;
    }
    return enabledRenderers->list;
}

#include "engine/graphics/Renderer.described.h"
