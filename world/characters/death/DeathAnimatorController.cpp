/*
 * Runs a figure's death effect on an animator of its own, which stays disabled until
 * ActivateDeathEffect gives it the controller for the brain's enemy type and the number of the
 * effect. The DAC_ methods are the steps of such a death, and work on the ragdoll, the dissolvers,
 * the sounds and the brain. Meanwhile EachFrame applies the speed, dissolve and scale values that
 * aren't negative. HandleDeathRemove has the brain removed at most once per death, and
 * PoolObject_OnDestroy puts the figure back for its next use.
 */
#include "world/characters/death/DeathAnimatorController.h"

#include "ai/brain/AIBrain.h"
#include "ai/hits/AIAction_CivilianToAlien.h"
#include "ai/hits/AIAction_Hit.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "vfx/ParticleHelpers.h"
#include "world/characters/CharController.h"
#include "world/characters/FigureObjects.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/DeathMatrixManager.h"
#include "world/characters/death/MaterialDissolver.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponEffects.h"

// ---- From start to end

void DeathAnimatorController::WhenStarted()
{
    if (!deathAnimator)
        FindFigure();
}

// Called at the start, and again by ActivateDeathEffect if no animator is known by then, so a
// figure can die before it has started.
void DeathAnimatorController::FindFigure()
{
    deathAnimator = GetSceneObject().GetComponent<Animator>();
    if (!deathAnimator)
        return;
    deathAnimator->SetEnabled(false); // Until he dies.
    // The search may also yield the death animator itself, so that one is passed over. The first
    // other becomes the figure's, unless one is already set.
    for (Animator* animator : FigureObjects::FindShown<Animator>(GetSceneObject()))
        if (animator != deathAnimator && !characterAnimator)
            characterAnimator = animator;
    const auto ragdolls = FigureObjects::FindShown<RagdollDeath2>(GetSceneObject());
    ragdoll = ragdolls.empty() ? nullptr : ragdolls.front();
}

// Returns false if there is no animator or it ends up without a controller. The hit is kept even
// then, so DAC_ActivateRagdoll can still use it.
bool DeathAnimatorController::ActivateDeathEffect(std::shared_ptr<HitInfo> hit, const AIAction_Hit* action, int deathIndex)
{
    if (!deathAnimator)
        FindFigure();
    deathRemoved = false;
    waitForGroundCollision = false;
    hitInfo = std::move(hit);
    hasHitAction = action;
    if (!deathAnimator)
        return false;
    AnimatorController* controller = ownerBrain ? DeathMatrixManager::GetAnimatorOverrideController(ownerBrain->EnemyTypeID()) : nullptr;
    if (controller && controller != deathAnimator->GetController()) // The figure may have had another skin before.
        deathAnimator->SetController(controller);
    if (!deathAnimator->GetController())
        return false;
    deathAnimator->SetEnabled(true);
    // If this were left over from an earlier death, the next DAC_DoGenericResets would remove the
    // brain at once.
    deathAnimator->SetFlag(AnimationConstants::animVAR_RemoveInPostDeath, false);
    // A negative index stands for the figure's default: -1 gives defaultAnimDeathIndex, while 0 is
    // an effect of its own. The number comes before the trigger that makes use of it.
    deathAnimator->SetNumber(AnimationConstants::animVAR_VFXDeathEffectType,
                             static_cast<float>(deathIndex < 0 ? defaultAnimDeathIndex : deathIndex));
    deathAnimator->SetFlag(AnimationConstants::animTR_ActivateDeathAnimEffect);
    // The end is allowed from the start, so an effect that has to wait must call PauseAtDeathEnd.
    deathAnimator->SetFlag(AnimationConstants::animTR_ActivateDeathEnd);
    return true;
}

void DeathAnimatorController::PauseAtDeathEnd()
{
    if (deathAnimator)
        deathAnimator->SetFlag(AnimationConstants::animTR_ActivateDeathEnd, false);
}

void DeathAnimatorController::ProceedToDeathEnd()
{
    if (deathAnimator)
        deathAnimator->SetFlag(AnimationConstants::animTR_ActivateDeathEnd);
}

void DeathAnimatorController::HandleDeathRemove()
{
    // Several ways lead here, such as DAC_Remove and the end of a dissolve. The flag is set before
    // the brain is called, so a second call does nothing, even one made during the removal.
    if (!std::exchange(deathRemoved, true) && ownerBrain)
        ownerBrain->RemoveBrainAndRagdoll();
}

void DeathAnimatorController::DAC_RemoveEnemy()
{
    // Only makes a note. The removal itself comes with the next DAC_DoGenericResets.
    if (deathAnimator)
        deathAnimator->SetFlag(AnimationConstants::animVAR_RemoveInPostDeath);
}

void DeathAnimatorController::DAC_Remove()
{
    // Effects still waiting are dropped, or EachFrameLate would spawn them after the removal.
    waitingVFX.clear();
    DAC_DoGenericResets();
    HandleDeathRemove();
}

void DeathAnimatorController::DAC_DoGenericResets()
{
    if (deathAnimator && deathAnimator->GetFlag(AnimationConstants::animVAR_RemoveInPostDeath)) {
        HandleDeathRemove();
        deathAnimator->SetFlag(AnimationConstants::animVAR_RemoveInPostDeath, false);
    }
    ResetFigure();
}

void DeathAnimatorController::ResetFigure()
{
    animationSpeed = 1;
    if (Animator* animator = ownerBrain ? ownerBrain->OwnerAnim() : nullptr)
        animator->speed = 1;
    if (materialDissolverSetManager)
        materialDissolverSetManager->ResetDissolvers();
}

void DeathAnimatorController::PoolObject_OnDestroy()
{
    if (deathAnimator)
        deathAnimator->SetEnabled(false);
    if (characterAnimator)
        characterAnimator->speed = 1;
    // Must come before ownerBrain is cleared, as it reaches the figure's animator through the
    // brain, and before animationSpeed becomes -1, as it sets that to 1.
    ResetFigure();
    if (scaledBone)
        scaledBone->SetLocalScale(startScale);
    scaledBone = nullptr;
    // Negative means that EachFrame leaves the thing alone. 0 wouldn't do, since it is a real
    // value: a halted animator, or a bone scaled to nothing.
    animationSpeed = materialDissolveValue = rootBoneScaleValue = -1;
    waitingVFX.clear();
    hitInfo = nullptr;
    ownerBrain = nullptr;
    waitForGroundCollision = false;
    deathRemoved = false;
}

// ---- Each frame

Transform* DeathAnimatorController::GetRootBone() const
{
    CharController* figure = ownerBrain ? ownerBrain->OwnerChar() : nullptr;
    return figure ? figure->GetAnimBone(AnimBoneID::Root) : nullptr;
}

void DeathAnimatorController::ScaleRootBone()
{
    Transform* bone = rootBoneScaleValue >= 0 ? GetRootBone() : nullptr;
    if (!bone)
        return;
    // The scale is remembered once per bone, because each frame multiplies that one and not the
    // current scale. At 0.5 the bone stays at half its size instead of shrinking to a quarter in
    // the next frame.
    if (scaledBone != bone) {
        scaledBone = bone;
        startScale = bone->GetLocalScale();
    }
    bone->SetLocalScale(startScale * rootBoneScaleValue);
}

void DeathAnimatorController::EachFrame()
{
    if (Animator* animator = animationSpeed >= 0 && ownerBrain ? ownerBrain->OwnerAnim() : nullptr)
        animator->speed = animationSpeed;
    if (materialDissolveValue >= 0 && materialDissolverSetManager)
        materialDissolverSetManager->OverrideCurveValue(materialDissolveValue);
    ScaleRootBone();
    // Without a ragdoll nothing could ever land, so that counts as landed and the death goes on to
    // its end.
    if (waitForGroundCollision && (!ragdoll || ragdoll->HasComeToRest() || ragdoll->RagdollFloorColliding())) {
        waitForGroundCollision = false;
        ProceedToDeathEnd();
    }
}

void DeathAnimatorController::EachFrameLate()
{
    // The list is emptied before the first effect is made, so each name is spawned once, and one
    // added meanwhile waits for the next frame.
    for (const std::string& name : std::exchange(waitingVFX, {}))
        SpawnVFX(name);
}

void DeathAnimatorController::SpawnVFX(const std::string& name)
{
    const Transform* root = GetRootBone();
    SceneObject* effect = WeaponEffects::CreateVFX(name, (root ? *root : GetTransform()).GetPosition(), Vector3::up, nullptr);
    if (effect) {
        effect->SetActive(true);
        // Looked for only with a brain, since the effect needs the brain's skinned mesh to begin.
        auto* surface = ownerBrain ? effect->GetComponent<TransitionVFXController>() : nullptr;
        if (surface)
            surface->InitialiseTransitionVFX(ownerBrain->GetFirstSkinnedMeshRenderer());
    }
    // Happens even if no effect could be made.
    if (ownerBrain)
        ownerBrain->ClearPropObjects();
}

// ---- The fall

void DeathAnimatorController::DeactivateRagdoll()
{
    if (ragdoll)
        ragdoll->EnableRagdoll(false, RagdollDeath2::RagdollDeathType::Normal);
}

void DeathAnimatorController::DAC_TriggerCharacterDeathAnim(int deathType)
{
    if (!characterAnimator)
        return;
    characterAnimator->SetNumber(AnimationConstants::animVAR_DeathType, static_cast<float>(deathType));
    characterAnimator->SetFlag(AnimationConstants::animTR_Death);
}

void DeathAnimatorController::DAC_ActivateRagdoll()
{
    // A death without a hit action has no blow to pass on, so the ragdoll is simply switched on.
    // Otherwise the action starts it with the hit that ActivateDeathEffect kept.
    if (!hasHitAction) {
        if (ragdoll)
            ragdoll->EnableRagdoll();
        return;
    }
    // Asked for anew, as the brain may have got other actions.
    auto* action = ownerBrain ? ownerBrain->FindActionOfKind<AIAction_Hit>() : nullptr;
    if (action && hitInfo)
        action->DoRagdoll_DAC(*hitInfo, -1);
}

void DeathAnimatorController::DAC_ActivateTransformRagdoll()
{
    if (ragdoll)
        ragdoll->EnableRagdoll(true, RagdollDeath2::RagdollDeathType::AlienTransformShedSkin);
}

// ---- The rest

void DeathAnimatorController::DAC_PlaySound(const std::string& sound)
{
    Sound::Play(sound, ownerBrain ? &ownerBrain->GetSceneObject() : nullptr);
}

void DeathAnimatorController::DAC_RemoveCivilianCharacter()
{
    if (auto* alien = ownerBrain ? ownerBrain->FindAction<AIAction_CivilianToAlien>() : nullptr)
        alien->RemoveCivilianCharacter();
}

void DeathAnimatorController::DAC_SpawnTransformCharacter()
{
    if (auto* alien = ownerBrain ? ownerBrain->FindAction<AIAction_CivilianToAlien>() : nullptr)
        alien->TransformToAlien();
}

// Looks for the dissolvers at first use, inactive children included, and keeps them. Returns null
// if the figure has none, and then onComplete isn't handed to anyone.
MaterialDissolverSetManager* DeathAnimatorController::StartDissolve(std::string_view dissolverID, const Callback<void()>& onComplete,
                                                                    float initialValue)
{
    if (!materialDissolverSetManager)
        materialDissolverSetManager = GetSceneObject().GetComponentInChildren<MaterialDissolverSetManager>(true);
    if (materialDissolverSetManager)
        materialDissolverSetManager->StartDissolve(dissolverID, onComplete, initialValue);
    return materialDissolverSetManager;
}

void DeathAnimatorController::DAC_ActivateMaterialDissolver(const std::string& dissolverID)
{
    // The end of this dissolve removes the brain. The variant for transformations below passes no
    // callback, so there the figure stays.
    StartDissolve(dissolverID, Bind<&DeathAnimatorController::HandleDeathRemove>(this), 0);
}

void DeathAnimatorController::DAC_ActivateMaterialDissolver_Transform(const std::string& dissolverID)
{
    StartDissolve(dissolverID, nullptr, 0);
}

void DeathAnimatorController::DAC_ActivateAppearMaterialDissolver(const std::string& dissolverID)
{
    if (MaterialDissolverSetManager* dissolvers = StartDissolve(dissolverID, nullptr, 1)) {
        // EachFrame goes on applying this value until it changes. The call below sets it at once,
        // so that the start doesn't wait for the next EachFrame.
        materialDissolveValue = 1;
        dissolvers->OverrideCurveValue(1);
    }
}

#include "world/characters/death/DeathAnimatorController.described.h"
