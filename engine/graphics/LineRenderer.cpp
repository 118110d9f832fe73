/*
 * Lays a band along the points, turned towards one camera, and keeps it in a mesh of its own.
 * FaceCamera rewrites that mesh at each call, so GetMesh gives the band for the last camera, or
 * null before the first.
 */
#include "engine/graphics/LineRenderer.h"

#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"

Mesh* LineRenderer::GetMesh()
{
    return mesh;
}

void LineRenderer::FaceCamera(const Camera& camera)
{
    // Kept for their memory alone.
    static std::vector<BandPoint> path;
    static Band band;
    static std::vector<Vector2> uvs2;

    const Matrix4x4& toWorld = GetTransform().GetLocalToWorld();
    path.clear();
    float length = 0;
    for (const Vector3 point : points) {
        path.push_back({pointsInWorld ? point : toWorld.TransformPoint(point)});
        if (path.size() > 1)
            length += Distance(path[path.size() - 2].position, path.back().position);
    }
    float metres = 0;
    // Width and colour go by the way covered, not by the number of the point: with points at 0, 1
    // and 4 metres, the second gets 0.25. A length of zero skips this, as it would divide by zero.
    for (std::size_t i = 0; length > 0 && i < path.size(); ++i) {
        if (i > 0)
            metres += Distance(path[i - 1].position, path[i].position);
        path[i].width = Lerp(startWidth, endWidth, metres / length);
        path[i].color = colors.Evaluate(metres / length);
    }
    band.Clear();
    band.Add(path, textureMode, camera, toWorld);

    if (!mesh) {
        mesh = &World::CreateAsset<Mesh>();
        mesh->MarkDynamic();
    }
    mesh->SetVertices(band.vertices);
    mesh->SetUvs(band.uvs);
    uvs2.assign(band.vertices.size(), {1, 0}); // Tells the shaders of particles that this is a band and no dot.
    mesh->SetUvs2(uvs2);
    mesh->SetColors(band.colors);
    mesh->SetTriangles(band.triangles);
}

void LineRenderer::WhenDestroyed()
{
    World::Destroy(mesh);
    Renderer::WhenDestroyed();
}

#include "engine/graphics/LineRenderer.described.h"
