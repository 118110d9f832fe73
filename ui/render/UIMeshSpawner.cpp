/*
 * Ages the particles and rebuilds one mesh from those that are left, each time UpdateSystem runs.
 * A particle's point goes through the game's camera to the screen, then through the interface's
 * camera to a part of its view, and from there to the plane of the mesh. WhenStarted has to make
 * the mesh first; without it nothing ages.
 */
#include "ui/render/UIMeshSpawner.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"

namespace
{

/// Where the drawn particles go. All spawners share its memory.
struct Lists {
    void Append(const UIMeshSpawner::ZubParticle& particle, Vector3 center, float height);

    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<Color> colors;
    std::vector<int> triangles;
};

void Lists::Append(const UIMeshSpawner::ZubParticle& particle, Vector3 center, float height)
{
    // A lifetime of 0 would divide by zero, so such a particle stays at the start of its curves.
    const float time = particle.lifeTime > 0 ? particle.age / particle.lifeTime : 0;
    const float scale = particle.scaleMul * particle.size.Evaluate(time) * height;
    Color top = particle.defaultColour, bottom = particle.defaultColour;
    if (particle.alpha) {
        top.a = bottom.a = particle.alpha->Evaluate(time);
    } else {
        top = particle.gradientTop ? particle.gradientTop->Evaluate(time) : top;
        bottom = particle.gradientBottom ? particle.gradientBottom->Evaluate(time) : bottom;
    }
    const int first = int(vertices.size());
    for (std::size_t i = 0; i < particle.vertices.size(); ++i) {
        vertices.push_back(center + particle.vertices[i] * scale);
        // Of vertices 0 to 7, the numbers 0, 1, 4 and 5 take the upper colour, the others the
        // lower one.
        colors.push_back(i % 4 < 2 ? top : bottom);
    }
    uvs.insert(uvs.end(), particle.uv.begin(), particle.uv.end());
    // A particle's corners count from its own first vertex: after 8 vertices of others, its corner
    // 2 becomes 10.
    for (const int corner : particle.triangles)
        triangles.push_back(first + corner);
}

} // namespace

void UIMeshSpawner::WhenStarted()
{
    MeshFilter* filter = GetSceneObject().GetComponent<MeshFilter>();
    mesh = &World::CreateAsset<Mesh>();
    mesh->MarkDynamic();
    (filter ? *filter : GetSceneObject().AddComponent<MeshFilter>()).mesh = mesh;
}

void UIMeshSpawner::WhenDestroyed()
{
    World::Destroy(mesh);
}

void UIMeshSpawner::ClearAllParticles()
{
    // Only an age above the lifetime ends a particle, so the added second makes this work even if
    // the game's time stands still.
    for (ZubParticle& particle : particles)
        particle.age = particle.lifeTime + 1;
}

void UIMeshSpawner::UpdateSystem()
{
    if (particles.empty() || !mesh)
        return;
    // When the last one ends here, UpdateMesh still runs and empties the mesh, so the early return
    // above leaves no old picture behind.
    std::erase_if(particles, [](ZubParticle& each) { return (each.age += Time::delta) > each.lifeTime; });
    UpdateMesh();
}

void UIMeshSpawner::UpdateMesh()
{
    const Camera* game = worldSpaceCamera ? worldSpaceCamera : *gameCamera;
    const Camera* interface = screenSpaceCamera ? screenSpaceCamera : *interfaceCamera;
    mesh->Clear();
    if (particles.empty() || !game || !interface)
        return;
    static Lists lists;
    lists.vertices.clear();
    lists.uvs.clear();
    lists.colors.clear();
    lists.triangles.clear();
    const Vector3 origin = interface->GetTransform().GetPosition();
    // orthographicSize is half the height: 5 with an aspect of 1.6 gives 16 by 10. A place of 0.75
    // across then lies 4 to the right of the camera.
    const Vector3 size{2 * interface->orthographicSize * interface->GetAspect(), 2 * interface->orthographicSize, 0};
    // Two passes put particles with a zBias above 0 after the others in the triangles. Points
    // behind the game's camera, where seen.z isn't above 0, are left out.
    for (const bool isInFront : {false, true}) {
        for (const ZubParticle& particle : particles) {
            const Vector3 seen = game->WorldToScreen(particle.position);
            if (particle.zBias < 0 || (particle.zBias > 0) != isInFront || seen.z <= 0)
                continue;
            const Vector3 place = interface->ScreenToViewport(seen);
            const Vector3 drift = particle.direction * (particle.lifeTime > 0 ? particle.age / particle.lifeTime : 0);
            lists.Append(particle, {origin.x + size.x * (place.x - 0.5f + drift.x), origin.y + size.y * (place.y - 0.5f + drift.y), 0},
                         size.y);
        }
    }
    mesh->SetVertices(lists.vertices);
    mesh->SetUvs(lists.uvs);
    mesh->SetColors(lists.colors);
    mesh->SetTriangles(lists.triangles);
}

#include "ui/render/UIMeshSpawner.described.h"
