/*
 * Turns a mesh into a plain record that a document can hold, and back into a mesh. Of strings the
 * triangles of all parts together and notes how many indices each has; Make cuts them apart by
 * these sizes. A single part has no sizes noted, which Make reads as one part with all indices.
 */
#include "sceneio/StoredMesh.h"

#include "engine/World.h"
#include "engine/graphics/Mesh.h"

StoredMesh StoredMesh::Of(const Mesh& mesh)
{
    const auto copy = [](const auto values) { return std::vector(values.begin(), values.end()); };
    StoredMesh stored{.n = mesh.GetName(),
                      .vx = copy(mesh.GetVertices()),
                      .uv = copy(mesh.GetUvs()),
                      .uv2 = copy(mesh.GetUvs2()),
                      .col = copy(mesh.GetColors()),
                      .nor = copy(mesh.GetNormals()),
                      .tan = copy(mesh.GetTangents())};
    for (std::size_t part = 0; part < mesh.GetPartCount(); ++part) {
        const std::span<const int> triangles = mesh.GetTriangles(part);
        stored.tri.insert(stored.tri.end(), triangles.begin(), triangles.end());
        stored.parts.push_back(int(triangles.size()));
    }
    if (stored.parts.size() == 1)
        stored.parts.clear();
    return stored;
}

Mesh& StoredMesh::Make() const
{
    std::vector<int> sizes = parts.empty() ? std::vector{int(tri.size())} : parts;
    std::size_t first = 0;
    for (const int size : sizes) {
        // Checked before the mesh is made, as nobody would own it after an exception. With 9
        // indices, sizes 6 and 3 fit, but after 6 only 3 are left, so another 6 throws.
        if (size < 0 || std::size_t(size) > tri.size() - first || size % 3 != 0)
            throw std::runtime_error("the triangles of the mesh don't fit its parts");
        first += std::size_t(size);
    }
    auto& mesh = World::CreateAsset<Mesh>();
    mesh.SetName(n);
    mesh.SetVertices(vx);
    mesh.SetUvs(uv);
    mesh.SetUvs2(uv2);
    mesh.SetColors(col);
    mesh.SetNormals(nor);
    mesh.SetTangents(tan);
    first = 0;
    for (std::size_t part = 0; part < sizes.size(); ++part) {
        mesh.SetTriangles(std::span(tri).subspan(first, std::size_t(sizes[part])), part);
        first += std::size_t(sizes[part]);
    }
    return mesh;
}

#include "sceneio/StoredMesh.described.h"
