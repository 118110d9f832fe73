// MeshEdges.h: outlines, corners and refinement of triangle meshes, given as vertices and as indices, three for each triangle.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Math.h"

namespace EdgeHelpers
{

struct Edge {
    std::int32_t v1 = 0;            ///< from this vertex
    std::int32_t v2 = 0;            ///< to this one, in the winding order of the triangle
    std::int32_t triangleIndex = 0; ///< where the indices of its triangle begin

    bool operator==(const Edge&) const = default;
};

std::vector<Edge> GetEdges(std::span<const std::int32_t> indices);
/// Those that only one triangle has.
std::vector<Edge> FindBoundary(std::vector<Edge> edges);
/// Puts them in an order in which each begins where the one before ends, as far as they connect.
std::vector<Edge> SortEdges(std::vector<Edge> edges);
/// The vertices that belong to one or two triangles, in ascending order.
std::vector<std::int32_t> FindCorners(std::span<const std::int32_t> indices);

float TriangleArea(Vector3 a, Vector3 b, Vector3 c);

/// Split triangles until none is larger, or has a longer edge, than the limit, which must be above 0. They return the number of
/// splits; the normals are then to be computed anew.
int SubDivideMeshByArea(std::vector<Vector3>& vertices, std::vector<std::int32_t>& indices, float maxArea);
int SubDivideMeshByEdgeLength(std::vector<Vector3>& vertices, std::vector<std::int32_t>& indices, float maxEdgeLength);

/// Makes triangles share vertices that are closer than the tolerance. Vertices that are no longer used stay.
void WeldVertices(std::span<const Vector3> vertices, std::span<std::int32_t> indices, float tolerance);

} // namespace EdgeHelpers
