/*
 * Counts who needs a bundle and opens or closes its file accordingly. The first request starts
 * Open as a routine of the manager, which retries and then marks the bundle as loaded, be it open
 * or not. When the count is back at 0, the bundle is closed and what came from it is destroyed.
 * The file can also be closed early, with its assets left for DestroyUnused, or be exchanged for a
 * patched one.
 */
#include "content/AssetBundleRef.h"

#include "content/AssetManager.h"
#include "content/patch/ApplyInfo.h"
#include "engine/Assets.h"
#include "engine/InBackground.h"

namespace
{

/// When the file was last written. The least value if it is missing.
std::filesystem::file_time_type GetFileTime(const std::string& path)
{
    // With an error code the call doesn't throw, but returns file_time_type::min(), which
    // TakePatch takes for a missing file.
    std::error_code missing;
    return std::filesystem::last_write_time(path, missing);
}

/// While a pack is being patched it has no version.
bool IsWhole(const std::string& pack)
{
    const ApplySet set{.patchDataFolder = pack, .newVersionPath = AssetManager::PackageBundlePathRoot(true) + "/"};
    return !set.ReadVersionFromFile().empty();
}

} // namespace

AssetBundleRef::AssetBundleRef(const AssetInfo& asset) : bundleName(asset.bundlePath), bundlePackageRoot(asset.packageRoot) {}

void AssetBundleRef::RequestBundle(bool asynchronous)
{
    // Counted even while it opens, so that Open can see at its end whether anybody still wants it.
    ++refCount;
    if (loaded || loading)
        return;
    loading = true;
    AssetManager::Instance()->StartRoutine(Open(asynchronous));
}

Task<> AssetBundleRef::Open(bool asynchronous)
{
    const std::string path = BundleFullPath();
    const auto open = [path] { return std::make_shared<const AssetBundle>(path); };
    const auto [retryCount, retryDelay] = AssetManager::Instance()->BundleRetries();
    bool isDamaged = false;
    // With a retryCount of 2 there are up to three attempts.
    for (int attempt = 0;; ++attempt) {
        try {
            // Taken before the file is read: if a patch replaces it meanwhile, the times differ
            // and TakePatch opens it again.
            fileTime = GetFileTime(path);
            assetBundle = asynchronous ? co_await InBackground(open) : open();
            error.clear();
            break;
        } catch (const std::exception& problem) {
            error = problem.what();
            isDamaged = typeid(problem) == typeid(std::runtime_error); // Others may pass, such as a lack of memory.
        }
        if (attempt >= retryCount)
            break;
        co_await RealSeconds{retryDelay};
    }
    loading = false;
    // Set after a failure, too, when Bundle() is null and Error() tells why, so that Unload works
    // as usual.
    loaded = true;
    if (assetBundle) {
        Assets::ForgetMissing();
    } else {
        Log::Error(fmt::format("[AMGR] ASSETBUNDLE IS NULL {}: {}", path, error));
        AssetManager::Instance()->NullBundleDiagnostics(path);
        std::error_code ignored;
        if (isDamaged && !AssetManager::Instance()->localContent && IsWhole(bundlePackageRoot))
            std::filesystem::remove(path, ignored); // By that the next boot knows that the pack must be installed anew.
    }
    if (refCount == 0) // All have given it back while it opened.
        ReleaseBundle();
}

bool AssetBundleRef::Unload()
{
    refCount = std::max(refCount - 1, 0);
    // If it is still opening, Open releases it at its end. After UnloadCompressedData that is left
    // to DestroyUnused.
    if (!loaded)
        return false;
    if (refCount == 0)
        ReleaseBundle();
    return true;
}

void AssetBundleRef::ReleaseBundle()
{
    // The manager may be gone already.
    if (AssetManager* manager = AssetManager::NullableInstance())
        ++manager->bundleUnloads;
    assetBundle = nullptr;
    loaded = false;
    hasLeftAssets = false;
    Assets::DestroyAll(FullName());
}

void AssetBundleRef::UnloadCompressedData()
{
    // refCount stays as it is, so that DestroyUnused spares the assets until their holders have
    // called Unload.
    hasLeftAssets |= loaded;
    assetBundle = nullptr;
    loaded = false;
}

void AssetBundleRef::DestroyUnused()
{
    if (!hasLeftAssets || refCount > 0)
        return;
    hasLeftAssets = false;
    Assets::DestroyAll(FullName());
}

bool AssetBundleRef::TakePatch()
{
    const std::string path = BundleFullPath();
    const std::filesystem::file_time_type time = GetFileTime(path);
    if ((!assetBundle && !hasLeftAssets) || time == fileTime || time == std::filesystem::file_time_type::min())
        return false;
    try {
        if (assetBundle)
            assetBundle = std::make_shared<const AssetBundle>(path);
    } catch (const std::exception&) {
        Log::Exception(path); // The old version is better than none.
        return false;
    }
    // Not reached if opening failed, so that the next call tries again.
    fileTime = time;
    return true;
}

std::string AssetBundleRef::BundleFullPath() const
{
    return AssetManager::PackageBundlePathRoot(!AssetManager::Instance()->localContent) + "/" + FullName();
}
