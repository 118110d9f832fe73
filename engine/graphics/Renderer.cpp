#include "engine/graphics/Renderer.h"

#include "engine/GlobalState.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace
{

Global<std::vector<Renderer*>> enabledRenderers;
/// Of renderers that were destroyed. Others may show them.
Global<std::vector<Ref<Material>>> leftMaterials;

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
    leftMaterials->insert(leftMaterials->end(), ownMaterials.begin(), ownMaterials.end());
}

void Renderer::EndUnusedMaterials()
{
    if (leftMaterials->empty())
        return;
    std::set<Material*> unused(leftMaterials->begin(), leftMaterials->end());
    leftMaterials->clear();
    for (Renderer* renderer : World::FindAllLoaded<Renderer>()) {
        // A copy of the scene object shows the same material, and inherits it.
        for (Material* material : renderer->materials) {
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
