/*
 * Makes a mark's mesh from the triangles of the level. Those near the box are brought into its
 * coordinates, tested for their angle, clipped at its six faces and split into triangles again.
 * AddSurface may run for several colliders, then Finish once, since it appends uvs for all
 * vertices, and Move last. From Finish on, vertices, normals and uvs run in parallel, so Append
 * can join marks by shifting indices.
 */
#include "world/weapons/marks/DecalGeometry.h"

#include "core/ScratchList.h"
#include "engine/graphics/Mesh.h"
#include "engine/physics/Collider.h"

namespace
{

using Polygon = std::vector<Vector3>;

/// Leaves what is on the near side of a face of the box.
void Clip(Polygon& polygon, float Vector3::* axis, float side)
{
    constexpr float face = 0.5f;
    // Above 0 the point is outside. The sign lets one test serve both faces: at -0.7 with side -1
    // the excess is 0.2.
    const auto getExcess = [&](Vector3 point) { return point.*axis * side - face; };
    Polygon inside;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vector3 corner = polygon[i], next = polygon[(i + 1) % polygon.size()];
        const float here = getExcess(corner), there = getExcess(next);
        if (here <= 0)
            inside.push_back(corner);
        // Adds the point where the edge crosses the face. From 0.3 to 0.7 the excesses are -0.2
        // and 0.2, so the share is 0.5 and the point lies at 0.5. The divisor can't be 0, because
        // the two ends lie on different sides.
        if ((here <= 0) != (there <= 0))
            inside.push_back(LerpUnclamped(corner, next, here / (here - there)));
    }
    polygon = std::move(inside);
}

/// Triangles are counted through all parts of a mesh.
std::span<const int> GetCorners(const Mesh& mesh, int triangle)
{
    // With parts of 4 and 6 triangles, triangle 5 starts at index 15; less the 12 indices of the
    // first part, that is 3 in the second. A number beyond the last part gives an empty span,
    // which AddSurface skips.
    std::size_t first = static_cast<std::size_t>(triangle) * 3;
    for (std::size_t part = 0; part < mesh.GetPartCount(); ++part) {
        const std::span<const int> indices = mesh.GetTriangles(part);
        if (first + 3 <= indices.size())
            return indices.subspan(first, 3);
        first -= indices.size();
    }
    return {};
}

} // namespace

void DecalGeometry::AddSurface(const MeshCollider& surface, const Matrix4x4& toMark, float maxAngle)
{
    const Mesh* mesh = surface.GetSharedMesh();
    if (!mesh)
        return;
    ScratchList<int> near;
    // The search works in the collider's coordinates, so the box is taken there by the inverse
    // matrix.
    surface.FindTriangles(Bounds{{}, Vector3::one / 2}.Transformed(Inverse(toMark)), near);
    for (const int triangle : near) {
        const std::span<const int> corners = GetCorners(*mesh, triangle);
        Polygon polygon;
        for (const int corner : corners)
            polygon.push_back(toMark.TransformPoint(mesh->GetVertices()[corner]));
        if (polygon.empty())
            continue;
        // Taken before clipping, which can leave fewer than three corners.
        const Vector3 normal = Normalize(Cross(polygon[1] - polygon[0], polygon[2] - polygon[0]));
        // The angle is 0 for a surface that squarely faces the mark, and 90 for one seen edge-on.
        if (AngleBetween(normal, -Vector3::forward) >= maxAngle)
            continue;
        for (const auto axis : {&Vector3::x, &Vector3::y, &Vector3::z})
            for (const float side : {1.f, -1.f})
                Clip(polygon, axis, side);
        if (polygon.size() < 3)
            continue;
        // Clipping a triangle leaves a convex polygon, so a fan from its first corner covers it:
        // four corners give 0, 1, 2 and 0, 2, 3.
        const int first = AddVertex(polygon[0], normal);
        for (std::size_t i = 2; i < polygon.size(); ++i) {
            const int second = AddVertex(polygon[i - 1], normal), third = AddVertex(polygon[i], normal);
            triangles.insert(triangles.end(), {first, second, third});
        }
    }
}

/// Triangles that meet share their corners, so that the mark doesn't tear where it is lifted.
int DecalGeometry::AddVertex(Vector3 position, Vector3 normal)
{
    // In the mark's coordinates, so a hundredth of the box's size.
    constexpr float together = 0.01f;
    for (std::size_t i = 0; i < vertices.size(); ++i)
        if (SquaredLength(vertices[i] - position) < together * together) {
            // Where two walls meet at a right angle, the shared corner is lifted along the
            // diagonal between them.
            normals[i] = Normalize(normals[i] + normal);
            return static_cast<int>(i);
        }
    vertices.push_back(position);
    normals.push_back(normal);
    return static_cast<int>(vertices.size()) - 1;
}

void DecalGeometry::Finish(const Rect& picture, float pushDistance)
{
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        // Read before the vertex is lifted, so that the push doesn't shift the picture. If the
        // picture goes from 0.5 to 1, a vertex at 0 gets 0.75.
        uvs.push_back({Lerp(picture.x, picture.GetRight(), vertices[i].x + 0.5f), Lerp(picture.y, picture.GetTop(), vertices[i].y + 0.5f)});
        vertices[i] += normals[i] * pushDistance;
    }
}

void DecalGeometry::Move(const Matrix4x4& matrix)
{
    const Matrix4x4 upright = Transpose(Inverse(matrix)); // Normals stay so on what is stretched.
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        vertices[i] = matrix.TransformPoint(vertices[i]);
        normals[i] = Normalize(upright.TransformDirection(normals[i]));
    }
}

void DecalGeometry::Append(const DecalGeometry& other)
{
    // Must be counted before the insertion: with 4 vertices already here, the other mark's index 2
    // becomes 6.
    const int first = static_cast<int>(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    normals.insert(normals.end(), other.normals.begin(), other.normals.end());
    uvs.insert(uvs.end(), other.uvs.begin(), other.uvs.end());
    for (const int index : other.triangles)
        triangles.push_back(first + index);
}
