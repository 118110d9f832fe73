#include "data/LZ4Ash.h"

#include <benchmark/benchmark.h>
#include <lz4.h>

// Frames are to be packed and unpacked at no less than 90 % of the speed of the library alone, which each first benchmark measures.
namespace
{

/// 64 MB that pack to about a third, like the game's data files.
const std::string& SomeData()
{
    static const std::string data = [] {
        std::string result;
        for (std::uint32_t number = 1; result.size() < 64 << 20; number = number * 1664525 + 1013904223)
            result += "{\"id\":" + std::to_string(number >> 12) + ",\"name\":\"card_" + std::to_string(number >> 24) + "\",\"level\":1},";
        result.resize(64 << 20);
        return result;
    }();
    return data;
}

void Lz4PackBare(benchmark::State& state)
{
    const std::string& data = SomeData();
    std::string block(LZ4_compressBound(data.size()), '\0');
    for (auto _ : state)
        benchmark::DoNotOptimize(LZ4_compress_default(data.data(), block.data(), data.size(), block.size()));
    state.SetBytesProcessed(state.iterations() * data.size());
}
BENCHMARK(Lz4PackBare)->Unit(benchmark::kMillisecond);

void Lz4PackFrame(benchmark::State& state)
{
    const std::string& data = SomeData();
    std::string buffer;
    LZ4Ash::Pack(data, buffer); // Only the first call allocates.
    for (auto _ : state)
        benchmark::DoNotOptimize(LZ4Ash::Pack(data, buffer));
    state.SetBytesProcessed(state.iterations() * data.size());
}
BENCHMARK(Lz4PackFrame)->Unit(benchmark::kMillisecond);

void Lz4UnpackBare(benchmark::State& state)
{
    std::string buffer, data(SomeData().size(), '\0');
    const std::string_view frame = LZ4Ash::Pack(SomeData(), buffer);
    for (auto _ : state)
        benchmark::DoNotOptimize(LZ4_decompress_safe(frame.data() + 4, data.data(), frame.size() - 4, data.size()));
    state.SetBytesProcessed(state.iterations() * data.size());
}
BENCHMARK(Lz4UnpackBare)->Unit(benchmark::kMillisecond);

void Lz4UnpackFrame(benchmark::State& state)
{
    std::string buffer, data;
    const std::string_view frame = LZ4Ash::Pack(SomeData(), buffer);
    LZ4Ash::Unpack(frame, data);
    for (auto _ : state)
        LZ4Ash::Unpack(frame, data);
    state.SetBytesProcessed(state.iterations() * data.size());
}
BENCHMARK(Lz4UnpackFrame)->Unit(benchmark::kMillisecond);

} // namespace
