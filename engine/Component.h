// Component.h: behaviour attached to a scene object.
#pragma once

#include "engine/Object.h"
#include "engine/Task.h"

class SceneObject;
class Transform;

/// The world calls a component in these steps. A class overrides those that it needs; the others cost it nothing.
/// An exception that leaves one of these calls is logged and ends that call alone.
class Component : public Object
{
    REFLECTED_OBJECT(Component)

public:
    /// Once, when the scene object is first active in the hierarchy: within AddComponent if it is active already. Parents come
    /// before children, and the components of one object in their order.
    virtual void WhenCreated() {}
    /// Whenever "the scene object is active and the component enabled" becomes true, or false.
    virtual void WhenEnabled() {}
    virtual void WhenDisabled() {}
    /// Once, before the first EachFrame.
    virtual void WhenStarted() {}
    virtual void EachFrame() {}
    /// After every EachFrame, after the routines and after animation.
    virtual void EachFrameLate() {}
    /// At the fixed rate of Time::fixedStep.
    virtual void EachPhysicsStep() {}
    /// After WhenDisabled. Only for a component whose WhenCreated was called.
    virtual void WhenDestroyed() {}
    virtual void WhenPaused(bool /*paused*/) {}
    virtual void WhenFocused(bool /*focused*/) {}
    /// All components are asked, before the program ends.
    virtual void WhenQuitting() {}

    /// The order within each step; lower comes first, equals keep the order in which they were enabled. A class sets its own by
    /// declaring the constant again.
    static constexpr int frameOrder = 0;

    const std::string& GetName() const override;
    void SetName(std::string newName) override;
    SceneObject& GetSceneObject() const { return *sceneObject; }
    Transform& GetTransform() const;

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool enable);
    bool IsActiveAndEnabled() const;

    /// Runs the routine up to its first wait, then on in each frame. It stops for good when the scene object is deactivated or
    /// the component destroyed; work that must outlive it is started with World::StartTask.
    TaskHandle StartRoutine(Task<> routine);
    void StopRoutines();

    /// Which of the calls above a class overrides, and its frameOrder: see reflect::Type::traits.
    template<class T>
    static constexpr std::uint64_t TraitsOf();

private:
    friend class SceneObject;
    friend class World;

    bool enabled = true;
    TRANSIENT SceneObject* sceneObject = nullptr;
};
