// Apply.h: brings installed content packs to another version.
//
//     const auto apply = std::make_shared<Apply>();
//     if (co_await apply->GetHeadersAsync(info) && co_await apply->ApplyPatchAsync(info)) ...
#pragma once

#include <exception>
#include <memory>
#include <set>

#include "content/patch/ApplyInfo.h"
#include "content/patch/PatchProgress.h"
#include "engine/Task.h"

class PatchStep;
struct DownloadResult;

/// A failure that has been logged already.
struct PatchExceptionNoLog : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The end of what was aborted.
struct PatchCancelled : std::runtime_error {
    PatchCancelled() : std::runtime_error("Cancelled") {}
};

/// Held by a std::shared_ptr. One step runs at a time. Each gives whether it succeeded and never throws; stopping the task that runs it is
/// as good as Abort.
///
/// If a step fails, or the program ends in the midst of it, the pack that was being patched counts as not installed, and the next run
/// installs it whole. Whoever wants to patch a pack that somebody else is patching waits, and then finds out anew what it needs.
class Apply : public std::enable_shared_from_this<Apply>
{
public:
    /// Finds the patch that each pack needs, and tells how much is to be downloaded.
    Task<bool> GetHeadersAsync(std::shared_ptr<ApplyInfo> info);
    /// Downloads and applies the patches that GetHeadersAsync has found for the same record, once. In each frame it works for yieldAfterMs.
    Task<bool> ApplyPatchAsync(std::shared_ptr<ApplyInfo> info);
    /// Ends the step that runs, and each that would come later, with PatchCancelled.
    void Abort();

    /// Whether the last step has failed; false while it runs.
    bool ResultError() const { return resultError; }
    /// What it failed with, or null.
    std::exception_ptr ResultException() const { return resultException; }

private:
    /// Runs the task, and those that it starts, until it ends.
    Task<bool> RunStep(std::shared_ptr<PatchStep> newStep, Task<> task);
    Task<> KeepResult(Task<> task);
    /// To bufDnld, from the set's root or, if that no longer answers, from others. A length of -1 is for a header: that has any length,
    /// and comes from this root or from none.
    Task<DownloadResult> Download(std::size_t setIndex, std::string path, std::int32_t expectedLength);

    Task<> GetHeadersImpAsync();
    Task<> FindPatch(std::size_t setIndex);
    Task<bool> FetchHeader(std::size_t setIndex, std::vector<std::string> roots, std::string oldVersionId);

    Task<> ApplyPatchImpAsync();
    Task<> ApplyPatchSetAsync(std::size_t setIndex);

    std::shared_ptr<PatchStep> step; ///< null between steps
    PatchProgress progress;
    std::weak_ptr<const ApplyInfo> examined; ///< whose headers are all there
    std::set<std::string> silentRoots;       ///< those that haven't answered when they were asked for these
    std::size_t unpBufLength = 0;            ///< of the largest packed file in bytes, once unpacked
    bool isAborted = false;
    bool hasSucceeded = false;
    bool resultError = false;
    std::exception_ptr resultException;
};
