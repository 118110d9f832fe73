/*
 * Measures what the pool of CharacterSkinFactory saves: one benchmark takes a figure and gives it
 * back, the other copies the prefab and destroys the copy.
 */
#include <benchmark/benchmark.h>

#include "engine/ObjectTable.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"

namespace
{

std::shared_ptr<CharacterSkinFactory> LoadGuard()
{
    const auto factory = std::make_shared<CharacterSkinFactory>("guard_1");
    SampleFigures::Await(*factory->Load());
    return factory;
}

/// At most half as long as the next one.
void TakeAndReturnFigure(benchmark::State& state)
{
    // Declared before the factory, so that the sample data outlives it.
    const SampleFigures sample;
    const auto factory = LoadGuard();
    for (auto _ : state)
        CharacterSkinFactory::Destroy(*factory->Instantiate(0, ""));
}
BENCHMARK(TakeAndReturnFigure);

void CopyAndDestroyFigure(benchmark::State& state)
{
    const SampleFigures sample;
    const auto factory = LoadGuard();
    for (auto _ : state) {
        World::DestroyImmediate(&World::Instantiate(*factory->Prefab()));
        // Freeing belongs to the measured work, and it keeps destroyed objects from piling up over
        // the iterations.
        ObjectTable::FreeDestroyed();
    }
}
BENCHMARK(CopyAndDestroyFigure);

} // namespace
