// PosedTriangles.h: the triangles of a mesh as it is bent now, for many rays.
#pragma once

#include <span>
#include <vector>

#include "world/characters/hitmesh/HitGeometry.h"

class Mesh;

class PosedTriangles
{
public:
    /// Those of all its parts, one part after the other. None, if one of them lacks a vertex.
    void Take(const Mesh& mesh, const Matrix4x4& matrix = {});
    /// With the vertices elsewhere.
    void Take(const Mesh& mesh, std::span<const Vector3> vertices);
    /// Takes the memory for that many.
    void Reserve(std::size_t count);
    void Clear();

    bool IsEmpty() const { return triangles.empty(); }
    std::size_t GetCount() const { return triangles.size(); }
    const Triangle& Get(int triangle) const { return triangles.at(triangle); }

    /// Visits the triangles in their order until the visitor, who gets number and corners, says false. Those in boxes that can't matter
    /// are left out.
    template<class Box, class Visitor>
    void Visit(const Box& canMatter, const Visitor& visitor) const
    {
        for (std::size_t box = 0; box < boxes.size(); ++box) {
            if (!canMatter(boxes[box]))
                continue;
            const std::size_t end = std::min((box + 1) * trianglesInBox, triangles.size());
            for (std::size_t i = box * trianglesInBox; i < end; ++i)
                if (!visitor(static_cast<int>(i), triangles[i]))
                    return;
        }
    }

private:
    static constexpr std::size_t trianglesInBox = 32;

    void TakeCorners(const Mesh& mesh, std::span<const Vector3> vertices);
    void MakeBoxes();

    std::vector<Triangle> triangles;
    std::vector<Bounds> boxes; ///< a little larger than need be, as flat ones could be missed
};
