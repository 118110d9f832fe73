// ApplyInfo.h: which content packs are to be brought to which version, and from where.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "content/patch/PatchCommon.h"
#include "content/patch/PatchSettings.h"
#include "engine/Callback.h"

/// One pack. Roots are addresses or folders that hold patches as PatchCommon.h has it; the first that has the right one serves it.
struct ApplySet {
    std::vector<std::string> zeroPatchDataSrcPaths;  ///< roots for whole packs
    std::vector<std::string> deltaPatchDataSrcPaths; ///< roots for changes
    std::string patchDataFolder;                     ///< the pack's id, which names its folder on the server and here
    std::string newVersionPath;                      ///< the folder here in which packs have their folders
    std::string newVersionId;                        ///< the version to come
    std::vector<std::string> validOldVersions;       ///< from which there is a delta
    std::int32_t variantId = 0;
    std::string forceInstalledVersion; ///< if not empty, it counts as installed
    /// If not empty, the files of the patch are only copied below this folder, and the installed pack stays as it is.
    std::string localDnldPath;
    bool skipApply = false; ///< nothing is to be done, or has to be

    // What Apply::GetHeadersAsync finds out.
    PatchHeader header;
    std::string oldVersionId;      ///< from which the patch leads; "000000" for a whole pack
    std::string patchDataSrcPath2; ///< the root that has it

    std::string GetApplySetDestFolder() const { return newVersionPath + patchDataFolder; }

    // The version file says what is installed, and is there only while that is whole.
    std::string GetVersionDataFilename() const { return GetApplySetDestFolder() + "/_pver_.ver"; }
    /// As it stands there, or "".
    std::string ReadVersionFromFile() const;
    void WriteVersionFile() const;
    void DeleteVersionFile() const;
};

/// What one run of Apply is to do. Callbacks keep the memory of their receiver, so whoever keeps this record binds something other than
/// itself to it.
struct ApplyInfo {
    std::vector<ApplySet> applySets; ///< in this order
    std::string projectName;         ///< this and the next begin the addresses of all patches
    std::string platformName;
    Callback<void(std::string_view name, float progress)> cbProgress; ///< of the whole run, from 0 to 1. The name is always "Apply"
    /// Once the headers are there, for each pack. 0 for those that won't be patched.
    Callback<void(std::string_view packID, std::int64_t bytesToDownload)> cbHeader;
    TweakPatchSettings settings = *PatchSettings::current;

    /// Null if there is none.
    ApplySet* FindApplySet(std::string_view packID);

    /// Gives paths and versions the form that the others expect. Throws std::invalid_argument if something is missing, or if the pack's id
    /// is no plain name: it becomes a folder that is deleted and written.
    void ValidateSet(ApplySet& set) const;
    /// "000000" if nothing is, or if that can't be found out.
    std::string GetInstalledVersion(ApplySet& set) const;

    /// By the version from which a patch leads. There is only that of the whole pack, "000000"; none for a pack or a root that isn't here.
    std::map<std::string, std::string> ContentURLs(std::string_view packID, std::size_t root = 0);
    /// Deletes the patch that installed the whole pack, if it lies on this machine.
    void DeleteSourceData(ApplySet& set) const;
};
