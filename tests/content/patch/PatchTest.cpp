/*
 * Gives the patch tests a server that is a folder, a way to publish raw commands and a loop that
 * plays the frames of a game. WritePatch() puts the fragments and their header where the ApplyInfo
 * of MakeInfo() makes the client look, so names and versions in both have to agree. Run() then
 * drives the two steps of an Apply to their end, and ReadPack() shows what was installed.
 */
#include "tests/content/patch/PatchTest.h"

#include <csignal>
#include <thread>

#include "engine/World.h"

PatchTest::PatchTest()
{
    // The world is global and would otherwise carry time and tasks from one test into the next.
    World::Reset();
}

std::shared_ptr<ApplyInfo> PatchTest::MakeInfo(int version, std::int32_t variant) const
{
    const std::string root = "file://" + server.path.string();
    auto info = std::make_shared<ApplyInfo>();
    info->projectName = "Tav";
    info->platformName = "linux";
    info->applySets = {{.zeroPatchDataSrcPaths = {root},
                        .deltaPatchDataSrcPaths = {root},
                        .patchDataFolder = "ui",
                        .newVersionPath = game.path,
                        .newVersionId = std::to_string(version),
                        .validOldVersions = {"000001", "000002"},
                        .variantId = variant}};
    return info;
}

bool PatchTest::Run(Apply& apply, const std::shared_ptr<ApplyInfo>& info, float secondsInFrame, int lastFrame)
{
    const auto finish = [&](Task<bool> step) {
        const ResultHandle<bool> running = World::StartTask(std::move(step));
        while (running.IsRunning()) {
            World::Frame(secondsInFrame);
            // Both steps count down the same number, so frames spent on the headers are gone for
            // the patch. The default of -1 moves away from 0 and doesn't trigger this. SIGKILL
            // can't be caught, so no destructor runs.
            if (--lastFrame == 0)
                std::raise(SIGKILL);
            std::this_thread::sleep_for(std::chrono::microseconds(100)); // For the server, and for work in the background.
        }
        return *running.GetResult();
    };
    // The patch is not started if the headers failed.
    return finish(apply.GetHeadersAsync(info)) && finish(apply.ApplyPatchAsync(info));
}

PackFiles PatchTest::ReadPack(const std::filesystem::path& folder)
{
    PackFiles files;
    // A missing folder gives an empty map, where the iterator would throw.
    if (std::filesystem::exists(folder))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file() && entry.path().filename() != "_pver_.ver")
                files[entry.path().lexically_relative(folder)] = Files::Read(entry.path()).value();
    return files;
}

void PatchTest::WritePatch(std::string_view commands, std::size_t fileSize) const
{
    const std::string folder = PatchCommon::VersionBaseFolder("Tav", "linux", "1", "2", "ui");
    VariantInfo variant{.id = 1};
    // Runs at least once, so empty commands still publish one empty file.
    do {
        const std::string_view file = commands.substr(0, fileSize);
        commands.remove_prefix(file.size());
        // 5 bytes become 2 and 3; a single byte leaves the first fragment empty.
        const std::string_view fragments[] = {file.substr(0, file.size() / 2), file.substr(file.size() / 2)};
        variant.uLens.push_back(static_cast<std::int32_t>(file.size()));
        variant.pLens.emplace_back();
        variant.crcs.emplace_back();
        for (const std::string_view fragment : fragments) {
            // The file's length has already been added, hence the - 1, but the fragment's has not,
            // so the size is its index. Adding it earlier would shift the names.
            Files::ReplaceInCache(
                server.path / PatchCommon::FragmentFilename(folder, 1, variant.uLens.size() - 1, variant.pLens.back().size()), fragment);
            variant.pLens.back().push_back(static_cast<std::int32_t>(fragment.size()));
            variant.crcs.back().push_back(PatchCommon::Crc32(fragment));
        }
    } while (!commands.empty());
    Files::ReplaceInCache(server.path / folder / PatchCommon::hdrFilename, PatchHeader{.vars = {variant}}.Write());
}

// No error gives an empty text. Something thrown that isn't a std::exception passes through to the
// caller.
std::string GetMessage(const std::exception_ptr& error)
{
    try {
        if (error)
            std::rethrow_exception(error);
        return "";
    } catch (const std::exception& exception) {
        return exception.what();
    }
}
