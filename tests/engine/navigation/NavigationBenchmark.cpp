// Paths through 1,000 polygons, against the navigation library's own. The limit is 1.2 times as long.
#include <benchmark/benchmark.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/navigation/NavigationGraph.h"

namespace
{

constexpr int columns = 40;

/// Squares of a metre, with walls that leave a gap on alternating sides.
NavigationData MakeGround()
{
    NavigationData ground;
    for (int z = 0; z <= columns; ++z)
        for (int x = 0; x <= columns; ++x)
            ground.vertices.push_back({float(x), 0, float(z)});
    for (int z = 0; z < columns; ++z)
        for (int x = 0; x < columns; ++x) {
            // The gap changes sides from wall to wall: at z = 2 it spans x from 0 to 9, at z = 5
            // from 30 to 39. The 13 walls leave out 30 squares each, so 1,210 of 1,600 polygons
            // remain.
            const int gap = z / 3 % 2 == 0 ? 0 : columns - 10;
            if (z % 3 == 2 && (x < gap || x >= gap + 10))
                continue;
            // A row has 41 vertices, one more than it has squares, so the corner one row on is 41
            // further. Square 0 gets the corners 0, 41, 42 and 1.
            const int corner = z * (columns + 1) + x;
            ground.polygons.push_back({corner, corner + columns + 1, corner + columns + 2, corner + 1});
        }
    return ground;
}

// Both points fall in rows that are multiples of 3, while walls stand where z % 3 is 2, so they
// lie on ground. Number 1 goes from (7.4, 3.3) to (11.6, 36.7). Starts stay below z = 13 and ends
// above 21, so at least the walls at 14, 17 and 20 are between them.
std::pair<Vector3, Vector3> GetEnds(int number)
{
    return {{float(number * 7 % columns) + 0.4f, 0, float(number % 5 * 3) + 0.3f},
            {float(number * 11 % columns) + 0.6f, 0, float(columns - 1 - number % 7 * 3) + 0.7f}};
}

void FindPaths(benchmark::State& state)
{
    // Built before the loop, so that the time covers the two lookups and the search.
    const NavigationGraph graph(MakeGround());
    int number = 0;
    std::size_t corners = 0;
    for (auto _ : state) {
        const auto [start, end] = GetEnds(++number);
        const auto from = graph.FindNearest(start), to = graph.FindNearest(end);
        corners += graph.FindPath(*from, *to).size();
    }
    state.counters["corners"] = double(corners) / number;
}

void FindPathsByLibrary(benchmark::State& state)
{
    const NavigationData ground = MakeGround();
    constexpr unsigned short none = 0xFFFF;
    std::vector<unsigned short> vertices, polygons;
    for (const Vector3 vertex : ground.vertices)
        vertices.insert(vertices.end(), {static_cast<unsigned short>(vertex.x), 0, static_cast<unsigned short>(vertex.z)});
    // Neighbours run along their shared edge in opposite directions. Polygon 0 has the edge from
    // 42 to 1; looking up 1 to 42 finds polygon 1. An edge without a reverse is a border.
    std::map<std::pair<int, int>, int> edges;
    const int sides = 4;
    for (int i = 0; i < int(ground.polygons.size()); ++i)
        for (int k = 0; k < sides; ++k)
            edges[{ground.polygons[i][k], ground.polygons[i][(k + 1) % sides]}] = i;
    for (const std::vector<int>& polygon : ground.polygons) {
        // The library wants the corners of a polygon followed by its neighbours, side by side in
        // the same order: eight numbers here.
        polygons.insert(polygons.end(), polygon.begin(), polygon.end());
        for (int k = 0; k < sides; ++k) {
            const auto behind = edges.find({polygon[(k + 1) % sides], polygon[k]});
            polygons.push_back(behind == edges.end() ? none : static_cast<unsigned short>(behind->second));
        }
    }
    // The default filter passes over polygons without any flag, so each gets one.
    const std::vector<unsigned short> flags(ground.polygons.size(), 1);
    const std::vector<unsigned char> areas(ground.polygons.size(), 0);
    dtNavMeshCreateParams stored{};
    stored.verts = vertices.data();
    stored.vertCount = int(ground.vertices.size());
    stored.polys = polygons.data();
    stored.polyFlags = flags.data();
    stored.polyAreas = areas.data();
    stored.polyCount = int(ground.polygons.size());
    stored.nvp = sides;
    stored.bmax[0] = stored.bmax[2] = columns;
    stored.cs = stored.ch = 1;
    stored.walkableHeight = 2;
    stored.buildBvTree = true;
    unsigned char* bytes = nullptr;
    int length = 0;
    dtCreateNavMeshData(&stored, &bytes, &length);
    dtNavMesh mesh;
    // With this flag the mesh owns the bytes and frees them.
    mesh.init(bytes, length, DT_TILE_FREE_DATA);
    dtNavMeshQuery query;
    // More search nodes than there are polygons, so that no search runs out of them.
    query.init(&mesh, 4096);

    const dtQueryFilter filter;
    const float extents[] = {1, 1, 1};
    // Room for every polygon, so no path is cut short.
    std::vector<dtPolyRef> passed(ground.polygons.size());
    std::vector<float> path(passed.size() * 3);
    int number = 0;
    std::size_t corners = 0;
    for (auto _ : state) {
        const auto [start, end] = GetEnds(++number);
        dtPolyRef from = 0, to = 0;
        Vector3 first, last;
        query.findNearestPoly(&start.x, extents, &filter, &from, &first.x);
        query.findNearestPoly(&end.x, extents, &filter, &to, &last.x);
        int count = 0;
        query.findPath(from, to, &first.x, &last.x, &filter, passed.data(), &count, int(passed.size()));
        query.findStraightPath(&first.x, &last.x, passed.data(), count, path.data(), nullptr, nullptr, &count, int(passed.size()));
        corners += std::size_t(count);
    }
    state.counters["corners"] = double(corners) / number;
}

BENCHMARK(FindPaths)->Unit(benchmark::kMicrosecond);
BENCHMARK(FindPathsByLibrary)->Unit(benchmark::kMicrosecond);

} // namespace
