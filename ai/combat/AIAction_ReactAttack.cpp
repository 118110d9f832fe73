/*
 * Picks the figure's attack once, at setup, and from then on passes on that attack's target and
 * lets the move action begin the reaction; it only reports a weight and strikes no blow itself.
 */
#include "ai/combat/AIAction_ReactAttack.h"

#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/combat/AIAction_MeleeAttackNew.h"
#include "ai/combat/AIAction_SniperFire.h"
#include "ai/movement/AIAction_MoveTo.h"

namespace
{

const AIActionRegistration<AIAction_ReactAttack> reactAttack("reactattack");

} // namespace

void AIAction_ReactAttack::PostCharacterSetup()
{
    const AIBrain& brain = OwnerBrain();
    actionMoveTo = brain.FindAction<AIAction_MoveTo>();
    // The order is the preference: a figure that can both shoot and strike answers by shooting. If
    // none is found, attack stays null and EvaluateWeight reports that it waits.
    attack = brain.FindAction<AIAction_AimAndFire>();
    if (!attack)
        attack = brain.FindAction<AIAction_SniperFire>();
    if (!attack)
        attack = brain.FindAction<AIAction_MeleeAttackNew>();
}

int AIAction_ReactAttack::EvaluateWeight()
{
    if (OwnerBrain().IsDead())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    return attack && doingReactAttack ? Evaluation(ActionWeights::BACKGROUND, "REACTS") : Evaluation(ActionWeights::INACTIVE, "WAITS");
}

void AIAction_ReactAttack::BeginReact()
{
    if (actionMoveTo)
        actionMoveTo->BeginReact();
}

void AIAction_ReactAttack::UpdateattackTargetTransform()
{
    if (attack)
        attackTargetTransform = attack->GetTargetTrans(false);
}

#include "ai/combat/AIAction_ReactAttack.described.h"
