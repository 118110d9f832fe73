/*
 * Times core operations: events, scratch lists, pools, singleton lookup, random numbers and
 * hashes. Setup happens before the timed part, and benchmarks that use the World reset it first.
 * Several are meant to be read next to a partner: the empty frame is part of the time of the
 * pooled object, a thousand pooled objects compare with a thousand made anew, and Rand compares
 * with the Mersenne Twister.
 */
#include <random>

#include <benchmark/benchmark.h>

#include "core/DestroyDelayed.h"
#include "core/EventManager.h"
#include "core/Hashes.h"
#include "core/ObjectPoolManager.h"
#include "core/PoolCollection.h"
#include "core/Rand.h"
#include "core/ScratchList.h"
#include "core/Singletons.h"
#include "engine/ObjectTable.h"
#include "tests/engine/Allocations.h"

namespace
{

void BroadcastToTenListeners(benchmark::State& state)
{
    World::Reset();
    int calls = 0;
    for (int i = 0; i < 10; ++i)
        EventManager::AddListener("OnSceneReady", Bind([&](Component*, EventArguments*) { ++calls; }));
    MeasureWithoutAllocating(state, [] { EventManager::BroadcastEvent("OnSceneReady"); });
    benchmark::DoNotOptimize(calls);
}
BENCHMARK(BroadcastToTenListeners);

void BorrowScratchList(benchmark::State& state)
{
    // The list is made and dropped within one round, and the added element makes it use its
    // storage.
    MeasureWithoutAllocating(state, [] {
        ScratchList<int> list;
        list.push_back(1);
        benchmark::DoNotOptimize(list.data());
    });
}
BENCHMARK(BorrowScratchList);

struct PoolItem : PoolItemCollection<PoolItem> {
};

void TakeAndReturnPoolItem(benchmark::State& state)
{
    // The temporary that Create returns ends with this statement, so taking and giving back both
    // fall into the same round.
    MeasureWithoutAllocating(state, [] { benchmark::DoNotOptimize(PoolItem::Create().get()); });
}
BENCHMARK(TakeAndReturnPoolItem);

/// In each frame, with a component that has frame calls and hears of each use.
void TakeAndReturnPooledObject(benchmark::State& state)
{
    World::Reset();
    SceneObject& prefab = SceneObject::CreateTemplate("shell");
    prefab.AddComponent<PoolObject>();
    // The frames below last 0 seconds, so this delay doesn't run out and the shell goes back
    // through Destroy.
    prefab.AddComponent<DestroyDelayed>().delay = 1;
    Transform& parent = SceneObject::Create("parent").GetTransform();
    MeasureWithoutAllocating(state, [&] {
        SceneObject* const shell = ObjectPoolManager::Instantiate(&prefab, &parent);
        World::Frame(0);
        ObjectPoolManager::Destroy(shell);
    });
}
BENCHMARK(TakeAndReturnPooledObject);

/// Its share of the one above.
void EmptyFrame(benchmark::State& state)
{
    World::Reset();
    MeasureWithoutAllocating(state, [] { World::Frame(0); });
}
BENCHMARK(EmptyFrame);

/// A thousand small objects at a time, from a pool: no slower than without one.
void TakeAndReturnManyPooledObjects(benchmark::State& state)
{
    World::Reset();
    SceneObject& prefab = SceneObject::CreateTemplate("shell");
    prefab.AddComponent<PoolObject>().maxInstances = 1000;
    std::vector<SceneObject*> shells(1000);
    for (auto _ : state) {
        // All thousand are out before the first goes back; otherwise one object could serve the
        // whole loop.
        for (SceneObject*& shell : shells)
            shell = ObjectPoolManager::Instantiate(&prefab);
        for (SceneObject* shell : shells)
            ObjectPoolManager::Destroy(shell);
    }
}
BENCHMARK(TakeAndReturnManyPooledObjects);

// The partner without a pool: the prefab has the same component, but World makes and destroys the
// objects directly.
void MakeAndDestroyManyObjects(benchmark::State& state)
{
    World::Reset();
    SceneObject& prefab = SceneObject::CreateTemplate("shell");
    prefab.AddComponent<PoolObject>();
    std::vector<SceneObject*> shells(1000);
    for (auto _ : state) {
        for (SceneObject*& shell : shells)
            shell = &World::Instantiate(prefab);
        for (SceneObject* shell : shells)
            World::DestroyImmediate(shell);
        // Belongs to the timed work, as part of the price of going without a pool.
        ObjectTable::FreeDestroyed();
    }
}
BENCHMARK(MakeAndDestroyManyObjects);

// No object here is given this component, so Instance is asked for something absent.
class Referee : public MonoSingleton<Referee>
{
    REFLECTED_OBJECT(Referee)
};
DESCRIBE(Referee, MonoSingletonBase){};

/// Takes nanoseconds, however many objects there are.
void AskForAMissingSingleton(benchmark::State& state)
{
    World::Reset();
    // A search through all of these would show in the result.
    for (int i = 0; i < 5000; ++i)
        SceneObject::Create("object");
    for (auto _ : state)
        benchmark::DoNotOptimize(Referee::Instance());
}
BENCHMARK(AskForAMissingSingleton);

template<class Draw>
void FillBuffer(benchmark::State& state, Draw draw)
{
    std::vector<std::uint64_t> buffer(4096);
    for (auto _ : state) {
        for (std::uint64_t& value : buffer)
            value = draw();
        benchmark::DoNotOptimize(buffer.data());
        // Makes the compiler treat the buffer as read, so the writes stay.
        benchmark::ClobberMemory();
    }
    state.SetBytesProcessed(state.iterations() * buffer.size() * sizeof(std::uint64_t));
}

/// No slower than half of the next one.
void RandomFillsBuffer(benchmark::State& state)
{
    Rand::RandClass generator(1);
    FillBuffer(state, [&] { return generator.Random64(); });
}
BENCHMARK(RandomFillsBuffer);

void MersenneTwisterFillsBuffer(benchmark::State& state)
{
    std::mt19937_64 generator(1);
    FillBuffer(state, generator);
}
BENCHMARK(MersenneTwisterFillsBuffer);

/// Less than 40 ns each.
template<std::int32_t (*hash)(std::string_view)>
void HashOf32Characters(benchmark::State& state)
{
    std::string text = "assets/gamedata/prefabs/hero.pre";
    for (auto _ : state) {
        // Makes the text look changeable, so the hash can't be computed once before the loop.
        benchmark::DoNotOptimize(text);
        benchmark::DoNotOptimize(hash(text));
    }
}
BENCHMARK(HashOf32Characters<StringHelper::GetHashCode>);
BENCHMARK(HashOf32Characters<StringHelper::GetHashCodeMM3Method>);

} // namespace
