// A step of 100 riders, against reading two places of the curve for each. The limit is 2 times as long.
#include <benchmark/benchmark.h>

#include "engine/World.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/markers/SplinePath.h"
#include "levelscript/markers/WayPointPath.h"

namespace
{

constexpr int riderCount = 100;

// Builds a winding curve of 20 points. As 7 and 20 share no factor, i * 7 % 20 takes each value
// from 0 to 19 once, so x jumps about between 0 and 95 while z climbs by 4. The spline is set up
// last, from the finished list.
std::shared_ptr<WayPointPath> LayPath()
{
    auto path = std::make_shared<WayPointPath>();
    path->SetMarkUpVal(&SceneObject::Create("Path").AddComponent<MarkUp>());
    for (int i = 0; i < 20; ++i) {
        path->waypointList.push_back(std::make_shared<SMk_Waypoint>());
        path->waypointList.back()->markUpPos = {float(i * 7 % 20) * 5, float(i % 3), float(i) * 4};
    }
    path->SetupSplinePath(true);
    return path;
}

void StepOfRiders(benchmark::State& state)
{
    World::Reset();
    const auto path = LayPath();
    // The world owns the riders; the pointers hold until the reset at the end.
    std::vector<SplineFollower*> riders;
    for (int i = 0; i < riderCount; ++i) {
        riders.push_back(&SceneObject::Create("Rider").AddComponent<SplineFollower>());
        riders.back()->InitialisePath(path, true);
        riders.back()->InitialiseSplineFollower(5, 0, -1);
        // Spreads the riders along the path, so that a step reads many parts of the curve.
        riders.back()->SetSplinePathDistanceNormalised(float(i) / riderCount);
    }
    for (auto _ : state)
        for (SplineFollower* rider : riders)
            rider->DoSplineFollowerUpdate(0.02f);
    World::Reset();
}

void ReadTwoPlacesForEach(benchmark::State& state)
{
    World::Reset();
    const auto path = LayPath();
    const Curve& curve = path->splinePath->spline;
    float part = 0;
    for (auto _ : state) {
        part = std::fmod(part + 0.0003f, 0.5f);
        // Two places for each rider make 200 reads. The offset reaches 0.4975 and part stays below
        // 0.5, so the sum stays below 1.
        for (int i = 0; i < riderCount * 2; ++i) {
            const Curve::Place place = curve.FindPlace(part + float(i) / riderCount / 4);
            // Keeps the compiler from dropping results that nobody uses.
            benchmark::DoNotOptimize(curve.GetPosition(place));
            benchmark::DoNotOptimize(curve.GetVelocity(place));
        }
    }
    World::Reset();
}

BENCHMARK(StepOfRiders)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadTwoPlacesForEach)->Unit(benchmark::kMicrosecond);

} // namespace
