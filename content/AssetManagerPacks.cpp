// Which packs are there, and binding them.
#include "content/AssetBundleRef.h"
#include "content/AssetManager.h"
#include "content/patch/ApplyInfo.h"
#include "content/patch/MyPath.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/InBackground.h"

namespace
{

// The same path serves to read, check and bind a pack. Root, platform and ID together give, for
// example, ".../StreamingAssets/linux/" and then the pack's name.
std::string GetPackFolder(const std::string& packID, bool isRemote)
{
    return fmt::format("{}/{}/{}", AssetManager::PackageBundlePathRoot(isRemote), AssetManager::ResolveContentPlatform(), packID);
}

/// Throws if it is damaged.
ContentPackage ReadDescription(std::string_view text)
{
    // Throws on text that can't be parsed. LoadDeployedContentPackage and IsContentPackDamaged
    // catch that, while DeployPassThroughContent lets it through to its caller before anything is
    // deleted or copied.
    auto package = ZubJson::ToObject<ContentPackage>(text, ZubJson::JsonLib::VantorJson);
    // Bundle paths are later joined to a pack's folder to look for files and to copy them, so one
    // like "../../x" would lead out of it. As empty records are refused too, callers may use each
    // record without asking.
    for (const AssetList::Record& asset : package.assetList.assetInfo.assetInfoList)
        if (!asset || !StaysInFolder(asset->bundlePath) || !StaysInFolder(asset->packageRoot))
            throw std::runtime_error("An asset lies outside the packs.");
    return package;
}

void CopyFile(const std::filesystem::path& from, const std::filesystem::path& to)
{
    // copy_file makes no folders, and a bundle path may contain some. Overwriting lets a pack be
    // installed over an older one.
    std::filesystem::create_directories(to.parent_path());
    std::filesystem::copy_file(from, to, std::filesystem::copy_options::overwrite_existing);
}

} // namespace

std::string AssetManager::PackageBundlePathRoot(bool isRemote)
{
    return isRemote ? Files::persistentFolder / "StreamingAssets" : std::filesystem::absolute(Files::packageFolder);
}

std::string AssetManager::PackageBundleURLRoot(bool isRemote)
{
    return "file://" + PackageBundlePathRoot(isRemote);
}

std::string AssetManager::ResolveContentPlatform()
{
#if defined(__ANDROID__)
    return "android";
#elif defined(__APPLE__) && defined(__arm__)
    return "ios";
#elif defined(__APPLE__)
    return "OSX";
#elif defined(_WIN32)
    return "Windows";
#else
    return "linux";
#endif
}

std::optional<ContentPackage> AssetManager::LoadDeployedContentPackage(const std::string& packID, bool local)
{
    // The ID becomes part of a path, so it is checked before the disk is touched.
    if (!MyPath::IsPlainName(packID))
        return std::nullopt;
    const std::string path = GetPackFolder(packID, !local) + "/" + ContentPackage::fileName;
    const std::optional<std::string> text = Files::Read(path);
    if (!text)
        return std::nullopt;
    try {
        ContentPackage package = ReadDescription(*text);
        // A pack for another system version, or one whose ID differs from its folder's name,
        // yields nothing without a message. Only a description that can't be read is logged.
        if (package.contentSystemVersion == ContentPackage::currentSystemVersion && package.packageID == packID)
            return package;
    } catch (const std::exception&) {
        Log::Exception(path);
    }
    return std::nullopt;
}

bool AssetManager::IsContentPackDamaged(const std::string& packID) const
{
    // A remembered pack counts as whole without a look at the disk. After its files have changed,
    // ClearDeployedContentPacks has to come first.
    if (deployedContentPackages.contains(packID))
        return false;
    const std::filesystem::path folder = GetPackFolder(packID, true);
    const std::optional<std::string> text = Files::Read(folder / ContentPackage::fileName);
    if (!text)
        return true;
    try {
        // Many assets share a bundle, and the set has each looked up once: three assets in two
        // bundles cost two checks.
        std::set<std::string> bundles;
        for (const AssetList::Record& asset : ReadDescription(*text).assetList.assetInfo.assetInfoList)
            bundles.insert(asset->bundlePath);
        return !std::ranges::all_of(bundles, [&](const std::string& bundle) { return std::filesystem::exists(folder / bundle); });
    } catch (const std::exception&) {
        return true;
    }
}

bool AssetManager::ContentPackDeployed(const std::string& packID, bool local)
{
    if (!deployedContentPackages.contains(packID) && LoadDeployedContentPackage(packID, local))
        deployedContentPackages.insert(packID);
    return deployedContentPackages.contains(packID);
}

bool AssetManager::BindContent(const std::vector<std::string>& packIDs, bool local)
{
    if (!useAssetBundles)
        return false;
    // The new list is filled apart from the current one and replaces it in one step, after
    // BuildAssetMaps has seen all packs.
    auto list = std::make_shared<AssetList>();
    for (const std::string& id : packIDs) {
        // A pack that can't be used is skipped and doesn't make the call fail. If none can be
        // used, an empty list still replaces the old one.
        std::optional<ContentPackage> package = LoadDeployedContentPackage(id, local);
        if (!package)
            continue;
        deployedContentPackages.insert(id);
        list->assetInfo.AddPack(id, std::move(package->assetList.assetInfo));
        // This list only grows, and has each ID once. Binding {a, b} and then {b, c} leaves a, b
        // and c here, but only b and c in fileList.
        if (!ContentPackageBound(id))
            boundContentPackages.push_back(id);
    }
    list->BuildAssetMaps();
    fileList = std::move(list);
    TakePatches();
    return true;
}

void AssetManager::TakePatches()
{
    bool isAnyNew = false;
    // With |= each bundle is asked. A || would stop at the first new one and leave the others
    // without their patches. Nothing is loaded anew until all have been asked.
    for (const auto& [name, bundle] : bundleReferences)
        isAnyNew |= bundle->TakePatch();
    if (!isAnyNew)
        return;
    for (const auto& [name, bundle] : bundleReferences) // Also those that haven't changed: their assets may refer to some that have.
        Assets::LoadAnew(bundle->FullName());
    Assets::ForgetMissing();
}

bool AssetManager::ContentPackageBound(const std::string& id) const
{
    return std::ranges::find(boundContentPackages, id) != boundContentPackages.end();
}

bool AssetManager::ContentPacksBound(const std::vector<std::string>& ids) const
{
    // True for an empty list.
    return std::ranges::all_of(ids, [this](const std::string& id) { return ContentPackageBound(id); });
}

std::int32_t AssetManager::CompressionVariantFromVariantID(std::string_view name)
{
    // The position is the result, so the order must be that of the compressionVariant constants:
    // "ultra" is found at 2, which is compressionVariantUltra.
    constexpr std::array<std::string_view, 4> names{"app", "cdn", "ultra", "none"};
    const auto found = std::ranges::find(names, name);
    if (found == names.end())
        throw std::out_of_range(fmt::format("There is no compression variant \"{}\".", name));
    return static_cast<std::int32_t>(found - names.begin());
}

// The parameters are taken by value because the coroutine still uses them after the caller's own
// strings may be gone.
Task<> AssetManager::DeployPassThroughContent(std::string packID, std::string sourceURL, Callback<void(float done)> progress)
{
    if (!MyPath::IsPlainName(packID))
        throw std::invalid_argument(fmt::format("\"{}\" is no name of a pack.", packID));
    const std::filesystem::path source = MyPath::StripFileProtocol(sourceURL);
    const std::optional<std::string> description = Files::Read(source / ContentPackage::fileName);
    if (!description)
        throw std::runtime_error("[PTA] OMG contentinfo IS NULL");
    // A set, so that a bundle with many assets is copied, and counted for the progress, once.
    Set<std::string> files{ContentPackage::fileName};
    for (const AssetList::Record& asset : ReadDescription(*description).assetList.assetInfo.assetInfoList)
        files.insert(asset->bundlePath);
    if (std::filesystem::exists(source / AssetAddressMap::fileName))
        files.insert(AssetAddressMap::fileName);

    ApplySet pack;
    pack.newVersionPath = fmt::format("{}/{}/", PackageBundlePathRoot(true), ResolveContentPlatform());
    pack.patchDataFolder = packID;
    const std::filesystem::path versionFile = pack.GetVersionDataFilename();
    pack.newVersionId = Files::Read(source / versionFile.filename()).value_or("");
    // Deleted before the first file is copied, so a copy that breaks off leaves no version behind,
    // and the mixture of old and new files doesn't pass for an installed pack.
    pack.DeleteVersionFile();
    float copied = 0;
    for (const std::string& file : files) {
        co_await InBackground([from = source / file, to = versionFile.parent_path() / file] { CopyFile(from, to); });
        // Four files give 0.25, 0.5, 0.75 and 1. The description is in the set in any case, so the
        // size is never 0. The 1 comes before the version file is written: only the end of the
        // task means that the pack is installed.
        if (progress)
            progress(++copied / static_cast<float>(files.size()));
    }
    // The version may be there only once all the rest is on the disk.
    co_await InBackground([pack] {
        Files::Flush(pack.GetApplySetDestFolder());
        pack.WriteVersionFile();
    });
}
