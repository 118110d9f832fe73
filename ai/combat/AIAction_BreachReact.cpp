/*
 * Holds a character still with a weight that admits no other action, until a call to BreachReact
 * starts his reaction clip and lets the next evaluation remove this action.
 */
#include "ai/combat/AIAction_BreachReact.h"

#include "ai/brain/AIBrain.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

const AIActionRegistration<AIAction_BreachReact> breachReact("breachreact");

} // namespace

void AIAction_BreachReact::BreachReact(int reactAnim)
{
    // Cleared before the animator is looked for, so that a character without one is released too.
    waitingForBreach = false;
    Animator* animator = OwnerBrain().OwnerAnim();
    if (!animator)
        return;
    // Set before the trigger, so that the transition finds the right type.
    animator->SetNumber(AnimationConstants::animVAR_BreachType, static_cast<float>(reactAnim));
    animator->SetFlag(AnimationConstants::animTR_BreachReact);
}

int AIAction_BreachReact::EvaluateWeight()
{
    if (OwnerBrain().IsDead() || !OwnerBrain().BrainStatus())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    return waitingForBreach ? Evaluation(ActionWeights::FORCE_ACTIVE_NO_OTHERS, "WAITS FOR THE BREACH")
                            : Evaluation(ActionWeights::FORCE_REMOVE, "THE BREACH HAS COME");
}

#include "ai/combat/AIAction_BreachReact.described.h"
