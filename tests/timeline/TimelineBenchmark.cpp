// The speeds that clocks and timelines have to hold. None takes memory in a frame.
#include <benchmark/benchmark.h>

#include "tests/engine/Allocations.h"
#include "tests/timeline/Timelines.h"

namespace
{

// Has an empty EachFrame, so a frame with these costs little more than calling them. That makes it
// the measure for real clocks.
class IdleClock : public Component
{
    REFLECTED_OBJECT(IdleClock)

public:
    void EachFrame() override {}
};

DESCRIBE(IdleClock, Component){};

constexpr int count = 1000;

// Ten frames run before the count starts, so memory taken while objects begin is left out. The
// counter is the sum over all measured frames, not an average, and so has to be 0.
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

// The ten threads share the first 5000 s, while the others follow one after another, each for 1 s.
// At 0.0001 s a frame, the others stay out of reach for some 50 million frames, so what is
// measured is the cost of threads that are not active.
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

/// Each thread moves its object by three curves.
TimelineController& MakeMovingThreads()
{
    // Every curve has keys 0, 1, 0, 1, 0 at the seconds 0 to 4 and then repeats, so positions keep
    // changing however long a benchmark runs.
    World::Reset();
    TimelineController& timeline = MakeTimeline(10'000);
    for (int i = 0; i < count; ++i) {
        TimelineAnimationProperty position{.propertyName = "transform.localPosition"};
        for (int channel = 0; channel < 3; ++channel) {
            AnimationCurve curve{.after = AnimationCurve::WrapMode::Loop};
            for (int key = 0; key < 5; ++key)
                curve.AddKey(static_cast<float>(key), static_cast<float>(key % 2));
            position.curves.push_back({std::make_shared<AnimationCurve>(curve)});
        }
        AddThread(timeline, 0, 10'000).GetThreadAnimation()->animationProperties.push_back(position);
    }
    return timeline;
}

// Does just the work that cannot be avoided, three evaluations and one new position per thread.
// The timeline is not activated and no frame runs, so its own cost stays out of this measure.
void MoveObjectsByHand(benchmark::State& state)
{
    const TimelineController& timeline = MakeMovingThreads();
    float time = 0;
    for (auto _ : state) {
        time += 0.0001f;
        for (const TimelineThreadAnimation& animation : timeline.threadAnimations) {
            // Relies on MakeMovingThreads, which gives each animation one property with three
            // curves.
            const std::vector<TimelineAnimationCurve>& curves = animation.animationProperties[0].curves;
            animation.threadComponent->GetTransform().SetLocalPosition(
                {curves[0].curve->Evaluate(time), curves[1].curve->Evaluate(time), curves[2].curve->Evaluate(time)});
        }
    }
}
BENCHMARK(MoveObjectsByHand);

/// At most three times the time of MoveObjectsByHand.
void FrameOfMovingThreads(benchmark::State& state)
{
    MakeMovingThreads().GetSceneObject().SetActive(true);
    RunFrames(state);
}
BENCHMARK(FrameOfMovingThreads);

} // namespace
