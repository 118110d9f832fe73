// ApplySession.h: finds out what some content packs need to be of the newest version, and does it.
#pragma once

#include <span>

#include "content/patch/Apply.h"
#include "core/ZubYieldInstruction.h"
#include "engine/Map.h"

/// From which versions of the packs there are patches, and to which.
struct UpdatePaths {
    std::vector<std::string> oldVersions;
    std::string newVersion; ///< empty if there is none for this program
};

/// Where the patches of a pack are. The addresses are tried in their order.
struct PackSource {
    std::vector<std::string> zeroRootURLs; ///< for the whole pack
    std::vector<std::string> deltaRootURLs;
    std::int32_t variantID = 0; ///< see AssetManager::CompressionVariantFromVariantID
};

/// Held by a std::shared_ptr. The mark by which it waits is for those who use it.
class ApplySession : public ZubYieldInstruction, public std::enable_shared_from_this<ApplySession>
{
public:
    /// A version map tells for one program, or for all ("****"), which patches there are: "****|000100:000102". Of the maps that tell of
    /// the same program the last one counts. Throws std::invalid_argument if they make no sense or lead to several versions.
    static UpdatePaths ResolvePatchUpdatePaths(const std::string& targetAppID, std::span<const std::vector<std::string>> rawVersionMaps);

    /// Throws std::invalid_argument for what can't be the name of a pack. Bypassed packs are copied, not patched.
    ApplySession(const UpdatePaths& paths, const Map<std::string, PackSource>& packs, const std::vector<std::string>& bypassPackIDs = {});

    const std::vector<std::string>& PackIDs() const { return packIDs; }
    /// Those whose installed version isn't the newest.
    std::vector<std::string> PacksToUpdate() const;
    /// Whether one of these must be downloaded as a whole.
    bool ContainsZeroPatch() const;
    /// Of a pack that need not be in this session. A program that is made for one version of its content names that.
    bool ContentPackRequiresUpdate(const std::string& packID, const std::string& localDeployedVersion) const;
    /// What is installed of any pack, or "".
    std::string ReadPatchDataVersion(const std::string& packID) const;
    bool VersionDataExists(const std::string& packID) const { return !ReadPatchDataVersion(packID).empty(); }
    /// The folder on a content server that has the whole pack. Empty for a pack of other sessions, and if there are fewer servers.
    std::string ContentURL(const std::string& packID, std::size_t server = 0) const;

    /// Finds the patches. Neither this nor ApplyPatches throws: see Error.
    Task<> EnumeratePackSizes();
    /// The bytes to download for each pack, once the patches are found.
    const Map<std::string, std::int64_t>& Sizes() const { return *sizes; }
    /// Downloads and applies the patches that were found. May be tried again, and finds them anew then.
    Task<> ApplyPatches();
    /// Of the patches, from 0 to 1.
    float Progress() const { return *patchProgress; }
    /// Copies the bypassed packs. Throws if one can't be copied.
    Task<> ApplyPassThroughContentAsync(Callback<void(float done)> progress);
    /// Deletes the patches from which packs were installed, if they are on this device.
    void DeleteSourceData() const;

    /// Ends what runs, and what would come later.
    void Abort() const { apply->Abort(); }
    /// The player has declined the download.
    void SetUserError() { userError = true; }
    bool Error() const { return userError || apply->ResultError(); }
    /// What went wrong with the patches, or null.
    std::exception_ptr Exception() const { return apply->ResultException(); }

private:
    const std::shared_ptr<Apply> apply = std::make_shared<Apply>();
    const std::shared_ptr<ApplyInfo> applyInfo = std::make_shared<ApplyInfo>();
    std::vector<std::string> packIDs;
    std::vector<std::string> bypassPackIDs;
    // The patcher fills these two.
    const std::shared_ptr<Map<std::string, std::int64_t>> sizes = std::make_shared<Map<std::string, std::int64_t>>();
    const std::shared_ptr<float> patchProgress = std::make_shared<float>();
    bool hasHeaders = false; ///< of patches that nobody has begun to apply
    bool userError = false;
};
