// AnimatorStates.h: the states of a controller and the ways between them, as its file has them.
#pragma once

#include <optional>

#include "engine/Map.h"
#include "engine/Math.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/StateBehaviour.h"

struct AnimatorMachine;
struct AnimatorState;

/// What a transition asks of a parameter: ["trFire"], ["speed", "Above", 0.1].
struct AnimatorCondition {
    REFLECTED(AnimatorCondition)

    enum class Test { IsSet, IsNotSet, Above, Below, Equals, Differs };

    std::string parameter;
    Test test = Test::IsSet;
    float value = 0;
    TRANSIENT int index = -1; ///< of the parameter
};

/// One without conditions or exitTime waits until the state has run once.
struct AnimatorTransition {
    REFLECTED(AnimatorTransition)

    /// A state or machine beside the one that is left, or else the first of that name in the layer. Empty leaves the machine.
    std::string to;
    std::vector<AnimatorCondition> conditions; ///< all must hold
    /// In runs of the state: it can only be left then or, if it loops, at that point of each later run, too.
    std::optional<float> exitTime;
    float duration = 0;      ///< in seconds, in which one state fades into the other
    float offset = 0;        ///< in runs: where the new state begins
    bool interrupts = false; ///< it is taken even while the state that it leaves is still fading in, as a death must be
    TRANSIENT const AnimatorState* state = nullptr;
    TRANSIENT const AnimatorMachine* machine = nullptr;
};

/// A clip, or a blend of several motions that parameters choose from.
struct AnimatorMotion {
    REFLECTED(AnimatorMotion)

    Ref<AnimationClip> clip;
    std::vector<std::string> blendedBy; ///< one parameter, or two
    std::vector<AnimatorMotion> motions;
    Vector2 at; ///< of one that is part of a blend: the parameters for which it plays alone
    TRANSIENT int clipIndex = -1;
    TRANSIENT std::array<int, 2> blendIndices{-1, -1};
};

struct AnimatorState : AnimatorMotion {
    REFLECTED(AnimatorState)

    std::string name;
    std::string tag;
    float speed = 1;
    float offset = 0; ///< in runs: how far the clips are ahead of the state's time
    // Parameters that take part in these, if given. The time is in runs.
    std::string speedParameter;
    std::string offsetParameter;
    std::string timeParameter;
    StateBehaviours behaviours;
    std::vector<AnimatorTransition> transitions;

    TRANSIENT int speedIndex = -1;
    TRANSIENT int offsetIndex = -1;
    TRANSIENT int timeIndex = -1;
    TRANSIENT std::int32_t nameHash = 0;
    TRANSIENT std::int32_t pathHash = 0;
    TRANSIENT std::int32_t tagHash = 0;
    TRANSIENT const AnimatorMachine* machine = nullptr;
    TRANSIENT std::size_t number = 0; ///< among all states of the controller
    TRANSIENT int layer = 0;
};

/// A group of states. Whoever enters it comes to the first of its entries that holds, or else to its first state.
struct AnimatorMachine {
    REFLECTED(AnimatorMachine)

    std::string name;
    std::vector<AnimatorState> states;
    std::vector<AnimatorMachine> machines;
    std::vector<AnimatorTransition> entries;
    /// From any state in it, before the state's own. One that leads to where the layer is already must use up a trigger.
    std::vector<AnimatorTransition> fromAny;
    std::vector<AnimatorTransition> exits; ///< for who leaves it; without one that holds, what is around it is entered anew
    StateBehaviours behaviours;

    TRANSIENT const AnimatorMachine* outer = nullptr;
    TRANSIENT std::size_t number = 0; ///< among all machines of the controller
};

/// The upper layers replace what the lower ones do, as far as their clips drive it. Only the lowest moves the figure itself.
struct AnimatorLayer : AnimatorMachine {
    REFLECTED(AnimatorLayer)

    float weight = 1; ///< at the beginning; the lowest layer always has 1
    /// If given, the layer only moves these bones and all below them.
    std::vector<std::string> mask;
    bool isCorrected = false; ///< whether it calls Component::WhenPosed
};

/// Flags are numbers, too: 1 if they are set.
struct AnimatorParameter {
    std::string name;
    std::int32_t hash = 0;
    float value = 0; ///< at the beginning
    bool isTrigger = false;
};

struct AnimatorStates {
    REFLECTED(AnimatorStates)

    Map<std::string, float> parameters; ///< and what they are at the beginning
    std::vector<std::string> triggers;  ///< flags that the transition takes back which asks for them
    std::vector<AnimatorLayer> layers;

    TRANSIENT std::vector<AnimatorParameter> allParameters; ///< in the order of their hashes
    TRANSIENT std::vector<Ref<AnimationClip>> clips;        ///< each once
    TRANSIENT std::vector<const AnimatorState*> allStates;
    TRANSIENT std::vector<const AnimatorMachine*> allMachines;

    /// Finds everything that is given by name. Throws std::runtime_error for what doesn't exist. They must not be moved or changed then.
    void Connect();
    /// -1 if there is none.
    int FindParameter(std::int32_t hash) const;

    static constexpr std::int32_t HashOf(std::string_view name)
    {
        std::uint32_t hash = name.empty() ? 0 : 2'166'136'261;
        for (const char letter : name)
            hash = (hash ^ static_cast<std::uint8_t>(letter)) * 16'777'619;
        return static_cast<std::int32_t>(hash);
    }
};
