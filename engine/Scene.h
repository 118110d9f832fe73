// Scene.h: sets of scene objects that are loaded and unloaded as a whole.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Object.h"
#include "engine/Siblings.h"
#include "engine/Task.h"

class Scene;
class SceneObject;
class Transform;

/// The loading or unloading of a scene. It may be awaited.
class SceneOperation final : public WaitHandle
{
public:
    bool KeepWaiting() const override { return !done; }
    bool IsDone() const { return done; }
    /// From 0 to 1.
    float GetProgress() const { return progress; }
    /// The scene that was loaded. Null before, and if that failed, which the log tells.
    Scene* GetScene() const { return scene; }

private:
    friend class Scene;

    bool done = false;
    float progress = 0;
    Ref<Scene> scene;
};

enum class SceneLoadMode {
    Replace, ///< all other scenes are unloaded
    Add
};

class Scene final : public Object
{
    REFLECTED_OBJECT(Scene)

public:
    /// A new, empty scene beside the others.
    static Scene& Create(std::string name);
    /// The scene that new objects join. There always is one.
    static Scene& GetActive();
    /// The loaded scene of that name, or null.
    static Scene* Find(std::string_view name);
    /// In the order of loading, with the one whose objects survive all loads, if there are any.
    static std::span<Scene* const> GetAll();

    /// Loads the scene of that name in one of the next frames. Loads and unloads take place one after the other. A scene that replaces
    /// the others becomes the active one.
    static std::shared_ptr<SceneOperation> Load(std::string name, SceneLoadMode mode);
    std::shared_ptr<SceneOperation> Unload();
    /// After the objects of a scene were created and enabled, before their start calls.
    static inline Global<Event<void(Scene& scene, SceneLoadMode mode)>> whenLoaded;

    /// Adds a scene to those that can be loaded by name, which are the files in the folder "scenes" of the package. The callback makes
    /// the roots, outside every scene.
    static void Provide(std::string name, Callback<std::vector<SceneObject*>()> makeRoots);

    void MakeActive();
    /// In their order.
    std::span<Transform* const> GetRoots() const { return roots.Get(); }
    /// Moves an object here, with all below it. It leaves its parent.
    void Adopt(SceneObject& object);
    /// From now on the root object survives loads that replace all scenes.
    static void KeepThroughLoads(SceneObject& root);

private:
    friend class Transform;
    friend class World;

    explicit Scene(std::string name);

    static Task<> RunLoad(std::shared_ptr<SceneOperation> operation, std::string name, SceneLoadMode mode, TaskHandle previous);
    static Task<> RunUnload(std::shared_ptr<SceneOperation> operation, Ref<Scene> scene, TaskHandle previous);
    void Open(std::span<const Ref<SceneObject>> newRoots);
    void End();
    void LetGo() override;

    Siblings roots;
};
