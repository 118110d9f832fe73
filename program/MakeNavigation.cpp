// Finds out where figures can walk in a scene, from the meshes that stand there.
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include <Recast.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/SceneObject.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/navigation/NavigationGraph.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioData.h"
#include "sceneio/links/PrefabLink.h"
#include "sceneio/scenes/SceneCollection.h"
#include "timeline/TimelineThread.h"

namespace
{

constexpr const char* help = R"(Usage: make_navigation PACKAGE SCENE FILE
Writes FILE for PACKAGE/scenes/SCENE.json: a graph of the ground within 40 metres of the middle. If scenarios beside FILE use it, it
leaves out the ground on which none of their figures stand or walk, such as that of closed rooms.
)";

// In metres.
constexpr float reach = 40;
// The grid has 80 / 0.15 = 533 whole cells on each side. A smaller cell follows walls more
// closely, but the number of cells grows with the square. The limits of FindGround and the radius
// of its erosion are counted in cells, so they change with this value.
constexpr float cell = 0.15f;
constexpr float cellHeight = 0.1f;
constexpr float figureHeight = 1.9f;
constexpr float figureRadius = 0.35f;
constexpr float highestStep = 0.3f;
constexpr float steepest = 40; // in degrees

// One list for the whole scene, in world coordinates. Three indices in a row make a triangle, and
// the place of its first index divided by three is its number in the areas of FindGround.
struct Triangles {
    std::vector<Vector3> vertices;
    std::vector<int> indices;

    /// All below the object, except figures and what a timeline moves: a gate may be open.
    void Add(const SceneObject& object)
    {
        // Returning here also passes over everything below the object, because the children are
        // only visited at the end.
        if (object.GetComponent<Animator>() || object.GetComponent<TimelineThread>())
            return;
        const auto* filter = object.GetComponent<MeshFilter>();
        if (const Mesh* mesh = filter ? filter->mesh.Get() : nullptr) {
            // The indices of a mesh count from its own first vertex, so they are shifted by what
            // the list held before. With 100 vertices there, index 2 of the mesh becomes 102.
            const int first = static_cast<int>(vertices.size());
            for (const Vector3 vertex : mesh->GetVertices())
                vertices.push_back(object.GetTransform().TransformPoint(vertex));
            for (std::size_t part = 0; part < mesh->GetPartCount(); ++part)
                for (const int index : mesh->GetTriangles(part))
                    indices.push_back(first + index);
        }
        for (const Transform* child : object.GetTransform().GetChildren())
            Add(child->GetSceneObject());
    }
};

/// That of the triangle above or below which the place is, the nearest of several.
float FindHeight(const Triangles& triangles, Vector3 place)
{
    // Only triangles less than 0.2 metres above or below count. If there is none, the place keeps
    // its own height. Each hit narrows the distance, so a later triangle must be nearer to win.
    float found = place.y, distance = cellHeight * 2;
    for (std::size_t i = 0; i < triangles.indices.size(); i += 3) {
        const auto corner = [&](std::size_t k) { return triangles.vertices[std::size_t(triangles.indices[i + k])]; };
        const Vector3 a = corner(0), b = corner(1) - a, c = corner(2) - a, p = place - a;
        const float area = b.x * c.z - b.z * c.x;
        // Seen from above, the place is corner a plus s times one edge plus t times the other. For
        // corners (0,1,0), (4,1,0), (0,3,4) and a place at x = 1, z = 1, area is 16, s and t are
        // 0.25, and the height is 1 + 2 * 0.25 = 1.5. An upright triangle has no area from above.
        // Its quotients are meaningless, and the next condition drops it.
        const float s = (p.x * c.z - p.z * c.x) / area, t = (b.x * p.z - b.z * p.x) / area;
        const float height = a.y + b.y * s + c.y * t;
        if (area == 0 || s < 0 || t < 0 || s + t > 1 || std::abs(height - place.y) >= distance)
            continue;
        found = height;
        distance = std::abs(height - place.y);
    }
    return found;
}

/// With the scenes that it adds.
void ReadScene(const std::string& name, Triangles& triangles)
{
    for (const SceneObject* object : Assets::LoadScene(fmt::format("scenes/{}.json", name))) {
        // Links are expanded before Add walks the object, so that it sees the hierarchy which they
        // leave.
        for (PrefabLink* link : object->GetComponentsInChildren<PrefabLink>(true))
            link->Expand();
        triangles.Add(*object);
        for (const SceneCollection* collection : object->GetComponentsInChildren<SceneCollection>(true))
            for (const std::string& added : collection->SceneNames())
                ReadScene(added, triangles);
    }
}

// Recast's objects must go back to its own free functions. As the owner holds that function, they
// are also freed when Require throws halfway.
template<class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

// Recast reports failure by returning false, and the context is made without logging. This turns
// it into an exception, which main prints, before a later step can use a half-built result.
void Require(bool hasWorked)
{
    if (!hasWorked)
        throw std::runtime_error("The ground can't be measured.");
}

// Turns triangles into a solid grid, then into the open space above it, then into regions, their
// outlines and at last polygons. Each step reads the result of the one before, so their order is
// fixed.
NavigationData FindGround(const Triangles& triangles)
{
    rcContext context(false);
    const Vector3 low{-reach, -5, -reach}, high{reach, 20, reach};
    const int width = static_cast<int>(2 * reach / cell);
    // Rounded down, to 3 cells, so that no step is higher than allowed. The height of a figure is
    // rounded up, to 19 cells, so that it never gets too little room.
    const int stepCells = static_cast<int>(highestStep / cellHeight);
    const int heightCells = static_cast<int>(std::ceil(figureHeight / cellHeight));

    // All start as zero, which means not walkable. The marking only touches triangles that are
    // flat enough. Steep ones keep their zero but are still rasterized, so walls stand in the way.
    std::vector<unsigned char> areas(triangles.indices.size() / 3);
    const auto vertexCount = static_cast<int>(triangles.vertices.size()), count = static_cast<int>(areas.size());
    rcMarkWalkableTriangles(&context, steepest, &triangles.vertices[0].x, vertexCount, triangles.indices.data(), count, areas.data());
    const Owned<rcHeightfield> solid(rcAllocHeightfield(), rcFreeHeightField);
    Require(rcCreateHeightfield(&context, *solid, width, width, &low.x, &high.x, cell, cellHeight));
    Require(rcRasterizeTriangles(&context, &triangles.vertices[0].x, vertexCount, triangles.indices.data(), areas.data(), count, *solid,
                                 stepCells));
    // This filter comes first because it makes low obstacles on walkable ground walkable, such as
    // kerbs. After the other two it could bring back ledges and low passages that they had ruled
    // out.
    rcFilterLowHangingWalkableObstacles(&context, stepCells, *solid);
    rcFilterLedgeSpans(&context, heightCells, stepCells, *solid);
    rcFilterWalkableLowHeightSpans(&context, heightCells, *solid);

    const Owned<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    Require(rcBuildCompactHeightfield(&context, heightCells, stepCells, *solid, *open));
    // Takes 3 cells, or 0.45 metres, off every edge. What remains is ground for the middle of a
    // figure, so whoever follows the graph can treat himself as a point.
    Require(rcErodeWalkableArea(&context, static_cast<int>(std::ceil(figureRadius / cell)), *open));
    Require(rcBuildDistanceField(&context, *open));
    // Regions grow along the distance field, which must be there already. Isolated ones below 64
    // cells (1.44 square metres) are dropped, and those below 400 cells (9 square metres) are
    // merged with neighbours where possible.
    Require(rcBuildRegions(&context, *open, 0, 64, 400));
    const Owned<rcContourSet> contours(rcAllocContourSet(), rcFreeContourSet);
    Require(rcBuildContours(&context, *open, 1.3f, 80, *contours));
    const Owned<rcPolyMesh> mesh(rcAllocPolyMesh(), rcFreePolyMesh);
    constexpr int corners = 6;
    Require(rcBuildPolyMesh(&context, *contours, corners, *mesh));

    NavigationData ground;
    for (int i = 0; i < mesh->nverts; ++i) {
        // Corners are counted in cells from the low end of the box. (100, 52, 200) becomes x = -40
        // + 15 = -25, y = -5 + 5.2 = 0.2 and z = -40 + 30 = -10.
        const unsigned short* place = &mesh->verts[i * 3];
        Vector3& vertex = ground.vertices.emplace_back();
        vertex = low + Vector3{float(place[0]) * cell, float(place[1]) * cellHeight, float(place[2]) * cell};
        vertex.y = FindHeight(triangles, vertex); // Cells only have whole steps.
    }
    for (int i = 0; i < mesh->npolys; ++i) {
        std::vector<std::int32_t>& polygon = ground.polygons.emplace_back();
        // Each polygon takes twice six numbers: first its corners, then its neighbours, which
        // aren't needed here. Polygon 2 thus starts at number 24. Unused corners hold
        // RC_MESH_NULL_IDX, which ends the loop early.
        const unsigned short* polygonCorners = &mesh->polys[i * corners * 2];
        for (int k = 0; k < corners && polygonCorners[k] != RC_MESH_NULL_IDX; ++k)
            polygon.push_back(polygonCorners[k]);
    }
    return ground;
}

/// Where the figures of scenarios that use the file stand, hide and walk.
std::vector<Vector3> FindPlaces(const std::filesystem::path& file)
{
    std::vector<Vector3> places;
    const auto add = [&](const auto& markers) {
        for (const auto& marker : markers)
            places.push_back(marker->markUpPos);
    };
    // A bare file name has an empty parent path, which can't be listed, so the path is made
    // absolute first.
    for (const auto& entry : std::filesystem::directory_iterator(std::filesystem::absolute(file).parent_path())) {
        const std::filesystem::path& path = entry.path();
        if (path.extension() != ".json" || path.filename() == file.filename())
            continue;
        const auto scenario = ScenarioData::Read(Files::Read(path).value(), path.filename().string());
        // Scenarios name their ground by file name alone, so the folder plays no part in the
        // comparison.
        if (scenario->NavMeshFileName() != file.filename())
            continue;
        add(scenario->playerMarkups);
        add(scenario->spawnPoints);
        add(scenario->coverpoints);
        for (const auto& way : scenario->paths)
            add(way->waypointList);
    }
    return places;
}

/// Who overshot a corner and found ground behind a wall would never get out.
void KeepIslands(NavigationData& ground, const std::vector<Vector3>& places)
{
    constexpr float nearby = 0.5f; // In metres. Flying figures stand on nothing.
    const NavigationGraph graph(ground);
    std::set<std::int32_t> islands;
    for (const Vector3 place : places)
        if (const auto node = graph.FindNearest(place); node && Distance(node->position, place) <= nearby)
            islands.insert(node->island);
    // A polygon belongs to the island of the node nearest to the mean of its corners. If no place
    // was near enough to any node, the set is empty and all polygons go.
    std::erase_if(ground.polygons, [&](const std::vector<std::int32_t>& polygon) {
        Vector3 sum;
        for (const std::int32_t corner : polygon)
            sum += ground.vertices[std::size_t(corner)];
        return !islands.contains(graph.FindNearest(sum / float(polygon.size()))->island);
    });

    std::vector<Vector3> vertices;
    // From old vertex numbers to new ones, given in the order in which the remaining polygons use
    // them. {7, 9, 4} and {9, 4, 12} become {0, 1, 2} and {1, 2, 3}.
    std::map<std::int32_t, std::int32_t> numbers;
    for (std::vector<std::int32_t>& polygon : ground.polygons)
        for (std::int32_t& corner : polygon) {
            // For a corner met before, emplace changes nothing and returns the number it already
            // has, so polygons go on sharing vertices.
            const auto [number, isNew] = numbers.emplace(corner, static_cast<std::int32_t>(vertices.size()));
            if (isNew)
                vertices.push_back(ground.vertices[std::size_t(corner)]);
            corner = number->second;
        }
    ground.vertices = std::move(vertices);
}

} // namespace

int main(int argumentCount, char** arguments)
{
    if (argumentCount != 4) {
        std::fputs(help, stderr);
        return 2;
    }
    try {
        Files::packageFolder = arguments[1];
        Triangles triangles;
        ReadScene(arguments[2], triangles);
        NavigationData ground = FindGround(triangles);
        // Without any places nothing tells which islands matter, so the whole ground stays.
        if (const std::vector<Vector3> places = FindPlaces(arguments[3]); !places.empty())
            KeepIslands(ground, places);
        const NavigationGraph check(ground); // It refuses what the game couldn't load.
        // Comes last, so that an error in any earlier step leaves the previous file as it was.
        Files::Replace(arguments[3], ToJson(ground));
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}: {}\n", arguments[2], error.what());
        return 1;
    }
}
