/*
 * Measures how fast a megabyte is encoded and decoded. Both count the raw bytes and not the longer
 * text, so their rates can be compared.
 */
#include "data/Base85.h"

#include <benchmark/benchmark.h>

namespace
{

std::string SomeBytes()
{
    std::string bytes(1 << 20, '\0');
    std::uint32_t number = 1;
    // Takes the top byte of each number, because the low bits of such a sequence repeat after a
    // few steps.
    for (char& byte : bytes)
        byte = static_cast<char>((number = number * 1664525 + 1013904223) >> 24);
    return bytes;
}

void Base85Encode(benchmark::State& state)
{
    const std::string bytes = SomeBytes();
    for (auto _ : state)
        benchmark::DoNotOptimize(Base85V2::Encode(bytes));
    state.SetBytesProcessed(state.iterations() * bytes.size());
}
BENCHMARK(Base85Encode);

void Base85Decode(benchmark::State& state)
{
    const std::string bytes = SomeBytes(), text = Base85V2::Encode(bytes);
    for (auto _ : state)
        benchmark::DoNotOptimize(Base85V2::Decode(text));
    state.SetBytesProcessed(state.iterations() * bytes.size());
}
BENCHMARK(Base85Decode);

} // namespace
