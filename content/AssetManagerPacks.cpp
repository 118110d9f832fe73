// Which packs are there, and binding them.
#include "content/AssetManager.h"
#include "data/ZubJson.h"
#include "engine/Files.h"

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
    if (!IsPackName(packID))
        return std::nullopt;
    const std::string path =
        fmt::format("{}/{}/{}/{}", PackageBundlePathRoot(!local), ResolveContentPlatform(), packID, ContentPackage::fileName);
    const std::optional<std::string> text = Files::Read(path);
    if (!text)
        return std::nullopt;
    try {
        auto package = ZubJson::ToObject<ContentPackage>(*text, ZubJson::JsonLib::VantorJson);
        for (const AssetList::Record& asset : package.assetList.assetInfo.assetInfoList)
            if (!asset || !StaysInFolder(asset->bundlePath) || !StaysInFolder(asset->packageRoot))
                throw std::runtime_error("An asset lies outside the packs.");
        if (package.contentSystemVersion == ContentPackage::currentSystemVersion && package.packageID == packID)
            return package;
    } catch (const std::exception&) {
        Log::Exception(path);
    }
    return std::nullopt;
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
    auto list = std::make_shared<AssetList>();
    for (const std::string& id : packIDs) {
        const std::optional<ContentPackage> package = LoadDeployedContentPackage(id, local);
        if (!package)
            continue;
        deployedContentPackages.insert(id);
        list->assetInfo.AddPack(id, package->assetList.assetInfo);
        if (!ContentPackageBound(id))
            boundContentPackages.push_back(id);
    }
    list->BuildAssetMaps();
    fileList = std::move(list);
    return true;
}

bool AssetManager::ContentPackageBound(const std::string& id) const
{
    return std::ranges::find(boundContentPackages, id) != boundContentPackages.end();
}

bool AssetManager::ContentPacksBound(const std::vector<std::string>& ids) const
{
    return std::ranges::all_of(ids, [this](const std::string& id) { return ContentPackageBound(id); });
}

std::int32_t AssetManager::CompressionVariantFromVariantID(std::string_view name)
{
    constexpr std::array<std::string_view, 4> names{"app", "cdn", "ultra", "none"};
    const auto found = std::ranges::find(names, name);
    if (found == names.end())
        throw std::out_of_range(fmt::format("There is no compression variant \"{}\".", name));
    return static_cast<std::int32_t>(found - names.begin());
}
