/*
 * Loads one asset together with the bundles on which it depends, and gives them back when its last
 * user leaves. LoadAsset counts the user and starts Load, which requests the bundles one after the
 * other, takes the asset from the last and lets Complete wake those who wait. Two counters hold
 * this together: refCount tells a running load whether anybody still wants the asset, and
 * requestedBundles tells ReleaseAsset how many bundles to give back.
 */
#include "content/AssetRef.h"

#include "content/AssetBundleRef.h"
#include "content/AssetManager.h"
#include "engine/Assets.h"

AssetRef::AssetRef(std::string path) : ContentAsset("AssetRef"), debugSrcPath(std::move(path)) {}

void AssetRef::Init(AssetList::Record record)
{
    if (record == assetInfo || !record)
        return;
    assetInfo = std::move(record);
    loaded = false;
    SetYieldInstructionID("AssetRef : " + assetInfo->sourcePath);
    bundles.clear();
    AssetManager& manager = *AssetManager::Instance();
    const auto own = manager.GetAssetBundleRef(assetInfo->NormalisedBundlePath());
    for (const std::string& name : assetInfo->dependencyBundles) {
        const auto bundle = manager.GetAssetBundleRef(name);
        // Each bundle is listed once, and the asset's own is kept back for the end, where
        // TakeAsset looks for it. Dependencies {a, own, a, b} become {a, b, own}.
        if (bundle && bundle != own && std::ranges::find(bundles, bundle) == bundles.end())
            bundles.push_back(bundle);
    }
    bundles.push_back(own);
}

void AssetRef::LoadAsset(bool asynchronous, LoadedDelegate callback)
{
    ++refCount;
    if (callback)
        callbacks.push_back(std::move(callback));
    // Whoever comes during a load joins it, and Complete calls his callback with the others.
    if (loading)
        return;
    if (loaded) {
        Complete();
        return;
    }
    loading = true;
    SetWaiting();
    AssetManager::Instance()->StartRoutine(Load(asynchronous));
}

Task<> AssetRef::Load(bool asynchronous)
{
    progress = 0;
    error = false;
    const float unit = 1 / static_cast<float>(bundles.size() + 1); // The asset itself counts as much as a bundle.
    // If all users leave, the loop ends after the current bundle; if a new one comes before that,
    // it simply goes on. With three bundles each step adds a quarter, and the last quarter is the
    // asset.
    for (; requestedBundles < bundles.size() && refCount > 0; progress += unit) {
        const std::shared_ptr<AssetBundleRef> bundle = bundles[requestedBundles++];
        bundle->RequestBundle(asynchronous);
        while (!bundle->Loaded())
            co_await NextFrame{};
    }
    if (refCount > 0)
        TakeAsset();
    loading = false;
    if (refCount > 0)
        loaded = true;
    else
        ReleaseAsset();
    Complete();
}

void AssetRef::TakeAsset()
{
    const AssetBundle* bundle = bundles.empty() ? nullptr : bundles.back()->Bundle();
    if (bundle && bundle->HasScenes())
        return; // Who wants one loads it by its name.
    if (bundle) {
        asset = Assets::LoadAny(bundle->FindPath(assetInfo->destinationPath));
        if (!asset)
            Log::Error(fmt::format("[AR] asset {} is NULL", assetInfo->destinationPath));
    }
    error = !asset;
}

void AssetRef::Complete()
{
    ClearWaiting();
    // The list is emptied first, so a callback may itself call LoadAsset without changing the list
    // that is being walked.
    for (const LoadedDelegate& callback : std::exchange(callbacks, {})) {
        try {
            callback(*this);
        } catch (...) {
            Log::Exception(debugSrcPath);
        }
    }
}

bool AssetRef::UnloadAsset()
{
    if (refCount < 1 || --refCount > 0)
        return false;
    if (!loading) // Otherwise the load ends without the asset.
        ReleaseAsset();
    return true;
}

void AssetRef::ReleaseAsset()
{
    asset = nullptr;
    loaded = false;
    for (; requestedBundles > 0; --requestedBundles)
        bundles[requestedBundles - 1]->Unload();
}

void AssetRef::UnloadCompressedData() const
{
    for (const auto& bundle : bundles)
        bundle->UnloadCompressedData();
}

std::string AssetRef::AssetPath() const
{
    return assetInfo ? assetInfo->sourcePath : "Missing AssetInfo - src " + debugSrcPath;
}

std::string AssetRef::AssetName() const
{
    return assetInfo ? assetInfo->destinationPath : AssetPath();
}

std::string AssetRef::BundleName() const
{
    return assetInfo ? assetInfo->bundlePath : AssetPath();
}

std::vector<std::string> AssetRef::DependencyBundleNames() const
{
    return assetInfo ? assetInfo->dependencyBundles : std::vector<std::string>{"MISSING"};
}
