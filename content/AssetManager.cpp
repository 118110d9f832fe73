/*
 * Gives out assets by path and keeps one shared reference for each asset and each bundle.
 * LoadAsset finds or makes the reference, ties it to its record in fileList if nobody holds it,
 * and starts the load. Bundles are found through the same list, and the hooks below let the engine
 * ask for files and assets without knowing this class. Many functions are static and go through
 * the single instance; those that may run after its end check for it first.
 */
#include "content/AssetManager.h"

#include "content/AssetBundleRef.h"
#include "core/Core.h"
#include "core/StringHelper.h"
#include "engine/Files.h"

using StringHelper::ToLower;

namespace
{

const HookFiller<AssetManager> answers[]{
    {Assets::findFile, &AssetManager::FindFile},
    {ContentAsset::load,
     [](const std::string& path) { return AssetManager::AssetExists(path) ? AssetManager::LoadAsset(path, true) : nullptr; }},
    {ContentAsset::find, &AssetManager::FindAsset},
};

} // namespace

void AssetManager::WhenCreated()
{
    Core::unloadingUnusedAssets->Add(Bind<&AssetManager::DestroyUnused>(this));
}

void AssetManager::WhenDestroyed()
{
    // The binding must be equal to the one added in WhenCreated, or the event would keep calling a
    // destroyed manager.
    Core::unloadingUnusedAssets->Remove(Bind<&AssetManager::DestroyUnused>(this));
}

std::shared_ptr<AssetRef> AssetManager::LoadAsset(const std::string& path, AssetRef::LoadedDelegate callback, bool asyncLoad)
{
    AssetManager& manager = *Instance();
    // The key is in lower case, so spellings that differ only in case share one reference. The
    // entry is made here if it is missing.
    std::shared_ptr<AssetRef>& asset = manager.assetReferences[ToLower(path)];
    if (!asset)
        asset = std::make_shared<AssetRef>(path);
    // While somebody holds the asset it keeps its record. Otherwise the record is looked up anew,
    // since fileList may have changed since the last use.
    if (!asset->IsHeld())
        asset->Init(manager.FindAssetInfo(path));
    // Asynchronous only if both the caller and the manager allow it.
    asset->LoadAsset(asyncLoad && manager.asyncLoading, std::move(callback));
    return asset;
}

bool AssetManager::UnloadAsset(const std::string& path)
{
    return UnloadAsset(FindAsset(path));
}

bool AssetManager::UnloadAsset(const std::shared_ptr<AssetRef>& asset)
{
    // Assets may be given back after the manager has gone. That does nothing and returns false.
    return ValidInstance() && asset && asset->UnloadAsset();
}

std::shared_ptr<AssetBundleRef> AssetManager::LoadBundle(const std::string& name)
{
    // Null if no listed bundle has that name. Otherwise the request counts, and the caller must
    // give it back by AssetBundleRef::Unload.
    const std::shared_ptr<AssetBundleRef> bundle = Instance()->GetAssetBundleRef(name);
    if (bundle)
        bundle->RequestBundle(false);
    return bundle;
}

std::shared_ptr<AssetRef> AssetManager::FindAsset(const std::string& path)
{
    const AssetManager* manager = NullableInstance();
    // TryGet rather than [], so that a mere question adds no entry.
    const auto* found = manager ? manager->assetReferences.TryGet(ToLower(path)) : nullptr;
    return found ? *found : nullptr;
}

std::shared_ptr<AssetRef> AssetManager::FindAssetByPartialPath(std::string_view text)
{
    if (const AssetManager* manager = NullableInstance())
        for (const auto& [path, asset] : manager->assetReferences)
            if (asset->RequestedPath().find(text) != std::string::npos)
                return asset;
    return nullptr;
}

std::vector<std::shared_ptr<AssetRef>> AssetManager::AssetRefArray() const
{
    // Shared pointers are copied, so the result stays valid when assetReferences changes.
    std::vector<std::shared_ptr<AssetRef>> assets;
    for (const auto& [path, asset] : assetReferences)
        assets.push_back(asset);
    return assets;
}

std::vector<std::shared_ptr<AssetBundleRef>> AssetManager::BundleRefArray() const
{
    std::vector<std::shared_ptr<AssetBundleRef>> bundles;
    for (const auto& [name, bundle] : bundleReferences)
        bundles.push_back(bundle);
    return bundles;
}

bool AssetManager::AssetExists(const std::string& path)
{
    const AssetManager& manager = *Instance();
    // True also for a path that isn't listed itself, if a fallback leads to one that is. Without a
    // list nothing exists.
    return manager.fileList && manager.fileList->FindAsset(path);
}

AssetList::Record AssetManager::FindAssetInfo(const std::string& path) const
{
    if (fileList)
        return fileList->FindAsset(path);
    Log::Error(fmt::format("[ASSET] OMG Filelist is null ({})", path));
    return nullptr;
}

std::vector<AssetList::Record> AssetManager::FindAssetInfoByPartialPath(std::string_view text) const
{
    std::vector<AssetList::Record> records;
    if (fileList)
        std::ranges::copy_if(fileList->assetInfo.assetInfoList, std::back_inserter(records),
                             [&](const AssetList::Record& record) { return record->sourcePath.find(text) != std::string::npos; });
    return records;
}

void AssetManager::RegisterAssetFallbacks(const std::vector<std::string>& lines)
{
    // The sets belong to the list: without one the lines are dropped, and a new list needs them
    // registered again.
    if (fileList)
        fileList->BuildAssetFallbacks(lines);
}

std::string AssetManager::AssetContentPackID(const std::string& path)
{
    const auto& addresses = Instance()->assetAddressMap;
    return addresses ? addresses->AssetPackID(path) : "????";
}

void AssetManager::BindAssetAddresses(AssetAddressMap map)
{
    // The map must come from AssetAddressMap::Parse, which alone fills the lookup by hash. Whoever
    // still shares the former map keeps it unchanged.
    assetAddressMap = std::make_shared<const AssetAddressMap>(std::move(map));
}

void AssetManager::SetBundleRetries(int count, int delayInMilliseconds)
{
    bundleRetryCount = count;
    // Converted before dividing, so that 250 ms become 0.25 s and not 0.
    bundleRetryDelay = static_cast<float>(delayInMilliseconds) / 1000;
}

void AssetManager::SetNullBundleDiagnosticLevel(int level)
{
    Log::Info(fmt::format("[AMGR] NBDiagLvl {}", level));
    nullBundleDiagnosticLevel = level;
}

/// There is one for each file, however it is named.
std::shared_ptr<AssetBundleRef> AssetManager::GetAssetBundleRef(const std::string& name)
{
    const AssetList::Record record = fileList ? fileList->FindAssetInfoByBundle(name) : nullptr;
    if (!record)
        return nullptr;
    // The key comes from the record and not from the given name, so "a.bundle" and "pack/a.bundle"
    // lead to the same reference if they mean the same file. Two references would count their
    // users apart, and one could destroy assets that the other still needs.
    std::shared_ptr<AssetBundleRef>& bundle = bundleReferences[ToLower(record->NormalisedBundlePath())];
    if (!bundle)
        bundle = std::make_shared<AssetBundleRef>(*record);
    return bundle;
}

std::optional<Assets::SourceFile> AssetManager::FindFile(const std::string& path)
{
    // Only open bundles are searched, and the path must match in case, too. The content is copied,
    // since the view would end with the bundle. FullName goes along because it is the name that
    // AssetBundleRef later gives to Assets::DestroyAll.
    for (const auto& [name, bundle] : bundleReferences)
        if (const auto file = bundle->Bundle() ? bundle->Bundle()->GetFile(path) : std::nullopt)
            return Assets::SourceFile{std::string(*file), bundle->FullName()};
    return std::nullopt;
}

void AssetManager::DestroyUnused()
{
    // Goes through a copy, so that bundleReferences may change while assets are destroyed.
    for (const std::shared_ptr<AssetBundleRef>& bundle : BundleRefArray())
        bundle->DestroyUnused();
}

void AssetManager::NullBundleDiagnostics(const std::string& path)
{
    constexpr std::string_view prefix = "[AMGR] NullBundleDiagnostics";
    const auto log = [&](std::string_view text) { Log::Info(fmt::format("{}{}", prefix, text)); };
    std::error_code error;
    // The level is tested before the path is noted. A failure at level 0 therefore leaves no mark,
    // and the file is still reported once if the level is raised later.
    if (nullBundleDiagnosticLevel >= 1 && nullBundleLogged.insert(path).second) {
        const std::uintmax_t size = std::filesystem::file_size(path, error);
        log(error ? " - FILE NOT FOUND! " + path : fmt::format(" - FileLen {} {}", size, path));
    }
    const std::string folder = std::filesystem::path(path).parent_path();
    // Files and folders share one set of noted paths. Each folder is listed once, however many of
    // its bundles fail.
    if (nullBundleDiagnosticLevel < 2 || !nullBundleLogged.insert(folder).second)
        return;
    if (!std::filesystem::is_directory(folder, error)) {
        log(" - FOLDER NOT FOUND! " + folder);
        return;
    }
    constexpr std::string_view line = " ---------------------------------------------";
    log(line);
    log(" - Folder Status : " + folder);
    // With an error code nothing is thrown: on a failure the iterator becomes the end, and the
    // listing just stops there.
    for (std::filesystem::recursive_directory_iterator file(folder, error), end; file != end; file.increment(error))
        if (std::error_code ignored; file->is_regular_file(ignored))
            log(fmt::format(" - {} {}", file->path().filename().string(), file->file_size(ignored)));
    log(line);
    log("");
}

#include "content/AssetManager.described.h"
