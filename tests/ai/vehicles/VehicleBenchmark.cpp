// A frame of 20 vehicles that drive, judder, tilt and roll on four wheels, against reading two places of the curve for each. The limit is 5
// times as long, and no memory.
#include <benchmark/benchmark.h>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/vehicles/TiltOnSpeed.h"
#include "ai/vehicles/WheelControl.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/markers/SplinePath.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/engine/Allocations.h"
#include "tests/support/ScenarioLevel.h"

namespace
{

// Times one frame of a group of vehicles, and next to it a plain loop of curve reads as the
// yardstick. Both benchmarks start from LayPath, which resets the world and lays one winding path,
// and both reset the world when done, so neither sees the other's objects. FrameOfVehicles calls
// the brains and components by hand rather than through World::Frame, so that just their own work
// is measured.
constexpr int vehicleCount = 20;

/// In a scenario of its own.
const WayPointPath& LayPath()
{
    World::Reset();
    std::string waypoints;
    // 7 and 20 share no factor, so i * 7 % 20 takes each value from 0 to 19 once and x jumps about
    // while z climbs: point 3 gives 21 % 20 = 1 and lands at x 5, z 12.
    for (int i = 0; i < 20; ++i)
        waypoints += fmt::format(R"({}{{"markupID": "{}", "markUpPos": {{"x": {}, "y": {}, "z": {}}}}})", i ? "," : "", i, i * 7 % 20 * 5,
                                 i % 3, i * 4);
    ScenarioManager& scenario = MakeScenarioLevel();
    scenario.LoadScenario(
        ScenarioData::Read(fmt::format(R"({{"paths": [{{"pathID": "Round", "pathType": 6, "waypointList": [{}]}}]}})", waypoints), "test"),
        nullptr, 0);
    World::Frame(0.01f);
    return *scenario.pathList.at(0);
}

void FrameOfVehicles(benchmark::State& state)
{
    LayPath();
    std::vector<AIBrain*> vehicles;
    std::vector<Component*> parts;
    for (int i = 0; i < vehicleCount; ++i) {
        SceneObject& figure = SceneObject::Create("Vehicle");
        auto& follower = figure.AddComponent<SplineFollower>();
        follower.driftObject = &SceneObject::Create("Body", &figure.GetTransform());
        figure.AddComponent<TiltOnSpeed>().tiltTargets = {
            {.tiltTargetTransform = &follower.driftObject->GetTransform(), .tiltMax = {5, 0, 0}}};
        auto& wheels = figure.AddComponent<WheelControl>();
        for (const char* name : {"1", "2", "3", "4"}) {
            SceneObject::Create(name, &figure.GetTransform());
            wheels.wheelList.push_back({.wheelName = name, .maxTurn = 30});
        }
        parts.push_back(&figure.RequireComponent<TiltOnSpeed>());
        parts.push_back(&wheels);
        vehicles.push_back(AIBrainManager::Instance()->CreateBrain(
            nullptr, figure,
            "PRESET: pathvehicle:pathName=Round pathvehiclepause "
            "vehiclejudder:wRate=9,14:wAmount=0.02,0.01:wSpeed=1,0:shake=1,0.01,0.02,0.01,0.1,0.3"));
        vehicles.back()->PostCharacterSetup();
        World::Frame(0.02f);
        // Spreads the vehicles evenly along the path: number 5 of 20 starts at 0.25.
        follower.SetSplinePathDistanceNormalised(float(i) / vehicleCount);
    }
    // Taken after the vehicles are built, so their setup doesn't count.
    const std::size_t before = CountAllocations();
    for (auto _ : state) {
        // World::Frame doesn't run in this loop, so the frame number has to be moved on by hand.
        ++Time::frameCount;
        for (AIBrain* vehicle : vehicles)
            vehicle->EachFrame();
        for (Component* part : parts)
            part->EachFrame();
    }
    state.counters["allocations"] = benchmark::Counter(double(CountAllocations() - before), benchmark::Counter::kAvgIterations);
    // Shows in the results whether the vehicles really moved.
    state.counters["speed"] = vehicles.front()->CurrentMoveSpeed();
    World::Reset();
}

void ReadTwoPlacesForEachVehicle(benchmark::State& state)
{
    const Curve& curve = LayPath().splinePath->spline;
    float part = 0;
    for (auto _ : state) {
        // The start stays below 0.5 and the largest offset is 39 / 20 / 4 = 0.4875, so the sum
        // stays below 1.
        part = std::fmod(part + 0.0003f, 0.5f);
        for (int i = 0; i < vehicleCount * 2; ++i) {
            const Curve::Place place = curve.FindPlace(part + float(i) / vehicleCount / 4);
            // Keeps the compiler from dropping reads whose results go unused.
            benchmark::DoNotOptimize(curve.GetPosition(place));
            benchmark::DoNotOptimize(curve.GetVelocity(place));
        }
    }
    World::Reset();
}

BENCHMARK(FrameOfVehicles);
BENCHMARK(ReadTwoPlacesForEachVehicle);

} // namespace
