// AssetFactoryLoader.h: loads the factories of many keys at once, and unloads them.
#pragma once

#include "content/game/AssetQueue.h"
#include "content/game/GameAsset.h"
#include "core/ZubYieldInstruction.h"

/// Whether anything has changed.
struct LoadReport {
    int hardLoads = 0;   ///< factories that nobody had loaded before
    int hardUnloads = 0; ///< and those that nobody has any more
};

/// To be awaited; the report is its result. GameAssetManager makes them.
class AssetFactoryLoader final : public ZubYieldInstructionOf<LoadReport>, public std::enable_shared_from_this<AssetFactoryLoader>
{
public:
    /// The keys that it loads, or has loaded. It holds one reference for each.
    const std::vector<std::string>& AssetList() const { return assetList; }
    /// Takes place once the load has ended.
    std::shared_ptr<ZubYieldInstruction> UnloadAssets();
    /// Null for a key of an unknown kind.
    std::shared_ptr<IGameAssetFactory> Factory(const std::string& asset) const;

    /// It takes over what the previous loader of the context, which may be null, has loaded: what the new list lacks is unloaded before
    /// anything is loaded, or kept if they are to be merged. What both have stays loaded all the time.
    static std::shared_ptr<AssetFactoryLoader> Load(const std::string& id, const std::string& context,
                                                    const std::vector<std::string>& assets, AssetFactoryLoader* previous, bool merge);

private:
    AssetFactoryLoader(const std::string& id, std::string context, AssetFactoryLoader* previous);

    Task<> LoadAssets(std::vector<std::string> newList, std::vector<std::string> oldList);
    Task<> UnloadList(std::vector<std::string> assets);

    const std::string thisContext;
    std::vector<std::string> assetList;
    std::shared_ptr<AssetQueue> queue; ///< shared with all later loaders of the context
};
