/*
 * Brings content packs to a new version in two steps. GetHeadersAsync finds a patch for each pack
 * that needs one, a delta or a full one, and adds up the sizes; ApplyPatchAsync then needs the
 * same ApplyInfo and carries the patches out. Both go through RunStep, which allows one step at a
 * time and drives its tasks a slice per frame. During a patch, downloads fill the buffers of the
 * step, an unpacking task unpacks them, and PatchCommands reads the result. Errors travel as
 * exceptions up to KeepResult, which stores them.
 */
#include "content/patch/Apply.h"

#include <numeric>

#include "content/patch/MyPath.h"
#include "content/patch/PatchCommands.h"
#include "content/patch/PatchDownload.h"
#include "content/patch/PatchStep.h"
#include "core/EnumHelper.h"
#include "data/DecompressStream.h"
#include "engine/Files.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "server/GameServer.h"

namespace
{

// The type of the exception tells a catcher that the message is in the log already; Fail leaves
// the logging to whoever catches.
[[noreturn]] void FailLogged(const std::string& what)
{
    Log::Error("[pta] " + what);
    throw PatchExceptionNoLog("[pta] " + what);
}

[[noreturn]] void Fail(const std::string& what)
{
    throw std::runtime_error("[pta] " + what);
}

std::int64_t Sum(const std::vector<std::int32_t>& lengths)
{
    return std::accumulate(lengths.begin(), lengths.end(), std::int64_t(0));
}

std::string GetVersionBaseFolder(const ApplyInfo& info, const ApplySet& set, std::string_view oldVersionId)
{
    return PatchCommon::VersionBaseFolder(info.projectName, info.platformName, oldVersionId, set.newVersionId, set.patchDataFolder);
}

/// The folders that are being patched, each as long as its token lives.
Global<std::map<std::string, std::weak_ptr<void>>> foldersInWork;

/// Waits until nobody patches any of these folders. From then on others wait, as long as the result lives.
Task<std::shared_ptr<void>> TakeFolders(std::vector<std::string> folders)
{
    // A folder not seen before gets an empty weak_ptr, which counts as expired, so it is free. The
    // folders are taken together, with no wait between the check and the assignment: no other task
    // of this thread comes in between, and two steps can't each hold a folder that the other waits
    // for.
    while (std::ranges::any_of(folders, [](const std::string& folder) { return !(*foldersInWork)[folder].expired(); }))
        co_await NextFrame{};
    const std::shared_ptr<void> token = std::make_shared<char>();
    for (const std::string& folder : folders)
        (*foldersInWork)[folder] = token;
    co_return token;
}

bool ChangesPack(const ApplySet& set)
{
    // Packs that are only downloaded to localDnldPath leave the installed folder alone, so they
    // need no turn.
    return !set.skipApply && set.localDnldPath.empty();
}

/// Whether the patch that was found for it still leads from what is installed to something newer.
bool FitsInstalledPack(const ApplySet& set)
{
    if (!set.forceInstalledVersion.empty())
        return true;
    const std::string installed = PatchCommon::FormatVersionId(set.ReadVersionFromFile());
    // A full patch fits whatever is installed except the new version itself. A delta from 5 to 7
    // fits only 5: if somebody else has brought the pack to 7 meanwhile, it no longer does.
    return set.oldVersionId == PatchCommon::zeroPatchVersionId ? installed != set.newVersionId : installed == set.oldVersionId;
}

/// Waits until all that was written there is on the disk.
Task<> Flush(std::string folder)
{
    co_await InBackground([folder = std::move(folder)] { Files::Flush(folder); });
}

/// All pieces that come from the web, in the order in which they are needed.
std::vector<DownloadsAhead::Piece> ListPieces(const ApplyInfo& info)
{
    std::vector<DownloadsAhead::Piece> pieces;
    for (const ApplySet& set : info.applySets) {
        if (set.skipApply || !MyPath::UsesHttpProtocol(set.patchDataSrcPath2) || !GameServer::IsPrivate(set.patchDataSrcPath2))
            continue;
        const VariantInfo& variant = *set.header.FindVariant(set.variantId);
        const std::string folder = set.patchDataSrcPath2 + GetVersionBaseFolder(info, set, set.oldVersionId);
        // Order and address must match what ApplyPatchSetAsync asks for, since Download takes a
        // piece by its first address.
        for (std::size_t file = 0; file < variant.pLens.size(); file++)
            for (std::size_t fragment = 0; fragment < variant.pLens[file].size(); fragment++)
                pieces.push_back({PatchCommon::FragmentFilename(folder, variant.id, file, fragment),
                                  static_cast<std::size_t>(variant.pLens[file][fragment])});
    }
    return pieces;
}

/// One step of unpacking, of at most so many bytes. Whether there was anything to do. A null stream is for what isn't packed.
bool Unpack(PatchStep& step, DecompressStream* stream, CompressionTypes type)
{
    if (step.bufUnpack.IsFull())
        return false;
    // Without a stream, what was downloaded is passed on by moving the counters; no byte is
    // copied.
    std::size_t consumed = step.bufDnld.QueuedLength();
    std::size_t produced = consumed; // It lies where it belongs.
    if (stream) {
        const std::size_t input = stream->GetInputPosition();
        const std::size_t output = stream->GetOutputPosition();
        if (!stream->Decompress(step.bufDnld.GetAdded(), step.bufUnpack.GetRange(), step.info->settings.unpackChunkSize))
            Fail(fmt::format("UnpackRet {} -1", EnumHelper::EnumName(type)));
        consumed = stream->GetInputPosition() - input;
        produced = stream->GetOutputPosition() - output;
    }
    // No progress means that the input has run dry. That is normal while more is to come, but an
    // error once the whole packed file is there and the output still isn't full.
    if (consumed == 0 && produced == 0) {
        if (step.bufDnld.IsFull())
            Fail("a packed file ends early");
        return false;
    }
    step.bufDnld.Dequeue(consumed);
    step.bufUnpack.Enqueue(produced);
    step.bufPatch.Enqueue(produced);
    step.Report(&PatchProgress::unpack, produced);
    return true;
}

/// Until it is stopped, through all packed files.
Task<> UnpackTaskAsync(std::shared_ptr<PatchStep> step, std::shared_ptr<DecompressStream> stream, CompressionTypes type)
{
    for (;;)
        co_await (Unpack(*step, stream.get(), type) ? step->LetOthersWork() : PatchStep::WaitForOthers());
}

} // namespace

// ---- Running a step

Task<bool> Apply::GetHeadersAsync(std::shared_ptr<ApplyInfo> info)
{
    return RunStep(std::make_shared<PatchStep>(std::move(info), progress), GetHeadersImpAsync());
}

Task<bool> Apply::ApplyPatchAsync(std::shared_ptr<ApplyInfo> info)
{
    return RunStep(std::make_shared<PatchStep>(std::move(info), progress), ApplyPatchImpAsync());
}

void Apply::Abort()
{
    // A running step ends through RunStep, which sets resultError itself; without one it must be
    // set here. While isAborted is set, RunStep starts nothing more.
    isAborted = true;
    resultException = std::make_exception_ptr(PatchCancelled());
    if (step)
        step->runner.StopAll();
    else
        resultError = true;
}

Task<bool> Apply::RunStep(std::shared_ptr<PatchStep> newStep, Task<> task)
{
    if (step)
        throw std::logic_error("[pta] two steps at a time");
    if (isAborted)
        co_return false;
    step = std::move(newStep);
    resultError = false;
    resultException = nullptr;
    hasSucceeded = false;

    /// Also if this task is stopped.
    struct End {
        // The tasks are stopped before step is cleared, since they read it through the member.
        ~End()
        {
            apply.step->runner.StopAll();
            apply.step = nullptr;
            apply.resultError = !apply.hasSucceeded;
        }
        Apply& apply;
    } end{*this};
    // KeepResult catches what the task throws, so the loop only has to watch whether it is
    // running.
    const TaskHandle running = step->runner.Start(KeepResult(std::move(task)));
    while (running.IsRunning()) {
        step->Update(std::chrono::milliseconds(step->info->settings.yieldAfterMs));
        if (running.IsRunning())
            co_await NextFrame{};
    }
    co_return hasSucceeded;
}

Task<> Apply::KeepResult(Task<> task)
{
    try {
        co_await std::move(task);
        hasSucceeded = true;
        resultException = nullptr;
    } catch (...) {
        resultException = std::current_exception();
    }
}

Task<DownloadResult> Apply::Download(std::size_t setIndex, std::string path, std::int32_t expectedLength)
{
    const ApplySet& set = step->info->applySets[setIndex];
    const bool isHeader = expectedLength < 0;
    // A header is asked for only at the root that FetchHeader is trying. A fragment may also come
    // from other roots of the same kind of patch, except from those noted as silent.
    std::vector<std::string> addresses{set.patchDataSrcPath2 + path};
    if (!isHeader && MyPath::UsesHttpProtocol(set.patchDataSrcPath2))
        for (const std::string& root :
             set.oldVersionId == PatchCommon::zeroPatchVersionId ? set.zeroPatchDataSrcPaths : set.deltaPatchDataSrcPaths)
            if (root != set.patchDataSrcPath2 && GameServer::IsPrivate(root) && !silentRoots.contains(root))
                addresses.push_back(root + path);
    auto ahead = step->ahead ? step->ahead->Take(addresses.front()) : std::nullopt;
    const auto download = std::make_shared<PatchDownload>(step, std::move(addresses), expectedLength, std::move(ahead));
    const double begin = Time::unscaledTime;
    DownloadResult result = co_await download->GetAsync();
    if (step->ahead)
        step->ahead->NoteArrival(Time::unscaledTime - begin);
    if (!isHeader && std::cmp_not_equal(result.length, expectedLength))
        result.ok = false;
    if (result.ok && !set.localDnldPath.empty()) {
        // The buffer may hold earlier fragments of the file as well. After fragments of 1000 and
        // 400 bytes it has 1400, and the last 400 are the piece to be stored.
        const std::string_view added = step->bufDnld.GetAdded();
        Files::ReplaceInCache(set.localDnldPath + path, added.substr(added.size() - result.length));
    }
    co_return result;
}

// ---- Which patches there are

Task<> Apply::GetHeadersImpAsync()
{
    ApplyInfo& info = *step->info;
    progress = {};
    unpBufLength = 0;
    // Cleared first and set only at the end: if the search fails halfway, ApplyPatchImpAsync
    // refuses to go on with half the headers.
    examined.reset();
    silentRoots.clear();
    step->AllocateBuffers(PatchCommon::hdrBufSize);
    for (std::size_t i = 0; i < info.applySets.size(); i++)
        co_await FindPatch(i);

    PatchProgress found;
    for (const ApplySet& set : info.applySets) {
        std::int64_t bytesToDownload = 0;
        if (!set.skipApply) {
            const VariantInfo& variant = *set.header.FindVariant(set.variantId);
            for (const std::vector<std::int32_t>& fragments : variant.pLens)
                bytesToDownload += Sum(fragments);
            found.download.total += bytesToDownload;
            found.unpack.total += Sum(variant.uLens);
            // One buffer serves the files of the packs in turn, so the longest decides: 3 MB and 5
            // MB make 5 MB.
            unpBufLength = std::max<std::size_t>(unpBufLength, std::ranges::max(variant.uLens));
        }
        if (info.cbHeader)
            info.cbHeader(set.patchDataFolder, bytesToDownload);
    }
    found.patch.total = found.unpack.total;
    progress = found;
    examined = step->info;
}

Task<> Apply::FindPatch(std::size_t setIndex)
{
    ApplyInfo& info = *step->info;
    ApplySet& set = info.applySets[setIndex];
    info.ValidateSet(set);
    std::string installed = set.forceInstalledVersion.empty() ? info.GetInstalledVersion(set) : set.forceInstalledVersion;
    if (installed == set.newVersionId) {
        Log::Info(fmt::format("[pta] {} {} > {} : Skip", set.patchDataFolder, installed, set.newVersionId));
        set.oldVersionId = installed;
        set.skipApply = true;
        co_return;
    }
    Log::Info(fmt::format("[pta] {} {} > ? : Find", set.patchDataFolder, installed));
    // A delta is only asked for if something is installed and validOldVersions has it. If its
    // header can't be had, the full patch takes over.
    const bool mayHaveDelta =
        installed != PatchCommon::zeroPatchVersionId && std::ranges::find(set.validOldVersions, installed) != set.validOldVersions.end();
    if (!mayHaveDelta || !co_await FetchHeader(setIndex, set.deltaPatchDataSrcPaths, installed)) {
        installed = PatchCommon::zeroPatchVersionId;
        if (!co_await FetchHeader(setIndex, set.zeroPatchDataSrcPaths, installed))
            Fail("NoZeroHdr");
    }
    // What the patch starts from, not what is installed: after the fallback it is the zero version
    // even if 5 is installed, and ApplyPatchImpAsync then empties the folder.
    set.oldVersionId = installed;
    std::optional<PatchHeader> header = PatchHeader::Read(step->bufDnld.GetAdded());
    if (!header)
        Fail(fmt::format("BadHdr {}:{}", set.patchDataFolder, set.variantId));
    set.header = *std::move(header);
    // Other methods use the result of FindVariant unchecked and rely on this test.
    const VariantInfo* variant = set.header.FindVariant(set.variantId);
    if (!variant)
        Fail(fmt::format("BadVariantId {}:{}", set.patchDataFolder, set.variantId));
    if (!variant->IsSound())
        Fail(fmt::format("BadHdr {}:{}", set.patchDataFolder, set.variantId));
    Log::Info(fmt::format("[pta] {} {} > {} : Apply", set.patchDataFolder, installed, set.newVersionId));
}

Task<bool> Apply::FetchHeader(std::size_t setIndex, std::vector<std::string> roots, std::string oldVersionId)
{
    ApplySet& set = step->info->applySets[setIndex];
    for (const std::string& root : roots) {
        if (silentRoots.contains(root)) // It would cost as much time for each pack again.
            continue;
        // Download reads the root from here. It stays at the one that answered, which is then the
        // first to be asked for the fragments.
        set.patchDataSrcPath2 = root;
        // Remains of a failed attempt would otherwise stand before the header.
        step->bufDnld.Reset();
        const std::string path = GetVersionBaseFolder(*step->info, set, oldVersionId).append(PatchCommon::hdrFilename);
        const DownloadResult result = co_await Download(setIndex, path, -1);
        if (result.ok) {
            Log::Info(fmt::format("[pta] {} {}{}", oldVersionId == PatchCommon::zeroPatchVersionId ? "GotZero" : "GotDelta", root, path));
            co_return true;
        }
        if (result.isSilent)
            silentRoots.insert(root);
    }
    co_return false;
}

// ---- Applying them

Task<> Apply::ApplyPatchImpAsync()
{
    if (examined.lock() != step->info)
        Fail("the packs have no headers");
    const ApplyInfo& info = *step->info;
    std::vector<std::string> folders;
    for (const ApplySet& set : info.applySets)
        if (ChangesPack(set))
            folders.push_back(set.GetApplySetDestFolder());
    // Held in a local variable until this task ends, be it by an error; that frees the folders.
    const std::shared_ptr<void> turn = co_await TakeFolders(std::move(folders));
    // Who had his turn before has changed some of the packs. A patch that doesn't fit would spoil them.
    if (!std::ranges::all_of(info.applySets, [](const ApplySet& set) { return !ChangesPack(set) || FitsInstalledPack(set); }))
        co_await GetHeadersImpAsync();
    examined.reset(); // What is patched now needs others the next time.
    // Comes after the possible second search, which sets the buffers to the size of a header and
    // may change unpBufLength.
    step->AllocateBuffers(unpBufLength + PatchCommon::inPlacePadSize);
    step->ahead.emplace(ListPieces(info));
    for (std::size_t i = 0; i < info.applySets.size(); i++) {
        const ApplySet& set = info.applySets[i];
        if (set.skipApply)
            continue;
        if (!set.localDnldPath.empty()) {
            co_await ApplyPatchSetAsync(i);
            continue;
        }
        const std::string folder = set.GetApplySetDestFolder();
        // Read before the file is deleted. The version file goes first and comes back last, after
        // the flush: a pack broken off in between has no version that would pass it off as whole.
        const bool wasInstalled = !set.ReadVersionFromFile().empty();
        set.DeleteVersionFile();
        if (wasInstalled)
            co_await Flush(folder); // Before anything else changes: the system may end at any moment, too.
        // A full patch begins with an empty folder, so that files of the old version don't stay
        // behind.
        if (set.oldVersionId == PatchCommon::zeroPatchVersionId)
            co_await InBackground([folder] {
                MyPath::DeleteDir(folder);
                std::filesystem::create_directories(folder);
            });
        co_await ApplyPatchSetAsync(i);
        co_await Flush(folder);
        set.WriteVersionFile();
    }
}

Task<> Apply::ApplyPatchSetAsync(std::size_t setIndex)
{
    const ApplySet& set = step->info->applySets[setIndex];
    const VariantInfo& variant = *set.header.FindVariant(set.variantId);
    const std::shared_ptr<DecompressStream> stream = DecompressStream::Create(variant.pTyp);
    if (!stream && variant.pTyp != CompressionTypes::None)
        Fail("UnpackAlloc");
    const bool isOnlyDownloaded = !set.localDnldPath.empty();
    const auto commands = std::make_shared<PatchCommands>(step, set.GetApplySetDestFolder());
    TaskHandle unpacking;
    TaskHandle patching;
    if (!isOnlyDownloaded) {
        unpacking = step->runner.Start(UnpackTaskAsync(step, stream, variant.pTyp));
        patching = step->runner.Start(commands->PatchTaskAsync());
    }

    const std::string versionFolder = GetVersionBaseFolder(*step->info, set, set.oldVersionId);
    const std::size_t bufferLength = unpBufLength + PatchCommon::inPlacePadSize;
    for (std::size_t file = 0; file < variant.uLens.size(); file++) {
        const std::size_t packedLength = Sum(variant.pLens[file]);
        if (stream)
            stream->DecompressInit();
        // The packed file goes to the end of the buffer and is unpacked from its start. If the
        // longest file had 1000 bytes and the padding were 64, 300 packed bytes would lie from 764
        // to 1063; the padding keeps the output from catching up with the input. What isn't packed
        // goes to 0, where it is needed.
        step->bufDnld.SetRange(stream ? bufferLength - packedLength : 0, packedLength);
        step->bufUnpack.SetRange(0, variant.uLens[file]);
        step->bufPatch.SetRange(0, variant.uLens[file]);
        for (std::size_t fragment = 0; fragment < variant.pLens[file].size(); fragment++) {
            const std::string path = PatchCommon::FragmentFilename(versionFolder, variant.id, file, fragment);
            const DownloadResult result = co_await Download(setIndex, path, variant.pLens[file][fragment]);
            if (!result.ok)
                FailLogged("DnldTaskErr : " + path);
            const std::uint32_t expected = variant.crcs[file][fragment];
            if (step->info->settings.crcCheckDnld && result.crc != expected)
                FailLogged(fmt::format("crcDnld exp:0x{:08x} act:0x{:08x} fn:{} i:{}", expected, result.crc, path, fragment));
        }
        // The next file uses the same buffer, so the commands must have read this one to its end.
        // If either task has stopped, that would never come about, hence the checks.
        while (!isOnlyDownloaded && !step->bufPatch.IsExhausted()) {
            if (!unpacking.IsRunning()) {
                Log::Error("[pta] unpFault");
                co_await unpacking; // Throws what it ended with: whoever tells the player knows a full disk by that.
            }
            if (!patching.IsRunning()) {
                Log::Error("[pta] patFault");
                co_await patching;
                Fail("the commands end before the data");
            }
            co_await PatchStep::WaitForOthers();
        }
    }
    // Tells the commands that nothing follows; only then can they be waited for.
    commands->EndInput();
    co_await patching;
    // This task has no end of its own.
    unpacking.Stop();
}
