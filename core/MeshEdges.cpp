/*
 * Works on lists of indices in which three in a row form a triangle and their order is its
 * winding. GetEdges turns them into directed edges, FindBoundary drops those that two triangles
 * share, and SortEdges lines up the rest as outlines, so each takes what the one before returns.
 * The two subdividing functions share one loop, which goes over the triangles until a pass splits
 * none, and they append to the caller's vectors. Welding only rewrites indices.
 */
#include "core/MeshEdges.h"

namespace EdgeHelpers
{

// The indices 0, 1, 2, 2, 1, 3 give 0-1, 1-2, 2-0 with triangleIndex 0, then 2-1, 1-3, 3-2 with
// triangleIndex 3. One or two indices left over at the end are ignored.
std::vector<Edge> GetEdges(std::span<const std::int32_t> indices)
{
    std::vector<Edge> edges;
    for (std::int32_t i = 0; i + 2 < std::ssize(indices); i += 3)
        for (int corner = 0; corner < 3; ++corner)
            edges.push_back({indices[i + corner], indices[i + (corner + 1) % 3], i});
    return edges;
}

std::vector<Edge> FindBoundary(std::vector<Edge> edges)
{
    // Neighbours run along their common edge in opposite directions.
    for (std::size_t i = edges.size(); i-- > 1;) {
        for (std::size_t other = i; other-- > 0;) {
            if (edges[other].v1 == edges[i].v2 && edges[other].v2 == edges[i].v1) {
                // The later edge goes first, so that the position of the earlier one still holds.
                // As two edges leave, i steps back once more than the loop does: if 5 was the last
                // of 6 edges, 4 remain and 3 must come next.
                edges.erase(edges.begin() + i--);
                edges.erase(edges.begin() + other);
                break;
            }
        }
    }
    return edges;
}

std::vector<Edge> SortEdges(std::vector<Edge> edges)
{
    // 0-1, 2-0, 1-3, 3-2 becomes 0-1, 1-3, 3-2, 2-0. Where no edge continues the run, the one that
    // happens to stand next begins another.
    for (std::size_t i = 0; i + 2 < edges.size(); ++i) {
        const auto next = std::find_if(edges.begin() + i + 1, edges.end(), [&](const Edge& edge) { return edge.v1 == edges[i].v2; });
        if (next != edges.end())
            std::iter_swap(edges.begin() + i + 1, next);
    }
    return edges;
}

std::vector<std::int32_t> FindCorners(std::span<const std::int32_t> indices)
{
    // The map's order makes the result ascending. Vertices that no triangle uses aren't counted,
    // and so aren't corners.
    std::map<std::int32_t, int> uses;
    for (const std::int32_t vertex : indices)
        ++uses[vertex];
    std::vector<std::int32_t> corners;
    for (const auto& [vertex, count] : uses)
        if (count <= 2)
            corners.push_back(vertex);
    return corners;
}

float TriangleArea(Vector3 a, Vector3 b, Vector3 c)
{
    return Length(Cross(a - b, a - c)) / 2;
}

namespace
{

/// Calls split(triangle) for each triangle until none is split any more. It may append triangles, which come next time.
template<class Split>
int SplitAll(std::vector<std::int32_t>& indices, float limit, Split split)
{
    // Written this way round, the test refuses NaN too.
    if (!(limit > 0))
        throw std::invalid_argument("Triangles can't be split without end.");
    int total = 0;
    int splits;
    do {
        splits = 0;
        for (std::size_t i = 0, end = indices.size(); i + 2 < end; i += 3)
            splits += split(i);
        total += splits;
    } while (splits != 0);
    return total;
}

} // namespace

int SubDivideMeshByArea(std::vector<Vector3>& vertices, std::vector<std::int32_t>& indices, float maxArea)
{
    return SplitAll(indices, maxArea, [&](std::size_t i) {
        const std::int32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
        // An area that is NaN counts as small enough, or the passes would never end.
        if (!(TriangleArea(vertices[a], vertices[b], vertices[c]) > maxArea))
            return false;
        const auto middle = static_cast<std::int32_t>(vertices.size());
        vertices.push_back((vertices[a] + vertices[b] + vertices[c]) / 3);
        // Each part keeps the winding and a third of the area. With a limit of 2, an area of 10
        // becomes 3.33 and then 1.11, which takes 1 + 3 = 4 splits.
        indices[i + 2] = middle;
        indices.insert(indices.end(), {b, c, middle, c, a, middle});
        return true;
    });
}

int SubDivideMeshByEdgeLength(std::vector<Vector3>& vertices, std::vector<std::int32_t>& indices, float maxEdgeLength)
{
    return SplitAll(indices, maxEdgeLength, [&](std::size_t i) {
        for (int corner = 0; corner < 3; ++corner) {
            const std::int32_t from = indices[i + corner], to = indices[i + (corner + 1) % 3], third = indices[i + (corner + 2) % 3];
            // The first edge that is too long is halved, even if another is longer; the rest waits
            // for the next pass. Triangles with a common edge each add their own vertex at its
            // middle, which WeldVertices can join.
            if (!(Distance(vertices[from], vertices[to]) > maxEdgeLength))
                continue;
            const auto middle = static_cast<std::int32_t>(vertices.size());
            vertices.push_back((vertices[from] + vertices[to]) / 2);
            std::ranges::copy(std::array{from, middle, third}, indices.begin() + i);
            indices.insert(indices.end(), {middle, to, third});
            return true;
        }
        return false;
    });
}

void WeldVertices(std::span<const Vector3> vertices, std::span<std::int32_t> indices, float tolerance)
{
    // The lowest vertex within the tolerance, or -1 for one that stays itself. The distance must
    // be below the tolerance, so 0 joins nothing, not even equal vertices.
    std::vector<std::int32_t> target(vertices.size(), -1);
    for (std::size_t i = 0; i < vertices.size(); ++i)
        for (std::size_t j = i + 1; j < vertices.size(); ++j)
            if (target[j] < 0 && SquaredLength(vertices[i] - vertices[j]) < tolerance * tolerance)
                target[j] = static_cast<std::int32_t>(i);
    for (std::int32_t& index : indices)
        index = target[index] < 0 ? index : target[index];
}

} // namespace EdgeHelpers
