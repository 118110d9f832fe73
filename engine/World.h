// World.h: owns all objects and runs the frames.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/SceneObject.h"
#include "engine/Task.h"

/// One step of the frame. Steps nest; the parts of a step run after its own update.
struct FrameStep {
    std::string_view name;
    Callback<void()> update;
    std::vector<FrameStep> parts;
};

/// There is one world, and only the main thread may use it.
class World
{
public:
    // ---- Frames

    /// Runs one frame of that many real seconds. Tests call this by hand.
    static void Frame(float seconds);

    /// The steps of a frame, which later layers add to: "Input", "Physics", "Start", "Update", "Routines", "Animation",
    /// "LateUpdate", "Draw", "Destroy", "EndOfFrame", "DestroyAgain".
    static FrameStep& GetFrameLoop();

    /// Runs a task that belongs to no object.
    static TaskHandle StartTask(Task<> task);

    /// Destroys all objects, stops all tasks and gives every Global its initial value: each test begins so.
    static void Reset();

    // ---- Making and ending objects

    /// A new asset, made by its constructor.
    template<class T, class... Arguments>
    static T& CreateAsset(Arguments&&... arguments);

    /// Copies a scene object with all below it. References among the copied objects lead to the copies, all others stay as they
    /// are. The copy's name ends in "(Clone)". Without a parent it joins the active scene.
    static SceneObject& Instantiate(const SceneObject& original, Transform* parent = nullptr);
    static SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, Transform* parent = nullptr);
    /// Copies the component's whole object and returns the copy of the component.
    template<class T>
        requires std::is_base_of_v<Component, T>
    static T& Instantiate(const T& original, Transform* parent = nullptr);

    /// The object lives on until this frame ends. Null is ignored.
    static void Destroy(Object* object);
    static void DestroyImmediate(Object* object);

    // ---- Finding objects

    /// An enabled component of an active object.
    template<class T>
    static T* FindObject();
    /// All objects of the type, with inactive ones, templates and assets, in the order of their making.
    template<class T>
    static std::vector<T*> FindAllLoaded();
    /// An active object of that name.
    static SceneObject* FindSceneObject(std::string_view name);
};
