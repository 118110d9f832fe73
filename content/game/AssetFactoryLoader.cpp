/*
 * Moves a context from one set of loaded assets to the next by giving the factory of each key a
 * load or an unload. A new loader takes the list of the previous one and shares its queue, so the
 * switch begins only when earlier work has ended. Keys in both sets are loaded again before their
 * old reference is given back, which keeps them loaded throughout.
 */
#include "content/game/AssetFactoryLoader.h"

#include "content/GameAssetManager.h"

namespace
{

bool Contains(const std::vector<std::string>& list, const std::string& key)
{
    return std::ranges::find(list, key) != list.end();
}

} // namespace

AssetFactoryLoader::AssetFactoryLoader(const std::string& id, std::string context, AssetFactoryLoader* previous)
    : ZubYieldInstructionOf(fmt::format("AssetFactoryLoader (CTX {}) : {}", context, id)), thisContext(std::move(context)),
      queue(previous ? previous->queue : std::make_shared<AssetQueue>())
{
}

std::shared_ptr<AssetFactoryLoader> AssetFactoryLoader::Load(const std::string& id, const std::string& context,
                                                             const std::vector<std::string>& assets, AssetFactoryLoader* previous,
                                                             bool merge)
{
    const std::shared_ptr<AssetFactoryLoader> loader(new AssetFactoryLoader(id, context, previous));
    for (const std::string& asset : assets) {
        if (merge && Contains(loader->assetList, asset))
            continue;
        // LoadAssets and UnloadList use the result of Factory unchecked, so a key without a
        // factory must not get into the list.
        if (loader->Factory(asset))
            loader->assetList.push_back(asset);
        else
            Log::Error(fmt::format("[ASSET] {} : there is no factory for \"{}\"", id, asset));
    }
    // The list is taken at once, not when the work runs: a later UnloadAssets on the previous
    // loader then finds nothing to give back twice.
    const std::vector<std::string> oldList = previous ? std::exchange(previous->assetList, {}) : std::vector<std::string>();
    if (merge)
        for (const std::string& asset : oldList)
            if (!Contains(loader->assetList, asset))
                loader->assetList.push_back(asset);
    loader->queue->Add(loader, loader->LoadAssets(loader->assetList, oldList));
    return loader;
}

Task<> AssetFactoryLoader::LoadAssets(std::vector<std::string> newList, std::vector<std::string> oldList)
{
    returnParam = {};
    progress = 0;
    // With old {A, B} and new {B, C}, A moves to the front and is unloaded, B and C are loaded,
    // and B's old reference goes last.
    const auto kept = std::stable_partition(oldList.begin(), oldList.end(), [&](const auto& asset) { return !Contains(newList, asset); });
    co_await UnloadList({oldList.begin(), kept});

    std::vector<std::shared_ptr<ZubYieldInstruction>> loads;
    for (const std::string& asset : newList) {
        const auto factory = Factory(asset);
        // Must be read before Load, which may change the count.
        returnParam.hardLoads += factory->LoadedRefs() == 0;
        loads.push_back(factory->Load());
    }
    // The loads are started before the first is awaited, so they can run side by side.
    for (const auto& load : loads)
        if (load->KeepWaiting())
            co_await load;
    progress = loads.empty() ? 0 : 1;

    co_await UnloadList({kept, oldList.end()}); // Each is loaded twice now.
}

Task<> AssetFactoryLoader::UnloadList(std::vector<std::string> assets)
{
    for (const std::string& asset : assets) {
        const auto factory = Factory(asset);
        const auto unload = factory->Unload();
        if (unload->KeepWaiting())
            co_await unload;
        returnParam.hardUnloads += factory->LoadedRefs() == 0;
    }
}

std::shared_ptr<ZubYieldInstruction> AssetFactoryLoader::UnloadAssets()
{
    queue->Add(shared_from_this(), UnloadList(std::exchange(assetList, {})));
    return shared_from_this();
}

std::shared_ptr<IGameAssetFactory> AssetFactoryLoader::Factory(const std::string& asset) const
{
    return GameAssetManager::Instance()->GetAssetFactory(asset, thisContext);
}
