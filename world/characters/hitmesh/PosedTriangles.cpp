/*
 * Gathers the triangles of a mesh in one flat list and lays a box around each run of 32, so that
 * Visit can pass over a whole run at once. Both forms of Take copy the corners first and make the
 * boxes last, since these are measured from the finished corners. Only the position in the two
 * lists ties a box to its triangles: box 2 belongs to those from 64 on.
 */
#include "world/characters/hitmesh/PosedTriangles.h"

#include "engine/graphics/Mesh.h"

namespace
{

Vector3 GetLowest(Vector3 a, Vector3 b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}

Vector3 GetHighest(Vector3 a, Vector3 b)
{
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

} // namespace

void PosedTriangles::Clear()
{
    triangles.clear();
    boxes.clear();
}

void PosedTriangles::Reserve(std::size_t count)
{
    triangles.reserve(count);
    // One more than the full groups, for the rest: 70 triangles reserve 70 / 32 + 1 = 3 boxes, for
    // 32, 32 and 6.
    boxes.reserve(count / trianglesInBox + 1);
}

void PosedTriangles::Take(const Mesh& mesh, const Matrix4x4& matrix)
{
    TakeCorners(mesh, mesh.GetVertices());
    if (matrix != Matrix4x4())
        for (Triangle& triangle : triangles)
            for (Vector3& corner : triangle)
                corner = matrix.TransformPoint(corner);
    MakeBoxes();
}

void PosedTriangles::Take(const Mesh& mesh, std::span<const Vector3> vertices)
{
    TakeCorners(mesh, vertices);
    MakeBoxes();
}

void PosedTriangles::TakeCorners(const Mesh& mesh, std::span<const Vector3> vertices)
{
    std::size_t count = 0;
    // Counted first, as growing the list later could move its memory away from under the pointer.
    for (std::size_t part = 0; part < mesh.GetPartCount(); ++part)
        count += mesh.GetTriangles(part).size() / 3;
    triangles.resize(count); // Those of the last pose are written over.
    Triangle* next = triangles.data();
    for (std::size_t part = 0; part < mesh.GetPartCount(); ++part) {
        const std::span<const int> indices = mesh.GetTriangles(part);
        for (std::size_t i = 0; i < indices.size(); i += 3) {
            const auto a = static_cast<std::size_t>(indices[i]), b = static_cast<std::size_t>(indices[i + 1]),
                       c = static_cast<std::size_t>(indices[i + 2]);
            // A negative index has become a huge number by the cast and ends here too. MakeBoxes
            // then finds no triangles and makes no boxes.
            if (std::max({a, b, c}) >= vertices.size())
                return Clear();
            Triangle& triangle = *next++; // One by one: a whole triangle would take three times as long.
            triangle[0] = vertices[a];
            triangle[1] = vertices[b];
            triangle[2] = vertices[c];
        }
    }
}

void PosedTriangles::MakeBoxes()
{
    constexpr float margin = 0.001f;
    boxes.clear();
    for (std::size_t begin = 0; begin < triangles.size(); begin += trianglesInBox) {
        const std::size_t end = std::min(begin + trianglesInBox, triangles.size());
        // Begins at a real corner; beginning at zero would stretch each box to the origin.
        Vector3 low = triangles[begin][0], high = low;
        for (std::size_t i = begin; i < end; ++i) {
            const auto& [a, b, c] = triangles[i];
            low = GetLowest(low, GetLowest(a, GetLowest(b, c)));
            high = GetHighest(high, GetHighest(a, GetHighest(b, c)));
        }
        boxes.push_back(Bounds::FromCorners(low - Vector3::one * margin, high + Vector3::one * margin));
    }
}
