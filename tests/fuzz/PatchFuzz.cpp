/*
 * Feeds the readers of patches: the header, the commands that change a folder, and the unpacking
 * within one buffer. The commands run as a task over files that are made anew for each input, and
 * the folder is examined afterwards.
 */
#include "content/patch/PatchCommands.h"
#include "data/DecompressStream.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "tests/fuzz/Fuzz.h"
#include "tests/support/TemporaryFolder.h"

FUZZ(PatchHeader)
{
    try {
        const std::optional<PatchHeader> header = PatchHeader::Read(input);
        // An absent header stands for an empty list of variants.
        for (const VariantInfo& variant : header ? header->vars : std::vector<VariantInfo>())
            variant.IsSound();
    } catch (const JsonError&) {
    }
}

/// The commands may do what they want within the pack's folder, and nothing beside it.
FUZZ(PatchCommands)
{
    static const TemporaryFolder folder;
    // The folder outlives a single input, so the pack is removed and its files are written again.
    std::filesystem::remove_all(folder.path / "pack");
    Files::ReplaceInCache(folder.path / "beside", "x");
    Files::ReplaceInCache(folder.path / "pack/a", "0123456789");
    Files::ReplaceInCache(folder.path / "pack/f/b", "b");

    const auto info = std::make_shared<ApplyInfo>();
    // With the check on, changed files could be refused for their checksum.
    info->settings.crcCheckFile = false;
    PatchProgress progress;
    const auto step = std::make_shared<PatchStep>(info, progress);
    step->AllocateBuffers(input.size());
    step->bufPatch.Enqueue(input);
    const auto commands = std::make_shared<PatchCommands>(step, folder.path / "pack");
    // The whole input is queued and ended before the task starts, so it does not wait for more.
    commands->EndInput();
    {
        const LogCapture log; // Nearly all of them fail.
        const TaskHandle running = step->runner.Start(commands->PatchTaskAsync());
        while (running.IsRunning())
            step->Update(std::chrono::milliseconds(1000));
    }
    // Only "beside" and "pack" belong here. A third entry, or a changed "beside", means that a
    // command left the pack.
    const auto count = std::distance(std::filesystem::directory_iterator(folder.path), {});
    if (Files::Read(folder.path / "beside") != "x" || count > 2)
        std::abort();
}

/// The first byte tells the type, the next two the size of what comes out. The input is then overwritten while it is read.
FUZZ(UnpackInPlace)
{
    const auto stream = input.size() < 3 ? nullptr : DecompressStream::Create(static_cast<CompressionTypes>(input[0] % 9));
    if (!stream)
        return;
    const std::size_t size = static_cast<unsigned char>(input[1]) * 256 + static_cast<unsigned char>(input[2]);
    input.remove_prefix(3);
    // A longer input would make the subtraction below wrap round to a huge size.
    if (input.size() > size + PatchCommon::inPlacePadSize)
        return;
    // The packed bytes lie at the very end and the output grows from the start. With a size of 100
    // and 40 packed bytes, 60 zeros and the pad come before them.
    std::string buffer(size + PatchCommon::inPlacePadSize - input.size(), '\0');
    buffer += input;
    const std::string_view packed = std::string_view(buffer).substr(buffer.size() - input.size());
    std::size_t done = 0;
    // It goes on only while the position grows, so a stream that stands still ends the loop.
    do
        done = stream->GetOutputPosition();
    while (stream->Decompress(packed, std::span(buffer).first(size), 1000) && stream->GetOutputPosition() > done);
}
