/*
 * Two ways of turning the same packed data into files are timed against each other: a plain loop
 * around the decompression library, and a full run of Apply driven by world frames. Both draw on
 * one server folder, built on first use, that holds the data once with Zstandard and once with
 * LZ4. The bare loop has its input read into memory beforehand, while Apply reads its fragments
 * within the measured time. The installed files are removed before every round with the clock
 * stopped.
 */
#include <random>

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <lz4.h>
#include <zstd.h>

#include "content/patch/Apply.h"
#include "content/patch/PatchFile.h"
#include "data/LittleEndian.h"
#include "engine/World.h"
#include "standin/packs/PackBuilder.h"
#include "tests/support/TemporaryFolder.h"

// To install a pack from local files is to take at most 1.4 times as long as to unpack the same bytes by the bare library and to write
// them to files, which each first benchmark does. All is in memory, as the disk would take longer than either.
namespace
{

constexpr std::size_t fileSize = 4 << 20;
constexpr std::size_t fileCount = 16;

/// 64 MB that pack to about a third, like the game's data.
PackFiles MakeFiles()
{
    PackFiles files;
    // A linear congruential sequence that wraps at 32 bits. It starts at the same value in each
    // run, so the data is always the same, and it goes on from file to file, so the files differ.
    std::uint32_t number = 1;
    for (std::size_t i = 0; i < fileCount; i++) {
        std::string& file = files[fmt::format("bundles/{}", i)];
        for (; file.size() < fileSize; number = number * 1664525 + 1013904223)
            file += fmt::format("{{\"id\":{},\"name\":\"card_{}\",\"level\":1}},", number >> 12, number >> 24);
        // The last record runs past the end. The exact size matters, as the throughput is computed
        // from fileSize.
        file.resize(fileSize);
    }
    return files;
}

struct Server {
    Server()
    {
        PackBuilder(folder->path, "linux", {{1, CompressionTypes::ZSTDStr}, {2, CompressionTypes::LZ4Str}})
            .WritePatch("data", 0, 1, {}, MakeFiles());
    }

    static TemporaryFolder* MakeFolder()
    {
        // Member order counts here: folder is initialised before game, so the variable is set when
        // either temporary folder is made, and both lie in shared memory.
        setenv("TMPDIR", "/dev/shm", 1);
        return new TemporaryFolder();
    }

    const std::unique_ptr<TemporaryFolder> folder{MakeFolder()};
    const TemporaryFolder game;
};

const Server& GetServer()
{
    // Built by the first caller and then kept. Both benchmarks call this before their loops, so
    // packing isn't measured.
    static const Server server;
    return server;
}

/// Each packed file of the variant, and how long it is unpacked.
std::vector<std::pair<std::string, std::size_t>> ReadPacked(std::int32_t variantId)
{
    const std::string folder = PatchCommon::VersionBaseFolder("Tav", "linux", "", "1", "data");
    const std::filesystem::path root = GetServer().folder->path;
    const PatchHeader header = PatchHeader::Read(*Files::Read((root / folder).append(PatchCommon::hdrFilename))).value();
    const VariantInfo& variant = *header.FindVariant(variantId);
    std::vector<std::pair<std::string, std::size_t>> packed;
    // One unpacked length per file, and one packed length per fragment. The fragments are joined
    // in order, so that a file can be unpacked from one string.
    for (std::size_t i = 0; i < variant.uLens.size(); i++) {
        packed.emplace_back("", variant.uLens[i]);
        for (std::size_t j = 0; j < variant.pLens[i].size(); j++)
            packed.back().first += *Files::Read(root / PatchCommon::FragmentFilename(folder, variantId, i, j));
    }
    return packed;
}

void UnpackZstd(const std::string& packed, std::string& unpacked)
{
    // Kept across calls, so that making a context isn't part of each file's time.
    static ZSTD_DCtx* const context = ZSTD_createDCtx();
    // One call unpacks all frames that follow each other in the input. The target must already
    // have its full size.
    ZSTD_decompressDCtx(context, unpacked.data(), unpacked.size(), packed.data(), packed.size());
}

void UnpackLz4(const std::string& packed, std::string& unpacked)
{
    char* to = unpacked.data();
    for (const char* from = packed.data(); from < packed.data() + packed.size();) {
        // Each block is preceded by its packed size in four bytes, so the next one begins 4 + size
        // further on.
        const std::uint32_t size = ReadUint32(from);
        // A block may refer back to the output of earlier ones, at most 64 KB, the reach of LZ4.
        // The first block has a history of 0, and one that starts at 100,000 has 65,536.
        const int history = static_cast<int>(std::min<std::ptrdiff_t>(to - unpacked.data(), 64 << 10));
        const int room = static_cast<int>(unpacked.data() + unpacked.size() - to);
        to += LZ4_decompress_safe_usingDict(from + 4, to, static_cast<int>(size), room, to - history, history);
        from += 4 + size;
    }
}

/// Both begin with nothing installed, and find the memory for files in the same state.
void Clear(benchmark::State& state)
{
    state.PauseTiming();
    std::filesystem::remove_all(GetServer().game.path / "data");
    state.ResumeTiming();
}

void InstallBare(benchmark::State& state, std::int32_t variant, void (*unpack)(const std::string&, std::string&))
{
    const auto packed = ReadPacked(variant);
    const std::filesystem::path folder = GetServer().game.path / "data";
    for (auto _ : state) {
        Clear(state);
        std::filesystem::create_directories(folder);
        // Declared within the round, so each round pays for the memory once. All files have the
        // same size, so later ones reuse it.
        std::string unpacked;
        for (std::size_t i = 0; i < packed.size(); i++) {
            unpacked.resize(packed[i].second);
            unpack(packed[i].first, unpacked);
            PatchFile(folder / std::to_string(i), PatchFile::Use::Create).Write(unpacked);
        }
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * fileSize * fileCount));
}

void InstallPack(benchmark::State& state, std::int32_t variant)
{
    World::Reset();
    const Server& server = GetServer();
    const auto apply = std::make_shared<Apply>();
    // Frames of zero length drive the step without letting world time pass. A failed step throws,
    // as it would otherwise count as a very fast installation.
    const auto run = [](Task<bool> step) {
        const ResultHandle<bool> running = World::StartTask(std::move(step));
        while (running.IsRunning())
            World::Frame(0);
        if (!*running.GetResult())
            throw std::runtime_error("The pack isn't installed.");
    };
    for (auto _ : state) {
        Clear(state);
        // New for each round, because Apply notes in it what it has found.
        const auto info = std::make_shared<ApplyInfo>();
        info->projectName = "Tav";
        info->platformName = "linux";
        // With the installed version forced to zero, the whole pack is taken and no delta is
        // looked for.
        info->applySets = {{.zeroPatchDataSrcPaths = {server.folder->path},
                            .patchDataFolder = "data",
                            .newVersionPath = server.game.path,
                            .newVersionId = "1",
                            .variantId = variant,
                            .forceInstalledVersion = "000000"}};
        // The headers tell what there is to apply, so this step has to end before the next begins.
        run(apply->GetHeadersAsync(info));
        run(apply->ApplyPatchAsync(info));
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * fileSize * fileCount));
}

// The numbers are the ids of the variants in Server: 1 is Zstandard, 2 is LZ4.
BENCHMARK_CAPTURE(InstallBare, Zstd, 1, &UnpackZstd)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(InstallPack, Zstd, 1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(InstallBare, Lz4, 2, &UnpackLz4)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(InstallPack, Lz4, 2)->Unit(benchmark::kMillisecond);

} // namespace
