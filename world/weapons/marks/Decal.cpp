/*
 * Lays a mark on the level's meshes within its box. BuildDecal collects the surfaces in the mark's
 * own coordinates and has DecalGeometry cut and finish them. The result goes to DecalManager in
 * world coordinates, or into a mesh on this object, where it stays local because the object's
 * transform places it.
 */
#include "world/weapons/marks/Decal.h"

#include "core/Helper.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/Collider.h"
#include "platform/DeviceSettings.h"
#include "world/weapons/marks/DecalManager.h"

Bounds Decal::GetBounds() const
{
    return Bounds{{}, Vector3::one / 2}.Transformed(GetTransform().GetLocalToWorld());
}

void Decal::BuildDecal(bool batched)
{
    if (!material || DeviceSettings::Instance()->DeviceCapsPerfLevel() < devCapsPerfLevel)
        return;
    DecalManager& manager = *DecalManager::Instance();
    const Bounds bounds = GetBounds();
    const Matrix4x4 toMark = GetTransform().GetWorldToLocal();
    DecalGeometry mark;
    for (Renderer* renderer : manager.GetLevelRenderers()) {
        // A rough choice by boxes along the world's axes; the exact cut happens in AddSurface.
        if (!renderer || !renderer->IsActiveAndEnabled() || !renderer->GetBounds().Intersects(bounds))
            continue;
        // Read from right to left, the matrix leads from the collider to the world and from there
        // into the mark's box.
        if (const auto* surface = renderer->GetSceneObject().GetComponent<MeshCollider>())
            mark.AddSurface(*surface, toMark * renderer->GetTransform().GetLocalToWorld(), maxAngle);
    }
    // Has to come before Move, as it works out the picture's coordinates from positions within the
    // box.
    mark.Finish(picture, pushDistance);
    if (batched && !mark.triangles.empty()) {
        mark.Move(GetTransform().GetLocalToWorld());
        manager.AddMark(*material, mark);
    }
    if (batched)
        return;
    auto& filter = Helper::GetOrAddComponent<MeshFilter>(GetSceneObject());
    Helper::GetOrAddComponent<MeshRenderer>(GetSceneObject()).SetMaterial(material);
    // Made once and refilled when the mark is built again. This object owns it and destroys it in
    // WhenDestroyed.
    if (!ownMesh)
        ownMesh = &World::CreateAsset<Mesh>();
    filter.mesh = ownMesh;
    ownMesh->SetVertices(mark.vertices);
    ownMesh->SetNormals(mark.normals);
    ownMesh->SetUvs(mark.uvs);
    ownMesh->SetTriangles(mark.triangles);
}

void Decal::WhenDestroyed()
{
    World::Destroy(ownMesh);
}

#include "world/weapons/marks/Decal.described.h"
