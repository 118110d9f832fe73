/*
 * Measures two pairs of costs: copying a whole weapon against copying its bare parts, and asking
 * for a stat against finding the part that has it. The second of each pair is the yardstick for
 * the first. Loading and setting up happen before the timed loop, so they don't count.
 */
#include <benchmark/benchmark.h>

#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "content/AssetManager.h"
#include "engine/ObjectTable.h"
#include "tests/world/weapons/SampleWeapons.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

void CopyAndDestroy(benchmark::State& state, const SceneObject& original)
{
    for (auto _ : state) {
        // The copy is destroyed and freed within the same turn, so both are part of the time and
        // copies don't pile up from turn to turn.
        World::DestroyImmediate(&World::Instantiate(original));
        ObjectTable::FreeDestroyed();
    }
}

/// At most twice as long as the next one.
void CopyWeapon(benchmark::State& state)
{
    const SampleWeapons sample;
    const auto factory = SampleWeapons::Get("weaponRifle");
    SampleWeapons::Await(*factory->Load());
    CopyAndDestroy(state, *factory->Prefab());
}
BENCHMARK(CopyWeapon);

void CopyBareParts(benchmark::State& state)
{
    const SampleWeapons sample;
    // The same kind of models without a factory: they hang side by side from one empty template
    // and not from each other's locators.
    SceneObject& parts = SceneObject::CreateTemplate("parts");
    for (const char* part : {"Body", "Barrel", "Magazine", "Butt", "Sights"}) {
        const auto asset = AssetManager::LoadAsset(fmt::format("weapons/Rifle/{}.json", part), false);
        World::CopyTemplate(*asset->GetAsset<SceneObject>()).GetTransform().SetParent(&parts.GetTransform(), false);
    }
    CopyAndDestroy(state, parts);
}
BENCHMARK(CopyBareParts);

/// Of 100 weapons. The second is how the parts alone are found: the first takes at most twice as long.
template<class Ask>
void AskForStats(benchmark::State& state, Ask ask)
{
    const SampleWeapons sample;
    const auto& weapons = CardDefinitionManager::CardDefinitions<WeaponCardDefinition>();
    for (auto _ : state)
        for (int i = 0; i < 100; ++i)
            for (const WeaponStatID stat : partWeaponStatIDList)
                benchmark::DoNotOptimize(ask(weapons[i % 5].friendlyID, stat));
}
BENCHMARK_CAPTURE(AskForStats, Values, [](const std::string& weapon, WeaponStatID stat) { return GetWeaponStat(weapon, stat); });
BENCHMARK_CAPTURE(AskForStats, Parts, [](const std::string& weapon, WeaponStatID stat) { return GetPartDefForStat(weapon, stat); });

} // namespace
