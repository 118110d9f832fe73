#include <benchmark/benchmark.h>

#include "engine/NumberText.h"
#include "engine/World.h"
#include "ui/text/NumberFormats.h"

namespace
{

void WriteNumber(benchmark::State& state)
{
    std::int64_t number = 1'234'567;
    for (auto _ : state)
        benchmark::DoNotOptimize(ToText(++number));
}
BENCHMARK(WriteNumber);

/// At most 10 times as long, as counters ask for it in each frame.
void WriteCounter(benchmark::State& state)
{
    World::Reset();
    std::int64_t number = 1'234'567;
    for (auto _ : state)
        benchmark::DoNotOptimize(FormatNumber(++number));
}
BENCHMARK(WriteCounter);

} // namespace
