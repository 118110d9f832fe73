/*
 * Turns stored polygons into a Detour mesh of a single tile and answers questions about places and
 * ways on it. The constructor checks the data, rounds the vertices to a 16-bit grid, joins
 * polygons at shared edges and numbers the islands that hang together. Callers first turn a
 * position into a node with FindNearest, then pass nodes to IsObstructed or FindPath. The searches
 * share the memory of query, and FindPath also returns a view of a buffer that its next call
 * overwrites.
 */
#include "engine/navigation/NavigationGraph.h"

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>

#include "engine/GlobalState.h"
#include "engine/Json.h"

namespace
{

// Marks an unused vertex slot and an edge with nothing behind it, so no real index may have this
// value.
constexpr std::uint16_t none = 0xFFFF;
constexpr std::size_t corners = DT_VERTS_PER_POLYGON;
// Detour's default filter leaves out polygons that have no flag set, so each one gets this.
constexpr std::uint16_t walkable = 1;

Global<std::shared_ptr<const NavigationGraph>> active;

Vector3 ToVector(const float* place)
{
    return {place[0], place[1], place[2]};
}

const dtQueryFilter& GetFilter()
{
    static const dtQueryFilter filter;
    return filter;
}

/// The library believes whatever it's given.
void Check(const NavigationData& data)
{
    const auto refuse = [](std::string_view what) { throw std::invalid_argument(fmt::format("The navigation graph has {}.", what)); };
    if (data.vertices.size() < 3 || data.vertices.size() >= none || data.polygons.empty() || data.polygons.size() >= none)
        refuse("no polygons, or too many");
    // The negated comparison refuses NaN too, which would pass a plain test for being too large.
    for (const Vector3 vertex : data.vertices)
        if (!(Length(vertex) < 1e5f))
            refuse("a vertex that is nowhere");
    for (const std::vector<std::int32_t>& polygon : data.polygons) {
        if (polygon.size() < 3 || polygon.size() > corners)
            refuse("a polygon without three to six vertices");
        for (std::size_t i = 0; i < polygon.size(); ++i)
            if (polygon[i] < 0 || std::size_t(polygon[i]) >= data.vertices.size() || std::ranges::count(polygon, polygon[i]) > 1)
                refuse("a polygon with a vertex that doesn't exist, or comes twice");
        for (std::size_t i = 0; i < polygon.size(); ++i) {
            const auto at = [&](std::size_t k) { return data.vertices[polygon[k % polygon.size()]]; };
            // Seen from above, clockwise edges turn with a positive y: (0,0,1) followed by (1,0,0)
            // gives 1. The tolerance lets corners on a straight line through, where rounding may
            // give slightly less than 0.
            if (Cross(at(i + 1) - at(i), at(i + 2) - at(i + 1)).y < -1e-3f)
                refuse("a polygon that isn't convex, or looks down");
        }
    }
}

/// For each polygon its vertices, then which polygon lies behind each edge.
std::vector<std::uint16_t> MakePolygons(const NavigationData& data)
{
    // Each polygon has 12 slots, 6 for vertices and 6 for neighbours. The full size is set at once
    // because open keeps pointers into it, which growing would break.
    std::vector<std::uint16_t> polygons(data.polygons.size() * corners * 2, none);
    // Edges seen from one side so far, by their direction, each with the neighbour slot to fill in
    // once the other side turns up.
    std::map<std::pair<int, int>, std::uint16_t*> open;
    for (std::size_t i = 0; i < data.polygons.size(); ++i) {
        const std::vector<std::int32_t>& polygon = data.polygons[i];
        std::uint16_t* const vertices = &polygons[i * corners * 2];
        std::uint16_t* const neighbours = vertices + corners;
        for (std::size_t k = 0; k < polygon.size(); ++k) {
            vertices[k] = static_cast<std::uint16_t>(polygon[k]);
            const int from = polygon[k], to = polygon[(k + 1) % polygon.size()];
            // Both polygons run clockwise, so they pass their common edge in opposite directions:
            // what one stores as (4, 7) the other looks up from (7, 4).
            if (const auto other = open.find({to, from}); other != open.end()) {
                // The slot's offset tells whose it is: polygon 3 has slots 36 to 47, and 42 / 12
                // is 3.
                neighbours[k] = static_cast<std::uint16_t>((other->second - polygons.data()) / (corners * 2));
                *other->second = static_cast<std::uint16_t>(i);
                // A matched edge is closed, so a third polygon on it can't overwrite the pair.
                open.erase(other);
            } else {
                // An edge that stays in here to the end keeps none as its neighbour and is part of
                // the rim.
                open.emplace(std::pair(from, to), &neighbours[k]);
            }
        }
    }
    return polygons;
}

} // namespace

std::shared_ptr<const NavigationGraph> NavigationGraph::GetActive()
{
    return *active;
}

void NavigationGraph::SetActive(std::shared_ptr<const NavigationGraph> graph)
{
    active = std::move(graph);
}

std::shared_ptr<const NavigationGraph> NavigationGraph::FromJson(std::string_view json)
{
    return std::make_shared<const NavigationGraph>(JsonValue::Parse(json).As<NavigationData>());
}

NavigationGraph::NavigationGraph(const NavigationData& data)
    : mesh(dtAllocNavMesh(), dtFreeNavMesh), query(dtAllocNavMeshQuery(), dtFreeNavMeshQuery)
{
    Check(data);
    bounds = Bounds::Around(data.vertices);
    const Vector3 low = bounds.GetMinimum();
    // The longest side sets one step for all axes. With a size of 120 the step is 0.002, and a
    // vertex 30 from the low corner is stored as 15000. The minimum of 1 keeps the step above zero
    // for tiny graphs.
    const float size = std::max({bounds.GetSize().x, bounds.GetSize().y, bounds.GetSize().z, 1.f});
    const float step = size / 60'000; // Places are stored in 16 bits.
    std::vector<std::uint16_t> vertices;
    for (const Vector3 vertex : data.vertices)
        for (const float part : {vertex.x - low.x, vertex.y - low.y, vertex.z - low.z})
            vertices.push_back(static_cast<std::uint16_t>(std::lround(part / step)));
    const std::vector<std::uint16_t> polygons = MakePolygons(data);
    const std::vector<std::uint16_t> flags(data.polygons.size(), walkable);
    const std::vector<std::uint8_t> areas(data.polygons.size(), 0);

    dtNavMeshCreateParams stored{};
    stored.verts = vertices.data();
    stored.vertCount = static_cast<int>(data.vertices.size());
    stored.polys = polygons.data();
    stored.polyFlags = flags.data();
    stored.polyAreas = areas.data();
    stored.polyCount = static_cast<int>(data.polygons.size());
    stored.nvp = corners;
    dtVcopy(stored.bmin, &low.x);
    const Vector3 high = bounds.GetMaximum();
    dtVcopy(stored.bmax, &high.x);
    stored.cs = stored.ch = step;
    stored.walkableHeight = 2;
    stored.walkableClimb = 0.5f;
    stored.buildBvTree = true;
    unsigned char* bytes = nullptr;
    int length = 0;
    if (!dtCreateNavMeshData(&stored, &bytes, &length))
        throw std::invalid_argument("The navigation graph can't be used.");
    // With DT_TILE_FREE_DATA the mesh owns the bytes once it has accepted them; if it fails, they
    // still have to be freed here.
    if (dtStatusFailed(mesh->init(bytes, length, DT_TILE_FREE_DATA))) {
        dtFree(bytes);
        throw std::invalid_argument("The navigation graph can't be used.");
    }
    // The second argument is the number of search nodes; if they ran out, findPath would stop
    // short of its goal. 10 polygons get 64, 500 get 1000. The query points to the mesh, and as
    // the later member it is destroyed first.
    query->init(mesh.get(), std::clamp(static_cast<int>(data.polygons.size()) * 2, 64, 65'000));
    NumberIslands(data, polygons);
}

NavigationGraph::~NavigationGraph() = default;

// Floods from each polygon that has no number yet, across the neighbour slots laid out by
// MakePolygons. An island is named by its lowest polygon, so the numbers have gaps: if 0 and 1 are
// joined and 2 is alone, they get 0, 0 and 2.
void NavigationGraph::NumberIslands(const NavigationData& data, const std::vector<std::uint16_t>& polygons)
{
    islands.assign(data.polygons.size(), -1);
    std::vector<std::size_t> reached;
    for (std::size_t start = 0; start < islands.size(); ++start) {
        if (islands[start] >= 0)
            continue;
        islands[start] = static_cast<std::int32_t>(start);
        reached.assign(1, start);
        while (!reached.empty()) {
            const std::size_t polygon = reached.back();
            reached.pop_back();
            for (const std::uint16_t next : std::span(polygons).subspan(polygon * corners * 2 + corners, corners)) {
                if (next == none || islands[next] >= 0)
                    continue;
                // Numbered before it is pushed, so that no polygon gets onto the stack twice.
                islands[next] = static_cast<std::int32_t>(start);
                reached.push_back(next);
            }
        }
    }
}

// Collects the nearest place while queryPolygons hands over polygons in batches; distance and
// found carry the best one from batch to batch.
struct NavigationGraph::Nearest final : dtPolyQuery {
    Nearest(const NavigationGraph& graph, Vector3 position, std::optional<std::int32_t> island)
        : graph(graph), position(position), island(island)
    {
    }
    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override
    {
        for (const dtPolyRef polygon : std::span(polygons, static_cast<std::size_t>(count))) {
            // In a mesh of one tile, the index within the tile is also the polygon's index in the
            // data and in islands.
            const std::int32_t itsIsland = graph.islands[graph.mesh->decodePolyIdPoly(polygon)];
            float place[3];
            if ((island && itsIsland != *island) || dtStatusFailed(graph.query->closestPointOnPoly(polygon, &position.x, place, nullptr)))
                continue;
            const float itsDistance = Distance(ToVector(place), position);
            if (itsDistance >= distance)
                continue;
            distance = itsDistance;
            found = {polygon, itsIsland, ToVector(place)};
        }
    }

    const NavigationGraph& graph;
    const Vector3 position;
    const std::optional<std::int32_t> island;
    float distance = std::numeric_limits<float>::max();
    std::optional<NavigationNode> found;
};

std::optional<NavigationNode> NavigationGraph::FindNearest(Vector3 position, std::optional<std::int32_t> island) const
{
    // Refuses NaN and infinity, and also positions so far out that their squared length overflows.
    if (!std::isfinite(SquaredLength(position)))
        return std::nullopt;
    // Around the graph there is nothing to look at, but the library would.
    const Vector3 center = bounds.GetClosestPoint(position);
    // The diagonal and a bit more: a box that reaches this far from any place within the bounds
    // covers them all.
    const float furthest = Length(bounds.GetSize()) + 1;
    // A box of 4 may find a place at (3.5, 3.5), 4.95 away, and miss one 4.5 straight ahead.
    // Searching again with 4.95 gets it. Centering on the closest point of the bounds loses
    // nothing, since no place on the graph is further from there than from the position.
    const auto search = [&](float reach) {
        Nearest nearest(*this, position, island);
        const float size = std::min(reach, furthest);
        const Vector3 extents{size, size, size};
        query->queryPolygons(&center.x, &extents.x, &GetFilter(), &nearest);
        return nearest;
    };
    // In growing boxes, as it mostly is near. What is further away than the box reaches may be nearer in its corner.
    for (float reach = 1; reach < furthest * 4; reach *= 4)
        if (const Nearest nearest = search(reach); nearest.found)
            return nearest.distance <= reach ? nearest.found : search(nearest.distance).found;
    // The last box covered the whole graph, so the island asked for has no polygon.
    return std::nullopt;
}

bool NavigationGraph::IsObstructed(const NavigationNode& from, Vector3 to) const
{
    float part = 0;
    float normal[3];
    int count = 0;
    dtPolyRef passed[1];
    // Detour sets part to a huge value if the ray arrives, and below 1 if it hits an edge before.
    // The passed polygons aren't needed: a buffer too small for them doesn't count as failure,
    // while a real failure counts as obstructed.
    const dtStatus status = query->raycast(from.polygon, &from.position.x, &to.x, &GetFilter(), &part, normal, passed, &count, 1);
    return dtStatusFailed(status) || part < 1;
}

std::span<const Vector3> NavigationGraph::FindPath(const NavigationNode& from, const NavigationNode& to) const
{
    // Without this, a goal on another island would make findPath search all of the starting one in
    // vain.
    if (!IsPathPossible(from, to))
        return {};
    static std::vector<dtPolyRef> polygons; // As figures search all the time, both keep their memory.
    static std::vector<Vector3> path;
    // Room for a way through every polygon.
    polygons.resize(islands.size());
    int count = 0;
    const dtStatus status = query->findPath(from.polygon, to.polygon, &from.position.x, &to.position.x, &GetFilter(), polygons.data(),
                                            &count, static_cast<int>(polygons.size()));
    // Detour succeeds even with a way that only comes near the goal; its last polygon gives that
    // away.
    if (dtStatusFailed(status) || count == 0 || polygons[count - 1] != to.polygon)
        return {};
    // Between count polygons there are count - 1 edges to turn at, and the two ends come on top,
    // so this is enough for all corners.
    path.resize(static_cast<std::size_t>(count) + 2);
    query->findStraightPath(&from.position.x, &to.position.x, polygons.data(), count, &path[0].x, nullptr, nullptr, &count,
                            static_cast<int>(path.size()));
    return std::span(path).first(static_cast<std::size_t>(count));
}

#include "engine/navigation/NavigationGraph.described.h"
