/*
 * Loads the scenes of a level one after the other, keeps their roots in a map by name, and unloads
 * them again. A load takes the flattened scene first, then what another collection can hand over,
 * then the paths still missing; after that it waits for the roots to be ready, tells their
 * listeners and switches the roots on or off. Collections that know the same scene share one
 * LoadedScene, and its use count decides whether the scene goes when a collection is destroyed.
 * Loads and unloads change the map between their waits, so one must have ended before the next
 * begins.
 */
#include "sceneio/scenes/SceneCollection.h"

#include "core/ContentAsset.h"
#include "core/Helper.h"
#include "core/StringHelper.h"
#include "core/WaitingMark.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "sceneio/SceneMarkers.h"

namespace
{

/// One whose test fails doesn't hold up the level for ever.
bool IsReady(const SceneRoot* root)
{
    try {
        return !root || root->IsSceneReady();
    } catch (...) {
        // Only IsSceneReady can have thrown, so the root isn't null here.
        Log::Exception(root->GetName());
        return true;
    }
}

void TellLoaded(const SceneRoot& root)
{
    // All listeners are collected as Refs before the first is called, because a listener may
    // destroy others. The cast is repeated for each, so that one destroyed in the meantime is
    // passed over. An exception ends only the call of its own listener.
    std::vector<Ref<Component>> listeners;
    for (ISceneRoot* listener : root.GetSceneInterfaceComponents())
        listeners.emplace_back(dynamic_cast<Component*>(listener));
    for (const Ref<Component>& listener : listeners) {
        try {
            if (auto* living = CastTo<ISceneRoot>(listener))
                living->OnSceneLoaded();
        } catch (...) {
            Log::Exception("OnSceneLoaded");
        }
    }
}

void LogNoRoot(const Scene& scene, const Transform& root)
{
    Log::Error(fmt::format("[SCENE] Error : {} scene root GameObject : {} has no SceneRoot component", scene.GetName(), root.GetName()));
}

} // namespace

SceneCollectionAsyncOperation::SceneCollectionAsyncOperation(const SceneCollection& collection)
    : ZubYieldInstruction("SceneCollection " + collection.groupID)
{
}

// ---- Loading

SceneCollection::Operation SceneCollection::LoadAsync(bool activate, SceneCollection* deltaCollection)
{
    auto op = std::make_shared<SceneCollectionAsyncOperation>(*this);
    // Without paths no routine starts, and scenesLoaded stays as it was.
    if (!scenePaths.empty())
        StartRoutine(LoadScenes_Async(op, activate, deltaCollection));
    return op;
}

Task<> SceneCollection::LoadScenes_Async(Operation op, bool activateRootNodesOnLoad, Ref<SceneCollection> deltaCollection)
{
    const WaitingMark waiting(op);
    scenesLoaded = false;
    // This comes before the paths are looked at, because each root that gets a scene of its own
    // here makes IsLoaded true for its name. If the flattened scene has a root "Hall", the path
    // "a/Hall.vantor" isn't loaded again.
    if (!flattenedScene.empty() && !Scene::Find(FlattenedSceneName())) {
        if (const auto scene = co_await LoadSceneI(flattenedScene))
            ManageFlattenedRoots(scene);
        else
            op->missingScenes.push_back(flattenedScene);
    }
    // Adopting before the list of missing paths is made keeps the scenes taken over out of that
    // list.
    if (deltaCollection)
        Adopt(*deltaCollection);

    std::vector<std::string> missing;
    for (const std::string& path : scenePaths)
        if (!IsLoaded(SceneNameFromScenePath(path)))
            missing.push_back(path);
    for (std::size_t i = 0; i < missing.size(); ++i) {
        // Counts what is finished before this scene: with four missing scenes it goes 0, 0.25,
        // 0.5, 0.75.
        op->progress = float(i) / float(missing.size());
        if (IsLoaded(SceneNameFromScenePath(missing[i])))
            continue; // It's among the paths twice.
        if (const auto scene = co_await LoadSceneI(missing[i]))
            ManageRoots(scene);
        else
            op->missingScenes.push_back(missing[i]);
    }

    // The roots are asked in turn, each until it agrees; one that has agreed isn't asked again. A
    // root destroyed during the wait counts as ready, so it can't block the load.
    for (const Ref<SceneRoot>& root : GetRoots())
        while (!IsReady(root))
            co_await NextFrame{};
    // A second pass, so that no listener is called before every root has been waited for.
    // Listeners hear of the load before the roots are switched.
    for (const Ref<SceneRoot>& root : GetRoots())
        if (root)
            TellLoaded(*root);
    ActivateRootNodes(activateRootNodesOnLoad);
    scenesLoaded = op->missingScenes.empty();
}

Task<std::shared_ptr<SceneCollection::LoadedScene>> SceneCollection::LoadSceneI(std::string scenePath)
{
    const auto scene = std::make_shared<LoadedScene>();
    scene->scenePath = std::move(scenePath);
    // Runs as a task of the world and not of the collection, so that a load already under way
    // comes to its end, and can clean up, even if the collection is destroyed.
    co_await World::StartTask(LoadedScene::Load(scene));
    co_return scene->nativeScene ? scene : nullptr;
}

Task<> SceneCollection::LoadedScene::Load(std::shared_ptr<LoadedScene> scene)
{
    // The asset is awaited before the scene is asked for. If there is no asset, the scene is tried
    // all the same.
    scene->assetRef = ContentAsset::load(scene->scenePath);
    if (scene->assetRef)
        co_await scene->assetRef;
    const std::shared_ptr<SceneOperation> operation = Scene::Load(SceneNameFromScenePath(scene->scenePath), SceneLoadMode::Add);
    co_await operation;
    scene->nativeScene = operation->GetScene();
    // One reference is this task's own, the other belongs to LoadSceneI, which waits for it. If
    // only one is left, nobody will take the scene, and it is unloaded at once.
    const bool isWanted = scene.use_count() > 1; // The collection may have been destroyed.
    if (!scene->nativeScene || !isWanted)
        co_await Unload(scene);
}

void SceneCollection::ManageRoots(const std::shared_ptr<LoadedScene>& scene)
{
    // The key is sceneRootName, while IsLoaded asks with the name from the path, so the two have
    // to agree. Of several roots with equal names the last one stays in the map.
    for (const Transform* root : scene->nativeScene->GetRoots()) {
        if (auto* sceneRoot = root->GetSceneObject().GetComponent<SceneRoot>())
            managedSceneMap[sceneRoot->sceneRootName] = {sceneRoot, scene};
        else
            LogNoRoot(*scene->nativeScene, *root);
    }
}

/// The root that is named like the scene stays there. Each of the others gets a scene of its own, as if it had been loaded by itself.
void SceneCollection::ManageFlattenedRoots(const std::shared_ptr<LoadedScene>& scene)
{
    const std::string flattenedName = FlattenedSceneName();
    const auto roots = scene->nativeScene->GetRoots();
    bool hasMainRoot = false;
    // Goes over a copy, since Adopt below moves roots to other scenes during the loop.
    for (const Ref<Transform> root : std::vector<Ref<Transform>>(roots.begin(), roots.end())) {
        auto* sceneRoot = root->GetSceneObject().GetComponent<SceneRoot>();
        if (!sceneRoot) {
            // Case is ignored here, so the key is the name from the path and not that of the root:
            // a root "HALL" in "a/Hall.vantor" is stored as "Hall".
            LogNoRoot(*scene->nativeScene, *root);
        } else if (!hasMainRoot && StringHelper::EqualsIgnoreCase(root->GetName(), flattenedName)) {
            hasMainRoot = true;
            scene->scenePath = root->GetName();
            managedSceneMap[flattenedName] = {sceneRoot, scene};
        } else if (managedSceneMap.contains(root->GetName())) {
            Log::Error(fmt::format("{} has several roots named {}.", flattenedScene, root->GetName()));
        } else {
            // It has no assetRef: the pack belongs to the LoadedScene of the flattened scene, and
            // unloading this one leaves it open.
            auto own = std::make_shared<LoadedScene>();
            own->nativeScene = &Scene::Create(root->GetName());
            own->scenePath = root->GetName();
            own->nativeScene->Adopt(root->GetSceneObject());
            sceneRoot->SetFlattenedProxy();
            managedSceneMap[root->GetName()] = {sceneRoot, own};
        }
    }
    if (!hasMainRoot)
        Log::Error(fmt::format("{} has no root named {}.", flattenedScene, flattenedName));
}

// Copies the entries, so that both collections share the LoadedScene and its use count rises.
// Scenes are matched by their whole path, and a name that is already in the map keeps its entry.
void SceneCollection::Adopt(const SceneCollection& other)
{
    for (const auto& [name, managed] : other.managedSceneMap)
        if (std::ranges::find(scenePaths, managed.scene->scenePath) != scenePaths.end() && !managedSceneMap.contains(name))
            managedSceneMap[name] = managed;
}

bool SceneCollection::IsLoaded(const std::string& sceneName) const
{
    // Another collection may have unloaded a scene that both had.
    const ManagedScene* managed = managedSceneMap.TryGet(sceneName);
    // A scene that was loaded by others counts, too. It isn't loaded twice, but it doesn't get
    // into the map either, so this collection neither activates nor unloads it.
    return (managed && managed->sceneRoot) || Scene::Find(sceneName);
}

// ---- Unloading

SceneCollection::Operation SceneCollection::UnloadAsync(SceneCollection* deltaCollection)
{
    auto op = std::make_shared<SceneCollectionAsyncOperation>(*this);
    StartRoutine(UnloadScenes_Async(op, Ref<SceneCollection>(deltaCollection)));
    return op;
}

SceneCollection::Operation SceneCollection::UnloadAsync(std::vector<std::string> unloadScenes)
{
    auto op = std::make_shared<SceneCollectionAsyncOperation>(*this);
    StartRoutine(UnloadScenes_Async(op, std::move(unloadScenes)));
    return op;
}

Task<> SceneCollection::UnloadScenes_Async(Operation op, Ref<SceneCollection> deltaCollection)
{
    // The names are collected first because the other overload erases from the map while it
    // unloads. With scenes A and B, of which the other collection needs B, that one adopts B, only
    // A is unloaded, and the final clear merely drops this collection's share in B.
    std::vector<std::string> names;
    if (deltaCollection)
        deltaCollection->Adopt(*this);
    for (const auto& [name, managed] : managedSceneMap)
        if (!deltaCollection || !deltaCollection->managedSceneMap.contains(name))
            names.push_back(name);
    co_await UnloadScenes_Async(op, std::move(names));
    managedSceneMap.clear();
}

Task<> SceneCollection::UnloadScenes_Async(Operation op, std::vector<std::string> unloadScenes)
{
    const WaitingMark waiting(op);
    for (const std::string& name : unloadScenes)
        if (const ManagedScene* managed = managedSceneMap.TryGet(name)) {
            // The copy keeps the scene alive, since managed points into the entry that is erased
            // next. Erasing before the wait means that nobody finds a root in the map whose scene
            // is on its way out. Names that aren't in the map are skipped.
            const auto scene = managed->scene;
            managedSceneMap.erase(name);
            co_await LoadedScene::Unload(scene);
        }
    // Even after unloading a single scene the collection no longer counts as complete.
    scenesLoaded = false;
}

Task<> SceneCollection::LoadedScene::Unload(std::shared_ptr<LoadedScene> scene)
{
    // The scene goes before its asset, which is kept until nothing in the scene can need it.
    if (scene->nativeScene)
        co_await scene->nativeScene->Unload();
    // Two roots of one scene can bring it here twice; the exchange makes sure that the asset is
    // released once.
    if (const auto asset = std::exchange(scene->assetRef, nullptr))
        asset->UnloadAsset();
}

void SceneCollection::WhenDestroyed()
{
    // Each entry gives up its share before the count is read, so 1 means that nobody else has the
    // scene. If two roots here share a scene, the first sees 2 and lets go, and the second sees 1
    // and unloads it. The world runs the task, as this component is ending.
    for (auto& [name, managed] : managedSceneMap)
        if (const auto scene = std::exchange(managed.scene, nullptr); scene.use_count() == 1)
            World::StartTask(LoadedScene::Unload(scene));
}

// ---- Roots

std::vector<Ref<SceneRoot>> SceneCollection::GetRoots() const
{
    // A list of its own, so that callers can wait or run foreign code in their loops while the map
    // changes. Roots may die after this, which is why those callers test each one again.
    std::vector<Ref<SceneRoot>> roots;
    for (const auto& [name, managed] : managedSceneMap)
        if (managed.sceneRoot)
            roots.push_back(managed.sceneRoot);
    return roots;
}

void SceneCollection::ActivateRootNodes(bool state, bool activateLoadDisabled) const
{
    // The marker matters only for switching on: with state false every living root is switched
    // off. A root that is passed over keeps the state it has.
    for (const Ref<SceneRoot>& root : GetRoots())
        if (root && (!state || activateLoadDisabled || !root->GetSceneObject().GetComponent<DisabledOnLoad>()))
            root->GetSceneObject().SetActive(state);
}

void SceneCollection::AsyncAwake() const
{
    for (const Ref<SceneRoot>& root : GetRoots())
        if (root)
            root->AsyncAwake();
}

std::vector<SceneObject*> SceneCollection::RootObjects() const
{
    // These are plain pointers, to be used before anything can destroy the objects.
    std::vector<SceneObject*> objects;
    for (const Ref<SceneRoot>& root : GetRoots())
        objects.push_back(&root->GetSceneObject());
    return objects;
}

Map<std::string, Ref<SceneObject>> SceneCollection::EnumerateRootObjects() const
{
    Map<std::string, Ref<SceneObject>> objects;
    for (SceneObject* object : RootObjects())
        objects[object->GetName()] = object;
    return objects;
}

// ---- Names

std::vector<std::string> SceneCollection::SceneNames() const
{
    std::vector<std::string> names;
    for (const std::string& path : scenePaths)
        names.push_back(SceneNameFromScenePath(path));
    return names;
}

std::string SceneCollection::SceneNameFromScenePath(std::string_view path)
{
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole path is the name.
    std::string name(path.substr(path.rfind('/') + 1));
    // Extensions are removed wherever they stand, and not just at the end: "a/Hall.vantor.json"
    // becomes "Hall.json" and then "Hall".
    for (const std::string_view extension : {".vantor", ".json"})
        while (name.find(extension) != std::string::npos)
            name.erase(name.find(extension), extension.size());
    return name;
}

SceneObject& SceneCollection::CreateFromSceneList(const std::string& groupID, const std::vector<std::string>& sceneList)
{
    SceneObject& object = SceneObject::Create(CollectionNameFromGroupID(groupID));
    // Only describes the level; nothing is loaded before LoadAsync is called.
    auto& collection = object.AddComponent<SceneCollection>();
    collection.scenePaths = sceneList;
    collection.groupID = groupID;
    return object;
}

#include "sceneio/scenes/SceneCollection.described.h"
