// How UIClipper cuts quads and polygons. Everything here lies in the clip space of an element.

#include "ui/framework/view/Polygons.h"
#include "ui/framework/view/UIClipper.h"

namespace
{

/// What is returned, until the next call.
struct Buffers {
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
};
// Both cutting functions share this, so a call of one can overwrite what the other has returned.
Buffers buffers;

Vector2 TakeSmaller(Vector2 a, Vector2 b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y)};
}

Vector2 TakeLarger(Vector2 a, Vector2 b)
{
    return {std::max(a.x, b.x), std::max(a.y, b.y)};
}

/// Whether four points are the corners of a rectangle whose sides run along the axes.
bool IsUpright(std::span<const Vector2> polygon)
{
    const auto isStraight = [&](std::size_t a, std::size_t b) {
        const Vector2 side = polygon[b] - polygon[a];
        // One of the two components has to be nearly zero; deviations of less than a thousandth
        // are tolerated.
        return std::min(std::abs(side.x), std::abs(side.y)) < 0.001f;
    };
    return polygon.size() == 4 && isStraight(0, 1) && isStraight(1, 2) && isStraight(2, 3) && isStraight(3, 0);
}

/// Takes the points over into the buffers. The function gives each its uv, v downwards.
template<class ComputeUV>
UIClipper::Clipped Fill(std::span<const Vector2> points, bool hasUVs, ComputeUV computeUV)
{
    buffers.vertices.clear();
    buffers.uvs.clear();
    for (const Vector2 point : points) {
        buffers.vertices.push_back({point.x, -point.y, 0});
        if (hasUVs) {
            const Vector2 uv = computeUV(point);
            buffers.uvs.push_back({uv.x, 1 - uv.y});
        }
    }
    // The spans are taken here, so the triangles have to be in place before Fill is called.
    return {buffers.vertices, buffers.uvs, buffers.triangles};
}

} // namespace

UIClipper::Clipped UIClipper::ClipVertices(std::span<const Vector2> quad, std::span<const Vector2> uvs, Area area)
{
    if (area.empty())
        return {};
    const Vector2 width = quad[1] - quad[0];
    const Vector2 height = quad[3] - quad[0];
    const auto computeUV = [&](Vector2 point) {
        const Vector2 place = point - quad[0];
        // Solves place = width * x + height * y. With width (10, 0), height (0, 20) and place (5,
        // 5), the whole is 200, x is 0.5 and y is 0.25. If the corners run the other way, the
        // signs flip above and below the line and cancel out.
        const float whole = width.x * height.y - width.y * height.x;
        const float x = (place.x * height.y - place.y * height.x) / whole;
        const float y = (width.x * place.y - width.y * place.x) / whole;
        return uvs[0] + (uvs[1] - uvs[0]) * x + (uvs[3] - uvs[0]) * y;
    };

    buffers.triangles.clear();
    if (!IsUpright(quad) || !IsUpright(area)) {
        const std::vector<Vector2> common = Polygons::Intersect(quad, area);
        // A fan around corner 0, which needs a convex piece: five corners give 0 1 2, 0 2 3 and 0
        // 3 4. Without a common piece it adds nothing.
        for (int corner = 2; corner < int(common.size()); ++corner)
            buffers.triangles.insert(buffers.triangles.end(), {0, corner - 1, corner});
        return Fill(common, !uvs.empty(), computeUV);
    }
    const Vector2 minimum = TakeSmaller(area[0], area[2]);
    const Vector2 maximum = TakeLarger(area[0], area[2]);
    std::array<Vector2, 4> clamped;
    // Each corner keeps its index, which the fixed triangles below rely on. A quad from x = 0 to
    // 10 beside an area from 20 to 40 collapses onto x = 20, so its diagonal has no width.
    for (std::size_t i = 0; i < 4; ++i)
        clamped[i] = TakeSmaller(TakeLarger(quad[i], minimum), maximum);
    const Vector2 diagonal = clamped[2] - clamped[0];
    if (std::min(std::abs(diagonal.x), std::abs(diagonal.y)) < 0.001f)
        return {};
    buffers.triangles = {0, 1, 3, 2, 3, 1};
    return Fill(clamped, !uvs.empty(), computeUV);
}

UIClipper::Clipped UIClipper::ClipVerticesNonQuad(std::span<const Vector2> polygon, const Rect& vertexRect, const Rect* uvRect, Area area)
{
    const std::vector<Vector2> common = Polygons::Intersect(polygon, area);
    buffers.triangles.clear();
    // This piece may have dents, so a fan wouldn't do. Triangulate appends, hence the clearing
    // before.
    Polygons::Triangulate(common, buffers.triangles);
    // Without uvRect the function is never called, so the null pointer isn't followed.
    return Fill(common, uvRect, [&](Vector2 point) {
        return Vector2{uvRect->x + (point.x - vertexRect.x) / vertexRect.width * uvRect->width,
                       uvRect->y + (point.y - vertexRect.y) / vertexRect.height * uvRect->height};
    });
}
