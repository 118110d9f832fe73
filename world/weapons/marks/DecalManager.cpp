/*
 * Gathers marks into shared meshes, so that many of one material are drawn by one renderer. The
 * start of a session lists the renderers that may take marks, and AddLevelRenderer puts later ones
 * into the same list. AddMark gets the open batch of a material from FindBatch, appends the
 * geometry and hands the mesh all its arrays again. The end of the session clears the lists and
 * destroys the objects and meshes.
 */
#include "world/weapons/marks/DecalManager.h"

#include "core/Collections.h"
#include "core/Layers.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "flow/sessions/GameSession.h"

// It must hear of the session before the first mark.
namespace
{

const ServiceRegistration<DecalManager> service;

} // namespace

void DecalManager::OnSessionStart(GameSession& /*session*/)
{
    levelRenderers.clear();
    for (MeshRenderer* renderer : World::FindAllLoaded<MeshRenderer>())
        if (renderer->GetSceneObject().IsActive() && !renderer->GetSceneObject().IsTemplate())
            AddLevelRenderer(*renderer);
}

void DecalManager::AddLevelRenderer(Renderer& renderer)
{
    if (renderer.IsEnabled() && renderer.GetSceneObject().GetLayer() == static_cast<int>(Layers::Default))
        AddUnique(levelRenderers, Ref<Renderer>(&renderer));
}

void DecalManager::OnSessionReleaseEnd(GameSession& /*session*/)
{
    levelRenderers.clear();
    batches.clear();
    // The loop runs over a copy of the children, so it does not depend on what Destroy does to the
    // list itself.
    for (Transform* batch : std::vector(GetTransform().GetChildren().begin(), GetTransform().GetChildren().end()))
        World::Destroy(&batch->GetSceneObject());
    // Full batches are no longer in batches, so their meshes can only be found through this list.
    for (Mesh* mesh : meshes)
        World::Destroy(mesh);
    meshes.clear();
}

DecalManager::Batch& DecalManager::FindBatch(Material& material)
{
    constexpr int maximumMarks = 100; // A new mark costs as much as all that it is drawn with.
    auto batch = std::ranges::find_if(batches, [&](const Batch& each) { return each.material == &material; });
    if (batch != batches.end() && batch->marks < maximumMarks)
        return *batch;
    // A full batch is replaced in its own slot. The 101st mark of a material gets a new mesh and
    // object, while the first 100 stay in the scene as a child of this object.
    if (batch == batches.end())
        batch = batches.insert(batch, Batch());
    Mesh& mesh = World::CreateAsset<Mesh>();
    meshes.emplace_back(&mesh);
    SceneObject& object = SceneObject::Create("Marks", &GetTransform());
    object.AddComponent<MeshFilter>().mesh = &mesh;
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMaterial(&material);
    renderer.SetCastShadows(false);
    *batch = {.material = &material, .mesh = &mesh};
    return *batch;
}

void DecalManager::AddMark(Material& material, const DecalGeometry& mark)
{
    Batch& batch = FindBatch(material);
    ++batch.marks;
    batch.geometry.Append(mark);
    batch.mesh->SetVertices(batch.geometry.vertices);
    batch.mesh->SetNormals(batch.geometry.normals);
    batch.mesh->SetUvs(batch.geometry.uvs);
    batch.mesh->SetTriangles(batch.geometry.triangles);
}

#include "world/weapons/marks/DecalManager.described.h"
