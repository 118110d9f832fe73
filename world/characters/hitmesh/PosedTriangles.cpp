#include "world/characters/hitmesh/PosedTriangles.h"

#include "engine/graphics/Mesh.h"

void PosedTriangles::Clear()
{
    triangles.clear();
    boxes.clear();
}

void PosedTriangles::Take(const Mesh& mesh, const Matrix4x4& matrix)
{
    Clear();
    const std::span<const Vector3> vertices = mesh.GetVertices();
    for (std::size_t part = 0; part < mesh.GetPartCount(); ++part) {
        const std::span<const int> indices = mesh.GetTriangles(part);
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            Triangle& triangle = triangles.emplace_back();
            for (std::size_t corner = 0; corner < 3; ++corner) {
                const auto vertex = static_cast<std::size_t>(indices[i + corner]);
                if (vertex >= vertices.size()) {
                    triangles.clear();
                    return;
                }
                triangle[corner] = vertices[vertex];
            }
        }
    }
    if (matrix != Matrix4x4())
        for (Triangle& triangle : triangles)
            for (Vector3& corner : triangle)
                corner = matrix.TransformPoint(corner);
    MakeBoxes();
}

void PosedTriangles::MakeBoxes()
{
    constexpr float margin = 0.001f;
    for (std::size_t begin = 0; begin < triangles.size(); begin += trianglesInBox) {
        const std::size_t end = std::min(begin + trianglesInBox, triangles.size());
        Vector3 low = triangles[begin][0], high = low;
        for (std::size_t i = begin; i < end; ++i)
            for (const Vector3 corner : triangles[i]) {
                low = {std::min(low.x, corner.x), std::min(low.y, corner.y), std::min(low.z, corner.z)};
                high = {std::max(high.x, corner.x), std::max(high.y, corner.y), std::max(high.z, corner.z)};
            }
        boxes.push_back(Bounds::FromCorners(low - Vector3::one * margin, high + Vector3::one * margin));
    }
}
