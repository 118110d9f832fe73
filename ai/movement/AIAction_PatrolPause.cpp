/*
 * Holds a figure at a waypoint for as long as the waypoint's type, its script or a timer wants.
 * AIAction_Patrol hands over each arrival; the switch there decides what happens and fills
 * activeWaypoint, activeTriggerMessage and pauseTimer. EvaluateWeight then runs every hold: it
 * counts the timer down, or watches the script's condition and tells the script when the figure
 * goes on. Where the figure first has to come to rest, a callback from the move action starts the
 * next step. While the pause is active, the figure's facing, stance and view pitch follow the
 * waypoint.
 */
#include "ai/movement/AIAction_PatrolPause.h"

#include "ai/body/AIAction_Interact.h"
#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"

namespace
{

namespace Names = AnimationConstants;
using Flags = SMk_Waypoint::WPBehaviourFlags;
using Type = SMk_Waypoint::SMk_WayPointType;

const AIActionRegistration<AIAction_PatrolPause> patrolPause("enemypatrolpause");

// Used where a pause is asked for but the timer has nothing left.
constexpr float shortestPause = 2; // In seconds.

} // namespace

void AIAction_PatrolPause::LateInit()
{
    AIBrain& brain = OwnerBrain();
    actionAimAndFire = brain.FindAction<AIAction_AimAndFire>();
    actionMoveTo = brain.FindAction<AIAction_MoveTo>();
    actionSeekCover = brain.FindAction<AIAction_SeekCover>();
}

// ---- It arrives

Messager* AIAction_PatrolPause::GetScript(const SMk_Waypoint& waypoint)
{
    const MarkUp* marker = waypoint.MarkUpVal();
    return marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr;
}

// Which value of the script's condition holds the figure is set by pauseConditionMet, so the same
// script can hold on true or on false.
bool AIAction_PatrolPause::IsHeldBy(const Messager& script) const
{
    return script.messagerConditionMet == pauseConditionMet;
}

// Keeps the script even when it returns false. A script that doesn't hold the figure thus still
// passes through EvaluateScript and gets its message, and a caller can tell it from a missing one.
bool AIAction_PatrolPause::TakeScript(const SMk_Waypoint& waypoint)
{
    activeTriggerMessage = GetScript(waypoint);
    return activeTriggerMessage && IsHeldBy(*activeTriggerMessage);
}

// Notes where the figure pauses, but doesn't start the countdown; that is up to updatePauseTimer.
// A timer that still has 0.5 s keeps them, one at 0 or below gets 2 s.
void AIAction_PatrolPause::Pause(SMk_Waypoint& waypoint)
{
    activeWaypoint = std::static_pointer_cast<SMk_Waypoint>(waypoint.shared_from_this());
    if (pauseTimer <= 0)
        pauseTimer = shortestPause;
}

void AIAction_PatrolPause::HandleLocationReached(SMk_Waypoint& waypoint, SMk_Waypoint* next)
{
    AIBrain& brain = OwnerBrain();
    Animator* animator = brain.OwnerAnim();
    // Types that don't pause leave it null, and BrainActiveUpdate then has nothing to do.
    activeWaypoint = nullptr;
    UpdateWayPointFacing(waypoint);
    switch (waypoint.navigateType) {
    case Type::Action:
        if (animator) {
            animator->SetFlag(Names::animTR_Action);
            animator->SetFlag(Names::animVAR_LoopAction);
        }
        if (TakeScript(waypoint))
            Pause(waypoint);
        brain.SendCrossActionMessage("Action", *this);
        break;
    case Type::PauseForever:
        Pause(waypoint);
        updatePauseTimer = true;
        // Taking a frame's time from the largest float doesn't change it, so this countdown never
        // ends by itself. ForcePathContinue can still set it to 0.
        pauseTimer = std::numeric_limits<float>::max();
        break;
    case Type::Interact:
        // Without a script that holds it, the figure doesn't stop for the interaction.
        if (!TakeScript(waypoint))
            break;
        Pause(waypoint);
        if (animator)
            animator->SetFlag(Names::animTR_BreachContinue, false);
        if (actionMoveTo) {
            const auto callback = Bind<&AIAction_PatrolPause::BlendToPositionComplete_Interact>(this);
            // Taken back first, so that arriving twice before the figure has stopped doesn't leave
            // the callback in the list twice.
            actionMoveTo->DeRegisterAtTargetAction(callback);
            actionMoveTo->RegisterAtTargetAction(callback);
        }
        break;
    case Type::Teleport:
        // Only the turn about the vertical axis is taken over, so the figure stays upright.
        // Without another waypoint to go to it stays where it is.
        if (next && next != &waypoint) {
            brain.GetTransform().SetPosition(next->markUpPos);
            brain.GetTransform().SetRotation(Quaternion::Euler(0, next->markupYRot, 0));
        }
        break;
    case Type::Remove:
        brain.HandleTriggeredRemoval();
        // The figure gives up its brain here, so nothing after this uses it.
        brain.RemoveBrainAndRagdoll();
        break;
    case Type::PauseTimed: {
        // With 3 and 5 it is a random time between the two; with 3 and 0 it is 3 s. It has to be
        // set before Pause, which replaces only a timer of 0 or less.
        pauseTimer = waypoint.value2 > 0 ? Rand::RandomFloat(waypoint.value1, waypoint.value2) : waypoint.value1;
        Pause(waypoint);
        updatePauseTimer = !actionMoveTo; // Otherwise once it stands there.
        if (actionMoveTo) {
            const auto callback = Bind<&AIAction_PatrolPause::BlendToPositionComplete_Idle>(this);
            actionMoveTo->DeRegisterAtTargetAction(callback);
            actionMoveTo->RegisterAtTargetAction(callback);
        }
        break;
    }
    case Type::FireThenMove:
        if (TakeScript(waypoint))
            Pause(waypoint);
        else if (!activeTriggerMessage) {
            // There is no script at all here, so the timer holds the figure instead. A script that
            // is there but doesn't hold it gets no pause, and EvaluateScript lets the figure go.
            updatePauseTimer = true;
            Pause(waypoint);
        }
        break;
    case Type::PauseForced:
        updatePauseTimer = true;
        Pause(waypoint);
        break;
    case Type::PauseOption:
        // Prepares the waypoint and the timer but leaves updatePauseTimer alone; SetPauseActive is
        // what sets it.
        Pause(waypoint);
        break;
    case Type::MeleeAttack:
        if (animator)
            animator->SetFlag(Names::animTR_Attack);
        // After the blow it waits for a script like PauseConditional.
        [[fallthrough]];
    case Type::PauseConditional:
        if (TakeScript(waypoint))
            Pause(waypoint);
        break;
    default:
        break;
    }
}

void AIAction_PatrolPause::BlendToPositionComplete_Interact()
{
    // The callback is in the list only if there is a move action, so the pointer needs no test
    // here.
    actionMoveTo->DeRegisterAtTargetAction(Bind<&AIAction_PatrolPause::BlendToPositionComplete_Interact>(this));
    if (!HasBrain() || !activeWaypoint || actionMoveTo->GetSMkTarget() != activeWaypoint)
        return; // It has gone elsewhere meanwhile.
    if (auto* interact = dynamic_cast<AIAction_Interact*>(OwnerBrain().FindAIAction("interact")))
        interact->smkInteract = activeWaypoint->smkWaypointInteract;
    // Sent last, so that a script that answers at once finds the interaction already set.
    SendPathNodeMessage("READY@");
}

// The countdown begins only now, so the time it takes to come to rest isn't taken from the pause.
void AIAction_PatrolPause::BlendToPositionComplete_Idle()
{
    actionMoveTo->DeRegisterAtTargetAction(Bind<&AIAction_PatrolPause::BlendToPositionComplete_Idle>(this));
    updatePauseTimer = true;
}

// ---- It goes on

bool AIAction_PatrolPause::WaitingForCondition() const
{
    return activeTriggerMessage && !activeTriggerMessage->messagerConditionMet;
}

void AIAction_PatrolPause::SetPauseActive()
{
    if (pauseTimer <= 0)
        pauseTimer = shortestPause;
    updatePauseTimer = true;
}

// Gives the script's condition the value that doesn't hold, or empties the timer. False means that
// there was nothing to release.
bool AIAction_PatrolPause::ForcePathContinue()
{
    if (activeTriggerMessage) {
        if (!IsHeldBy(*activeTriggerMessage))
            return false;
        activeTriggerMessage->messagerConditionMet = !pauseConditionMet;
        return true;
    }
    if (pauseTimer <= 0)
        return false;
    // EvaluateWeight still accepts 0, so the pause lasts one more evaluation before the timer
    // falls below it.
    pauseTimer = 0;
    return true;
}

void AIAction_PatrolPause::SendPathNodeMessage(std::string_view message) const
{
    if (Messager* script = activeWaypoint ? GetScript(*activeWaypoint) : nullptr)
        script->MessageSend(message);
}

// ---- Its frame

bool AIAction_PatrolPause::IsWeaponEmpty() const
{
    const WeaponController* weapon = OwnerBrain().GetWeapon();
    // A weapon with a capacity of 0 has no clip to fill, so its lack of ammunition isn't a reason
    // to wait.
    return weapon && weapon->currentClipAmmo <= 0 && weapon->ACLoadInfo().capacity > 0;
}

// The order ranks the reasons: reloading goes before a script, and a script before cover. Cover
// goes before the timer, which stands still meanwhile.
int AIAction_PatrolPause::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    if (pauseOnReload && IsWeaponEmpty())
        return Evaluation(ActionWeights::PATROLPAUSE, "RELOADS");
    if (activeTriggerMessage)
        return EvaluateScript();
    if (actionSeekCover && actionSeekCover->HasCover())
        return Evaluation(ActionWeights::INACTIVE, "SEEKS COVER");
    if (waitForActionEnd) {
        brain.KillPathSpeed();
        // Without a value to read, the default of -1 counts as the end of the action.
        if (brain.GetAnimFloat(Names::animActionType, -1) != -1)
            return Evaluation(ActionWeights::PATROLPAUSE, "BUSY");
        // The exchange makes sure that the figure is put on the marker only once, when the action
        // has ended.
        if (const auto waypoint = std::exchange(activeWaypoint, nullptr)) {
            brain.GetTransform().SetPosition(waypoint->markUpPos);
            brain.GetTransform().SetRotation(Quaternion::Euler(0, waypoint->markupYRot, 0));
        }
        pauseTimer = 0;
        waitForActionEnd = false;
        return Evaluation(ActionWeights::INACTIVE, "WAS BUSY");
    }
    // The frame that crosses 0 still pauses: with 0.02 s left and frames of 0.016 s, the timer
    // goes to 0.004, then to -0.012, and only the evaluation after that lets go.
    if (updatePauseTimer && pauseTimer >= 0) {
        pauseTimer -= Time::delta;
        return Evaluation(ActionWeights::PATROLPAUSE, "PAUSES");
    }
    // Gives the figure its full movement back as soon as nothing holds it.
    brain.SetAnimMovementScale(1);
    return Evaluation(ActionWeights::INACTIVE, "NOTHING HOLDS IT");
}

// Letting go takes two evaluations if the timer is above 0: the first makes it negative, the
// second clears the script and sends the message. Both still count as a pause.
int AIAction_PatrolPause::EvaluateScript()
{
    if (IsHeldBy(*activeTriggerMessage))
        return Evaluation(ActionWeights::PATROLPAUSE, "WAITS FOR THE LEVEL");
    if (pauseTimer > 0)
        pauseTimer = -Time::delta; // It goes on in the next frame.
    else {
        pauseTimer = 0;
        Messager& script = *activeTriggerMessage;
        // Cleared before the message goes out, because what the script sets off may bring the
        // figure a new script, which clearing it afterwards would lose.
        activeTriggerMessage = nullptr;
        script.MessageSend("PATHGO");
    }
    return Evaluation(ActionWeights::PATROLPAUSE, "THE LEVEL LETS IT GO ON");
}

void AIAction_PatrolPause::BrainActiveUpdate()
{
    if (!activeWaypoint)
        return;
    SMk_Waypoint& waypoint = *activeWaypoint;
    UpdateWayPointFacing(waypoint);
    // Changes the waypoint itself: a 0 removes Stand, a 1 removes Crouch. As the two are no longer
    // set together, there is no second draw.
    if (waypoint.IsFlagSet(Flags::Crouch | Flags::Stand)) // Drawn once, for all who come here.
        waypoint.behaviourFlags &= ~(Rand::RandomInt(2) == 0 ? Flags::Stand : Flags::Crouch);
    const bool stands = waypoint.IsFlagSet(Flags::Stand) || !waypoint.Crouch();
    if (Animator* animator = OwnerBrain().OwnerAnim()) {
        const float current = animator->GetNumber(Names::animVAR_Standing);
        animator->SetNumber(Names::animVAR_Standing, Zub::Math::Interp(current, stands ? 1.f : 0.f, 0.1f, 60 * Time::delta));
    }
    // With AutomatePitch the angle comes from the figure's position relative to the waypoint,
    // which AIAction_Patrol works out.
    if (waypoint.IsFlagSet(Flags::PitchFacing) && !waypoint.IsFlagSet(Flags::AutomatePitch))
        UpdatePitchFacing();
}

// Turns the waypoint, not the figure. The target that it aims at comes first; the player is looked
// up only if there is none and the fallback is wanted.
void AIAction_PatrolPause::UpdateWayPointFacing(SMk_Waypoint& waypoint)
{
    if (!waypoint.AnyFlagSet(Flags::FaceTargetDir))
        return;
    const Transform* target = actionAimAndFire ? actionAimAndFire->GetTargetTrans(true) : nullptr;
    if (ScenarioManager* scenario = !target && usePlayerTargetFallback ? ScenarioManager::Instance() : nullptr) {
        const std::shared_ptr<SMk_Player> spawn = scenario->FirstPlayerSpawn();
        const AIBrain* player = spawn ? spawn->GetBrain() : nullptr;
        target = player ? &player->GetTransform() : nullptr;
    }
    if (target)
        waypoint.FaceTowardsTargetPosition(target->GetPosition());
}

void AIAction_PatrolPause::UpdatePitchFacing()
{
    const MarkUp* marker = activeWaypoint->MarkUpVal();
    if (!marker)
        return;
    const Transform& place = marker->GetTransform();
    const float pitch = DeltaAngle(0, place.GetRotation().GetEuler().x);
    const float reach = activeWaypoint->radius2;
    // Guards the division. Without a reach, only the smoothing below brings the view to the
    // marker's pitch.
    if (reach > 0) {
        const float distance = Zub::Math::MagnitudeXZ(place.GetPosition() - OwnerBrain().GetTransform().GetPosition());
        // With a pitch of -10 degrees, a reach of 5 m and 1 m to go, this starts from -8, and the
        // smoothing below then takes it on towards -10.
        pitchFacing = pitch * (1 - std::min(distance / reach, 1.f));
    }
    pitchFacing = Zub::Math::Interp(pitchFacing, pitch, 0.1f, 60 * Time::delta);
    if (OwnerBrain().FindAIAction("playermovement"))
        CameraManager::Instance()->pitchCentre = pitchFacing;
}

std::string AIAction_PatrolPause::ActionStatus()
{
    // For a PauseForever waypoint the time shown is the largest float, hence a very long number.
    return fmt::format(
        "{}\nPauses for {:.1f} s{}\nScript {}\nAt {}", AIAction::ActionStatus(), pauseTimer, updatePauseTimer ? "" : ", not yet running",
        activeTriggerMessage ? fmt::format("{}: {}", activeTriggerMessage->GetName(), activeTriggerMessage->messagerConditionMet) : "NONE",
        activeWaypoint ? activeWaypoint->markupID : "NONE");
}

#include "ai/movement/AIAction_PatrolPause.described.h"
