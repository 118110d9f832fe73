// DeathAnimatorController.h: what one sees of a death beside the fall: a figure freezes, dissolves or shines, and goes.
//
//     death->ActivateDeathEffect(hit, this, DeathMatrixManager::Instance()->GetDeathMatrixIndex(&brain, "freeze", modifier));
#pragma once

#include <string_view>
#include <vector>

#include "core/ObjectPool.h"
#include "engine/Math.h"
#include "engine/animation/StateBehaviour.h"

class AIAction_Hit;
class AIBrain;
class Animator;
class HitInfo;
class MaterialDissolverSetManager;
class RagdollDeath2;

/// Above the figure's own animator, with one beside it that plays the deaths. Their clips call what begins with DAC_, and drive the three
/// values.
class DeathAnimatorController final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(DeathAnimatorController)

public:
    int defaultAnimDeathIndex = 0; ///< that of a death without one

    // Below 0 they change nothing.
    TRANSIENT float animationSpeed = -1;        ///< of the figure's animator
    TRANSIENT float materialDissolveValue = -1; ///< from 0 (all there) to 1 (gone)
    TRANSIENT float rootBoneScaleValue = -1;

    void Initialise(AIBrain& owner) { ownerBrain = &owner; }
    /// The hit and its action may be null. An index below 0 stands for the default. False if no clip shows the death.
    bool ActivateDeathEffect(std::shared_ptr<HitInfo> hit, const AIAction_Hit* action, int deathIndex);
    /// The death goes on until its last part, and waits there.
    void PauseAtDeathEnd();
    void ProceedToDeathEnd();
    void Reset() { DAC_DoGenericResets(); }
    void DeactivateRagdoll();
    /// Once for each death.
    void HandleDeathRemove();

    // ---- Called by clips

    /// Of the figure's own animator.
    CALLABLE void DAC_TriggerCharacterDeathAnim(int deathType);
    /// The end of the death waits until the body lies on the floor.
    CALLABLE void DAC_WaitForCollision() { waitForGroundCollision = true; }
    CALLABLE void DAC_ActivateRagdoll();
    CALLABLE void DAC_ActivateTransformRagdoll();
    CALLABLE void DAC_PlaySound(const std::string& sound);
    CALLABLE void DAC_RemoveCivilianCharacter();
    CALLABLE void DAC_SpawnTransformCharacter();
    /// When the figure is in its pose.
    CALLABLE void DAC_SpawnVFX(const std::string& name) { waitingVFX.push_back(name); }
    CALLABLE void DAC_SpawnVFX_DISABLED() {}
    // The death goes by its name in DeathMatrixManager::DeathOverrideTypes. Who has dissolved by the first one is removed.
    CALLABLE void DAC_ActivateMaterialDissolver(const std::string& dissolverID);
    CALLABLE void DAC_ActivateMaterialDissolver_Transform(const std::string& dissolverID);
    /// The figure isn't there at first.
    CALLABLE void DAC_ActivateAppearMaterialDissolver(const std::string& dissolverID);
    CALLABLE void DAC_RemoveEnemy();
    CALLABLE void DAC_Remove();
    CALLABLE void DAC_DoGenericResets();

    void WhenStarted() override;
    /// Before the animators, which would otherwise show the last frame's speed.
    void EachFrame() override;
    void EachFrameLate() override;
    void PoolObject_OnDestroy() override;

private:
    void FindFigure();
    MaterialDissolverSetManager* StartDissolve(std::string_view dissolverID, const Callback<void()>& onComplete, float initialValue);
    void SpawnVFX(const std::string& name);
    Transform* GetRootBone() const;
    void ScaleRootBone();
    void ResetFigure();

    Ref<Animator> deathAnimator;
    Ref<Animator> characterAnimator;
    Ref<RagdollDeath2> ragdoll;
    Ref<MaterialDissolverSetManager> materialDissolverSetManager;
    Ref<AIBrain> ownerBrain;
    std::shared_ptr<HitInfo> hitInfo; ///< that has killed him
    bool hasHitAction = false;        ///< which lets him fall
    std::vector<std::string> waitingVFX;
    Ref<Transform> scaledBone; ///< null until it is scaled
    Vector3 startScale;        ///< that it had before
    bool waitForGroundCollision = false;
    bool deathRemoved = false;
};

/// On states of controllers. It only says how the figure dies there.
class DeathSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(DeathSMB)

public:
    enum class DeathType : std::int32_t { STAND = 0, CROUCH = 1, WALK = 2, RUN = 3 };

    DeathType deathType = DeathType::STAND;
};
