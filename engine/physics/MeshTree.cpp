/*
 * Copies the vertices and triangles of a mesh and builds a search tree of Bullet over them. It is
 * made when first asked for and then kept in the mesh for later callers.
 */
#include "engine/physics/MeshTree.h"

#include "engine/graphics/Mesh.h"

std::shared_ptr<const MeshTree> MeshTree::Of(const Mesh& mesh)
{
    bool hasTriangles = false;
    for (std::size_t part = 0; part < mesh.GetPartCount(); ++part) {
        // One part that can't be drawn rules out the whole mesh, while parts without triangles
        // don't matter.
        if (!mesh.GetTriangles(part).empty() && !mesh.CanDraw(part))
            return nullptr;
        hasTriangles = hasTriangles || !mesh.GetTriangles(part).empty();
    }
    if (!hasTriangles)
        return nullptr;
    if (!mesh.tree)
        mesh.tree = std::make_shared<MeshTree>(mesh);
    return mesh.tree;
}

MeshTree::MeshTree(const Mesh& mesh) : vertices(mesh.GetVertices().begin(), mesh.GetVertices().end())
{
    // Triangles are numbered through all parts: after a part with 10, the third of the next one is
    // number 12.
    for (std::size_t part = 0; part < mesh.GetPartCount(); ++part)
        indices.insert(indices.end(), mesh.GetTriangles(part).begin(), mesh.GetTriangles(part).end());
    // The library keeps only pointers into both lists, so they must not change from here on.
    btIndexedMesh part;
    part.m_numTriangles = static_cast<int>(indices.size() / 3);
    part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(indices.data());
    part.m_triangleIndexStride = 3 * sizeof(int);
    part.m_numVertices = static_cast<int>(vertices.size());
    part.m_vertexBase = reinterpret_cast<const unsigned char*>(vertices.data());
    part.m_vertexStride = sizeof(Vector3);
    triangles.addIndexedMesh(part);
    shape = std::make_unique<btBvhTriangleMeshShape>(&triangles, true);
}

std::array<Vector3, 3> MeshTree::GetCorners(int triangle) const
{
    const std::span<const int, 3> corners = GetIndices(triangle);
    return {vertices[corners[0]], vertices[corners[1]], vertices[corners[2]]};
}
