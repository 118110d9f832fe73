#include <benchmark/benchmark.h>
#include <random>

#include "core/Hashes.h"
#include "core/Rand.h"

namespace
{

template<class Draw>
void FillBuffer(benchmark::State& state, Draw draw)
{
    std::vector<std::uint64_t> buffer(4096);
    for (auto _ : state) {
        for (std::uint64_t& value : buffer)
            value = draw();
        benchmark::DoNotOptimize(buffer.data());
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
        benchmark::DoNotOptimize(text);
        benchmark::DoNotOptimize(hash(text));
    }
}
BENCHMARK(HashOf32Characters<StringHelper::GetHashCode>);
BENCHMARK(HashOf32Characters<StringHelper::GetHashCodeMM3Method>);

} // namespace
