// The speeds that clocks and timelines have to hold. None takes memory in a frame.
#include <benchmark/benchmark.h>

#include "tests/engine/Allocations.h"
#include "tests/timeline/Timelines.h"

namespace
{

class IdleClock : public Component
{
    REFLECTED_OBJECT(IdleClock)

public:
    void EachFrame() override {}
};

DESCRIBE(IdleClock, Component){};

constexpr int count = 1000;

void RunFrames(benchmark::State& state)
{
    for (int i = 0; i < 10; ++i)
        World::Frame(0.01f);
    const std::size_t before = CountAllocations();
    for (auto _ : state)
        World::Frame(0.0001f);
    state.counters["allocations"] = static_cast<double>(CountAllocations() - before);
}

void FrameOfIdleClocks(benchmark::State& state)
{
    World::Reset();
    for (int i = 0; i < count; ++i)
        SceneObject::Create("idle").AddComponent<IdleClock>();
    RunFrames(state);
}
BENCHMARK(FrameOfIdleClocks);

/// At most four times the time of FrameOfIdleClocks.
void FrameOfTimeModifiers(benchmark::State& state)
{
    World::Reset();
    auto& parent = SceneObject::Create("parent").AddComponent<TimeModifier>();
    for (int i = 0; i < count; ++i)
        SceneObject::Create("modifier", &parent.GetTransform()).AddComponent<TimeModifier>().SetAutoUpdate(true);
    RunFrames(state);
}
BENCHMARK(FrameOfTimeModifiers);

void PlayTenThreads(benchmark::State& state, int others)
{
    World::Reset();
    TimelineController& timeline = MakeTimeline(10'000);
    for (int i = 0; i < 10; ++i)
        AddThread(timeline, 0, 5000);
    for (int i = 0; i < others; ++i)
        AddThread(timeline, 5000.f + i, 5001.f + i);
    timeline.GetSceneObject().SetActive(true);
    RunFrames(state);
}

void FrameOfTenThreads(benchmark::State& state)
{
    PlayTenThreads(state, 0);
}
BENCHMARK(FrameOfTenThreads);

/// At most 1.5 times the time of FrameOfTenThreads.
void FrameOfTenAmongManyThreads(benchmark::State& state)
{
    PlayTenThreads(state, count - 10);
}
BENCHMARK(FrameOfTenAmongManyThreads);

} // namespace
