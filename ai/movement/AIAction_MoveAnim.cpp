/*
 * Turns the wish to stand, walk or run into numbers for the animator, and the way that the clips
 * then go into a speed for the path. Callers set a target depth; BrainUpdate eases the current
 * depth towards it and writes both. BrainAwakeUpdate derives the path's speed from the clips, and
 * BrainAwakeLateUpdate overrules it for the dead and for a forced speed. While the animator's
 * motion type is 1, AIAction_MoveAnim steps back, and AIAction_MoveAnimInPlace stops the path and
 * lets the clips place the figure.
 */
#include "ai/movement/AIAction_MoveAnim.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_MoveAnim> moveAnim("moveanim");
const AIActionRegistration<AIAction_MoveAnimInPlace> moveAnimInPlace("moveaniminplace");

bool IsAlert(const AIBrain& brain)
{
    const AIBrainStatus* status = brain.BrainStatus();
    return status && status->IsAlert();
}

bool IsInPlace(AIBrain& brain)
{
    const Animator* animator = brain.OwnerAnim();
    return animator && animator->GetNumber(Names::animVAR_MotionType) == 1;
}

} // namespace

// ---- How deep it moves

void AIAction_MoveAnim::SetTargetMoveAnimDepth(float depth)
{
    // AIAction_MoveTo asks for a run in each frame while an alert figure moves. Without this,
    // every call would reset fBlendAcc and the easing would start over.
    if (fTargetBlend == depth)
        return;
    constexpr float secondsToSlowDown = 0.15f, secondsToSpeedUp = 0.25f, leastWhenRunning = 0.11f;
    // Compares with the old target, so it must come before that is replaced: from 2 to 0 takes the
    // shorter time, from 0 to 1 the longer.
    fBlendTime = depth < fTargetBlend ? secondsToSlowDown : secondsToSpeedUp;
    fBlendAcc = 0;
    fTargetBlend = depth;
    // Takes a first step at once instead of waiting for BrainUpdate.
    fCurrentBlend = SmoothDamp(fCurrentBlend, fTargetBlend, fBlendAcc, fBlendTime, Time::delta);
    if (depth > MOVESPEED_WALK)
        fCurrentBlend = std::max(fCurrentBlend, leastWhenRunning);
}

void AIAction_MoveAnim::CapTargetMoveAnimDepth(float depth)
{
    // Lowers the target but never raises it: a cap of 1 turns 2 into 1 and leaves 0 alone.
    if (depth <= fTargetBlend)
        SetTargetMoveAnimDepth(depth);
}

void AIAction_MoveAnim::DoRunImmediate()
{
    // Here the target depth stays as it was, so BrainUpdate eases back to it unless the caller
    // also asks for a walk, as AIAction_MoveTo::InterruptStop does.
    if (!IsAlert(OwnerBrain())) {
        fCurrentBlend = MOVESPEED_WALK;
        return;
    }
    // Set before DoRun, whose first step then starts at the full depth and has nothing left to
    // ease.
    fCurrentBlend = MOVESPEED_RUN;
    DoRun();
    if (Animator* animator = OwnerBrain().OwnerAnim()) {
        animator->SetNumber(Names::animVAR_MoveBlend, fTargetBlend);
        animator->SetNumber(Names::animVAR_WalkSprint, fCurrentBlend);
        // Takes back a set-off that is still waiting, so that it doesn't compete with the
        // immediate run.
        animator->SetFlag(Names::animTR_SetOff, false);
        animator->SetFlag(Names::animTR_ImmediateRun);
    }
}

void AIAction_MoveAnim::SetOff(Vector3 target, bool updateDirectionInfoOnly)
{
    AIBrain& brain = OwnerBrain();
    const Transform& place = brain.GetTransform();
    const Vector3 way = target - place.GetPosition();
    float angle = 0;
    if (useSetOffAnims) {
        // A turn to the negative side is counted round the circle: -100 becomes 260 and snaps to
        // 270, while 100 snaps to 90.
        const float turn = SignedAngleBetween(Zub::Math::XZ(place.GetRotation() * Vector3::forward), Zub::Math::XZ(way), Vector3::up);
        angle = Zub::Math::Snap(turn < 0 ? turn + 360 : turn, 90); // Up to 360, which is straight ahead from the left.
    }
    if (Animator* animator = brain.OwnerAnim()) {
        animator->SetNumber(Names::animVAR_DistanceToTarget, Length(way));
        animator->SetNumber(Names::animVAR_SetOffAngle, angle);
        animator->SetNumber(Names::animVAR_TurnMult, useSetOffAnims ? 0.f : 1.f); // Meanwhile, the clip turns it.
    }
    // The numbers above are written in both cases, the depth and the trigger just for a real
    // start.
    if (updateDirectionInfoOnly)
        return;
    SetTargetMoveAnimDepth(IsAlert(brain) ? MOVESPEED_RUN : MOVESPEED_WALK);
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(Names::animTR_SetOff);
}

// ---- Its life

void AIAction_MoveAnim::InitialiseAction()
{
    extendedIdleTimer = Rand::RandomFloat(2, 4);
    // AIAction_MoveTo::LateInit turns both around if the brain has an action that strafes, so this
    // has to run earlier.
    if (AIPathBrain* path = OwnerBrain().PathBrain()) {
        path->strafeMovement = false;
        path->useBasicMovement = true;
    }
}

void AIAction_MoveAnim::LateInit()
{
    actionMoveTo = OwnerBrain().FindAction<AIAction_MoveTo>();
}

void AIAction_MoveAnim::PostCharacterSetup()
{
    AIPathBrain* path = OwnerBrain().PathBrain();
    // With the default of -1, the path brain keeps its own values.
    if (slowTurnMod > 0 && path) {
        path->angleSpeedAdjustMinimum = slowTurnMod;
        path->use3DDistanceCheck = distCheck3D;
    }
    PostAnimSetup();
}

void AIAction_MoveAnim::PostAnimSetup()
{
    if (Animator* animator = OwnerBrain().OwnerAnim()) {
        animator->SetNumber(Names::animVAR_zombieMoveType, static_cast<float>(specialMoveType));
        animator->SetFlag(Names::animVAR_UsePanicRun, usePanicRun);
    }
}

void AIAction_MoveAnim::ChangeOfBrainStatus(AIStatus status, bool initialisation)
{
    // Covers those who begin alert. Who becomes alert later is made to run by
    // AIAction_MoveTo::BrainUpdate while it moves.
    if (status == AIStatus::Alert && initialisation && !OwnerBrain().IsDead())
        DoRun();
}

// ---- Its frame

int AIAction_MoveAnim::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    if (!moveAnimActive || brain.IsDead() || !brain.OwnerAnim())
        return Evaluation(ActionWeights::INACTIVE, "OFF, DEAD OR WITHOUT ANIMATOR");
    // AIAction_MoveAnimInPlace makes the same test the other way round, so at most one of the two
    // has weight.
    if (IsInPlace(brain)) {
        brain.KillPathSpeed();
        return Evaluation(ActionWeights::INACTIVE, "CLIPS LEAD IT");
    }
    return Evaluation(ActionWeights::BACKGROUND, "MOVES");
}

void AIAction_MoveAnim::BrainUpdate()
{
    fCurrentBlend = SmoothDamp(fCurrentBlend, fTargetBlend, fBlendAcc, fBlendTime, Time::delta);
    Animator* animator = OwnerBrain().OwnerAnim();
    // Who strafes gets its blend from AIAction_MoveTo::UpdateStrafeMovement2D, which this would
    // overwrite.
    if (!animator || strafeMove)
        return;
    animator->SetNumber(Names::animVAR_MoveBlend, fTargetBlend);
    animator->SetNumber(Names::animVAR_WalkSprint, fCurrentBlend);
}

void AIAction_MoveAnim::BrainAwakeUpdate()
{
    UpdateExtendedIdle();
    AIPathBrain* path = OwnerBrain().PathBrain();
    // A forced speed is left to BrainAwakeLateUpdate.
    if (!path || forceMoveSpeed > 0)
        return;
    if (writeFBLR)
        WriteDirection();
    // The clips report metres for this frame: 0.05 m in 0.02 s make 2.5 m/s. While time stands
    // still, the speed is 0.
    path->pathSpeed = Time::delta > 0 ? OwnerBrain().AnimMovementSpeed() / Time::delta : 0;
}

void AIAction_MoveAnim::UpdateExtendedIdle()
{
    constexpr float still = 0.01f;
    // Both have to be near 0: one that slows down still moves, and one with a new target is about
    // to.
    if (fCurrentBlend >= still || fTargetBlend >= still) {
        extendedIdleTimer = Rand::RandomFloat(2, 4);
        return;
    }
    extendedIdleTimer -= Time::delta;
    if (extendedIdleTimer >= 0)
        return;
    OwnerBrain().OwnerAnim()->SetFlag(Names::animTR_ExtendedIdle);
    extendedIdleTimer = Rand::RandomFloat(2, 4);
}

void AIAction_MoveAnim::WriteDirection()
{
    AIBrain& brain = OwnerBrain();
    const Vector3 heading = brain.PathBrain()->MoveDirection() * Vector3::forward;
    // Turned from the world into its own view: z is ahead and x sideways, so walking straight
    // backwards gives a z of -1.
    const Vector3 seen = Normalize(Zub::Math::XZ(Inverse(brain.GetTransform().GetRotation()) * heading));
    currentFBLR = SmoothDamp(currentFBLR, seen, velFBLR, smoothDampFBLR, Time::delta);
    Animator& animator = *brain.OwnerAnim();
    animator.SetNumber(Names::animVAR_DirFB, currentFBLR.z);
    animator.SetNumber(Names::animVAR_DirLR, currentFBLR.x);
}

void AIAction_MoveAnim::BrainAwakeLateUpdate()
{
    AIPathBrain* path = OwnerBrain().PathBrain();
    if (!path)
        return;
    if (OwnerBrain().IsDead())
        path->pathSpeed = 0;
    else if (forceMoveSpeed > 0) // Nobody who stands at his target walks on the spot.
        path->pathSpeed = actionMoveTo && !actionMoveTo->IsMoving() ? 0 : forceMoveSpeed;
}

std::string AIAction_MoveAnim::ActionStatus()
{
    const AIPathBrain* path = OwnerBrain().PathBrain();
    return fmt::format("{}\n<color=yellow>MOVE ANIM</color>\nDepth {:.2f} (Target: {})\nPath speed {}\nClips move it {:.3f} m\n"
                       "Slow turns {}\nSpecial type {}",
                       AIAction::ActionStatus(), fCurrentBlend, fTargetBlend,
                       path ? fmt::format("{:.2f}, turning {:.2f}", path->pathSpeed, path->angleSpeedAdjustMinimum) : "NO PATH BRAIN!!",
                       OwnerBrain().AnimMovementSpeed(), slowTurnMod, specialMoveType);
}

// ---- Clips lead it

void AIAction_MoveAnimInPlace::PostAnimSetup()
{
    if (Animator* animator = forceInPlace ? OwnerBrain().OwnerAnim() : nullptr)
        animator->SetNumber(Names::animVAR_MotionType, 1);
}

int AIAction_MoveAnimInPlace::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    return IsInPlace(brain) && !brain.IsDead() ? Evaluation(ActionWeights::BACKGROUND, "CLIPS LEAD IT")
                                               : Evaluation(ActionWeights::INACTIVE, "FOLLOWS ITS PATH");
}

void AIAction_MoveAnimInPlace::BrainAwakeLateUpdate()
{
    // The path's speed goes first, so that path and clips don't both move it.
    OwnerBrain().KillPathSpeed();
    OwnerBrain().ApplyAnimPlaceAnimMovement(1);
}

#include "ai/movement/AIAction_MoveAnim.described.h"
