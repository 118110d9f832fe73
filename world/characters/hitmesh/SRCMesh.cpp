/*
 * Keeps the triangles of a stiff object in a frame that has only its position, its rotation and a
 * possible mirroring. What is left of the object's matrix, mainly its scale, is worked into the
 * corners, and they are taken again only when that remainder changes.
 */
#include "world/characters/hitmesh/SRCMesh.h"

#include "engine/Transform.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"

namespace
{

/// Up to what turning the object does to the last digits.
bool IsNear(const Matrix4x4& a, const Matrix4x4& b)
{
    // The tolerance grows with the number, but is never below that for 1: 0.00001 at 0.5, 0.001 at
    // 100.
    return std::ranges::equal(a.elements, b.elements,
                              [](float one, float other) { return std::abs(one - other) <= 1e-5f * std::max(std::abs(one), 1.f); });
}

} // namespace

std::string_view SRCMesh::FindMistake() const
{
    if (!renderComponent)
        return "DRCS.EXCEPTION: use this component with objects that have MeshRenderer and MeshFilter components attached!";
    if (!CastTo<MeshRenderer>(renderComponent))
        return "DRCS.EXCEPTION: The Renderer Component is not of type 'MeshRenderer'";
    if (!useLODMesh && !renderComponent->GetMesh())
        return "DRCS.EXCEPTION: Mesh Filter component has no mesh!";
    return {};
}

Matrix4x4 SRCMesh::GetFrame() const
{
    // Fronts of triangles stay fronts when the object is mirrored.
    const Transform& transform = renderComponent->GetTransform();
    const bool isMirrored = transform.GetLocalToWorld().IsMirrored();
    return Matrix4x4::FromPose(transform.GetPosition(), transform.GetRotation(), {isMirrored ? -1.f : 1.f, 1, 1});
}

void SRCMesh::TransformVertices()
{
    Matrix4x4 present = Inverse(GetFrame()) * renderComponent->GetTransform().GetLocalToWorld();
    // Frame and object share their position, so only rounding errors are left in this column. Far
    // from the origin they could grow beyond what IsNear allows.
    for (int row = 0; row < 3; ++row)
        present(row, 3) = 0;
    const Mesh* mesh = GetCollisionMesh();
    if (!mesh || (!triangles.IsEmpty() && IsNear(present, scale)))
        return;
    scale = present;
    triangles.Take(*mesh, scale);
}

#include "world/characters/hitmesh/SRCMesh.described.h"
