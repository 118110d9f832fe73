// AssetRef.h: one asset of the content packs, and how many use it.
//
//     const std::shared_ptr<AssetRef> balloon = AssetManager::LoadAsset("templates/Balloon.json", true);
//     co_await balloon;
//     if (const auto* original = balloon->GetAsset<SceneObject>())
//         World::Instantiate(*original);
//     ...
//     balloon->UnloadAsset(); // Once for each LoadAsset.
#pragma once

#include <vector>

#include "content/AssetList.h"
#include "core/ContentAsset.h"

class AssetBundleRef;

/// The manager has one for each path, for ever. It waits while the asset loads.
class AssetRef final : public ContentAsset, public std::enable_shared_from_this<AssetRef>
{
public:
    using LoadedDelegate = Callback<void(AssetRef& asset)>;

    explicit AssetRef(std::string path);

    /// Whether the load has ended. If it failed, there is no asset.
    bool Loaded() const { return loaded; }
    bool Error() const override { return error; }
    Object* Asset() const override { return asset; }
    /// Null if it is something else.
    template<class T>
    T* GetAsset() const
    {
        return CastTo<T>(asset);
    }
    int AssetRefCount() const { return refCount; }
    float Progress() const { return loaded ? 1 : progress; }

    /// Gives the asset back. The last one who does so ends it. True if nobody uses it any more; false, too, if nobody did before.
    bool UnloadAsset() override;
    /// Frees what the bundles take, but for what was loaded from them.
    void UnloadCompressedData() const;

    /// Whether no installed pack has it.
    bool MissingAsset() const { return !assetInfo; }
    const std::string& RequestedPath() const { return debugSrcPath; }
    /// The next three are messages for a missing asset.
    std::string AssetPath() const;
    std::string AssetName() const;
    std::string BundleName() const;
    std::vector<std::string> DependencyBundleNames() const;

private:
    friend class AssetManager;

    /// Who holds the asset keeps what he has.
    bool IsHeld() const { return loading || (refCount > 0 && assetInfo); }
    /// What the asset list tells of it by now, which may be nothing. Not while it is held.
    void Init(AssetList::Record record);
    /// The callback is called once, at the end of the load, or at once if it has ended before.
    void LoadAsset(bool asynchronous, LoadedDelegate callback);
    Task<> Load(bool asynchronous);
    void TakeAsset();
    void Complete();
    void ReleaseAsset();

    const std::string debugSrcPath;
    int refCount = 0;
    bool loading = false;
    bool loaded = false;
    bool error = false;
    AssetList::Record assetInfo;
    std::vector<std::shared_ptr<AssetBundleRef>> bundles; ///< that of the asset comes last, behind those on which it depends
    std::size_t requestedBundles = 0;                     ///< so many of them were asked for
    Ref<Object> asset;
    std::vector<LoadedDelegate> callbacks; ///< of those who wait for the load
};
