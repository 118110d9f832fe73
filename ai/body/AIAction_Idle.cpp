/*
 * Counts down a random time and then sets off a longer idle animation, over and over.
 * InitialiseAction draws the first wait, and BrainAwakeUpdate counts it down and draws the next. A
 * negative wait stops the clock. The variant for menus leaves out the clock and shows poses for
 * success and failure, through the same helper that sets the initial pose.
 */
#include "ai/body/AIAction_Idle.h"

#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

const AIActionRegistration<AIAction_Idle> idle("enemyidle");
const AIActionRegistration<AIAction_IdleUI> idleUI("enemyidle_ui");

void ShowPose(AIBrain& brain, std::int32_t parameter, int pose)
{
    if (Animator* animator = brain.OwnerAnim()) {
        // The number goes first, so that the pose is already there when the trigger changes the
        // state.
        animator->SetNumber(parameter, static_cast<float>(pose));
        animator->SetFlag(AnimationConstants::animTR_SetState);
    }
}

} // namespace

void AIAction_Idle::InitialiseAction()
{
    // With the defaults, both -1, the draw is -1 and the longer idle stays off.
    extIdleTimer = Rand::RandomFloat(extIdleMin, extIdleMax);
}

void AIAction_Idle::PostCharacterSetup()
{
    if (initialIdle > 0)
        ShowPose(OwnerBrain(), AnimationConstants::animVAR_JumpIdle, initialIdle);
}

int AIAction_Idle::EvaluateWeight()
{
    return OwnerBrain().IsDead() ? Evaluation(ActionWeights::INACTIVE, "DEAD") : Evaluation(ActionWeights::BACKGROUND, "IDLE");
}

void AIAction_Idle::BrainAwakeUpdate()
{
    // With limits of 4 and 8 a draw may be 5: the trigger then comes in the update that brings the
    // sum of the deltas to 5 seconds.
    if (extIdleTimer < 0)
        return;
    extIdleTimer -= Time::delta;
    if (extIdleTimer > 0)
        return;
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetFlag(AnimationConstants::animTR_ExtendedIdle);
    extIdleTimer = Rand::RandomFloat(extIdleMin, extIdleMax);
}

std::string AIAction_Idle::ActionStatus()
{
    return fmt::format("{}\nExtended idle in {:.1f} s, every {:.1f} to {:.1f} s", AIAction::ActionStatus(), extIdleTimer, extIdleMin,
                       extIdleMax);
}

void AIAction_IdleUI::SetSuccess(int success)
{
    ShowPose(OwnerBrain(), AnimationConstants::animVAR_SuccessState, success);
}

int AIAction_IdleUI::EvaluateWeight()
{
    if (OwnerBrain().IsDead())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    // PostAnimSetup of the brain sets this to 1 for an alert status; weighing a living menu figure
    // puts it back to 0.
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetNumber(AnimationConstants::animVAR_Alerted, 0);
    return Evaluation(ActionWeights::FORCE_ACTIVE_NO_OTHERS, "IN A MENU");
}

#include "ai/body/AIAction_Idle.described.h"
