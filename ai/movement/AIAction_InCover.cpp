/*
 * Holds a figure at the cover that AIAction_SeekCover chose, once AIAction_MoveTo says it has got
 * there. BrainAwakeUpdate waits for that arrival and calls InitialiseCover, which sets inCover,
 * the stance and the timers; from then on EvaluateWeight bids for the figure and blends it into
 * its stance. When moveCoverTimer runs out, inCover is dropped and another cover is asked for, so
 * the round starts again. PostCharacterSetup has to find both other actions first, or none of this
 * happens.
 */
#include "ai/movement/AIAction_InCover.h"

#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "ai/movement/AIPathBrain.h"
#include "ai/vehicles/AIAction_Passenger.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/messages/Messager.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

namespace Names = AnimationConstants;
using CoverType = SMk_Cover::SMk_CoverType;

const AIActionRegistration<AIAction_InCover> inCoverAction("incover");

} // namespace

void AIAction_InCover::InitialiseAction()
{
    inCover = false;
}

void AIAction_InCover::PostCharacterSetup()
{
    actionMoveTo = OwnerBrain().FindAction<AIAction_MoveTo>();
    actionSeekCover = OwnerBrain().FindActionOfKind<AIAction_SeekCover>();
}

// ---- It is there

void AIAction_InCover::InitialiseCover()
{
    // Returning early leaves inCover false, so BrainAwakeUpdate asks again in each frame spent at
    // the target.
    const std::shared_ptr<SMk_Cover> cover = actionSeekCover->ChosenCoverPoint();
    if (!cover || cover->coverType == CoverType::CoverPath) // It only leads on.
        return;
    AIBrain& brain = OwnerBrain();
    inCover = true;
    standingAnimDepth = forceCrouch || cover->coverType == CoverType::Crouch ? 0 : 1;
    // A minimum of 4 and a maximum of 7 give a random time between them; 4 and -1 give exactly 4.
    // Without a minimum above 0 the timer isn't wound here.
    if (moveCoverMin > 0)
        moveCoverTimer = moveCoverMax > moveCoverMin ? Rand::RandomFloat(moveCoverMin, moveCoverMax) : moveCoverMin;
    if (Animator* animator = cover->coverType == CoverType::Action ? brain.OwnerAnim() : nullptr) {
        animator->SetFlag(Names::animTR_Action);
        animator->SetFlag(Names::animVAR_LoopAction);
        currentActionDelay = actionDelay;
    }
    TellCover(*cover);
    // The brain is asked for again, as the script that has just been told may have taken the
    // figure away.
    if (HasBrain() && (cover->coverType == CoverType::Exit || cover->coverType == CoverType::Exit_Multiple))
        LeaveLevel();
}

void AIAction_InCover::TellCover(const SMk_Cover& cover)
{
    const MarkUp* marker = cover.MarkUpVal();
    if (auto* script = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr)
        script->MessageSend("ARRIVE@");
}

void AIAction_InCover::LeaveLevel()
{
    AIBrain& brain = OwnerBrain();
    if (!brain.MarkUpSpawner())
        return;
    brain.HandleTriggeredRemoval();
    brain.UpdateCriteriaExit();
    brain.SetReturnToPool(autorespawn);
}

void AIAction_InCover::UpdateCoverPointFacing()
{
    const std::shared_ptr<SMk_Cover> cover = actionSeekCover ? actionSeekCover->ChosenCoverPoint() : nullptr;
    MarkUp* marker = cover && cover->FaceTargetDirection() ? cover->MarkUpVal() : nullptr;
    if (!marker)
        return;
    AIBrain& brain = OwnerBrain();
    AIAction* attack = brain.FindAction<AIAction_AimAndFire>();
    if (!attack)
        attack = brain.FindActionOfKind<AIAction_Attack>();
    const Transform* target = attack ? attack->GetTargetTrans(false) : nullptr;
    Transform& place = marker->GetTransform();
    // It turns the marker, not the figure. Height is dropped to keep it upright. A zero way, from
    // no target or one straight above, has no direction, so the old rotation stays.
    if (const Vector3 way = target ? Zub::Math::XZ(target->GetPosition() - place.GetPosition()) : Vector3(); way != Vector3::zero)
        place.SetRotation(Quaternion::LookRotation(way));
}

// ---- Its frame

int AIAction_InCover::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    if (const auto* passenger = brain.FindAction<AIAction_Passenger>(); passenger && passenger->IsPassenger())
        return Evaluation(ActionWeights::INACTIVE, "RIDES");
    UpdateCoverPointFacing();
    if (!inCover)
        return Evaluation(ActionWeights::BACKGROUND, "NOT THERE YET");
    if (Animator* animator = brain.OwnerAnim()) {
        animator->SetNumber(Names::animVAR_TurnMult, 0);
        const float current = animator->GetNumber(Names::animVAR_Standing);
        // The last factor is 1 at 60 frames a second and 2 at 30, so the blend takes about as long
        // at either rate.
        animator->SetNumber(Names::animVAR_Standing, Zub::Math::Interp(current, standingAnimDepth, 0.1f, 60 * Time::delta));
    }
    return Evaluation(ActionWeights::INCOVER, "IN COVER");
}

void AIAction_InCover::BrainAwakeUpdate()
{
    // In the frame in which UpdateCoverMove gives the cover up it stops here, or standing at the
    // old target could count as arriving anew.
    if (!actionSeekCover || !actionMoveTo || UpdateCoverMove())
        return;
    if (!inCover && actionMoveTo->AtCoverPointTarget())
        InitialiseCover();
    if (!HasBrain() || currentActionDelay <= 0)
        return;
    // It sends once: the step that takes the delay to 0 or below does it, and the check above ends
    // later frames.
    currentActionDelay -= Time::delta;
    if (currentActionDelay <= 0)
        OwnerBrain().SendToMarkUp("ACTION");
}

bool AIAction_InCover::UpdateCoverMove()
{
    if (moveCoverTimer <= 0)
        return false;
    moveCoverTimer -= Time::delta;
    if (moveCoverTimer > 0)
        return false;
    actionSeekCover->ForceNewRandomCover();
    inCover = false;
    return true;
}

std::string AIAction_InCover::ActionStatus()
{
    return fmt::format("{}\nIn cover: {}, {}\nAction in {:.1f} s\nMoves on in {:.1f} s ({} to {})", AIAction::ActionStatus(), inCover,
                       standingAnimDepth > 0 ? "standing" : "crouching", currentActionDelay, moveCoverTimer, moveCoverMin, moveCoverMax);
}

#include "ai/movement/AIAction_InCover.described.h"
