// ComponentCalls.h: which components are called in which step of the frame.
#pragma once

#include "engine/Component.h"

/// For the engine's own use.
class ComponentCalls
{
public:
    static bool Overrides(const Component& component, ComponentCall call) { return component.traits >> static_cast<int>(call) & 1; }

    /// Makes the call if the class overrides it, and logs what it throws.
    template<class... Parameters, class... Arguments>
    static void Make(ComponentCall call, void (Component::*function)(Parameters...), Component& component, Arguments... arguments)
    {
        if (!Overrides(component, call))
            return;
        try {
            (component.*function)(arguments...);
        } catch (...) {
            LogException(component);
        }
    }

    /// Calls WhenCreated or WhenEnabled. What a component makes there gets its own such calls at once, within this one.
    static void MakeFirst(ComponentCall call, void (Component::*function)(), Component& component);
    /// False once those calls lie too deep in each other, until the outermost is over.
    static bool MayMakeFirst();

    /// Calls every enabled component of an active object, the oldest first.
    template<class... Parameters, class... Arguments>
    static void MakeForAll(ComponentCall call, void (Component::*function)(Parameters...), Arguments... arguments)
    {
        for (const Ref<Component>& component : FindAll(call))
            if (component && component->running)
                Make(call, function, *component, arguments...);
    }

    /// The component takes part in the frames from the next start calls on, or at once if it was started before.
    static void Join(Component& component);
    static void Leave(Component& component);

    /// Starts those that joined, and those that join meanwhile.
    static void StartNewcomers();
    static void EachFrame();
    static void EachFrameLate();
    static void EachPhysicsStep();

    /// Forgets all components.
    static void Reset();

private:
    class List;
    static List lists[3];

    static std::vector<Ref<Component>> FindAll(ComponentCall call);
    static void LogException(const Component& component);
    static void LogEndlessMaking(const Component& component);
};
