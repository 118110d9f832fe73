// World.h: owns all objects and runs the frames.
#pragma once

#include <list>

#include "engine/Callback.h"
#include "engine/ObjectTable.h"
#include "engine/SceneObject.h"

/// One step of the frame. Steps nest; the parts of a step run after its own update.
struct FrameStep {
    std::string name;
    Callback<void()> update = {};
    /// Steps may be added while a frame runs, but none may remove itself.
    std::list<FrameStep> parts = {};
    /// Asked before each run: the step is repeated as long as it is due. Not given, it runs once in a frame.
    bool (*isDue)() = nullptr;

    /// The first part of that name at any depth, or null.
    FrameStep* Find(std::string_view partName);
};

/// There is one world, and only the main thread may use it.
class World
{
public:
    // ---- Frames

    /// Runs one frame of that many real seconds. Tests call this by hand.
    static void Frame(float seconds);

    /// The steps of a frame, which later layers add to until the next Reset: "Input", "Physics", "Start", "Update", "Routines",
    /// "Animation", "LateUpdate", "Sound", "Draw", "Destroy", "EndOfFrame", "DestroyAgain". What a step throws is logged and ends that step
    /// alone.
    static FrameStep& GetFrameLoop();

    static TaskRunner& GetTasks();
    /// Runs a task that belongs to no object.
    template<class T>
    static auto StartTask(Task<T> task)
    {
        return GetTasks().Start(std::move(task));
    }

    /// Destroys all objects without calling their components, stops all tasks and gives every Global its initial value: each test
    /// begins so.
    static void Reset();
    /// Whether objects end because of Reset: what their destructors made now would outlive it.
    static bool IsResetting();

    // ---- The program as a whole

    /// The program ends after this frame, unless a quit query says no.
    static void Quit(int exitCode = 0);
    static Event<bool()>& GetQuitQueries();
    /// Nothing until the program is to end.
    static std::optional<int> GetExitCode();
    /// The platform tells when the player leaves the program, comes back, or turns to another window.
    static void SetPaused(bool paused);
    static void SetFocused(bool focused);

    // ---- Making and ending objects

    /// A new asset, made by its constructor.
    template<class T, class... Arguments>
    static T& CreateAsset(Arguments&&... arguments)
    {
        return *new T(std::forward<Arguments>(arguments)...);
    }

    /// Copies a scene object with all below it. References among the copied objects lead to the copies, all others and what is held
    /// by std::shared_ptr stay as they are; callbacks are not copied. The copy's name ends in "(Clone)". Without a parent it joins
    /// the active scene.
    static SceneObject& Instantiate(const SceneObject& original, Transform* parent = nullptr);
    /// Position and rotation are those in the world.
    static SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, Transform* parent = nullptr);
    /// The copy is inactive, so that it can be changed before its components get their first call.
    static SceneObject& InstantiateInactive(const SceneObject& original, Transform* parent = nullptr);
    /// The copy, which keeps the name, is outside every scene.
    static SceneObject& CopyTemplate(const SceneObject& original);
    /// Copies the component's whole object and returns the copy of the component.
    template<class T>
        requires std::is_base_of_v<Component, T>
    static T& Instantiate(const T& original, Transform* parent = nullptr)
    {
        return static_cast<T&>(InstantiateComponent(original, parent));
    }

    /// The object lives on until this frame ends. Null is ignored.
    static void Destroy(Object* object);
    /// Its memory stays until this frame ends, so that an object may destroy itself.
    static void DestroyImmediate(Object* object);

    // ---- Finding objects

    /// The oldest object of the type that is active, or a component of an active object.
    template<class T>
    static T* FindObject();
    /// All objects of the type, with inactive ones, templates and assets, in the order of their making.
    template<class T>
    static std::vector<T*> FindAllLoaded();
    /// The first active object of that name, in the order of scenes. "Gate/Bell" is a Bell directly below a Gate.
    static SceneObject* FindSceneObject(std::string_view path);

private:
    static Component& InstantiateComponent(const Component& original, Transform* parent);
    static bool IsActive(const Object& object);
};

template<class T>
std::vector<T*> World::FindAllLoaded()
{
    std::vector<std::pair<std::int32_t, T*>> found;
    for (Object* object : ObjectTable::GetAll())
        if (T* match = CastTo<T>(object))
            found.emplace_back(object->GetInstanceId(), match);
    std::ranges::sort(found, {}, &std::pair<std::int32_t, T*>::first);
    std::vector<T*> objects;
    for (const auto& [id, object] : found)
        objects.push_back(object);
    return objects;
}

template<class T>
T* World::FindObject()
{
    T* oldest = nullptr;
    std::int32_t oldestId = 0;
    for (Object* object : ObjectTable::GetAll()) {
        if (!object || (oldest && object->GetInstanceId() > oldestId))
            continue;
        if (T* match = CastTo<T>(object); match && IsActive(*object)) {
            oldest = match;
            oldestId = object->GetInstanceId();
        }
    }
    return oldest;
}
