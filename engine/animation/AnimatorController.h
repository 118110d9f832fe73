// AnimatorController.h: what an Animator plays, and how it chooses.
#pragma once

#include "engine/animation/AnimatorStates.h"

/// All that the clips of a controller drive, numbered once for all of them.
struct AnimatorTargets {
    struct Clip {
        Ref<AnimationClip> clip;
        // Which bone or curve each of its tracks drives.
        std::vector<std::uint32_t> rotations;
        std::vector<std::uint32_t> positions;
        std::vector<std::uint32_t> scales;
        std::vector<std::uint32_t> curves;
        std::size_t turned = 0; ///< the same for clips that turn the same bones in the same order
    };

    explicit AnimatorTargets(std::span<AnimationClip* const> clips);

    std::vector<std::string> bones;
    std::vector<std::string> curves;
    std::vector<Clip> clips;
    // Whether any clip does more to bones than turn them.
    bool moves = false;
    bool scales = false;
};

/// Animators that play it go on with what it held, should it be destroyed.
class AnimatorController : public Object
{
    REFLECTED_OBJECT(AnimatorController)

public:
    /// An AnimatorStates. Throws std::runtime_error for damaged data.
    void FromJson(const JsonValue& json);
    /// Only before an animator uses it.
    void Set(AnimatorStates newStates);

    /// Null if it holds none.
    const std::shared_ptr<const AnimatorStates>& GetStates() const { return states; }
    const std::shared_ptr<const AnimatorTargets>& GetTargets() const { return targets; }
    /// Each once, in the order in which its states name them. Null for one that was destroyed.
    std::vector<AnimationClip*> GetClips() const;

protected:
    std::shared_ptr<const AnimatorStates> states;
    std::shared_ptr<const AnimatorTargets> targets;
};

/// The same states as those of another controller, with other clips.
class AnimatorOverrideController final : public AnimatorController
{
    REFLECTED_OBJECT(AnimatorOverrideController)

public:
    struct Override {
        REFLECTED(Override)

        Ref<AnimationClip> original;
        Ref<AnimationClip> replacement; ///< null if the original is played
    };
    struct Data {
        REFLECTED(Data)

        Ref<AnimatorController> controller;
        std::vector<Override> overrides;
    };

    void FromJson(const JsonValue& json);
    void Set(const Data& data);

    /// One for each clip of the other controller, in its order.
    const std::vector<Override>& GetOverrides() const { return overrides; }

private:
    std::vector<Override> overrides;
};
