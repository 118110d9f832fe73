// NavigationGraph.h: the ground on which figures can walk, as polygons, and the ways across it.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/Math.h"

class dtNavMesh;
class dtNavMeshQuery;

/// How a graph is stored, as JSON.
struct NavigationData {
    REFLECTED(NavigationData)

    std::vector<Vector3> vertices;
    /// Convex ones of three to six vertices, clockwise seen from above. Two that share an edge share its vertices.
    std::vector<std::vector<std::int32_t>> polygons;
};

/// A place on the graph.
struct NavigationNode {
    std::uint32_t polygon = 0; ///< as the library numbers it
    std::int32_t island = 0;   ///< polygons between which there is a way have the same
    Vector3 position;
};

class NavigationGraph
{
public:
    /// That of the level; null if there is none.
    static std::shared_ptr<const NavigationGraph> GetActive();
    static void SetActive(std::shared_ptr<const NavigationGraph> graph);

    /// Throws std::invalid_argument, or JsonError, for damaged data.
    static std::shared_ptr<const NavigationGraph> FromJson(std::string_view json);
    explicit NavigationGraph(const NavigationData& data);
    ~NavigationGraph();

    /// However far away it is. Given an island, only there.
    std::optional<NavigationNode> FindNearest(Vector3 position, std::optional<std::int32_t> island = {}) const;
    static bool IsPathPossible(const NavigationNode& from, const NavigationNode& to) { return from.island == to.island; }
    /// Whether the straight way leaves the graph.
    bool IsObstructed(const NavigationNode& from, Vector3 to) const;
    /// The corners of the shortest way, with both ends. Empty if there is none. They are good until the next search.
    std::span<const Vector3> FindPath(const NavigationNode& from, const NavigationNode& to) const;

private:
    struct Nearest;

    void NumberIslands(const NavigationData& data, const std::vector<std::uint16_t>& neighbours);

    std::vector<std::int32_t> islands; ///< of the polygons
    Bounds bounds;
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh;
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> query; ///< keeps the memory of its searches
};
