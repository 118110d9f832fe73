// StateBehaviour.h: what else happens while an animator is in a state.
#pragma once

#include <memory>

#include "engine/Reflect.h"

class Animator;

/// What one layer of an animator does. All zero if it does nothing.
struct AnimatorStateInfo {
    std::int32_t fullPath = 0; ///< Animator::HashOf the layer, the machines and the state: "Arms.Reload.Tactical"
    std::int32_t name = 0;     ///< the same of the state's name alone
    std::int32_t tag = 0;      ///< and of its tag
    float normalizedTime = 0;  ///< the runs since it was entered: 2.5 is in the middle of the third
    float length = 0;          ///< of one run in seconds, at the speed that it has now
    float speed = 0;           ///< as the controller has it
    float speedMultiplier = 0; ///< the parameter that changes the speed
    bool isLooping = false;
};

/// Belongs to a state of a controller, or to a machine and then to all states in it. Each animator has a copy of its own, which it keeps
/// as long as it has the controller. A class needs REFLECTED_OBJECT, and overrides what it needs.
class StateBehaviour : public std::enable_shared_from_this<StateBehaviour>
{
    REFLECTED(StateBehaviour)

public:
    virtual ~StateBehaviour() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    /// In the frame in which the way into the state begins, then in each frame until it's left. That is when the way out has ended.
    virtual void WhenEntered(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int /*layer*/) {}
    virtual void EachFrame(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int /*layer*/) {}
    virtual void WhenLeft(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int /*layer*/) {}
    /// After WhenLeft, if the new state is outside the machine that has this behaviour.
    virtual void WhenMachineLeft(Animator& /*animator*/, int /*layer*/) {}
    /// Who overrides this moves the animator's object as the clips have it, or not. See Animator::GetDeltaPosition.
    virtual void WhenRootMoves(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int /*layer*/) {}

    bool MovesRoot() const { return GetType().traits != 0; }
    /// Whether T overrides WhenRootMoves.
    template<class T>
    static constexpr std::uint64_t TraitsOf()
    {
        return !requires { TakeInherited(&T::WhenRootMoves); };
    }

private:
    static void TakeInherited(void (StateBehaviour::*)(Animator&, const AnimatorStateInfo&, int));
    virtual const reflect::Type& GetActualType() const { return reflectedType; }
};

/// As JSON: the fields by class, or a list of such for several of one class.
struct StateBehaviours {
    REFLECTED(StateBehaviours)

    TRANSIENT std::vector<std::shared_ptr<StateBehaviour>> all;

    /// Throws std::runtime_error for a class that doesn't exist or has no such field.
    void FromJson(const JsonValue& json);
    /// Copies that share nothing with these.
    std::vector<std::shared_ptr<StateBehaviour>> Copy() const;
};
