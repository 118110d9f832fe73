// DecalGeometry.h: cuts out of a surface what a mark covers.
#pragma once

#include <vector>

#include "engine/Math.h"

class MeshCollider;

struct DecalGeometry {
    std::vector<Vector3> vertices;
    std::vector<Vector3> normals;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;

    /// In the coordinates of the mark, whose box goes from -0.5 to 0.5. The matrix leads there from those of the collider. Surfaces that
    /// are turned away by more than the angle, in degrees, are left out.
    void AddSurface(const MeshCollider& surface, const Matrix4x4& toMark, float maxAngle);
    /// Covers all with that part of a picture, and lifts it off the surface.
    void Finish(const Rect& picture, float pushDistance);
    /// To the world, or wherever else.
    void Move(const Matrix4x4& matrix);
    void Append(const DecalGeometry& other);

private:
    int AddVertex(Vector3 position, Vector3 normal);
};
