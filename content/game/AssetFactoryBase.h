// AssetFactoryBase.h: the base of all factories of game assets.
#pragma once

#include "content/game/AssetQueue.h"
#include "content/game/GameAsset.h"
#include "core/ZubYieldInstruction.h"

/// It is what its callers wait for. Held as a std::shared_ptr.
class AssetFactoryBase : public ZubYieldInstruction, public IGameAssetFactory, public std::enable_shared_from_this<AssetFactoryBase>
{
public:
    std::shared_ptr<ZubYieldInstruction> Load() final { return Queue(LoadAssets()); }
    std::shared_ptr<ZubYieldInstruction> Unload() final { return Queue(UnloadAssets()); }

    /// Brings the content packs that hold these assets up to date, and binds them. The handle waits for that.
    std::shared_ptr<ZubYieldInstruction> BindContentApply(const std::vector<std::string>& paths);
    /// That of the last call, or null.
    const std::shared_ptr<ZubYieldInstruction>& ContentYield() const { return contentYield; }

protected:
    /// The data are the argument of the factory's key.
    explicit AssetFactoryBase(const std::string& data) : ZubYieldInstruction("AssetFactoryBase : " + data) {}

    /// One runs after the other.
    virtual Task<> LoadAssets() = 0;
    virtual Task<> UnloadAssets() = 0;
    /// For other work that must not take place during a load. Returns the factory itself.
    std::shared_ptr<ZubYieldInstruction> Queue(Task<> work);

private:
    const std::shared_ptr<AssetQueue> queue = std::make_shared<AssetQueue>();
    std::shared_ptr<ZubYieldInstruction> contentYield;
};
