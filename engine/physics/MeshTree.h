// MeshTree.h: finds the triangles of a mesh by place. For engine/physics/ alone.
#pragma once

#include <memory>
#include <vector>

#include <btBulletCollisionCommon.h>

#include "engine/Math.h"

class Mesh;

/// It costs a millisecond for some hundred triangles, so all colliders of a mesh share one.
class MeshTree
{
public:
    /// Null if the mesh has no triangles or refers to vertices that it lacks.
    static std::shared_ptr<const MeshTree> Of(const Mesh& mesh);

    explicit MeshTree(const Mesh& mesh);

    std::array<Vector3, 3> GetCorners(int triangle) const;
    std::span<const int, 3> GetIndices(int triangle) const { return std::span<const int, 3>(&indices[triangle * 3], 3); }
    /// The library never changes it.
    btBvhTriangleMeshShape& GetShape() const { return *shape; }
    std::span<const Vector3> GetVertices() const { return vertices; }

    template<class Visitor>
    void VisitTriangles(const Bounds& box, Visitor&& visitor) const
    {
        struct Bridge final : btTriangleCallback {
            explicit Bridge(Visitor& visitor) : visitor(visitor) {}
            void processTriangle(btVector3*, int, int triangle) override { visitor(triangle); }
            Visitor& visitor;
        } bridge(visitor);
        const Vector3 low = box.GetMinimum(), high = box.GetMaximum();
        shape->processAllTriangles(&bridge, {low.x, low.y, low.z}, {high.x, high.y, high.z});
    }

private:
    std::vector<Vector3> vertices;
    std::vector<int> indices; ///< of all parts of the mesh
    btTriangleIndexVertexArray triangles;
    std::unique_ptr<btBvhTriangleMeshShape> shape;
};
