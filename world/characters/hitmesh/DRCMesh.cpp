/*
 * Turns the pose of a skinned renderer into triangles for the questions that DRCM asks, and finds
 * where a spot on the mesh is once the bones have moved on. For questions, the renderer bakes all
 * vertices, as a rule once a frame. For what sticks to the mesh, only the corners of one triangle
 * are skinned here, straight from the bones, so that path neither needs nor changes the posed
 * triangles. Both work on the mesh from GetCollisionMesh, so a triangle's number means the same in
 * each.
 */
#include "world/characters/hitmesh/DRCMesh.h"

#include "engine/GlobalState.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

namespace
{

Global<std::vector<Vector3>> bakedVertices; // Of whoever was posed last, for their memory.

} // namespace

std::string_view DRCMesh::FindMistake() const
{
    if (!renderComponent)
        return "DRCS.EXCEPTION: SkinnedMeshRenderer component is missing!";
    const auto* renderer = CastTo<SkinnedMeshRenderer>(renderComponent);
    if (!renderer)
        return "DRCS.EXCEPTION: The Renderer Component is not of type 'SkinnedMeshRenderer'";
    if (!renderer->mesh)
        return "DRCS.EXCEPTION: Skinned mesh renderer has no mesh!";
    if (useLODMesh && LODMesh && LODMesh->GetBindPoses().empty())
        return "DRCS.EXCEPTION: The LOD mesh has no skin information!";
    return {};
}

void DRCMesh::TransformVertices()
{
    if (bTransformOnce && posedFrame == Time::frameCount)
        return;
    posedFrame = Time::frameCount;
    auto& renderer = dynamic_cast<SkinnedMeshRenderer&>(*renderComponent);
    // The bake works on whatever mesh the renderer holds, so the collision mesh takes the place of
    // the shown one until the bake is done. It must be put back at the end, or the figure would be
    // drawn with it.
    const Ref<Mesh> shown = std::exchange(renderer.mesh, GetCollisionMesh());
    renderer.BakeVertices(*bakedVertices);
    if (const Mesh* mesh = renderer.mesh)
        triangles.Take(*mesh, *bakedVertices);
    else
        triangles.Clear();
    renderer.mesh = shown;
}

Triangle DRCMesh::GetTriangle(int triangle) const
{
    // Before the first pose there are no posed triangles, so the base class has to answer.
    return triangles.IsEmpty() ? DRCM::GetTriangle(triangle) : triangles.Get(triangle);
}

bool DRCMesh::CanStickObjectToMesh() const
{
    const auto* renderer = CastTo<SkinnedMeshRenderer>(renderComponent);
    const Mesh* mesh = GetCollisionMesh();
    return renderer && !renderer->bones.empty() && mesh && !mesh->GetSoundWeights().empty();
}

Transform* DRCMesh::GetBone(int bone) const
{
    const auto& bones = dynamic_cast<const SkinnedMeshRenderer&>(*renderComponent).bones;
    // The cast turns a negative number into a huge one, so a single comparison covers both ends of
    // the list.
    return static_cast<std::size_t>(bone) < bones.size() ? bones[bone].Get() : nullptr;
}

// The mesh and its weights must exist, which GetPointOnSkinnedMesh makes sure of before it calls
// this.
Vector3 DRCMesh::GetSkinnedVertex(int vertex) const
{
    const Mesh& mesh = *GetCollisionMesh();
    const Vector3 atRest = mesh.GetVertices()[vertex];
    const auto& [bones, weights] = mesh.GetSoundWeights()[vertex];
    Vector3 place;
    for (std::size_t i = 0; i < bones.size(); ++i) {
        if (weights[i] <= leastWeight)
            continue;
        const Transform* bone = GetBone(bones[i]);
        // The bind pose takes the vertex from rest into the space of the bone, and the bone takes
        // it to the world. The weighted places add up: x = 2 at weight 0.75 and x = 6 at 0.25 give
        // 3. A missing bone still gives its share, by the renderer's transform, as leaving it out
        // would pull the vertex towards the world's origin.
        place += (bone ? bone->GetLocalToWorld().TransformPoint(mesh.GetBindPoses()[bones[i]].TransformPoint(atRest))
                       : renderComponent->GetTransform().GetLocalToWorld().TransformPoint(atRest)) *
                 weights[i];
    }
    return place;
}

std::optional<DRCFace> DRCMesh::GetPointOnSkinnedMesh(int triangle, Vector3 barycentricCoordinate) const
{
    const std::span<const int> corners = GetCorners(triangle);
    if (!CanStickObjectToMesh() || corners.empty())
        return std::nullopt;
    const Triangle skinned{GetSkinnedVertex(corners[0]), GetSkinnedVertex(corners[1]), GetSkinnedVertex(corners[2])};
    const auto [a, b, c] = barycentricCoordinate;
    return DRCFace{skinned[0] * a + skinned[1] * b + skinned[2] * c, GetNormal(skinned)};
}

Transform* DRCMesh::GetClosestBone(int triangle, Vector3 barycentricCoordinate) const
{
    // This is also the check that weights, bones and corners exist, which the loops below rely on.
    const auto face = GetPointOnSkinnedMesh(triangle, barycentricCoordinate);
    if (!face)
        return nullptr;
    Transform* closest = nullptr;
    for (const int vertex : GetCorners(triangle)) {
        const auto& [bones, weights] = GetCollisionMesh()->GetSoundWeights()[vertex];
        for (std::size_t i = 0; i < bones.size(); ++i) {
            Transform* bone = weights[i] > leastWeight ? GetBone(bones[i]) : nullptr;
            // A weight only decides whether a bone takes part, not how much it counts. At equal
            // distances, the bone found first stays.
            if (bone && (!closest || Distance(bone->GetPosition(), face->point) < Distance(closest->GetPosition(), face->point)))
                closest = bone;
        }
    }
    return closest;
}

#include "world/characters/hitmesh/DRCMesh.described.h"
