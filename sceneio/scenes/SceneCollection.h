// SceneCollection.h: the scenes of a level, which are loaded and unloaded together.
#pragma once

#include "engine/Map.h"
#include "engine/Scene.h"
#include "sceneio/scenes/SceneRoot.h"

class ContentAsset;
class SceneCollection;

class SceneCollectionAsyncOperation final : public ZubYieldInstruction
{
public:
    explicit SceneCollectionAsyncOperation(const SceneCollection& collection);

    std::vector<std::string> missingScenes; ///< the paths of those that couldn't be loaded
};

/// What it loads comes beside the scenes that are there. Each root object of a scene has a SceneRoot, whose name is that of the scene.
/// One operation at a time. When it is destroyed, the scenes that no other collection has go, too.
class SceneCollection final : public Component
{
    REFLECTED_OBJECT(SceneCollection)

public:
    std::string groupID;
    std::string flattenedScene; ///< the path of a scene with the roots of several, or empty. It's loaded first
    std::vector<std::string> scenePaths;
    bool activateLoadDisabledRootNodes = false; ///< whether roots with a DisabledOnLoad are activated, too
    bool unloadSerializationLayouts = true;     ///< kept for who asks

    /// Waits until all scenes are there and ready, and their roots are active or not, as asked. If some can't be loaded, the others are
    /// there, and the operation names those. From the other collection it takes over those that both need.
    std::shared_ptr<SceneCollectionAsyncOperation> LoadAsync(bool activate, SceneCollection* deltaCollection = nullptr);
    /// The scenes that the other collection needs are its own from now on.
    std::shared_ptr<SceneCollectionAsyncOperation> UnloadAsync(SceneCollection* deltaCollection = nullptr);
    /// Only those of these names.
    std::shared_ptr<SceneCollectionAsyncOperation> UnloadAsync(std::vector<std::string> unloadScenes);
    /// Whether all its scenes are there.
    bool Loaded() const { return scenesLoaded; }

    void ActivateRootNodes(bool state) const { ActivateRootNodes(state, activateLoadDisabledRootNodes); }
    void ActivateRootNodes(bool state, bool activateLoadDisabled) const;
    /// See SceneRoot::AsyncAwake.
    void AsyncAwake() const;
    std::vector<SceneObject*> RootObjects() const;
    /// The same by name. Of equal names the last one counts.
    Map<std::string, Ref<SceneObject>> EnumerateRootObjects() const;
    std::vector<std::string> SceneNames() const;
    std::string FlattenedSceneName() const { return SceneNameFromScenePath(flattenedScene); }

    /// A new object with a collection of these scenes.
    static SceneObject& CreateFromSceneList(const std::string& groupID, const std::vector<std::string>& sceneList);
    static std::string CollectionNameFromGroupID(std::string_view groupID) { return "sceneCollection_" + std::string(groupID); }
    /// "a/b/Name.vantor" and "a/b/Name.json" are the scene "Name".
    static std::string SceneNameFromScenePath(std::string_view path);

    void WhenDestroyed() override;

private:
    /// The roots of a scene, and the collections that know it, share this.
    struct LoadedScene {
        Ref<Scene> nativeScene;
        std::string scenePath;
        std::shared_ptr<ContentAsset> assetRef; ///< keeps its pack open

        /// Without a native scene if it can't be loaded.
        static Task<> Load(std::shared_ptr<LoadedScene> scene);
        static Task<> Unload(std::shared_ptr<LoadedScene> scene);
    };
    struct ManagedScene {
        Ref<SceneRoot> sceneRoot;
        std::shared_ptr<LoadedScene> scene;
    };
    using Operation = std::shared_ptr<SceneCollectionAsyncOperation>;

    Task<> LoadScenes_Async(Operation op, bool activateRootNodesOnLoad, Ref<SceneCollection> deltaCollection);
    Task<> UnloadScenes_Async(Operation op, Ref<SceneCollection> deltaCollection);
    Task<> UnloadScenes_Async(Operation op, std::vector<std::string> unloadScenes);
    /// Null if it can't be loaded.
    static Task<std::shared_ptr<LoadedScene>> LoadSceneI(std::string scenePath);
    void ManageRoots(const std::shared_ptr<LoadedScene>& scene);
    void ManageFlattenedRoots(const std::shared_ptr<LoadedScene>& scene);
    /// Takes over the scenes that this collection has among its paths.
    void Adopt(const SceneCollection& other);
    bool IsLoaded(const std::string& sceneName) const;
    std::vector<Ref<SceneRoot>> GetRoots() const;

    Map<std::string, ManagedScene> managedSceneMap; ///< by the name of the root
    bool scenesLoaded = false;
};
