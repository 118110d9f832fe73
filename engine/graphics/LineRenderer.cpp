#include "engine/graphics/LineRenderer.h"

#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"

namespace
{

float GetTexturePlace(LineRenderer::TextureMode mode, float metres, float length, std::size_t point, std::size_t pointCount)
{
    switch (mode) {
    case LineRenderer::TextureMode::Tile:
        return metres;
    case LineRenderer::TextureMode::DistributePerSegment:
        return float(point) / float(pointCount - 1);
    case LineRenderer::TextureMode::RepeatPerSegment:
        return float(point);
    default:
        return metres / length;
    }
}

} // namespace

Mesh* LineRenderer::GetMesh()
{
    return mesh;
}

void LineRenderer::FaceCamera(const Camera& camera)
{
    // Kept for their memory alone.
    static std::vector<Vector3> path, vertices;
    static std::vector<Vector2> uvs;
    static std::vector<Color> vertexColors;
    static std::vector<int> triangles;

    const Matrix4x4& toWorld = GetTransform().GetLocalToWorld();
    path = points;
    if (!pointsInWorld)
        std::ranges::transform(path, path.begin(), [&](Vector3 point) { return toWorld.TransformPoint(point); });
    float length = 0;
    for (std::size_t i = 1; i < path.size(); ++i)
        length += Distance(path[i - 1], path[i]);

    vertices.clear();
    uvs.clear();
    vertexColors.clear();
    triangles.clear();
    const Matrix4x4 toLocal = Inverse(toWorld);
    const float firstSide = toWorld.IsMirrored() ? -1 : 1;
    float metres = 0;
    for (std::size_t i = 0; length > 0 && i < path.size(); ++i) {
        const std::size_t last = i > 0 ? i - 1 : 0, next = std::min(i + 1, path.size() - 1);
        metres += Distance(path[last], path[i]);
        const Vector3 view = camera.orthographic ? camera.GetTransform().GetForward() : path[i] - camera.GetTransform().GetPosition();
        const Vector3 aside = Normalize(Cross(view, path[next] - path[last])) * (Lerp(startWidth, endWidth, metres / length) / 2);
        const float u = GetTexturePlace(textureMode, metres, length, i, path.size());
        for (const float side : {firstSide, -firstSide}) {
            vertices.push_back(toLocal.TransformPoint(path[i] + aside * side));
            uvs.push_back({u, side > 0 ? 1.f : 0.f});
            vertexColors.push_back(colors.Evaluate(metres / length));
        }
        const int corner = int(2 * i);
        if (i > 0)
            triangles.insert(triangles.end(), {corner - 2, corner, corner - 1, corner - 1, corner, corner + 1});
    }

    if (!mesh) {
        mesh = &World::CreateAsset<Mesh>();
        mesh->MarkDynamic();
    }
    mesh->SetVertices(vertices);
    mesh->SetUvs(uvs);
    mesh->SetColors(vertexColors);
    mesh->SetTriangles(triangles);
}

void LineRenderer::WhenDestroyed()
{
    World::Destroy(mesh);
    Renderer::WhenDestroyed();
}

#include "engine/graphics/LineRenderer.described.h"
