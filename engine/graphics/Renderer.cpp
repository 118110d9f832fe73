#include "engine/graphics/Renderer.h"

#include "engine/GlobalState.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace
{

Global<std::vector<Renderer*>> enabledRenderers;

} // namespace

void Renderer::WhenEnabled()
{
    enabledRenderers->push_back(this);
}

void Renderer::WhenDisabled()
{
    std::erase(*enabledRenderers, this);
}

void Renderer::WhenDestroyed()
{
    if (ownMaterials.empty())
        return;
    const std::vector<Renderer*> renderers = World::FindAllLoaded<Renderer>();
    for (Material* material : ownMaterials) {
        // A copy of the scene object shows the same material, and inherits it.
        const auto heir = std::ranges::find_if(renderers, [&](const Renderer* other) {
            return other != this && std::find(other->materials.begin(), other->materials.end(), material) != other->materials.end();
        });
        if (heir == renderers.end())
            World::Destroy(material);
        else
            (*heir)->ownMaterials.push_back(material);
    }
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

Material* Renderer::GetOwnMaterial(std::size_t part)
{
    Material* material = part < materials.size() ? materials[part].Get() : nullptr;
    if (!material || std::find(ownMaterials.begin(), ownMaterials.end(), material) != ownMaterials.end())
        return material;
    Material& copy = World::CreateAsset<Material>(*material);
    ownMaterials.push_back(&copy);
    materials[part] = &copy;
    return &copy;
}

std::span<Renderer* const> Renderer::GetEnabled()
{
    return *enabledRenderers;
}

#include "engine/graphics/Renderer.described.h"
