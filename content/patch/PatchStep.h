// PatchStep.h: what the tasks of the patcher share while one of its steps runs.
#pragma once

#include <chrono>
#include <memory>
#include <vector>

#include "content/patch/ApplyInfo.h"
#include "content/patch/DownloadsAhead.h"
#include "content/patch/PatchProgress.h"
#include "content/patch/VirtualBuffer.h"
#include "engine/Task.h"

/// The tasks take turns, many in each frame: each does a little and then awaits LetOthersWork, or WaitForOthers if there was nothing to do.
/// They can wait for frames, too.
class PatchStep
{
public:
    /// The progress must outlive it.
    PatchStep(std::shared_ptr<ApplyInfo> info, PatchProgress& progress) : info(std::move(info)), progress(progress) {}

    EndOfFrame LetOthersWork()
    {
        hasWorked = true;
        return {};
    }
    static EndOfFrame WaitForOthers() { return {}; }

    /// To be called once a frame. Goes on with all tasks for that long, but no longer than one of them finds something to do.
    void Update(std::chrono::milliseconds time);

    void Report(ProgressBar PatchProgress::* bar, std::size_t bytes)
    {
        progress.Update(bar, static_cast<std::int64_t>(bytes), info->cbProgress);
    }

    /// All buffers then begin as the whole of so much memory.
    void AllocateBuffers(std::size_t size);

    const std::shared_ptr<ApplyInfo> info;

    std::optional<DownloadsAhead> ahead; ///< while patches are applied

    VirtualBuffer bufDnld;   ///< what arrives
    VirtualBuffer bufUnpack; ///< what it is unpacked to
    VirtualBuffer bufPatch;  ///< the same, as the commands are read from it

private:
    PatchProgress& progress;
    std::unique_ptr<char[]> memory;
    bool hasWorked = false;

public:
    TaskRunner runner; ///< the last, as its tasks use the others
};
