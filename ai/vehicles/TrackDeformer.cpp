/*
 * Bends a mesh by moving its vertices up and down with nearby anchor transforms. WhenCreated swaps
 * in a copy, remembers its unbent vertices and lists for each anchor those close to it. EachFrame
 * rebuilds the shape from these lists. Without a mesh nothing is set up, and EachFrame returns at
 * once.
 */
#include "ai/vehicles/TrackDeformer.h"

#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"

namespace
{

Mesh& Copy(const Mesh& original)
{
    Mesh& copy = World::CreateAsset<Mesh>();
    copy.SetName(original.GetName());
    copy.MarkDynamic();
    copy.SetVertices(original.GetVertices());
    copy.SetNormals(original.GetNormals());
    copy.SetTangents(original.GetTangents());
    copy.SetColors(original.GetColors());
    copy.SetUvs(original.GetUvs());
    copy.SetUvs2(original.GetUvs2());
    for (std::size_t part = 0; part < original.GetPartCount(); ++part)
        copy.SetTriangles(original.GetTriangles(part), part);
    return copy;
}

} // namespace

void TrackDeformer::WhenCreated()
{
    auto* filter = GetSceneObject().GetComponent<MeshFilter>();
    if (!filter || !filter->mesh)
        return;
    thisMesh = &Copy(*filter->mesh);
    filter->mesh = thisMesh;
    initialVertices.assign(thisMesh->GetVertices().begin(), thisMesh->GetVertices().end());
    for (Transform* transform : Anchor_Array) {
        if (!transform)
            continue;
        Anchor anchor{.transform = transform, .height = transform->GetLocalPosition().y};
        const Vector3 place = GetTransform().InverseTransformPoint(transform->GetPosition());
        // Only x and z count, so vertices at any height belong to the anchor. One within reach of
        // two anchors is listed for both, and their raises add up.
        for (int i = 0; i < std::ssize(initialVertices); ++i)
            if (std::abs(initialVertices[i].x - place.x) < toleranceX && std::abs(initialVertices[i].z - place.z) < toleranceZ)
                anchor.vertices.push_back(i);
        anchors.push_back(std::move(anchor));
    }
}

void TrackDeformer::WhenDestroyed()
{
    World::Destroy(thisMesh);
}

void TrackDeformer::EachFrame()
{
    if (!thisMesh)
        return;
    // Starting from the unbent shape each frame keeps the raises from piling up.
    currentVertices = initialVertices;
    for (const Anchor& anchor : anchors) {
        if (!anchor.transform)
            continue;
        // An anchor that began at 0.4 and is now at 0.55 lifts its vertices by 0.15.
        const float raise = anchor.transform->GetLocalPosition().y - anchor.height;
        for (const int vertex : anchor.vertices)
            currentVertices[vertex].y += raise;
    }
    thisMesh->SetVertices(currentVertices);
}

#include "ai/vehicles/TrackDeformer.described.h"
