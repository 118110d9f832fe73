/*
 * Turns a line of points into a strip of triangles by giving each point two vertices, pushed apart
 * at right angles to both the view and the line. Add works in world coordinates and converts only
 * the finished vertices to those of the object. Bands pile up in the shared lists until Clear
 * empties them.
 */
#include "engine/graphics/Band.h"

#include "engine/Transform.h"
#include "engine/graphics/Camera.h"

namespace
{

float GetTexturePlace(BandTexture texture, float metres, float length, std::size_t point, std::size_t pointCount)
{
    switch (texture) {
    case BandTexture::Tile:
        return metres;
    case BandTexture::DistributePerSegment:
        return float(point) / float(pointCount - 1);
    case BandTexture::RepeatPerSegment:
        return float(point);
    default:
        return metres / length;
    }
}

} // namespace

void Band::Add(std::span<const BandPoint> points, BandTexture texture, const Camera& camera, const Matrix4x4& toWorld)
{
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        length += Distance(points[i - 1].position, points[i].position);
    // An empty list or a single point ends here too, so neither length nor pointCount - 1 is zero
    // in the divisions of GetTexturePlace.
    if (length == 0)
        return;
    const Matrix4x4 toLocal = Inverse(toWorld);
    // Drawing swaps front and back for mirrored objects; starting with the other side makes up for
    // that.
    const float firstSide = toWorld.IsMirrored() ? -1 : 1;
    float metres = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vector3 last = points[i > 0 ? i - 1 : 0].position, next = points[std::min(i + 1, points.size() - 1)].position;
        const auto& [position, width, color] = points[i];
        metres += Distance(last, position);
        const Vector3 view = camera.orthographic ? camera.GetTransform().GetForward() : position - camera.GetTransform().GetPosition();
        const Vector3 aside = Normalize(Cross(view, next - last)) * (width / 2);
        const float u = GetTexturePlace(texture, metres, length, i, points.size());
        const int corner = int(vertices.size());
        for (const float side : {firstSide, -firstSide}) {
            vertices.push_back(toLocal.TransformPoint(position + aside * side));
            uvs.push_back({u, side > 0 ? 1.f : 0.f});
            colors.push_back(color);
        }
        // The second point of a first band has corner 2 and adds 0 2 1 and 1 2 3.
        if (i > 0)
            triangles.insert(triangles.end(), {corner - 2, corner, corner - 1, corner - 1, corner, corner + 1});
    }
}

void Band::Clear()
{
    vertices.clear();
    uvs.clear();
    colors.clear();
    triangles.clear();
}
