/*
 * Keeps the list of scenes and carries out loads and unloads as tasks, each of which first awaits
 * the one started before it, so that no two overlap. A load makes its roots outside every scene;
 * only when that has worked does it create the scene, end the others if asked to, and open the new
 * one. Ending a scene takes it out of the list first and then ends its roots.
 */
#include "engine/Scene.h"

#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/World.h"

namespace
{

Global<std::vector<Scene*>> scenes;
Global<Ref<Scene>> activeScene;
Global<Ref<Scene>> lastingScene;
Global<std::unordered_map<std::string, Callback<std::vector<SceneObject*>()>>> providers;
Global<TaskHandle> lastOperation;

std::vector<SceneObject*> MakeRoots(const std::string& name)
{
    // A provided name wins over a file of the same name.
    if (const auto provider = providers->find(name); provider != providers->end())
        return provider->second();
    return Assets::LoadScene(fmt::format("scenes/{}.json", name));
}

} // namespace

Scene::Scene(std::string name)
{
    SetName(std::move(name));
    scenes->push_back(this);
}

Scene& Scene::Create(std::string name)
{
    return *new Scene(std::move(name));
}

Scene& Scene::GetActive()
{
    if (!*activeScene) {
        // The first scene in the list takes over, but never the lasting one; if no other is left,
        // an unnamed one is made.
        const auto found = std::ranges::find_if(*scenes, [](const Scene* scene) { return *lastingScene != scene; });
        activeScene = found == scenes->end() ? &Create("") : *found;
    }
    return **activeScene;
}

Scene* Scene::Find(std::string_view name)
{
    const auto found = std::ranges::find(*scenes, name, [](const Scene* scene) -> std::string_view { return scene->GetName(); });
    return found == scenes->end() ? nullptr : *found;
}

std::span<Scene* const> Scene::GetAll()
{
    return *scenes;
}

std::shared_ptr<SceneOperation> Scene::Load(std::string name, SceneLoadMode mode)
{
    auto operation = std::make_shared<SceneOperation>();
    // The old handle is read before the new one replaces it: of two loads started in one frame,
    // the second awaits the first.
    lastOperation = World::StartTask(RunLoad(operation, std::move(name), mode, *lastOperation));
    return operation;
}

Task<> Scene::RunLoad(std::shared_ptr<SceneOperation> operation, std::string name, SceneLoadMode mode, TaskHandle previous)
{
    co_await previous;
    co_await NextFrame{};
    std::vector<Ref<SceneObject>> roots;
    try {
        for (SceneObject* root : MakeRoots(name))
            roots.emplace_back(root);
    } catch (...) {
        // No scene has been ended yet, so the old ones stay. The operation still becomes done, or
        // whoever awaits it would wait forever.
        Log::Exception(fmt::format("The scene \"{}\" can't be loaded", name));
        operation->done = true;
        co_return;
    }
    operation->progress = 0.5f;
    co_await NextFrame{};

    // A copy, as creating and ending scenes changes the list, and taken before Create so that the
    // new scene isn't in it. With A and the lasting scene loaded, replacing by B ends A alone.
    const std::vector<Ref<Scene>> others(scenes->begin(), scenes->end());
    Scene& scene = Create(std::move(name));
    if (mode == SceneLoadMode::Replace) {
        scene.MakeActive();
        for (const Ref<Scene>& other : others)
            if (other != *lastingScene)
                World::DestroyImmediate(other);
    }
    scene.Open(roots);
    operation->scene = &scene;
    operation->progress = 1;
    operation->done = true;
    whenLoaded->Broadcast("Scene::whenLoaded", scene, mode);
}

std::shared_ptr<SceneOperation> Scene::Unload()
{
    auto operation = std::make_shared<SceneOperation>();
    lastOperation = World::StartTask(RunUnload(operation, this, *lastOperation));
    return operation;
}

// The scene is held by a Ref, since an earlier operation may end it before this one's turn.
Task<> Scene::RunUnload(std::shared_ptr<SceneOperation> operation, Ref<Scene> scene, TaskHandle previous)
{
    co_await previous;
    co_await NextFrame{};
    World::DestroyImmediate(scene);
    operation->progress = 1;
    operation->done = true;
}

void Scene::Provide(std::string name, Callback<std::vector<SceneObject*>()> makeRoots)
{
    (*providers)[std::move(name)] = std::move(makeRoots);
}

void Scene::MakeActive()
{
    activeScene = this;
}

void Scene::Adopt(SceneObject& object)
{
    object.GetTransform().MoveTo(nullptr, this, true);
}

void Scene::KeepThroughLoads(SceneObject& root)
{
    if (root.GetTransform().GetParent()) {
        Log::Warning(fmt::format("\"{}\" lasts only as long as its parent.", root.GetName()));
        return;
    }
    if (!*lastingScene)
        lastingScene = &Create("Lasting");
    (*lastingScene)->Adopt(root);
}

/// All roots are there before the first component is called, so that each finds the others.
void Scene::Open(std::span<const Ref<SceneObject>> newRoots)
{
    std::vector<SceneObject*> objects;
    for (SceneObject* root : newRoots) {
        if (!root)
            continue;
        root->GetTransform().Attach(nullptr, this);
        objects.push_back(root);
    }
    // Must follow the attaching: a root without a scene counts as outside and would stay inactive.
    SceneObject::UpdateActive(objects);
}

void Scene::End()
{
    // What the objects make in their last calls joins another scene.
    std::erase(*scenes, this);
    if (*activeScene == this)
        activeScene = nullptr;
    // Copied, as each root that ends leaves the list. The last calls of one may also end another,
    // hence the check.
    for (const Ref<Transform>& root : std::vector<Ref<Transform>>(GetRoots().begin(), GetRoots().end()))
        if (root)
            World::DestroyImmediate(&root->GetSceneObject());
    ObjectTable::End(*this);
}

void Scene::LetGo()
{
    roots.Clear();
    // Finds nothing if End has already taken the scene out.
    std::erase(*scenes, this);
}

#include "engine/Scene.described.h"
