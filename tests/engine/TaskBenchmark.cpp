/*
 * Measures what a frame costs while 10,000 tasks wait, and what it costs to start a task that ends
 * at once. RunFrames has one runner resume all its tasks once in each pass, so the time for one
 * item is that for one task.
 */
#include <benchmark/benchmark.h>

#include "engine/Task.h"
#include "engine/Time.h"

namespace
{

Task<> WaitForEver()
{
    for (;;)
        co_await NextFrame{};
}

Task<> CallForEver()
{
    const auto inner = []() -> Task<int> { co_return 1; };
    for (;;) {
        benchmark::DoNotOptimize(co_await inner());
        co_await NextFrame{};
    }
}

void RunFrames(benchmark::State& state, Task<> (*function)())
{
    constexpr int count = 10'000;
    TaskRunner runner;
    for (int i = 0; i < count; ++i)
        runner.Start(function());
    for (auto _ : state) {
        // NextFrame waits for this count to change; without the step Update would resume nobody.
        ++Time::frameCount;
        runner.Update();
    }
    state.SetItemsProcessed(state.iterations() * count);
}

void ResumeWaitingTasks(benchmark::State& state)
{
    RunFrames(state, &WaitForEver);
}
BENCHMARK(ResumeWaitingTasks);

void ResumeTasksThatCallAnother(benchmark::State& state)
{
    RunFrames(state, &CallForEver);
}
BENCHMARK(ResumeTasksThatCallAnother);

void StartTask(benchmark::State& state)
{
    TaskRunner runner;
    for (auto _ : state)
        runner.Start([]() -> Task<> { co_return; }());
}
BENCHMARK(StartTask);

} // namespace
