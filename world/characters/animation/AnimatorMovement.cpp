/*
 * Passes the way and turn of each animated step on to the brain, or moves the object itself
 * without one, and on request shifts the root once to make up for where chosen bones stand.
 */
#include "world/characters/animation/AnimatorMovement.h"

#include "ai/brain/AIBrain.h"
#include "world/characters/animation/AnimationConstants.h"

void AnimatorMovement::WhenRootMoves()
{
    const auto* animator = GetSceneObject().GetComponent<Animator>();
    if (!animator)
        return;
    const Vector3 way = animator->GetDeltaPosition();
    if (!brain) {
        GetTransform().SetPosition(GetTransform().GetPosition() + way);
        return;
    }
    const float scale = animator->GetNumber(AnimationConstants::animVAR_MoveScale);
    // A dead figure gets no way but still its turn. With a moveScale of 0.5 it goes half the way,
    // with 0 or less the whole.
    brain->SetAnimatorMovement(brain->IsDead() ? Vector3() : way * (scale > 0 ? scale : 1), animator->GetDeltaRotation());
}

void AnimatorMovement::ApplyInitialOffset(bool localOffsets)
{
    setInitialPos = true;
    isLocal = localOffsets;
}

void AnimatorMovement::EachFrameLate()
{
    // Clears the request as it reads it, so one call of ApplyInitialOffset shifts the root once.
    if (!std::exchange(setInitialPos, false))
        return;
    Vector3 offset;
    GetSceneObject().VisitSubtree([&](const SceneObject& object) {
        if (std::ranges::find(boneApplyList, object.GetName()) != boneApplyList.end())
            offset += isLocal ? object.GetTransform().GetLocalPosition() : object.GetTransform().GetPosition();
    });
    if (rootTransform)
        rootTransform->SetPosition(-offset);
}

#include "world/characters/animation/AnimatorMovement.described.h"
