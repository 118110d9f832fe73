// StatePlayer.h: plays the states of one layer, without knowing what they move.
#pragma once

#include "engine/animation/AnimatorController.h"

/// What the layers of an animator have in common during a step.
struct AnimatorStep {
    /// Something that state behaviours are told once all layers have moved on.
    struct Call {
        enum class Kind { Entered, Lasts, Left, MachineLeft };
        Kind kind;
        int layer;
        const AnimatorState* state;
        const AnimatorMachine* machine; ///< the one that was left
        AnimatorStateInfo info;
    };
    struct Event {
        Ref<AnimationClip> clip;
        std::size_t index; ///< among those of the clip
    };

    const AnimatorStates& states;
    const AnimatorTargets& targets;
    std::vector<float>& parameters;
    float speed; ///< of the animator, which the length of a step contains already
    std::vector<Call>& calls;
    std::vector<Event>& events;
    std::vector<int>& usedTriggers;
};

class StatePlayer
{
public:
    struct PlayingClip {
        int clip; ///< among those of the controller
        float weight;
    };
    /// A state that plays. Where there are several, each fades into the one after it.
    struct Visit {
        const AnimatorState* state;
        double time; ///< in runs since it was entered
        float fadeDuration = 0;
        float fade = 1;    ///< how much it hides those before it
        bool isNew = true; ///< the events at its beginning are still to come
        bool isLooping = false;
        float length = 1; ///< of its clips, in seconds
        double place = 0; ///< of the clips: the time with the offset
        std::vector<PlayingClip> clips = {};
    };

    StatePlayer(const AnimatorLayer& layer, int number) : weight(number == 0 ? 1 : layer.weight), layer(&layer), number(number) {}

    float weight;

    /// A frame. Long ones are cut where a state begins or ends, so that they have the same results as many short ones.
    void Advance(float seconds, AnimatorStep& step);
    /// From that time on, in runs. The way there takes some seconds, or none.
    void Play(const AnimatorState& state, double time, float fadeDuration, AnimatorStep& step);
    /// Of the state that plays.
    void SetTime(double time, AnimatorStep& step);

    const std::vector<Visit>& GetVisits() const { return visits; }
    /// How much of the layer's pose a visit makes up.
    float GetWeight(std::size_t visit) const;
    static AnimatorStateInfo GetInfo(const Visit& visit, const std::vector<float>& parameters, float animatorSpeed);
    const AnimatorLayer& GetLayer() const { return *layer; }
    /// During the last Advance, as seen from where the figure was before.
    const AnimationClip::Pose& GetMotion() const { return motion; }

private:
    struct Exit {
        const AnimatorTransition* transition = nullptr;
        double time = 0;
        double seconds = 0; ///< until then
    };
    using Call = AnimatorStep::Call;

    void Start(AnimatorStep& step);
    /// The next that can be taken within the seconds. While the newest state fades in, only those that interrupt count.
    Exit FindExit(double seconds, const AnimatorStep& step) const;
    void Consider(const std::vector<AnimatorTransition>& transitions, bool isFromAny, const AnimatorStep& step, Exit& next) const;
    /// Until the newest state hides all others.
    double GetSecondsToFade() const;
    static bool Holds(const AnimatorTransition& transition, const AnimatorStep& step);
    void Take(const AnimatorTransition& transition, AnimatorStep& step);
    static void UseUp(const AnimatorTransition& transition, AnimatorStep& step);
    static const AnimatorState* FindTarget(const AnimatorTransition& transition, const AnimatorMachine& from, int depth,
                                           AnimatorStep& step);
    static const AnimatorState* Enter(const AnimatorMachine& machine, int depth, AnimatorStep& step);
    void Begin(const AnimatorState& state, double time, float fadeDuration, AnimatorStep& step);
    /// The oldest of the states that fade into each other.
    void Leave(std::size_t count, AnimatorStep& step);
    /// Within a fade, not beyond its end. Given is the time at which the newest state is then, if that is known exactly.
    void Move(double seconds, AnimatorStep& step, std::optional<double> arrival = {});
    void MoveClips(double seconds, AnimatorStep& step, std::optional<double> arrival);
    static void SendEvents(const Visit& visit, double from, double to, AnimatorStep& step);
    void ChooseClips(Visit& visit, const AnimatorStep& step);
    void Blend(const AnimatorMotion& of, float share, Visit& visit, const AnimatorStep& step);
    static double GetOffset(const AnimatorState& state, const std::vector<float>& parameters);
    /// In runs a second.
    static double GetRate(const Visit& visit, const AnimatorStep& step);
    void Tell(Call::Kind kind, const Visit& visit, AnimatorStep& step) const;

    const AnimatorLayer* layer;
    int number;
    std::vector<Visit> visits;
    std::vector<float> blendShares;     ///< while the clips of a visit are chosen
    std::vector<PlayingClip> idleClips; ///< the memory of a visit that is over
    AnimationClip::Pose motion;
};
