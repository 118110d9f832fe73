// Allocations.h: lets a benchmark see whether something takes memory.
#pragma once

#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include "tests/support/TakenMemory.h"

/// Runs the operation a few times to warm up, and then fails if it allocates.
template<class Operation>
void MeasureWithoutAllocating(benchmark::State& state, Operation operation)
{
    for (int i = 0; i < 10; ++i)
        operation();
    std::size_t allocated = 0;
    for (auto _ : state) {
        const std::size_t before = CountAllocations();
        operation();
        allocated += CountAllocations() - before;
    }
    if (allocated != 0)
        state.SkipWithError(fmt::format("{} allocations", allocated).c_str());
}
