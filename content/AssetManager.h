// AssetManager.h: loads the game's assets from the content packs that are installed, and counts who uses them. See AssetRef.h.
#pragma once

#include <set>

#include "content/AssetAddressMap.h"
#include "content/AssetList.h"
#include "content/AssetRef.h"
#include "core/Singletons.h"
#include "engine/Assets.h"
#include "engine/Map.h"

class AssetBundleRef;

/// Assets finds by its path whatever lies in an open bundle, so that an asset may refer to others in other bundles.
class AssetManager : public MonoSingletonAuto<AssetManager>
{
    REFLECTED_OBJECT(AssetManager)

public:
    // ---- Loading. Paths may be in any case.

    /// Takes one reference to the asset. The load takes place within the call, unless that may be asynchronous and the server has
    /// switched it on: then bundles are read beside the frames.
    static std::shared_ptr<AssetRef> LoadAsset(const std::string& path, AssetRef::LoadedDelegate callback, bool asyncLoad);
    static std::shared_ptr<AssetRef> LoadAsset(const std::string& path, bool asyncLoad) { return LoadAsset(path, {}, asyncLoad); }
    /// True if nobody uses it any more.
    static bool UnloadAsset(const std::string& path);
    static bool UnloadAsset(const std::shared_ptr<AssetRef>& asset);
    /// Opens a whole bundle, which AssetBundleRef::Unload gives back. Null if no pack has it.
    static std::shared_ptr<AssetBundleRef> LoadBundle(const std::string& name);

    /// What somebody has loaded before, be it in use or not. Null if nobody has.
    static std::shared_ptr<AssetRef> FindAsset(const std::string& path);
    /// The first whose path contains the text, in the case in which it was first asked for.
    static std::shared_ptr<AssetRef> FindAssetByPartialPath(std::string_view text);
    std::vector<std::shared_ptr<AssetRef>> AssetRefArray() const;
    std::vector<std::shared_ptr<AssetBundleRef>> BundleRefArray() const;
    /// How often a bundle was closed.
    int BundleUnloads() const { return bundleUnloads; }

    // ---- What the bound packs have

    static bool AssetExists(const std::string& path);
    /// Null for a path that they don't have.
    AssetList::Record FindAssetInfo(const std::string& path) const;
    std::vector<AssetList::Record> FindAssetInfoByPartialPath(std::string_view text) const;
    /// For all other searches. Null before any pack is bound.
    const AssetList* FileList() const { return fileList.get(); }
    /// For paths that they don't have: see AssetList::BuildAssetFallbacks.
    void RegisterAssetFallbacks(const std::vector<std::string>& lines);

    /// What an open bundle has at that path.
    std::optional<Assets::SourceFile> FindFile(const std::string& path);

    /// The pack that has an asset, whether it is installed or not. "????" before the addresses are there.
    static std::string AssetContentPackID(const std::string& path);
    void BindAssetAddresses(AssetAddressMap map);

    // ---- Packs. Installed ones lie in the persistent folder. Local ones came with the program, and are used where they are.

    /// Where the packs of all platforms are.
    static std::string PackageBundlePathRoot(bool isRemote);
    static std::string PackageBundleURLRoot(bool isRemote);
    /// The folder of this platform's packs in there.
    static std::string ResolveContentPlatform();

    /// What a pack tells of itself. Nothing if it isn't there, if it is damaged, or if it is for other versions of the game.
    static std::optional<ContentPackage> LoadDeployedContentPackage(const std::string& packID, bool local);
    /// Whether there is such a pack. Once found, it is remembered until ClearDeployedContentPacks.
    bool ContentPackDeployed(const std::string& packID, bool local);
    void ClearDeployedContentPacks() { deployedContentPackages.clear(); }
    /// Whether the description of an installed pack can't be read, or a bundle is missing. One for other versions of the game is not
    /// damaged.
    bool IsContentPackDamaged(const std::string& packID) const;
    /// From now on the assets are those of these packs, as far as they are there, and no others. False, and nothing happens, if packs are
    /// switched off.
    bool BindContent(const std::vector<std::string>& packIDs, bool local);
    /// All that were ever bound.
    const std::vector<std::string>& BoundContentPackages() const { return boundContentPackages; }
    bool ContentPackageBound(const std::string& id) const;
    bool ContentPacksBound(const std::vector<std::string>& ids) const;

    /// Copies a whole pack from a folder, where it lies as it is to be installed. The callback gets how much is done, from 0 to 1.
    /// Throws if a file is missing; the pack then counts as not installed.
    static Task<> DeployPassThroughContent(std::string packID, std::string sourceURL, Callback<void(float done)> progress);

    // ---- Compression variants of packs

    static constexpr std::int32_t compressionVariantApp = 0;
    static constexpr std::int32_t compressionVariantCDN = 1; ///< of packs that are downloaded
    static constexpr std::int32_t compressionVariantUltra = 2;
    static constexpr std::int32_t compressionVariantNone = 3;
    /// "app", "cdn", "ultra" or "none". Throws std::out_of_range for others.
    static std::int32_t CompressionVariantFromVariantID(std::string_view name);

    // ---- Settings

    bool useAssetBundles = true; ///< whether packs are bound at all
    bool localContent = false;   ///< whether bundles are read from the local packs
    bool asyncLoading = false;
    /// How often a bundle that can't be opened is tried again, and after which time.
    void SetBundleRetries(int count, int delayInMilliseconds);
    std::pair<int, float> BundleRetries() const { return {bundleRetryCount, bundleRetryDelay}; }
    /// From 1 on the log tells the size of a bundle that can't be opened, and from 2 on all files beside it. Each once.
    void SetNullBundleDiagnosticLevel(int level);

    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    friend class AssetBundleRef;
    friend class AssetRef;

    std::shared_ptr<AssetBundleRef> GetAssetBundleRef(const std::string& name);
    void DestroyUnused();
    /// Whatever is loaded from now on is as the patches have it. Who holds an asset keeps the old one.
    void TakePatches();
    void NullBundleDiagnostics(const std::string& path);

    Map<std::string, std::shared_ptr<AssetRef>> assetReferences;        ///< by path in lower case
    Map<std::string, std::shared_ptr<AssetBundleRef>> bundleReferences; ///< by full name in lower case
    std::shared_ptr<AssetList> fileList;
    std::shared_ptr<const AssetAddressMap> assetAddressMap;
    std::set<std::string> deployedContentPackages;
    std::vector<std::string> boundContentPackages;
    int bundleUnloads = 0;
    int bundleRetryCount = 0;
    float bundleRetryDelay = 0; ///< in seconds
    int nullBundleDiagnosticLevel = 0;
    std::set<std::string> nullBundleLogged; ///< files and folders
};
