// AIAction.h: one thing that a brain can do. A text tells which actions a brain has, by their tokens:
//
//     const AIActionRegistration<AIAction_Hit> hit("hit");
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Ref.h"
#include "engine/Reflect.h"

class AIBrain;
class HitInfo;
class SMk_Waypoint;
class TimelineEvent;
class Transform;
enum class AIStatus;
struct ActionCallbacks;

/// What EvaluateWeight answers. In each group of actions the highest weight above 0 wins.
struct ActionWeights {
    static constexpr int FORCE_REMOVE = -99999;
    static constexpr int DEBUG_OFF = -999;
    static constexpr int NEVER = -1;
    static constexpr int INACTIVE = 0;
    static constexpr int BACKGROUND = 999; ///< runs beside all groups
    static constexpr int BASE = 1000;
    static constexpr int INTRO = 1450; ///< while nothing weighs more, what weighs less stands still
    static constexpr int PATROL = 1600;
    static constexpr int PATROLPAUSE = 1601;
    static constexpr int PATROLLEAP = 1602;
    static constexpr int CHARGE = 1603;
    static constexpr int FLIGHT = 1650;
    static constexpr int FLIGHTWEB = 1651;
    static constexpr int FIRE = 1660;
    static constexpr int IDLE = 1661;
    static constexpr int RELOAD = 1662;
    static constexpr int SWITCH_WEAPON = 1663;
    static constexpr int USE_GADGET = 1664;
    static constexpr int SEEKCOVER = 1700;
    static constexpr int INCOVER = 1701;
    static constexpr int STATICFIRE = 1800;
    static constexpr int PASSENGERPAUSE = 1900;
    static constexpr int IMPENDINGDEATH = 2000;
    static constexpr int DEATH = 2001;
    static constexpr int DEATH_FLEE = 2002;
    static constexpr int FORCE_ACTIVE = 99999;            ///< what weighs less stands still
    static constexpr int FORCE_ACTIVE_NO_OTHERS = 999999; ///< the same, and the background ends
};

/// Which calls an action gets in this frame. The brain sets it anew in each; an action may change it for the calls that follow.
struct ActionUpdateState {
    static constexpr int Update = 1;       ///< always
    static constexpr int AwakeUpdate = 2;  ///< its weight is above 0
    static constexpr int ActiveUpdate = 4; ///< it has won its group
    static constexpr int DebugForceOff = 1024;
};

/// Belongs to its brain alone. Others ask that one for it anew each time; actions of one brain may keep pointers to each other.
/// A class needs REFLECTED_OBJECT and a registration, and overrides what it needs. Texts set its public fields by name.
class AIAction : public std::enable_shared_from_this<AIAction>
{
    REFLECTED(AIAction)

public:
    virtual ~AIAction() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    /// Null if no action has that token.
    static std::shared_ptr<AIAction> Create(std::string_view token);
    /// Null, too.
    static const reflect::Type* FindType(std::string_view token);
    static std::vector<std::string> ListTokens();
    /// That of its registration, or "unset".
    virtual std::string_view ActionTokenName();

    /// Throws std::logic_error if it has none any more.
    AIBrain& OwnerBrain() const { return *ownerBrain; }
    /// Not once that has got others. An action that has called scripts asks before it goes on.
    bool HasBrain() const { return ownerBrain != nullptr; }
    /// As of the last evaluation.
    int ActionWeight() const { return actionWeight; }
    /// Rich text for developers, and its first line alone.
    virtual std::string ActionStatus();
    std::string CollapsedStatus();
    virtual std::string ActionName() { return std::string(GetType().name); }

    TRANSIENT bool dbgForceOff = false; ///< a developer has switched it off

    // ---- Its life, in this order

    /// Once its fields are set.
    virtual void InitialiseAction() {}
    /// Once all actions of the brain are initialised.
    virtual void LateInit() {}
    virtual void PostWeaponAdd() {}
    virtual void PostCharacterSetup() {}
    /// Its animator has another controller, which knows nothing of what was set before.
    virtual void PostAnimSetup() {}
    virtual void OnSpawned() {}
    /// The brain gets other actions, or ends.
    virtual void OnRemove() {}
    /// The brain's object leaves its pool, or returns to it.
    virtual void OnPoolObjectStart() {}
    virtual void OnPoolObjectDestroy() {}

    // ---- Each frame

    virtual int EvaluateWeight() { return ActionWeights::INACTIVE; }
    virtual int GetActionGroup() { return 0; }
    /// It wins its group, or no longer does. A background action is activated in every frame.
    virtual void ActivateAction() {}
    virtual void DeactivateAction() {}
    /// Always; while its weight is above 0; and while it wins its group. See ActionWeights for what stops them.
    virtual void BrainUpdate() {}
    virtual void BrainAwakeUpdate() {}
    virtual void BrainActiveUpdate() {}
    /// As BrainUpdate and its like, but once figures are in their poses.
    virtual void BrainLateUpdate() {}
    virtual void BrainAwakeLateUpdate() {}
    virtual void BrainActiveLateUpdate() {}

    // ---- What happens to the brain

    /// It has died: what still runs for it ends here, such as a fuse. Afterwards its clips tell it nothing more, but actions still have
    /// their frames.
    virtual void OnDeath() {}
    /// One action that refuses a hit refuses it for all.
    virtual bool CanActionProcessHit(HitInfo& /*hit*/) { return true; }
    /// Whether the hit is dealt with, so that the actions behind this one don't hear of it.
    virtual bool ActionProcessHit(HitInfo& /*hit*/) { return false; }
    virtual void ChangeOfBrainStatus(AIStatus /*status*/, bool /*initialisation*/) {}
    virtual void ReceiveBeaconMessage(std::string_view /*message*/) {}
    virtual void ReceiveAnimationStateMessage(std::string_view /*message*/, bool /*entered*/) {}
    virtual void ReceiveCrossActionMessage(std::string_view /*message*/, AIAction& /*source*/) {}
    virtual void OnAnimEvent_AIBrainHandler(std::string_view /*event*/) {}
    virtual void OnAnimEvent_MessageRelay(std::string_view /*message*/) {}
    virtual void HandleTimelineMessage(std::string_view /*range*/, const TimelineEvent& /*event*/) {}
    /// The id tells what the data are.
    virtual void UserEvent(std::string_view /*id*/, void* /*data*/) {}
    virtual void HandleLocationReached() {}
    /// The next waypoint is null at the end of the path.
    virtual void HandlePathArriveAt(SMk_Waypoint& /*waypoint*/, SMk_Waypoint* /*next*/) {}

    // ---- What others ask

    /// Null if it attacks nothing. With forceGet it looks for a target first.
    virtual Transform* GetTargetTrans(bool /*forceGet*/) { return nullptr; }
    /// The animator controller that its figure needs, or nothing.
    virtual std::string GetOverrideAnim() { return {}; }
    /// A waypoint's script addresses it. The message is sent when the action is complete.
    virtual void ProcessActionString(std::string_view action, std::string returnMessage);
    /// Level scripts run it by name. The first of a name stays.
    void AddAccessorAction(std::string name, Callback<std::string(std::string_view argument)> action);
    /// Nothing if there is none of that name.
    std::string RunAction(std::string_view name, std::string_view argument);
    void RegisterNodeScriptCallback(Callback<void(std::string_view message)> callback, std::string message);
    void SetNodeScriptCompleteMessage(std::string message) { nodescriptMsg = std::move(message); }
    void SendNodeScriptCompleteMessage();

protected:
    /// For EvaluateWeight: `return Evaluation(ActionWeights::BASE, "PATROLLING");` The status shows the reason, a literal.
    int Evaluation(int weight, std::string_view reason)
    {
        evaluateWeightReason = reason;
        return weight;
    }
    /// For an action that has done its work: it leaves the brain before the next frame.
    int EvaluationForceRemove()
    {
        removeMeFromBrain = true;
        return ActionWeights::FORCE_REMOVE;
    }

    TRANSIENT int updateStates = ActionUpdateState::Update; ///< see ActionUpdateState
    TRANSIENT bool removeMeFromBrain = false;               ///< before the next frame

private:
    friend class AIBrain;

    virtual const reflect::Type& GetActualType() const { return reflectedType; }
    void Evaluate();
    /// Calls one of these for each bit that is set.
    template<void (AIAction::*always)(), void (AIAction::*awake)(), void (AIAction::*active)()>
    void Update()
    {
        if (updateStates & ActionUpdateState::DebugForceOff)
            return;
        if (updateStates & ActionUpdateState::Update)
            (this->*always)();
        if ((updateStates & ActionUpdateState::AwakeUpdate) && ownerBrain) // It may have given the brain others.
            (this->*awake)();
        if ((updateStates & ActionUpdateState::ActiveUpdate) && ownerBrain)
            (this->*active)();
    }
    /// Callbacks may lead back to the action itself, which they would keep for ever.
    void DropCallbacks();

    TRANSIENT Ref<AIBrain> ownerBrain;
    TRANSIENT int actionWeight = ActionWeights::NEVER;
    TRANSIENT std::string_view evaluateWeightReason = "UNKNOWN";
    TRANSIENT std::string nodescriptMsg;
    TRANSIENT std::shared_ptr<ActionCallbacks> callbacks; ///< null until there are some
};

/// A class of actions and the token by which texts name it.
class AIActionType
{
public:
    /// Throws std::logic_error, which ends the program as it starts, if another class has the token.
    AIActionType(std::string_view token, const reflect::Type& type);
};

template<class T>
class AIActionRegistration : AIActionType
{
public:
    explicit AIActionRegistration(std::string_view token) : AIActionType(token, *reflect::TypeOf<T>()) {}
};
