#include "content/AssetBundleRef.h"

#include "content/AssetManager.h"
#include "engine/Assets.h"
#include "engine/InBackground.h"

AssetBundleRef::AssetBundleRef(const AssetInfo& asset) : bundleName(asset.bundlePath), bundlePackageRoot(asset.packageRoot) {}

void AssetBundleRef::RequestBundle(bool asynchronous)
{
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
    for (int attempt = 0;; ++attempt) {
        try {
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
    loaded = true;
    if (assetBundle) {
        Assets::ForgetMissing();
    } else {
        Log::Error(fmt::format("[AMGR] ASSETBUNDLE IS NULL {}: {}", path, error));
        AssetManager::Instance()->NullBundleDiagnostics(path);
        std::error_code ignored;
        if (isDamaged && !AssetManager::Instance()->localContent)
            std::filesystem::remove(path, ignored); // By that the next boot knows that the pack must be installed anew.
    }
    if (refCount == 0) // All have given it back while it opened.
        ReleaseBundle();
}

bool AssetBundleRef::Unload()
{
    refCount = std::max(refCount - 1, 0);
    if (!loaded)
        return false;
    if (refCount == 0)
        ReleaseBundle();
    return true;
}

void AssetBundleRef::ReleaseBundle()
{
    if (AssetManager* manager = AssetManager::NullableInstance())
        ++manager->bundleUnloads;
    assetBundle = nullptr;
    loaded = false;
    hasLeftAssets = false;
    Assets::DestroyAll(FullName());
}

void AssetBundleRef::UnloadCompressedData()
{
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

std::string AssetBundleRef::BundleFullPath() const
{
    return AssetManager::PackageBundlePathRoot(!AssetManager::Instance()->localContent) + "/" + FullName();
}
