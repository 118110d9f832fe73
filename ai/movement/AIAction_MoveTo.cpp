/*
 * Brings a figure to a marker, stops it there and tells others that it has arrived.
 * SetNewSMkTarget takes the target, and SetOff asks the path brain for a way. From then on
 * BrainUpdate runs one stage a frame: it waits for the way, approaches, or brakes, until BeginIdle
 * reports the arrival. moveToStatus and setOffState say which stage is due, and smkTarget,
 * currentTarget and vTargetPosition describe the same goal and change together in SetNewSMkTarget.
 * Listeners may set a new target from within a callback, so the code checks for that after calling
 * them.
 */
#include "ai/movement/AIAction_MoveTo.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_MoveAnim.h"
#include "ai/movement/AIAction_StrafeMove.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ScalarMath.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/WayPointPath.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_MoveTo> moveTo("moveto");

constexpr float usualRadius = 1.2f; ///< of a waypoint that doesn't say so, in metres
constexpr float aStep = 0.5f;       ///< whoever is that near needs no path any more, in metres

/// Whoever is nearer is at the target, in metres. Null is for one without a record.
float GetRadius(const SMk_Base* target)
{
    if (target && target->radius > 0)
        return target->radius;
    constexpr float strict = 0.7f, vague = 2; // The author asks for the second by a radius below -1.
    // The cast of null gives null, so a missing record gets usualRadius and its radius isn't read.
    // A cover with radius 0 gets 0.7, one with -2 gets 2, and a waypoint with 0 gets 1.2.
    return !dynamic_cast<const SMk_Cover*>(target) ? usualRadius : target->radius < -1 ? vague : strict;
}

bool IsAlert(const AIBrain& brain)
{
    const AIBrainStatus* status = brain.BrainStatus();
    return status && status->IsAlert();
}

} // namespace

// ---- Its life

void AIAction_MoveTo::InitialiseAction()
{
    moveToStatus = MoveToStatus::Stationary;
}

void AIAction_MoveTo::LateInit()
{
    AIBrain& brain = OwnerBrain();
    moveToStatus = MoveToStatus::Stationary;
    atTarget = false;
    moveAnim = brain.FindAction<AIAction_MoveAnim>();
    pathBrain = brain.PathBrain();
    strafeMove = brain.FindAction<AIAction_StrafeMove>();
    // Tells it to leave the animator's blend alone, as UpdateStrafeMovement2D writes that.
    if (moveAnim)
        moveAnim->strafeMove = strafeMove;
    // Reverses what AIAction_MoveAnim::InitialiseAction has set.
    if (strafeMove && pathBrain) {
        pathBrain->strafeMovement = true;
        pathBrain->useBasicMovement = false;
    }
}

void AIAction_MoveTo::PostCharacterSetup()
{
    pathBrain = OwnerBrain().PathBrain();
    if (!pathBrain)
        return;
    pathBrain->InitialisePathHandling(turnSpeedFar, turnSpeedClose);
    pathBrain->SetClampHeightProperties(clampToCollision, clampToCollisionTolerance);
}

int AIAction_MoveTo::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    // BrainUpdate stops at the same conditions, so a figure forced to fire is neither weighed nor
    // moved here.
    if (!moveToActive || currentTargetType == MoveToTargetType::ForceFire)
        return Evaluation(ActionWeights::INACTIVE, "OFF");
    if (brain.IsDead()) {
        brain.KillPathSpeed();
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    }
    Animator* animator = brain.OwnerAnim();
    if (animator && animator->GetNumber(Names::animVAR_MotionType) == 1)
        return Evaluation(ActionWeights::INACTIVE, "CLIPS LEAD IT");
    // The wish waits until there is an animator and a moveAnim. It is cleared first, so it is
    // granted once.
    if (immediateRun && animator && moveAnim) {
        immediateRun = false;
        moveAnim->DoRunImmediate();
    }
    return Evaluation(ActionWeights::BACKGROUND, "MOVES");
}

// ---- Where to

void AIAction_MoveTo::SetNewSMkTarget(std::shared_ptr<SMk_Base> target, bool stop, bool blendToPosition, bool blendToFacing,
                                      float facingFar, float facingClose)
{
    // A null target passes both casts as null. It ends up as a Transform without a marker, and the
    // method returns as soon as the old state is cleared.
    const auto* cover = dynamic_cast<const SMk_Cover*>(target.get());
    const auto* waypoint = dynamic_cast<const SMk_Waypoint*>(target.get());
    currentTargetType = cover ? MoveToTargetType::CoverPoint : waypoint ? MoveToTargetType::PatrolNode : MoveToTargetType::Transform;
    willCrouchAtNextTarget = (cover && cover->Crouch()) || (waypoint && waypoint->Crouch());
    // These wishes are taken over even if the target stays the same, so a caller can change them
    // without restarting the movement.
    blendToStopPosition = blendToPosition;
    blendToStopDirection = blendToFacing;
    willStopAtNextTarget = stop;
    MarkUp* marker = target ? target->MarkUpVal() : nullptr;
    constexpr float sameness = 0.1f; // In metres. The marker may stand on something that moves.
    if (target == smkTarget && marker && Distance(vTargetPosition, marker->GetTransform().GetPosition()) < sameness)
        return;

    // The parameter is empty after this, so the code below has to use smkTarget.
    smkTarget = std::move(target);
    currentTarget = marker ? &marker->GetTransform() : nullptr;
    atTarget = false;
    isClose = false;
    isStranded = false;
    hasReported = false;
    reachedFrame = -1;
    if (!currentTarget)
        return;
    // Must precede SetNewTarget, which is given the atTargetPosDist that this sets.
    const float distance = UpdateTargetTransformInfo();
    if (pathBrain) {
        pathBrain->SetNewTarget(*currentTarget, atTargetPosDist, facingFar, facingClose, false);
        pathBrain->repathInterval = 0.2f;
    }
    // Who needn't stand exactly on the place and is already within its radius reacts instead of
    // walking. This asks for the marker's own radius, not the fallback of GetRadius, so one of 0
    // doesn't count as reached. Otherwise a braking figure goes on and a standing one sets off,
    // while a moving one keeps moving towards the new target.
    if (!blendToPosition && distance < smkTarget->radius) {
        BeginReact();
        stoppingTime = std::min(stoppingTime, stoppingTimeThreshold); // Who stands already would never have braked.
        if (stop)
            moveToStatus = MoveToStatus::Stopping; // Which is over in the next frame, when all know that it has arrived.
    } else if (IsComingToRest())
        InterruptStop();
    else if (IsStationary())
        SetOff();
}

float AIAction_MoveTo::UpdateTargetTransformInfo()
{
    // Besides returning the distance over the ground, this refreshes the goal's position and puts
    // atTargetPosDist back to the marker's radius, undoing what UpdateApproach may have shortened.
    vTargetPosition = currentTarget->GetPosition();
    atTargetPosDist = GetRadius(smkTarget.get());
    return Zub::Math::MagnitudeXZ(vTargetPosition - OwnerBrain().GetTransform().GetPosition());
}

void AIAction_MoveTo::UpdateWillStopAtNextTarget()
{
    if (const auto* cover = dynamic_cast<const SMk_Cover*>(smkTarget.get())) {
        // A cover can withdraw the wish to stop but not add one, whereas a waypoint below decides
        // alone. With other targets the caller's wish stands.
        willStopAtNextTarget = willStopAtNextTarget && cover->coverType != SMk_Cover::SMk_CoverType::CoverPath;
        willCrouchAtNextTarget = cover->Crouch();
    } else if (const auto* waypoint = dynamic_cast<const SMk_Waypoint*>(smkTarget.get()))
        willStopAtNextTarget = waypoint->StopAtNode();
}

void AIAction_MoveTo::SetAtTarget(MoveToTargetType type)
{
    atTarget = true;
    currentTargetType = type;
}

void AIAction_MoveTo::ClearAtTarget()
{
    // Forced fire outlasts this call. A new target or another SetAtTarget ends it.
    if (currentTargetType == MoveToTargetType::ForceFire)
        return;
    currentTargetType = MoveToTargetType::None;
    atTarget = false;
}

void AIAction_MoveTo::SetAtTarget_ForceFire(Transform* target)
{
    SetAtTarget(MoveToTargetType::ForceFire);
    // Without a new target it keeps the one it had, and BeginReact turns towards that.
    if (target)
        currentTarget = target;
    BeginReact();
}

void AIAction_MoveTo::HandleLocationReached()
{
    // A message about another target is ignored. UpdateApproach uses the frame to see whether
    // somebody sends it on.
    if (currentTarget && pathBrain && pathBrain->GetTarget() == currentTarget)
        reachedFrame = Time::frameCount;
}

// ---- It sets off

void AIAction_MoveTo::SetOff()
{
    if (!pathBrain || !currentTarget)
        return;
    // UpdateStopping has switched this off, and without it the clips wouldn't carry the figure.
    OwnerBrain().applyAnimatorMovement = true;
    isStranded = false;
    // Strafing needs no set-off clip, so it doesn't wait for the way either.
    if (strafeMove) {
        moveToStatus = MoveToStatus::Moving;
        return;
    }
    // Within half a metre it glides into place instead of walking. CalculateStopPhysics shortens
    // the time at that distance, so BeginStopping agrees.
    if (willStopAtNextTarget && UpdateTargetTransformInfo() < aStep && BeginStopping())
        return;
    setOffState = SetOffState::Requested;
    // Starts the phase in which UpdateRepathing searches more often.
    moveTimer = 0;
    pathBrain->ForcePathRecalc(true);
}

void AIAction_MoveTo::SetOffOncePathIsKnown()
{
    // Called again in each frame until the path brain has an answer. Meanwhile the figure still
    // counts as stationary.
    if (!pathBrain->KnowsWay())
        return;
    setOffState = SetOffState::Complete;
    if (IsStranded()) {
        StandWithoutWay();
        return;
    }
    moveToStatus = MoveToStatus::Moving;
    // Turns towards the first node of the way, which may lie in another direction than the target.
    if (moveAnim)
        moveAnim->SetOff(pathBrain->FirstTargetPathNode().value_or(vTargetPosition), false);
    // Has to follow moveAnim's SetOff, which wrote the distance to the first node under the same
    // name.
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetNumber(Names::animVAR_DistanceToTarget, Distance(OwnerBrain().GetTransform().GetPosition(), vTargetPosition));
}

bool AIAction_MoveTo::IsStranded() const
{
    // A way that ends short of the target is walked first. It counts as stranded when nothing can
    // be followed, or less than half a metre of it is left.
    return pathBrain->KnowsWay() && !pathBrain->HasWay() &&
           (!pathBrain->GetInterpolator().IsValid() || pathBrain->GetRemainingDistance() < aStep);
}

void AIAction_MoveTo::StandWithoutWay()
{
    // One warning for each target: SetNewSMkTarget resets the flag.
    if (!std::exchange(hasReported, true))
        Log::Warning(fmt::format("{}: no way leads to {}.", OwnerBrain().GetName(), smkTarget ? smkTarget->markupID : "its target"));
    // Tells UpdateApproach that this standing still is no arrival, so it sets off again once a way
    // is found.
    isStranded = true;
    setOffState = SetOffState::None;
    moveToStatus = MoveToStatus::Stationary;
    pathBrain->repathInterval = 1; // The ground may change.
    pathBrain->pathSpeed = 0;
    if (moveAnim)
        moveAnim->DoStop();
}

// ---- It stops

bool AIAction_MoveTo::CalculateStopPhysics()
{
    stoppingDistance = UpdateTargetTransformInfo();
    // The time to brake evenly to 0: 2 m at 4 m/s take 1 s. Who stands gets infinity, which the
    // next test shortens if the target is near.
    stoppingTime = speed > 0 ? 2 * stoppingDistance / speed : std::numeric_limits<float>::infinity();
    stopProgress = 0;
    if (stoppingDistance <= aStep)
        stoppingTime = std::min(stoppingTime, stoppingTimeThreshold);
    // False means that it is too early to brake: the figure is slow and would need too long.
    return stoppingTime <= stoppingTimeThreshold || speed >= stoppingSpeedThreshold;
}

bool AIAction_MoveTo::BeginStopping()
{
    if (!strafeMove) {
        // Nothing has been changed but the stop's numbers, so the caller can go on walking and try
        // again.
        if (!CalculateStopPhysics())
            return false;
        if (moveAnim)
            moveAnim->DoStop();
        if (pathBrain)
            pathBrain->pathSpeed = 0;
        if (Animator* animator = OwnerBrain().OwnerAnim()) {
            animator->SetNumber(Names::animVAR_stopAnimBlend, GetStopAngleIndex(willCrouchAtNextTarget));
            animator->SetNumber(Names::animVAR_MoveBlend, 0);
        }
    }
    setOffState = SetOffState::None;
    moveToStatus = MoveToStatus::Stopping;
    return true;
}

void AIAction_MoveTo::UpdateStopping()
{
    if (strafeMove) {
        // Strafing slows down by distance in UpdateStrafeMovement2D, so there is nothing left to
        // brake.
        BeginIdle();
        return;
    }
    // While time stands still, a stop neither advances nor ends.
    if (PauseManager::GamePaused() || Time::delta < 1e-6f)
        return;
    AIBrain& brain = OwnerBrain();
    Transform& place = brain.GetTransform();
    // From here on the position is set below. Movement from the clips would be added to it.
    brain.applyAnimatorMovement = false;
    const float distance = UpdateTargetTransformInfo();
    const float stepsProgress = stoppingTime > 0 ? Time::delta / stoppingTime : 1;
    stopProgress = std::min(stopProgress + stepsProgress, 1.f);
    if (blendToStopPosition) {
        if (pathBrain)
            pathBrain->pathSpeed = 0;
        // What should be left of the way as it brakes evenly: of 2 m, 0.5 m remain at half the
        // progress. If it is still 0.8 m away then, it moves 0.3 m. If it is already nearer, it
        // isn't pushed back.
        const float rest = stoppingDistance * (1 - stopProgress) * (1 - stopProgress);
        // The last step would put it right on the target, which happens only if the failsafe is
        // on.
        const bool endsExactly = stopProgress < 1 || MetaConstsManager::metaConsts->applyStopPositionFailsafe;
        Vector3 target = vTargetPosition;
        // While the floor decides its height, it mustn't be drawn to the marker's.
        if (allowClampToFloor)
            target.y = place.GetPosition().y;
        if (endsExactly && distance > rest)
            place.SetPosition(MoveTowards(place.GetPosition(), target, distance - rest));
    }
    const auto* cover = dynamic_cast<const SMk_Cover*>(smkTarget.get());
    const auto* waypoint = dynamic_cast<const SMk_Waypoint*>(smkTarget.get());
    // Asked in each frame, as a waypoint's answer depends on whether the figure is alert now. This
    // replaces the caller's wish.
    blendToStopDirection = (cover && cover->BlendToFacing()) || (waypoint && waypoint->BlendToFacing(IsAlert(brain)));
    if (blendToStopDirection) {
        const float yaw = place.GetRotation().GetEuler().y;
        // Makes the turn depend less on the frame rate. At a progress of 0.5, a frame of 1/60 s
        // turns it by 0.5 of the rest, one of 1/30 s by 1 - 0.25 = 0.75. At a progress of 1 the
        // share is 1, so it ends with the marker's facing.
        const float share = 1 - std::pow(1 - stopProgress, 60 * Time::delta);
        place.SetRotation(Quaternion::Euler(0, LerpAngle(yaw, currentTarget->GetRotation().GetEuler().y, share), 0));
    }
    // With nothing to blend there is nothing to wait for, whatever the progress.
    if (stopProgress >= 1 || (!blendToStopPosition && !blendToStopDirection))
        BeginIdle();
}

void AIAction_MoveTo::InterruptStop()
{
    moveToStatus = MoveToStatus::Moving;
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetNumber(Names::animVAR_TurnMult, 1); // Nothing else lets it turn again: it may still be in a state that walks.
    if (!moveAnim)
        return;
    // Who isn't alert gets just its current depth from this, so the target depth has to follow by
    // DoWalk.
    moveAnim->DoRunImmediate();
    if (!IsAlert(OwnerBrain()))
        moveAnim->DoWalk();
}

void AIAction_MoveTo::BeginIdle()
{
    AIBrain& brain = OwnerBrain();
    moveToStatus = MoveToStatus::Stationary;
    Animator* animator = brain.OwnerAnim();
    if (animator && !brain.IsPlayer()) {
        animator->SetNumber(Names::animVAR_MoveBlend, 0);
        animator->SetNumber(Names::animVAR_WalkSprint, 0);
    }
    // Kept because those who hear of the arrival may choose a new target at once. Holding the
    // record also keeps the comparison below valid.
    const std::shared_ptr<SMk_Base> reached = smkTarget;
    if (pathBrain) {
        pathBrain->canSearch = false;
        pathBrain->OnLocationReached(); // It may have stopped a little before that. Whoever hears of it may want to be called here.
    }
    // If it has been sent elsewhere or moves again, the arrival is out of date and isn't
    // announced.
    if (smkTarget == reached && IsStationary())
        atTargetActions.Broadcast("AIAction_MoveTo::atTargetActions");
}

float AIAction_MoveTo::GetStopAngleIndex(bool toCrouch) const
{
    if (!currentTarget)
        return 0;
    const Vector3 way = Zub::Math::XZ(currentTarget->GetPosition() - OwnerBrain().GetTransform().GetPosition());
    // The angle between the marker's facing and the way there, in quarter turns: 100 degrees make
    // 1. The clips come in groups that begin at 0 for the passive, at 4 for others and at 8 for
    // those who crouch, so 1 becomes 5 for an alert one and 9 for a crouching one.
    const float turns = std::nearbyint(AngleBetween(currentTarget->GetRotation() * Vector3::forward, way) / 90);
    const AIBrainStatus* status = OwnerBrain().BrainStatus();
    const bool isPassive = status && status->currentState == AIStatus::Passive;
    return turns + (toCrouch ? 8.f : isPassive ? 0.f : 4.f);
}

void AIAction_MoveTo::BeginReact()
{
    // The marker may have changed its mind, so it is asked before the state is settled.
    UpdateWillStopAtNextTarget();
    moveToStatus = MoveToStatus::Stationary;
    setOffState = SetOffState::None;
    atTarget = true;
    // The stop's numbers are needed even here, as SetNewSMkTarget may go on to Stopping.
    if (currentTarget)
        CalculateStopPhysics();
    if (moveAnim)
        moveAnim->DoStop();
    if (pathBrain)
        pathBrain->pathSpeed = 0;
    Animator* animator = OwnerBrain().OwnerAnim();
    if (!currentTarget || !animator)
        return;
    animator->SetNumber(Names::animVAR_MoveBlend, 0);
    // Takes the group off the index again and makes degrees of it: 5 becomes 1, then 90.
    animator->SetNumber(Names::animVAR_AwakeTurn, std::fmod(GetStopAngleIndex(false), 4.f) * 90);
    animator->SetFlag(Names::animTR_React);
}

// ---- Its frame

void AIAction_MoveTo::BrainUpdate()
{
    AIBrain& brain = OwnerBrain();
    const Animator* animator = brain.OwnerAnim();
    const bool inPlace = animator && animator->GetNumber(Names::animVAR_MotionType) == 1;
    if (pathBrain)
        pathBrain->XZClampDist = inPlace ? 0.1f : -1;
    if (brain.IsDead() || !pathBrain)
        return;
    // Stands before the test for a target, so a figure without one is also kept on the floor.
    UpdateClamping(inPlace);
    // Smoothed over frames, since CalculateStopPhysics derives the braking time from it and one
    // jerky frame would upset that.
    speed = Zub::Math::Interp(speed, brain.CurrentMoveSpeed(), 0.2f, 60 * Time::delta);
    if (!moveToActive || currentTargetType == MoveToTargetType::ForceFire || !currentTarget)
        return;
    if (strafeMove)
        UpdateStrafeMovement2D();
    else if (IsMoving() && moveAnim && IsAlert(brain))
        moveAnim->DoRun();
    UpdateRepathing();
    // While clips lead it, it neither sets off nor approaches nor brakes here.
    if (inPlace)
        return;
    // The last branch also runs for those who stand, which is how they notice that they were
    // pushed away.
    if (setOffState == SetOffState::Requested)
        SetOffOncePathIsKnown();
    else if (IsComingToRest())
        UpdateStopping();
    else
        UpdateApproach();
}

void AIAction_MoveTo::UpdateClamping(bool inPlace)
{
    constexpr float wanted = 0.9f;
    // While clips lead, they decide by a number, and one that is missing counts as 0. Otherwise
    // the flag decides, which AIAction_Leap clears in the air.
    if (inPlace ? OwnerBrain().GetAnimFloat(Names::animVAR_ClampToFloor, 0) > wanted : allowClampToFloor)
        pathBrain->DoClampChecks();
}

void AIAction_MoveTo::UpdateRepathing()
{
    if (moveTimer >= quickrepathDuration)
        return;
    moveTimer += Time::delta;
    pathBrain->repathInterval = moveTimer < quickrepathDuration ? 0.1f : 0.2f;
}

void AIAction_MoveTo::UpdateApproach()
{
    AIBrain& brain = OwnerBrain();
    const bool isWaypoint = dynamic_cast<const SMk_Waypoint*>(smkTarget.get());
    Vector3 way = currentTarget->GetPosition() - brain.GetTransform().GetPosition();
    // Waypoints are measured over the ground unless the path brain wants otherwise. For other
    // targets the height counts.
    if (isWaypoint && !pathBrain->use3DDistanceCheck)
        way.y = 0;
    distanceToTarget = Length(way);
    constexpr float fast = 4; // In metres a second.
    // A slow, calm figure walks closer before it stops. UpdateTargetTransformInfo restores the
    // marker's radius later.
    if (useDynamicStopDistances && willStopAtNextTarget && speed < fast && !IsAlert(brain))
        atTargetPosDist = aStep;
    const bool hasStopped = IsStationary() && !isStranded; // A hit may still push it about a little.
    // Who stands has at least 1.2 m of slack: with a radius of 0.7 m it still counts as there at 1
    // m, and sets off again beyond 1.2 m. Who moves needs at least its turning radius, or it could
    // circle a target that it can't reach.
    atTarget = distanceToTarget < std::max(atTargetPosDist, hasStopped ? usualRadius : pathBrain->GetTurningRadius());
    if (!atTarget) {
        // Either it was pushed away from its place, or a way has turned up for one that was
        // stranded.
        if (hasStopped || (IsStationary() && !IsStranded()))
            SetOff();
        else if (IsMoving() && !strafeMove && IsStranded())
            StandWithoutWay();
        return;
    }
    // Announced once for each target. A listener may send it elsewhere or take its brain away, and
    // then the rest would act on the wrong goal.
    if (!std::exchange(isClose, true)) {
        const std::shared_ptr<SMk_Base> reached = smkTarget;
        closeToTargetActions.Broadcast("AIAction_MoveTo::closeToTargetActions");
        if (smkTarget != reached || !HasBrain() || !currentTarget)
            return;
    }
    if (!IsMoving())
        return;
    if (willStopAtNextTarget)
        UpdateWillStopAtNextTarget();
    // Leaves a whole frame for a new target: reached in frame 100, it ends here from frame 102 on.
    const bool endsHere = reachedFrame >= 0 && Time::frameCount > reachedFrame + 1; // Nobody has sent it on since.
    // If it is too early to brake, atTarget becomes false again and the next frame tries once more
    // from nearer.
    if (willStopAtNextTarget || endsHere)
        atTarget = BeginStopping();
}

void AIAction_MoveTo::UpdateStrafeMovement2D()
{
    if (!moveAnim || !pathBrain->GetTarget())
        return;
    AIBrain& brain = OwnerBrain();
    // Steers for the next point of the path, not for the marker itself.
    vTargetPosition = pathBrain->PathTargetPosition();
    Vector3 way = Zub::Math::XZ(brain.GetTransform().InverseTransformPoint(vTargetPosition));
    const float distance = Length(way);
    // Far away or passing through, just the direction counts. In the last metre before a stop, the
    // shorter vector slows it down.
    if (distance > 1 || !willStopAtNextTarget)
        way = Normalize(way);
    // Within 0.2 m it stands still. At 0.4 m the weight is 0.2, and from a little over 0.45 m on
    // it is 1, so strafing never goes deeper than a walk.
    const float reach = std::clamp(distance, 0.2f, 1.2f) - 0.2f;
    const float weight = reach > 0.25f ? 1 : reach;
    const Vector3 direction = way * weight;
    moveAnim->vDeltaLerp = direction;
    moveAnim->SetTargetMoveAnimDepth(weight);
    if (Animator* animator = brain.OwnerAnim()) {
        animator->SetNumber(Names::animVAR_DirLR, -direction.x);
        animator->SetNumber(Names::animVAR_DirFB, direction.z);
        animator->SetNumber(Names::animVAR_MoveBlend, Length(direction));
    }
}

void AIAction_MoveTo::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    if (event != "spawn_end" || !currentTarget)
        return;
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetNumber(Names::animVAR_SpawnType, -1);
    // Gives the controller distance and angle for the clip that follows, without starting to move.
    if (moveAnim)
        moveAnim->SetOff(currentTarget->GetPosition(), true);
}

std::string AIAction_MoveTo::ActionStatus()
{
    // moveToStatus serves as the index, so the order has to match its enum.
    constexpr std::array statuses{"Stationary", "Moving", "Stopping"};
    return fmt::format(
        "{}\n<color=yellow>MOVETO</color>\n{} at {:.2f} m (there from {:.2f} m: {})\n{}, stops: {}\n"
        "Ends on its place: {}, turned: {}\nRepath {}\nStops in {:.2f} s, {:.2f} m: {:.0f}%\nSpeed {:.2f}\nTurns by {} to {}",
        AIAction::ActionStatus(), smkTarget ? smkTarget->markupID : "NULL", distanceToTarget, atTargetPosDist, atTarget,
        statuses[static_cast<std::size_t>(moveToStatus)], willStopAtNextTarget, blendToStopPosition, blendToStopDirection,
        pathBrain ? fmt::format("{}", pathBrain->repathInterval) : "NO PATH BRAIN", stoppingTime, stoppingDistance, 100 * stopProgress,
        speed, turnSpeedFar, turnSpeedClose);
}

#include "ai/movement/AIAction_MoveTo.described.h"
