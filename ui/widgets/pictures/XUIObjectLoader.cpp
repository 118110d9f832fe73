/*
 * Holds one asset and the task that waits for it. LoadFromPath drops the old pair, takes the first
 * path that yields an asset and starts Report, which calls back if the load succeeds. The state is
 * read from the asset itself, so after a failed load the same path is tried again.
 */
#include "ui/widgets/pictures/XUIObjectLoader.h"

#include "core/StringHelper.h"
#include "ui/widgets/pictures/CardMaterialManager.h"

namespace
{

Task<> Report(std::shared_ptr<AssetRef> asset, XUIObjectLoader::OnLoad onLoad)
{
    if (!asset->Loaded())
        co_await asset;
    if (asset->Asset() && onLoad)
        onLoad(*asset);
}

} // namespace

void XUIObjectLoader::LoadFromPath(const std::string& path, OnLoad onLoad, const std::string& fallbackPath)
{
    if (HasPath(path))
        return;
    CleanUp();
    // The second path is for when the first yields no asset at all, not for a load that fails
    // later.
    for (const std::string& each : {path, fallbackPath})
        if (!asset && !each.empty())
            asset = CardMaterialManager::Instance()->LoadAsset(each, CardMaterialManager::CardGFXType::Small);
    if (!asset)
        return;
    // A finished task isn't stored, as it would overwrite the one that its callback began.
    if (const TaskHandle task = World::StartTask(Report(asset, std::move(onLoad)));
        task.IsRunning()) // Or the callback may have begun another.
        loading = task;
}

bool XUIObjectLoader::HasPath(const std::string& path) const
{
    return (GetIsLoading() || GetIsLoaded()) && StringHelper::EqualsIgnoreCase(path, asset->RequestedPath());
}

bool XUIObjectLoader::GetIsLoading() const
{
    return asset && !asset->Loaded();
}

bool XUIObjectLoader::GetIsLoaded() const
{
    return asset && asset->Loaded() && asset->Asset();
}

void XUIObjectLoader::CleanUp()
{
    std::exchange(loading, {}).Stop();
    asset = nullptr;
}
