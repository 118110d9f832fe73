// Animator.h: moves a figure by the clips of a controller.
#pragma once

#include <functional>

#include "engine/animation/AnimatedPose.h"
#include "engine/animation/HumanBones.h"

/// It stands on the figure's object and moves what is below. Its states are chosen in the step "Animation" of the frame: then state
/// behaviours are told, the bones are put in place, the figure moves, events are sent, and WhenPosed follows for corrections.
///
/// Parameters, states and tags go by the HashOf their names. While the component is disabled everything stays as it is; deactivating the
/// object puts the animator back to its beginning.
class Animator final : public Component
{
    REFLECTED_OBJECT(Animator)

public:
    /// The number of a name: the same in every run, and 0 for an empty one.
    static constexpr std::int32_t HashOf(std::string_view name) { return AnimatorStates::HashOf(name); }

    float speed = 1;           ///< 0 or more
    bool usesRealTime = false; ///< goes on while the game's time stands still
    bool logsWarnings = true;  ///< of parameters that the controller lacks and events that nobody takes
    HumanBones bones;          ///< for corrections

    CALLABLE AnimatorController* GetController() const { return controller; }
    /// Also while it plays: everything begins anew, but the bones stay as they are until the next step. Null for none.
    CALLABLE void SetController(AnimatorController* newController);

    // ---- Parameters. What the controller lacks reads as 0.

    float GetNumber(std::int32_t parameter) const;
    void SetNumber(std::int32_t parameter, float value);
    bool GetFlag(std::int32_t parameter) const { return GetNumber(parameter) != 0; }
    /// A trigger is set until a transition uses it.
    void SetFlag(std::int32_t parameter, bool isSet = true) { SetNumber(parameter, isSet ? 1.f : 0.f); }
    std::vector<std::int32_t> GetParameters() const;

    // ---- Layers, the lowest is 0

    int GetLayerCount() const { return static_cast<int>(Get().layers.size()); }
    float GetLayerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight); ///< from 0 to 1
    /// The state that plays, or the one that is being left.
    AnimatorStateInfo GetCurrentState(int layer) const;
    /// The one that the layer is on its way to; all zero if there is none.
    AnimatorStateInfo GetNextState(int layer) const;

    /// Goes to a state, given by its name or whole path, at once or within some seconds. The time is in runs. Without a layer, the first
    /// that has the state is meant. State 0 stands for the one that plays, which then only changes its time.
    void Play(std::int32_t state, int layer = anyLayer, float normalizedTime = 0, float fadeDuration = 0);
    static constexpr int anyLayer = -1;

    /// A step of that many seconds now, beside those of the frames.
    void Advance(float seconds);

    // ---- For Component::WhenRootMoves and StateBehaviour::WhenRootMoves

    /// How the clips moved the figure in this step, in the world.
    Vector3 GetDeltaPosition() const { return deltaPosition; }
    /// And turned it, as seen from itself: its rotation times this one is the new one.
    Quaternion GetDeltaRotation() const { return deltaRotation; }

    void WhenEnabled() override;
    void WhenDisabled() override;

    /// The step "Animation" of the frame.
    static void UpdateAll();

private:
    /// What it has while it plays a controller.
    struct Running {
        std::shared_ptr<const AnimatorStates> states; ///< null for none
        std::shared_ptr<const AnimatorTargets> targets;
        std::vector<float> parameters;
        std::vector<StatePlayer> layers;
        /// By the numbers of the states and machines.
        std::vector<std::vector<std::shared_ptr<StateBehaviour>>> stateBehaviours;
        std::vector<std::vector<std::shared_ptr<StateBehaviour>>> machineBehaviours;
        std::vector<AnimatorStep::Call> calls; ///< still to be made
        std::vector<int> usedTriggers;         ///< in the last step
        bool isBound = false;
        bool isChanged = true; ///< since the last step, which then counts even without time
    };

    /// Whether a step that called somebody may go on: the animator may have been destroyed, or begun anew.
    using GoesOn = std::function<bool()>;

    /// Takes up the controller if that has not been done yet.
    Running& Get() const;
    static void Begin(Running& begun);
    void Reset();
    /// Lasts until its object is deactivated, of which a disabled component isn't told, and then resets it.
    Task<> Hold();
    const StatePlayer* FindLayer(int layer) const;
    AnimatorStep MakeStep(std::vector<AnimatorStep::Event>& events) const;
    template<class... Arguments>
    void WarnOf(fmt::format_string<Arguments&...> problem, Arguments&&... arguments) const;

    void ChooseStates(float seconds, std::vector<AnimatorStep::Event>& events);
    template<class Visitor>
    void VisitBehaviours(const AnimatorState& state, Visitor visitor) const;
    void TellBehaviours(const GoesOn& goesOn);
    void MoveRoot(const GoesOn& goesOn);
    void Send(const AnimationEvent& event) const;
    void CorrectPose(const GoesOn& goesOn);
    /// Whether any of those beside it takes the call.
    template<class... Parameters, class... Arguments>
    bool CallComponents(ComponentCall call, const GoesOn& goesOn, void (Component::*function)(Parameters...), Arguments... arguments);

    STORED Ref<AnimatorController> controller;
    mutable Running running;
    AnimatedPose pose;
    Vector3 deltaPosition;
    Quaternion deltaRotation;
    std::uint32_t beginnings = 0; ///< how often everything began anew, by which a step knows that it must end
    bool isStepping = false;
    bool isListed = false;
    bool isHeld = false; ///< disabled, but on an active object
    TaskHandle holding;
};
