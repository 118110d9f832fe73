/*
 * Chooses which patch versions apply to this program, then drives the patcher for a set of packs.
 * ResolvePatchUpdatePaths turns version maps into UpdatePaths, from which the constructor builds
 * one ApplySet per pack in the shared applyInfo. The queries compare those sets with the version
 * files on the device, while the tasks hand the same applyInfo to the patcher, which reports back
 * through callbacks. The tasks use members after they resume, so the session must live until they
 * are done.
 */
#include "content/ApplySession.h"

#include <fmt/format.h>

#include "content/AssetManager.h"
#include "content/patch/MyPath.h"
#include "engine/Log.h"

namespace
{

constexpr std::string_view anyAppID = "****";
// An older spelling of "all programs", turned into anyAppID while the maps are read so that both
// share one entry.
constexpr std::string_view anyAppIDLegacy = "*";

Global<bool> updatePathsLogged = false;

// Splits at the first separator only; later ones stay in the second half.
std::pair<std::string, std::string> Split(const std::string& text, char separator)
{
    const std::size_t place = text.find(separator);
    if (place == std::string::npos)
        throw std::invalid_argument(fmt::format("\"{}\" is no part of a version map.", text));
    return {text.substr(0, place), text.substr(place + 1)};
}

std::string GetInstallPath()
{
    return fmt::format("{}/{}/", AssetManager::PackageBundlePathRoot(true), AssetManager::ResolveContentPlatform());
}

} // namespace

UpdatePaths ApplySession::ResolvePatchUpdatePaths(const std::string& targetAppID, std::span<const std::vector<std::string>> rawVersionMaps)
{
    Map<std::string, std::vector<std::string>> found;
    for (const std::vector<std::string>& versions : rawVersionMaps) {
        // Collects one map on its own first, so that several paths for a program within it add up.
        // They then replace what an earlier map said as a whole, instead of mixing with it.
        Map<std::string, std::vector<std::string>> own;
        for (const std::string& entry : versions) {
            auto [appID, path] = Split(entry, '|');
            own[appID == anyAppIDLegacy ? std::string(anyAppID) : std::move(appID)].push_back(std::move(path));
        }
        for (auto& [appID, paths] : own)
            if (appID == anyAppID || appID == targetAppID)
                found[appID] = std::move(paths);
    }
    // Read once, so that the last message is still written after the flag has been set below.
    const bool isLogged = *updatePathsLogged;
    if (!isLogged) {
        std::string all;
        for (const auto& [appID, paths] : found)
            all += fmt::format("{}->{} ", appID, fmt::join(paths, ":"));
        Log::Info(fmt::format("[PATCH] - {} paths: {}", targetAppID, all));
    }
    // Entries for this very program win; those for all programs are used only if it has none. The
    // two are never merged.
    const auto* paths = found.TryGet(targetAppID);
    if (!paths)
        paths = found.TryGet(anyAppID);
    if (!paths)
        return {};
    if (!isLogged)
        Log::Info(fmt::format("[PATCH] - {} found: {}", targetAppID, fmt::join(*paths, " ")));

    UpdatePaths result;
    for (const std::string& path : *paths) {
        // "000100:000102" leads from old version 000100 to new version 000102. All paths must
        // share the new version, as the result has room for just one; old versions are collected
        // without duplicates.
        auto [oldVersion, newVersion] = Split(path, ':');
        if (!result.newVersion.empty() && result.newVersion != newVersion)
            throw std::invalid_argument("Multiple target patch data versions!");
        if (newVersion.empty())
            throw std::invalid_argument("Failed to find target patch data version");
        result.newVersion = std::move(newVersion);
        if (std::ranges::find(result.oldVersions, oldVersion) == result.oldVersions.end())
            result.oldVersions.push_back(std::move(oldVersion));
    }
    // Set only on success, so a call that throws or finds no paths leaves the logging on for the
    // next one.
    updatePathsLogged = true;
    if (!isLogged)
        Log::Info(fmt::format("[PATCH] : Valid old={} new={}", fmt::join(result.oldVersions, " "), result.newVersion));
    return result;
}

ApplySession::ApplySession(const UpdatePaths& paths, const Map<std::string, PackSource>& packs,
                           const std::vector<std::string>& bypassPackIDs)
    : bypassPackIDs(bypassPackIDs)
{
    applyInfo->projectName = "Tav";
    applyInfo->platformName = AssetManager::ResolveContentPlatform();
    // The callbacks share ownership of the progress and the sizes instead of capturing this, so
    // they stay valid even if applyInfo outlives the session.
    applyInfo->cbProgress = Bind([progress = patchProgress](std::string_view, float done) { *progress = done; });
    applyInfo->cbHeader = Bind([all = sizes](std::string_view pack, std::int64_t bytes) { (*all)[std::string(pack)] = bytes; });
    for (const auto& [id, source] : packs) {
        packIDs.push_back(id);
        (*sizes)[id] = 0;
        // This reference holds only until the next emplace_back, which may move the sets.
        ApplySet& set = applyInfo->applySets.emplace_back();
        set.zeroPatchDataSrcPaths = source.zeroRootURLs;
        set.deltaPatchDataSrcPaths = source.deltaRootURLs;
        set.patchDataFolder = id;
        set.newVersionPath = GetInstallPath();
        set.newVersionId = paths.newVersion;
        set.validOldVersions = paths.oldVersions;
        set.variantId = source.variantID;
        set.skipApply = std::ranges::find(bypassPackIDs, id) != bypassPackIDs.end();
        applyInfo->ValidateSet(set);
        if (paths.newVersion.empty())
            set.forceInstalledVersion = set.newVersionId; // What is there stays, and is good enough.
        // Its assets can't be found, so that it must be installed anew.
        if (!set.ReadVersionFromFile().empty() && AssetManager::Instance()->IsContentPackDamaged(id))
            set.DeleteVersionFile();
    }
    SetYieldInstructionID(fmt::format("ApplySession : {}", fmt::join(packIDs, "+")));
}

std::vector<std::string> ApplySession::PacksToUpdate() const
{
    std::vector<std::string> packs;
    // Packs with a forced version are never listed, whatever is installed. For the others the
    // version from the file is brought into the common format before it is compared.
    for (const ApplySet& set : applyInfo->applySets)
        if (set.forceInstalledVersion.empty() && PatchCommon::FormatVersionId(set.ReadVersionFromFile()) != set.newVersionId)
            packs.push_back(set.patchDataFolder);
    return packs;
}

bool ApplySession::ContainsZeroPatch() const
{
    const std::vector<std::string> packs = PacksToUpdate();
    return std::ranges::any_of(packs, [this](const std::string& id) {
        // FindApplySet must find the id, since PacksToUpdate takes its ids from the same sets. If
        // no patch starts from the installed version, only the whole pack will do.
        const auto& oldVersions = applyInfo->FindApplySet(id)->validOldVersions;
        return std::ranges::find(oldVersions, PatchCommon::FormatVersionId(ReadPatchDataVersion(id))) == oldVersions.end();
    });
}

bool ApplySession::ContentPackRequiresUpdate(const std::string& packID, const std::string& localDeployedVersion) const
{
    // With a named version the sets of this session play no part, so any pack can be asked about.
    // Otherwise a pack outside the session gives false.
    if (!localDeployedVersion.empty())
        return ReadPatchDataVersion(packID) != PatchCommon::FormatVersionId(localDeployedVersion);
    const std::vector<std::string> packs = PacksToUpdate();
    return std::ranges::find(packs, packID) != packs.end();
}

std::string ApplySession::ReadPatchDataVersion(const std::string& packID) const
{
    // A temporary set with only the folder and the pack's name is enough to read the version file.
    // For an id that isn't a plain name no file is read.
    ApplySet set;
    set.newVersionPath = GetInstallPath();
    set.patchDataFolder = packID;
    return MyPath::IsPlainName(packID) ? set.ReadVersionFromFile() : "";
}

std::string ApplySession::ContentURL(const std::string& packID, std::size_t server) const
{
    const std::map<std::string, std::string> urls = applyInfo->ContentURLs(packID, server);
    // If there are several addresses, the one with the smallest key is taken, as std::map is
    // sorted.
    return urls.empty() ? "" : urls.begin()->second;
}

Task<> ApplySession::EnumeratePackSizes()
{
    // A success lets the next ApplyPatches skip its own search for headers; a failure makes it
    // search again.
    hasHeaders = co_await apply->GetHeadersAsync(applyInfo);
}

Task<> ApplySession::ApplyPatches()
{
    // After a failure some packs are new already, and one is not whole any more: the old patches would spoil them all.
    if (!std::exchange(hasHeaders, false) && !co_await apply->GetHeadersAsync(applyInfo))
        co_return;
    // Reached only with headers at hand. The exchange above has already cleared hasHeaders, so a
    // second call fetches them anew whether this one succeeds or not.
    if (co_await apply->ApplyPatchAsync(applyInfo))
        *patchProgress = 1; // Also if another session has done it all.
}

Task<> ApplySession::ApplyPassThroughContentAsync(Callback<void(float done)> progress)
{
    Log::Info("[PTA] Begin apply bypass content");
    // The packs are copied one after another, from the first server. A pack without an address is
    // passed over, and if a copy throws, the later packs aren't copied.
    for (const std::string& id : bypassPackIDs)
        if (const std::string source = ContentURL(id); !source.empty())
            co_await AssetManager::DeployPassThroughContent(id, source, progress);
    Log::Info("[PTA] End apply bypass content");
}

void ApplySession::DeleteSourceData() const
{
    // The sets can be changed in a const method because only the pointer to applyInfo is const,
    // not what it points to.
    for (ApplySet& set : applyInfo->applySets)
        applyInfo->DeleteSourceData(set);
}
