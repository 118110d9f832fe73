/*
 * Finds the parts of a figure that its brain works with, keeps them in body for one life and
 * restores the figure at the end. StartUpBody looks up the skin, aim positions and death
 * components, then calls OwnerAnim, which binds the animator to this brain. ForgetBody undoes what
 * the life changed and empties body last, since the undoing reads from it.
 */
#include "ai/body/BrainBody.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/BrainTargetPositions.h"
#include "ai/movement/AIPathBrain.h"
#include "engine/animation/Animator.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/animation/AnimEventProxy.h"
#include "world/characters/animation/AnimatorMovement.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/RagdollDeath2.h"

Animator* AIBrain::OwnerAnim()
{
    // A found animator is kept, but a failed search isn't: the next call tries again, for instance
    // once the figure is there.
    if (body->animator)
        return body->animator;
    const auto isOwn = [this](const Animator* each) { // Passengers of a vehicle are below it, too.
        return each && each->GetSceneObject().GetComponentInParent<AIBrain>(true) == this;
    };
    const auto* figure = GetSceneObject().GetComponentInChildren<IGameAssetInstance>(true);
    // The figure's own animator has priority. The search below runs if that is missing or belongs
    // to another brain, and takes the first match.
    Animator* animator = figure && isOwn(figure->GetAnimator()) ? figure->GetAnimator() : nullptr;
    if (figure && !animator)
        for (Animator* each : GetSceneObject().GetComponentsInChildren<Animator>(true))
            if (!animator && isOwn(each) &&
                !each->GetSceneObject().GetComponent<DeathAnimatorController>()) // That one only shows how it dies.
                animator = each;
    if (!animator)
        return nullptr;
    body->animator = animator;
    // Read before this life sets another controller, because ForgetBody puts this one back.
    body->firstController = animator->GetController();
    body->animParameters = animator->GetParameters();
    animator->logsWarnings = false; // Each controller only has the parameters that its figure needs.
    SceneObject& object = animator->GetSceneObject();
    // A proxy that is there already is reused, so that a figure doesn't gather another one with
    // each life.
    auto* proxy = object.GetComponent<AnimEventProxy>();
    (proxy ? *proxy : object.AddComponent<AnimEventProxy>()).brain = this;
    if (auto* movement = object.GetComponent<AnimatorMovement>())
        movement->brain = this;
    return animator;
}

RagdollDeath2* AIBrain::GetRagdollDeath() const
{
    return body->ragdollDeath;
}

DeathAnimatorController* AIBrain::GetDeathAnimatorController() const
{
    return body->deathAnimator;
}

void AIBrain::StartUpBody()
{
    body->skin = GetSceneObject().GetComponentInChildren<CharacterSkinInstance>(true);
    auto* targets = GetSceneObject().GetComponentInChildren<BrainTargetPositions>(true);
    // An empty list counts as none, so a non-null targetPositions had at least one entry here.
    body->targetPositions = targets && !targets->targetTransforms.empty() ? targets : nullptr;
    body->ragdollDeath = GetSceneObject().GetComponentInChildren<RagdollDeath2>(true);
    body->deathAnimator = GetSceneObject().GetComponentInChildren<DeathAnimatorController>(true);
    if (body->deathAnimator)
        body->deathAnimator->Initialise(*this);
    OwnerAnim();
}

void AIBrain::ForgetBody()
{
    // This has to come before body is reset, which would forget the props without destroying them.
    ClearPropObjects();
    if (Animator* animator = body->animator) {
        if (animator->GetController() != body->firstController)
            animator->SetController(body->firstController);
        animator->SetEnabled(true); // Missions end with all figures frozen.
    }
    // A null parent means that there is no place to return to; the animator then stays where it
    // is.
    if (Animator* animator = body->unparentedFrom.parent ? body->unparentedAnimator.Get() : nullptr) {
        linkedAnimator = animator;
        Transform& place = animator->GetTransform();
        place.SetParent(body->unparentedFrom.parent, false);
        place.SetLocalPosition(body->unparentedFrom.position);
        place.SetLocalRotation(body->unparentedFrom.rotation);
    }
    // A fresh BrainBody starts with isRendering true, so the figure has to be shown to match it.
    // Forced, because the flag may say so already.
    SetRender(true, true);
    *body = {};
}

#include "ai/body/BrainBody.described.h"
