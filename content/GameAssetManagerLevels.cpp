/*
 * Loads a level from a mixed list of scenes and templates, and takes it down again. A scene goes
 * through LoadSceneI and is held in loadedScene along with the reference to its bundle, until
 * another scene replaces it or the level is unloaded. Templates are copied once for each path and
 * shared through sceneProxyRefs; sceneProxies merely notes which of them the current level uses.
 * Both kinds are loaded one after the other, in the order of the list.
 */
#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/IProgress.h"
#include "sceneio/scenes/SceneCollection.h"

namespace
{

/// In data, scenes have a file type of their own. Those of a package lie where Scene::Load looks for them.
bool IsScenePath(std::string_view path)
{
    return path.ends_with(".vantor") || path.starts_with("scenes/");
}

} // namespace

Task<> GameAssetManager::LoadLevelDataAsync(std::string key, std::vector<std::string> paths, std::shared_ptr<IProgress> progress,
                                            std::string group)
{
    if (loadedScene && loadedScene->key == key)
        co_return;
    co_await UnloadLevelDataAsync();
    // An empty list is a valid level with nothing to load, and so doesn't count as a failure
    // below.
    bool hasAnything = paths.empty();
    for (const std::string& path : paths) {
        if (IsScenePath(path)) {
            // Each path has an equal share of the progress: with four paths, a scene's share is
            // 0.25.
            LoadedAssetScene loaded = co_await LoadSceneI(path, SceneLoadMode::Replace, progress, group, 1 / float(paths.size()));
            // After the unload above, this applies to a second scene in the same list. The bundle
            // of the first is let go once its successor has been loaded.
            if (loadedScene && loadedScene->assetRef) // It was replaced.
                loadedScene->assetRef->UnloadAsset();
            // Noted before the remaining paths are loaded, so that UnloadLevelDataAsync can still
            // release the scene if one of them throws.
            loadedScene = {key, std::move(loaded.assetRef), loaded.scene};
            hasAnything = true;
        } else {
            // If an earlier level has used this path, the handle may be finished already, and
            // there is nothing to wait for.
            const SceneProxyHandle proxy = LoadSceneProxyAsset("LVL", path, true);
            if (proxy->KeepWaiting())
                co_await proxy;
            // A template without a SceneProxyRoot counts as loaded too, but isn't noted in
            // sceneProxies, so ActivateLevelRoots doesn't reach it.
            hasAnything |= proxy->returnParam.assetRef->GetAsset<SceneObject>() != nullptr;
            if (proxy->returnParam.root)
                sceneProxies.push_back(proxy->returnParam.root);
        }
    }
    if (!hasAnything) // A level may lack a part, but not all.
        throw std::runtime_error(fmt::format("Nothing of the level {} can be loaded.", key));
    // Templates report nothing and scenes at most half of their share, so the end must be told
    // here.
    if (progress)
        progress->SetProgress(group, 1);
}

// The strings and the progress are taken by value, as the coroutine still needs them after its
// first wait, when the caller's own may be gone.
Task<GameAssetManager::LoadedAssetScene> GameAssetManager::LoadSceneI(std::string scenePath, SceneLoadMode mode,
                                                                      std::shared_ptr<IProgress> progress, std::string group, float share)
{
    const auto report = [&](float done) {
        if (progress)
            progress->SetProgress(group, done * 0.5f * share);
    };
    std::shared_ptr<AssetRef> asset;
    // A scene that no pack has isn't an error yet: it may come with the package, where Scene::Load
    // finds it by name.
    if (AssetManager::AssetExists(scenePath))
        asset = AssetManager::LoadAsset(scenePath, true);
    // The bundle must be open before Scene::Load asks for the scene in it.
    while (asset && !asset->Loaded()) {
        report(asset->Progress());
        co_await NextFrame{};
    }
    const auto load = Scene::Load(SceneCollection::SceneNameFromScenePath(scenePath), mode);
    while (!load->IsDone()) {
        report(load->GetProgress());
        co_await NextFrame{};
    }
    // Nobody else gets to know of the reference if this throws, so it is given back first.
    if (!load->GetScene()) {
        if (asset)
            asset->UnloadAsset();
        throw std::runtime_error(fmt::format("The scene {} can't be loaded.", scenePath));
    }
    co_return LoadedAssetScene{asset, load->GetScene()};
}

Task<> GameAssetManager::UnloadLevelDataAsync()
{
    // This forgets the templates but doesn't destroy their copies, which sceneProxyRefs still
    // offers to the next level. It comes before the return, as a level of templates alone has no
    // loadedScene.
    sceneProxies.clear();
    if (!loadedScene)
        co_return;
    // The scene goes before its bundle, on whose assets it may still depend. It can also be gone
    // already, and then just the bundle is left to release.
    if (loadedScene->scene)
        co_await loadedScene->scene->Unload();
    if (loadedScene->assetRef)
        loadedScene->assetRef->UnloadAsset();
    loadedScene.reset();
}

std::shared_ptr<ZubYieldInstructionOf<SceneProxyRef>> GameAssetManager::LoadSceneProxyAsset(const std::string& prefix,
                                                                                            const std::string& path, bool enabled)
{
    SceneProxyHandle& handle = sceneProxyRefs[path];
    if (!handle) {
        handle = std::make_shared<ZubYieldInstructionOf<SceneProxyRef>>("LoadSceneProxyAsset - " + path, true);
        // A copy of the pointer, since a routine that fails erases the map's entry, and with it
        // what the reference above refers to. Prefix and enabled count for the first request of a
        // path; later ones get the same copy as it is.
        const SceneProxyHandle loading = handle;
        StartRoutine(LoadSceneProxy(loading, prefix, path, enabled));
        return loading;
    }
    return handle;
}

Task<> GameAssetManager::LoadSceneProxy(SceneProxyHandle handle, std::string prefix, std::string path, bool enabled)
{
    const std::shared_ptr<AssetRef> asset = AssetManager::LoadAsset(path, true);
    handle->returnParam.assetRef = asset;
    if (!asset->Loaded())
        co_await asset;
    if (const auto* original = asset->GetAsset<SceneObject>()) {
        SceneObject& copy = enabled ? World::Instantiate(*original) : World::InstantiateInactive(*original);
        // With the prefix "LVL", a template "Harbor" becomes "LVL::Harbor".
        copy.SetName(prefix + "::" + original->GetName());
        Scene::KeepThroughLoads(copy);
        handle->returnParam.root = copy.GetComponent<SceneProxyRoot>();
    } else {
        Log::Error(fmt::format("[ASSET] The scene proxy {} can't be loaded.", path));
        asset->UnloadAsset();
        sceneProxyRefs.erase(path); // The next one who asks tries again.
    }
    // Last, as those who wait read returnParam as soon as they go on. After a failure they still
    // hold this handle, whose root is null.
    handle->ClearWaiting();
}

void GameAssetManager::ActivateLevelRoots(bool active) const
{
    const Scene* scene = LevelScene();
    if (!scene)
        return;
    std::vector<Ref<SceneObject>> roots;
    for (const Transform* root : scene->GetRoots())
        roots.emplace_back(&root->GetSceneObject());
    for (const Ref<SceneObject>& root : roots) // Each may destroy others.
        if (root)
            root->SetActive(active);
    for (const Ref<SceneProxyRoot>& proxy : sceneProxies)
        if (proxy)
            Helper::SetChildrenActive(proxy->GetTransform(), active);
}
