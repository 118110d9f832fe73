/*
 * Times raising an event with ten bound member functions, each adding to its own counter;
 * DoNotOptimize keeps the compiler from dropping the sums.
 */
#include <benchmark/benchmark.h>

#include "engine/Callback.h"

namespace
{

struct Counter : Object {
    void Add(int number) { total += number; }
    std::int64_t total = 0;
};

void RaiseEventWithTenListeners(benchmark::State& state)
{
    std::array<Counter, 10> counters;
    Event<void(int)> event;
    for (Counter& counter : counters)
        event.Add(Bind<&Counter::Add>(&counter));
    for (auto _ : state)
        event(1);
    benchmark::DoNotOptimize(counters);
}
BENCHMARK(RaiseEventWithTenListeners);

} // namespace
