// Which of 300 covers can be reached from each of 50 points, all after they have moved, against 350 searches for the nearest place on the
// ground. The limit is 6 times as long.
#include <benchmark/benchmark.h>

#include "engine/World.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"

namespace
{

constexpr int columns = 40;
constexpr int coverCount = 300;
constexpr int pointCount = 50;

// A grid of 41 by 41 corners, which makes 1600 squares with sides of 1.
std::shared_ptr<const NavigationGraph> MakeGround()
{
    NavigationData ground;
    for (int z = 0; z <= columns; ++z)
        for (int x = 0; x <= columns; ++x)
            ground.vertices.push_back({float(x), 0, float(z)});
    for (int z = 0; z < columns; ++z)
        for (int x = 0; x < columns; ++x) {
            // Corners are numbered row by row. For x = 2 and z = 1 this is 1 * 41 + 2 = 43, and
            // the square is 43, 84, 85, 44.
            const int corner = z * (columns + 1) + x;
            ground.polygons.push_back({corner, corner + columns + 1, corner + columns + 2, corner + 1});
        }
    return std::make_shared<const NavigationGraph>(ground);
}

// Scatters numbers over the ground without a random generator: 3 gives x = 21.4 and z = 33.3. The
// remainders keep x and z below 40, and the places repeat after 40 numbers.
Vector3 GetPlace(int number)
{
    return {float(number * 7 % columns) + 0.4f, 0.1f, float(number * 11 % columns) + 0.3f};
}

void FindReachableCovers(benchmark::State& state)
{
    World::Reset();
    NavigationGraph::SetActive(MakeGround());
    auto& markers = SceneObject::Create("Markers").AddComponent<MarkUpManager>();
    std::vector<MarkUp*> covers;
    for (int i = 0; i < coverCount; ++i) {
        covers.push_back(&SceneObject::Create("Cover " + std::to_string(i)).AddComponent<MarkUp>());
        covers.back()->markupTypeMask = MarkUp::CoverPoint;
        markers.RegisterMarkup(*covers.back());
    }
    int round = 0;
    std::size_t found = 0;
    for (auto _ : state) {
        ++round;
        // The changed round gives each cover another place, so no result of the round before still
        // fits.
        for (int i = 0; i < coverCount; ++i)
            covers[i]->GetTransform().SetPosition(GetPlace(i + round));
        for (int i = 0; i < pointCount; ++i)
            found += markers.GetMarkupLists_Reachable(MarkUp::CoverPoint, GetPlace(i)).size();
    }
    // The average number of covers found per round, over all points together. It also keeps the
    // results in use.
    state.counters["covers"] = double(found) / round;
    World::Reset();
}

void FindNearestPlaces(benchmark::State& state)
{
    const auto ground = MakeGround();
    int round = 0;
    for (auto _ : state) {
        ++round;
        // As many searches as there are covers and points in a round of the other benchmark.
        for (int i = 0; i < coverCount + pointCount; ++i)
            benchmark::DoNotOptimize(ground->FindNearest(GetPlace(i + round)));
    }
}

BENCHMARK(FindReachableCovers)->Unit(benchmark::kMicrosecond);
BENCHMARK(FindNearestPlaces)->Unit(benchmark::kMicrosecond);

} // namespace
