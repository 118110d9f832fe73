// Component.h: behaviour attached to a scene object.
#pragma once

#include "engine/Object.h"
#include "engine/Task.h"

class SceneObject;
class Transform;
struct Contact;

/// The world calls a component in these steps. A class overrides those that it needs; the others cost it nothing.
/// An exception that leaves one of these calls is logged and ends that call alone.
class Component : public Object
{
    REFLECTED_OBJECT(Component)

public:
    /// Once, when the scene object is first active in the hierarchy: within AddComponent if it is active already. Parents come
    /// before children, and the components of one object in their order. All that become active together are created before the
    /// first of them is enabled.
    virtual void WhenCreated() {}
    /// Whenever "the scene object is active and the component enabled" becomes true, or false.
    virtual void WhenEnabled() {}
    virtual void WhenDisabled() {}
    /// Once, before the first EachFrame, or before the next EachFrameLate if it was enabled during the frame.
    virtual void WhenStarted() {}
    virtual void EachFrame() {}
    /// After every EachFrame, after the routines and after animation.
    virtual void EachFrameLate() {}
    /// Every Time::fixedStep of game time, with Time::time and Time::delta of the step. Steps are longer when a frame would have too many.
    virtual void EachPhysicsStep() {}
    /// After a physics step, for each collider that touches one of this object, or of the body that this object is. What is
    /// told of a contact holds during the call.
    virtual void WhenContactBegins(const Contact& /*contact*/) {}
    virtual void WhenContactLasts(const Contact& /*contact*/) {}
    virtual void WhenContactEnds(const Contact& /*contact*/) {}
    /// In the step "animation", on the object of an Animator. Who takes the first moves the object as the clips have it, or not;
    /// the second comes for each layer that asks for it, once the bones are in place and may be corrected.
    virtual void WhenRootMoves() {}
    virtual void WhenPosed(int /*layer*/) {}
    /// After WhenDisabled. Only for a component whose WhenCreated was called.
    virtual void WhenDestroyed() {}
    /// The next three go to every enabled component of an active object.
    virtual void WhenPaused(bool /*paused*/) {}
    virtual void WhenFocused(bool /*focused*/) {}
    /// Before the program ends.
    virtual void WhenQuitting() {}

    /// The order within each step; lower comes first, equals keep the order in which they were enabled. A class sets its own by
    /// declaring the constant again, in public.
    static constexpr int frameOrder = 0;

    /// Empty once the scene object is destroyed.
    const std::string& GetName() const override;
    void SetName(std::string newName) override;
    SceneObject& GetSceneObject() const { return *sceneObject; }
    CALLABLE Transform& GetTransform() const;

    CALLABLE bool IsEnabled() const { return enabled; }
    CALLABLE void SetEnabled(bool enable);
    bool IsActiveAndEnabled() const;

    /// Runs the task up to its first wait, then on in each frame. It stops for good when the scene object is deactivated or the
    /// component destroyed, but not when the component is disabled; work that must outlive them is started with World::StartTask.
    /// On an inactive object, or once it is destroyed, it logs an error and runs nothing. For mayGoOn see TaskRunner::Start.
    template<class T>
    typename Task<T>::Handle StartRoutine(Task<T> routine, Callback<bool()> mayGoOn = {})
    {
        TaskRunner* runner = PrepareRoutine();
        return runner ? runner->Start(std::move(routine), this, std::move(mayGoOn)) : typename Task<T>::Handle();
    }
    void StopRoutines();

    /// See reflect::Type::traits: the lower half tells by ComponentCall which calls T overrides, the upper is its frameOrder.
    template<class T>
    static constexpr std::uint64_t TraitsOf();

private:
    friend class SceneObject;
    friend class ComponentCalls;

    enum class Stage : std::uint8_t { Made, Created, Ended };

    /// For TraitsOf, never called.
    static void TakeInherited(void (Component::*)());
    static void TakeInherited(void (Component::*)(bool));
    static void TakeInherited(void (Component::*)(int));
    static void TakeInherited(void (Component::*)(const Contact&));

    void Create();
    /// Null if none may start.
    TaskRunner* PrepareRoutine();
    /// Disables it and says farewell.
    void End();
    /// Calls WhenEnabled or WhenDisabled if it's time.
    void UpdateRunning();

    STORED bool enabled = true;
    Stage stage = Stage::Made;
    bool running = false; ///< between WhenEnabled and WhenDisabled
    bool started = false;
    bool hasRoutines = false;              ///< or had some
    std::array<std::uint32_t, 3> places{}; ///< in the lists of ComponentCalls
    Ref<SceneObject> sceneObject;
    std::uint64_t traits = 0; ///< its type's, at hand
};

enum class ComponentCall : std::uint8_t {
    Created,
    Enabled,
    Disabled,
    Started,
    Frame,
    FrameLate,
    PhysicsStep,
    Destroyed,
    Paused,
    Focused,
    Quitting,
    ContactBegins,
    ContactLasts,
    ContactEnds,
    RootMoves,
    Posed
};

template<class T>
constexpr std::uint64_t Component::TraitsOf()
{
    std::uint64_t traits = std::uint64_t{static_cast<std::uint32_t>(T::frameOrder)} << 32;
    const auto mark = [&](ComponentCall call, bool isInherited) { traits |= std::uint64_t{!isInherited} << static_cast<int>(call); };
    // A pointer to an override has another type and is not taken; an override that isn't public can't even be named here.
    mark(ComponentCall::Created, requires { TakeInherited(&T::WhenCreated); });
    mark(ComponentCall::Enabled, requires { TakeInherited(&T::WhenEnabled); });
    mark(ComponentCall::Disabled, requires { TakeInherited(&T::WhenDisabled); });
    mark(ComponentCall::Started, requires { TakeInherited(&T::WhenStarted); });
    mark(ComponentCall::Frame, requires { TakeInherited(&T::EachFrame); });
    mark(ComponentCall::FrameLate, requires { TakeInherited(&T::EachFrameLate); });
    mark(ComponentCall::PhysicsStep, requires { TakeInherited(&T::EachPhysicsStep); });
    mark(ComponentCall::Destroyed, requires { TakeInherited(&T::WhenDestroyed); });
    mark(ComponentCall::Paused, requires { TakeInherited(&T::WhenPaused); });
    mark(ComponentCall::Focused, requires { TakeInherited(&T::WhenFocused); });
    mark(ComponentCall::Quitting, requires { TakeInherited(&T::WhenQuitting); });
    mark(ComponentCall::ContactBegins, requires { TakeInherited(&T::WhenContactBegins); });
    mark(ComponentCall::ContactLasts, requires { TakeInherited(&T::WhenContactLasts); });
    mark(ComponentCall::ContactEnds, requires { TakeInherited(&T::WhenContactEnds); });
    mark(ComponentCall::RootMoves, requires { TakeInherited(&T::WhenRootMoves); });
    mark(ComponentCall::Posed, requires { TakeInherited(&T::WhenPosed); });
    return traits;
}
