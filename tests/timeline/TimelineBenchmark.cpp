#include <benchmark/benchmark.h>

#include "tests/engine/Allocations.h"
#include "tests/timeline/Timelines.h"

namespace
{

/// Goes up and down without end.
std::shared_ptr<AnimationCurve> MakeCurve()
{
    AnimationCurve curve{.after = AnimationCurve::WrapMode::Loop};
    for (int i = 0; i < 5; ++i)
        curve.AddKey(static_cast<float>(i), static_cast<float>(i % 2));
    return std::make_shared<AnimationCurve>(curve);
}

/// Each moves its object by three curves.
void AddMovingThreads(TimelineController& timeline, int count, float startTime, float endTime)
{
    for (int i = 0; i < count; ++i)
        AddThread(timeline, startTime, endTime)
            .GetThreadAnimation()
            ->animationProperties.push_back(
                {.propertyName = "transform.localPosition", .curves = {{MakeCurve()}, {MakeCurve()}, {MakeCurve()}}});
}

void RunFrames(benchmark::State& state)
{
    for (int i = 0; i < 10; ++i)
        World::Frame(0.001f);
    const std::size_t before = CountAllocations();
    for (auto _ : state)
        World::Frame(0.001f);
    if (const std::size_t allocated = CountAllocations() - before; allocated != 0)
        state.SkipWithError(fmt::format("{} allocations", allocated).c_str());
}

/// What the next one is measured against: it may take three times as long.
void Move1000ObjectsByHand(benchmark::State& state)
{
    World::Reset();
    TimelineController& timeline = MakeTimeline(1e6f);
    AddMovingThreads(timeline, 1000, 0, 1e6f);
    float time = 0;
    for (auto _ : state) {
        time += 0.001f;
        for (const TimelineThreadAnimation& animation : timeline.threadAnimations) {
            const std::vector<TimelineAnimationCurve>& curves = animation.animationProperties[0].curves;
            animation.threadComponent->GetTransform().SetLocalPosition(
                {curves[0].curve->Evaluate(time), curves[1].curve->Evaluate(time), curves[2].curve->Evaluate(time)});
        }
    }
}
BENCHMARK(Move1000ObjectsByHand);

void Move1000ObjectsByThreads(benchmark::State& state)
{
    World::Reset();
    TimelineController& timeline = MakeTimeline(1e6f);
    AddMovingThreads(timeline, 1000, 0, 1e6f);
    timeline.GetSceneObject().SetActive(true);
    RunFrames(state);
}
BENCHMARK(Move1000ObjectsByThreads);

/// The 990 others, if there are any, may cost half as much again.
void PlayTenThreadsAmongOthers(benchmark::State& state)
{
    World::Reset();
    TimelineController& timeline = MakeTimeline(1e6f);
    AddMovingThreads(timeline, 10, 0, 1e6f);
    AddMovingThreads(timeline, static_cast<int>(state.range(0)), 9e5f, 1e6f);
    timeline.GetSceneObject().SetActive(true);
    RunFrames(state);
}
BENCHMARK(PlayTenThreadsAmongOthers)->Arg(0)->Arg(990);

} // namespace
