/*
 * Brings the settings of a pack into one form, reads and writes the version file in its folder,
 * and works out where its patches lie. GetInstalledVersion and DeleteSourceData run ValidateSet
 * first and so change the set they are given; if it throws, they log that and answer "000000" or
 * delete nothing. ContentURLs works without that check.
 */
#include "content/patch/ApplyInfo.h"

#include "content/patch/MyPath.h"
#include "engine/Files.h"
#include "engine/Log.h"

std::string ApplySet::ReadVersionFromFile() const
{
    try {
        // No content and a failed read both give "", so the caller can't tell them apart; only the
        // failure is logged.
        return Files::Read(GetVersionDataFilename()).value_or("");
    } catch (const std::exception&) {
        Log::Exception("[pta] ReadVersionFromFile");
        return "";
    }
}

void ApplySet::WriteVersionFile() const
{
    Files::Replace(GetVersionDataFilename(), newVersionId);
}

void ApplySet::DeleteVersionFile() const
{
    // The pack's folder exists afterwards, whether or not there was a version file to remove.
    std::filesystem::create_directories(GetApplySetDestFolder());
    std::filesystem::remove(GetVersionDataFilename());
}

ApplySet* ApplyInfo::FindApplySet(std::string_view packID)
{
    const auto found = std::ranges::find(applySets, packID, &ApplySet::patchDataFolder);
    return found == applySets.end() ? nullptr : &*found;
}

void ApplyInfo::ValidateSet(ApplySet& set) const
{
    // This comes before the first change, so a set that is refused here keeps its values.
    if (projectName.empty() || platformName.empty() || set.newVersionPath.empty() || !MyPath::IsPlainName(set.patchDataFolder))
        throw std::invalid_argument("[pta] BadParams");
    // "packs" becomes "packs/", so that GetApplySetDestFolder can simply append the id: "packs/a".
    // An empty localDnldPath stays empty and keeps its meaning.
    for (std::string* path : {&set.newVersionPath, &set.localDnldPath})
        *path = MyPath::MakePathEnsureEndSeparator(*path);
    set.newVersionId = PatchCommon::FormatVersionId(set.newVersionId);
    for (auto* roots : {&set.zeroPatchDataSrcPaths, &set.deltaPatchDataSrcPaths})
        for (std::string& root : *roots)
            root = MyPath::MakePathEnsureEndSeparator(root);
}

std::string ApplyInfo::GetInstalledVersion(ApplySet& set) const
{
    try {
        ValidateSet(set);
    } catch (const std::exception&) {
        Log::Exception("[pta] GetInstalledVersion");
        return std::string(PatchCommon::zeroPatchVersionId);
    }
    return PatchCommon::FormatVersionId(set.ReadVersionFromFile());
}

std::map<std::string, std::string> ApplyInfo::ContentURLs(std::string_view packID, std::size_t root)
{
    const ApplySet* set = FindApplySet(packID);
    if (!set || root >= set->zeroPatchDataSrcPaths.size())
        return {};
    const std::string zero(PatchCommon::zeroPatchVersionId);
    // The root may not have been through ValidateSet yet, hence the separator here.
    return {{zero, MyPath::MakePathEnsureEndSeparator(set->zeroPatchDataSrcPaths[root]) +
                       PatchCommon::VersionBaseFolder(projectName, platformName, zero, set->newVersionId, packID)}};
}

void ApplyInfo::DeleteSourceData(ApplySet& set) const
{
    try {
        ValidateSet(set);
    } catch (const std::exception&) {
        Log::Exception("[pta] DeleteSourceData");
        return;
    }
    if (set.patchDataSrcPath2.empty() || MyPath::UsesHttpProtocol(set.patchDataSrcPath2))
        return;
    // This is the folder of the patch that leads from "000000"; one that leads from another
    // version isn't looked for.
    const std::string folder =
        MyPath::StripFileProtocol(set.patchDataSrcPath2) +
        PatchCommon::VersionBaseFolder(projectName, platformName, PatchCommon::zeroPatchVersionId, set.newVersionId, set.patchDataFolder);
    Log::Error("DelSrcDir " + folder);
    MyPath::DeleteDir(folder);
}
