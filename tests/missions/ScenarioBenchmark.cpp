// Building a scenario of 500 spawn points and clearing it, against making and destroying 500 copies of a marker's template. The limit is 6
// times as long; ten times as many spawn points may take 12 times as long.
#include <benchmark/benchmark.h>

#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/support/ScenarioLevel.h"

namespace
{

void CopyMarkers(benchmark::State& state)
{
    World::Reset();
    ScenarioManager& manager = MakeScenarioLevel();
    std::vector<SceneObject*> copies;
    for (auto _ : state) {
        for (int i = 0; i < 500; ++i)
            copies.push_back(&World::Instantiate(*manager.markupPrefab, &manager.GetTransform()));
        for (SceneObject* copy : copies)
            World::DestroyImmediate(copy);
        copies.clear();
        World::Frame(0); // Frees them.
    }
    World::Reset();
}

void BuildScenario(benchmark::State& state)
{
    World::Reset();
    ScenarioManager& manager = MakeScenarioLevel();
    const auto data = std::make_shared<ScenarioData>();
    for (int i = 0; i < state.range(0); ++i) {
        const auto& spawn = data->spawnPoints.emplace_back(std::make_shared<SMk_Spawn>());
        spawn->markupID = "Spawn " + std::to_string(i);
        spawn->markUpPos = {float(i % 40), 0, float(i % 37)};
    }
    for (auto _ : state) {
        manager.LoadScenario(data, nullptr, 0);
        manager.ClearScenario();
        World::Frame(0);
    }
    World::Reset();
}

BENCHMARK(CopyMarkers)->Unit(benchmark::kMillisecond);
BENCHMARK(BuildScenario)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);

} // namespace
