/*
 * Turns a strafing figure towards its target while AIAction_AimAndFire has weight, otherwise
 * towards where AIAction_MoveTo sends it. LateInit switches the path brain to strafing, in which
 * it moves the figure but leaves its rotation alone, so that BrainUpdate can set it.
 */
#include "ai/movement/AIAction_StrafeMove.h"

#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ScalarMath.h"
#include "world/characters/animation/AnimationConstants.h"

static const AIActionRegistration<AIAction_StrafeMove> strafeMove("strafemove");

void AIAction_StrafeMove::LateInit()
{
    AIBrain& brain = OwnerBrain();
    actionAimAndFire = brain.FindAction<AIAction_AimAndFire>();
    actionMoveTo = brain.FindAction<AIAction_MoveTo>();
    if (AIPathBrain* path = brain.PathBrain()) {
        path->strafeMovement = true;
        path->useBasicMovement = false;
    }
}

void AIAction_StrafeMove::BrainUpdate()
{
    AIBrain& brain = OwnerBrain();
    const Animator* animator = brain.OwnerAnim();
    // FindFacingPosition uses both actions unchecked, so it relies on this return.
    if (brain.IsDead() || !animator || animator->GetNumber(AnimationConstants::animVAR_MotionType) == 1 || !actionAimAndFire ||
        !actionMoveTo)
        return;
    constexpr float tooNear = 1; // In metres.
    const Vector3 position = FindFacingPosition();
    // Height doesn't count. So near to the point, a small step would swing the direction widely,
    // so the figure keeps its facing.
    if (Zub::Math::MagnitudeXZ(position - brain.GetTransform().GetPosition()) > tooNear)
        brain.AdjustFacingToTargetPoint(position, strafeTurnSpeed);
}

Vector3 AIAction_StrafeMove::FindFacingPosition() const
{
    const Transform* target = actionAimAndFire->ActionWeight() > 0 ? actionAimAndFire->GetTargetTrans(false) : nullptr;
    return target ? target->GetPosition() : actionMoveTo->vTargetPosition;
}

#include "ai/movement/AIAction_StrafeMove.described.h"
