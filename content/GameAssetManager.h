// GameAssetManager.h: the game's models, levels and content packs, above the single assets of AssetManager.
#pragma once

#include "content/ContentApplyScheduler.h"
#include "content/game/AssetFactoryLoader.h"
#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "engine/Scene.h"

class AnimResourceHolder;
class AnimatorController;
class AssetRef;
class IProgress;
class ProgressData;
class RequestHandle;
class SceneProxyRoot;
enum class Layers;

/// A template that stays in the game once a level has needed it.
struct SceneProxyRef {
    std::shared_ptr<AssetRef> assetRef;
    Ref<SceneProxyRoot> root; ///< null if the template has none, or can't be loaded
};

/// Everything that is loaded through factories belongs to a context, such as a mission or a card on the screen.
class GameAssetManager final : public MonoSingletonAuto<GameAssetManager>, public IGameFlow
{
    REFLECTED_OBJECT(GameAssetManager)

public:
    static constexpr const char* assetContextGameSessionAll = "GameSessionALL"; ///< all that a mission loads
    static constexpr const char* assetContextCardCommon = "Card0";              ///< models of cards, if they have none of their own
    static constexpr const char* assetContextCardNewItem = "CardNewItem";

    // ---- Factories. A key is a prefix for the kind of factory, a colon and an argument: "PF:templates/Balloon.json".

    using AssetFactoryCreator = Callback<std::shared_ptr<IGameAssetFactory>(const std::string& data)>;
    /// Throws std::invalid_argument for a prefix that has one already.
    void RegisterAssetFactory(const std::string& prefix, AssetFactoryCreator creator);
    template<class T>
    void RegisterAssetFactory(const std::string& prefix)
    {
        RegisterAssetFactory(prefix,
                             Bind([](const std::string& data) -> std::shared_ptr<IGameAssetFactory> { return std::make_shared<T>(data); }));
    }
    /// The same one for each call with this key and context. Null if nobody has registered the prefix; throws std::invalid_argument if
    /// there is none.
    std::shared_ptr<IGameAssetFactory> GetAssetFactory(const std::string& keyID, const std::string& context);
    /// Null, too, if it is something else than a T.
    template<class T>
    std::shared_ptr<T> GetAssetFactory(const std::string& keyID, const std::string& context)
    {
        return std::dynamic_pointer_cast<T>(GetAssetFactory(keyID, context));
    }

    /// Takes what the context had loaded in this way into account: what isn't in the list is unloaded first, or kept if they are to be
    /// merged.
    std::shared_ptr<AssetFactoryLoader> DeltaLoadFactoryAssets(const std::string& id, const std::string& context, bool merge,
                                                               const std::vector<std::string>& assets);
    /// The caller keeps the loader, to unload them by.
    std::shared_ptr<AssetFactoryLoader> LoadFactoryAssets(const std::string& id, const std::string& context,
                                                          const std::vector<std::string>& assets);
    /// Unloads what the last delta load of the context has loaded.
    std::shared_ptr<ZubYieldInstruction> ReleaseFactoryAssets(const std::string& context);

    /// The first free name for a context: the prefix with a number from 0 on.
    std::string GetFreeContextID(const std::string& prefix);
    void FreeGearCardID(const std::string& id) { contextIDs.erase(id); }
    /// Whether the device gets the small forms of assets.
    static bool UseLoMemAssets();

    // ---- Levels: a scene, and templates that add to it. See LevelData. One load or unload at a time.

    /// Replaces the level that was loaded, unless that is the same one. Progress is told as that of the group; it may be null. Throws
    /// std::runtime_error if the scene can't be loaded.
    Task<> LoadLevelDataAsync(std::string key, std::vector<std::string> paths, std::shared_ptr<IProgress> progress, std::string group);
    /// Its templates stay.
    Task<> UnloadLevelDataAsync();
    /// Null while there is none.
    Scene* LevelScene() const { return loadedScene ? loadedScene->scene.Get() : nullptr; }
    /// The root objects of the level's scene, and what lies directly below its templates.
    void ActivateLevelRoots(bool active) const;

    struct LoadedAssetScene {
        std::shared_ptr<AssetRef> assetRef; ///< keeps its bundle open; null if no pack has the scene
        Ref<Scene> scene;
    };
    /// Throws as above. The share is that of this scene in the progress of the group.
    static Task<LoadedAssetScene> LoadSceneI(std::string scenePath, SceneLoadMode mode, std::shared_ptr<IProgress> progress,
                                             std::string group, float share);
    /// Copies the template, for all who ask for that path. The copy survives loads of scenes, and its name begins with the prefix.
    std::shared_ptr<ZubYieldInstructionOf<SceneProxyRef>> LoadSceneProxyAsset(const std::string& prefix, const std::string& path,
                                                                              bool enabled);

    // ---- Animator packs: templates with an AnimResourceHolder. They stay loaded.

    /// The server's list of them.
    static const std::vector<std::string>& AnimatorPackSuffixes();
    static std::string AnimatorAssetPath(const std::string& suffix);
    /// Loads those that the bound packs have and that aren't loaded yet.
    std::shared_ptr<ZubYieldInstruction> LoadAnimators();
    using AnimatorControllerMap = Map<std::string, Ref<AnimatorController>>;
    /// Those of all packs, by keys in upper case. Of equal ones the first one counts.
    const AnimatorControllerMap& AnimatorControllers(bool forceRebuild);
    /// Null if there is none. The case of the key doesn't matter.
    AnimatorController* AnimController(std::string_view key);

    // ---- Single templates

    /// Copies the template, whose copy then is the singleton T. That happens once for each T; who asks again waits for the same copy.
    template<class T>
    std::shared_ptr<ZubYieldInstruction> LoadSingletonAsset(const std::string& path, bool enabled)
    {
        return LoadSingletonAsset(*reflect::TypeOf<T>(), path, enabled);
    }
    template<class T>
    bool ValidSingletonAssetRef() const
    {
        return singletonAssets.contains(reflect::TypeOf<T>());
    }

    /// A model below a node, whose timelines may move its parts. Null if it can't be loaded, or if the node is gone by then.
    using ModelHandle = std::shared_ptr<ZubYieldInstructionOf<Ref<SceneObject>>>;
    /// Unknown types of chests look like "Standard".
    ModelHandle LoadAndInstantiateChest(const std::string& chestType, const SceneObject& rootNode, Layers layer);
    /// Once for each load. The caller destroys the copy.
    static void ReleaseChest(const std::string& chestType);
    ModelHandle LoadAndInstantiateCardPack(const std::string& packType, const SceneObject& rootNode, Layers layer);
    static void ReleaseCardPack(const std::string& packType);

    /// Makes the fonts of all texts in there ready.
    static void WarmUpFonts(const std::vector<SceneObject*>& warmUpList);

    // ---- Which content packs the game needs, as the server tells

    /// Throws std::out_of_range if the server names none.
    static const std::string& CommonContentPack();
    /// Empty for an unknown region. These two throw std::invalid_argument if the server's list makes no sense.
    const std::vector<std::string>& RegionContentPacks(const std::string& region);
    std::vector<std::string> AllContentPacks();
    /// Fetches the list of all assets and their packs.
    static std::shared_ptr<RequestHandle> BindAssetAddressMaps();

    /// Asks the player before a large download that the phone company brings. The result is 0 to go on, or 1 if he has cancelled.
    static std::shared_ptr<ZubYieldInstructionOf<int>> CarrierDataSizeCheck(std::int64_t totalDownloadSize, bool canCancel);
    /// Whether a download may begin without a question.
    static bool CarrierDataSizeCheck(std::int64_t totalSize, std::int64_t maxSize);

    /// How the player sees the progress of downloads is an experiment.
    bool ProgressExperimentSize() const { return progressExperiment == "size"; }
    bool ProgressExperimentPct() const { return progressExperiment == "pct"; }
    bool ProgressExperimentOff() const { return progressExperiment.empty() || progressExperiment == "off"; }
    /// "(1.25Mb / 40.00Mb)", "45%", or nothing.
    std::string ProgressStat(const ProgressData& progressData) const;
    std::string ResolveProgressText(const ProgressData& progressData) const;

    TRANSIENT const std::shared_ptr<ContentApplyScheduler> contentApplyScheduler = std::make_shared<ContentApplyScheduler>();

    void WhenCreated() override;
    /// From the second boot on, what delta loads have loaded is unloaded.
    Task<> OnBootStart(int bootCount) override;
    void OnTweakLoaded() override;
    Task<> OnProfileReady(int bootCount) override;

private:
    using SceneProxyHandle = std::shared_ptr<ZubYieldInstructionOf<SceneProxyRef>>;

    struct LoadedScene {
        std::string key;
        std::shared_ptr<AssetRef> assetRef;
        Ref<Scene> scene;
    };

    Task<> LoadSceneProxy(SceneProxyHandle handle, std::string prefix, std::string path, bool enabled);

    struct AnimatorPack {
        std::string suffix;
        Ref<AnimResourceHolder> holder;
    };

    Task<> LoadAnimatorPacks(std::vector<std::string> suffixes);
    std::shared_ptr<ZubYieldInstruction> LoadSingletonAsset(const reflect::Type& type, const std::string& path, bool enabled);
    Task<> LoadSingleton(std::shared_ptr<ZubYieldInstruction> handle, std::string path, bool enabled);
    ModelHandle LoadModel(const std::string& id, const std::string& path, const SceneObject& rootNode, Layers layer);
    static Task<> LoadModel(ModelHandle handle, std::string path, Ref<const SceneObject> rootNode, Layers layer);
    const Map<std::string, std::vector<std::string>>& RegionContentMap();

    std::unordered_map<std::string, AssetFactoryCreator> assetFactoryCreators; ///< by prefix
    /// By context and key. A factory that was once made stays, be it loaded or not.
    std::unordered_map<std::string, std::unordered_map<std::string, std::shared_ptr<IGameAssetFactory>>> assetFactoryCaches;
    Map<std::string, std::shared_ptr<AssetFactoryLoader>> assetFactoryLoaders; ///< the last delta load of each context
    Set<std::string> contextIDs;
    std::unordered_map<std::string, SceneProxyHandle> sceneProxyRefs; ///< by path
    std::optional<LoadedScene> loadedScene;
    std::vector<Ref<SceneProxyRoot>> sceneProxies; ///< those of that level

    std::vector<AnimatorPack> animatorPacks;
    const std::shared_ptr<ZubYieldInstruction> animatorLoadYield = std::make_shared<ZubYieldInstruction>("LoadAnimators");
    std::optional<AnimatorControllerMap> animatorControllers; ///< of all packs, once somebody asks
    std::unordered_map<const reflect::Type*, std::shared_ptr<ZubYieldInstruction>> singletonAssets;

    std::optional<Map<std::string, std::vector<std::string>>> regionContentMap; ///< by region, once somebody asks
    std::string progressExperiment;                                             ///< empty until the player is logged in
};
