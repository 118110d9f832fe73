// AIBrain.h: what a figure does, be it an enemy, the player or somebody at a wheel. It does so by its actions.
#pragma once

#include "ai/brain/AIAction.h"
#include "core/ObjectPool.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/MissionOrder.h"
#include "flow/sessions/PauseManager.h"
#include "flow/sessions/ReplicaKey.h"
#include "world/weapons/IHealthCarrier.h"
#include "world/weapons/WeaponOwner.h"

class AIBrainStatus;
class AIPathBrain;
class Animator;
class CharController;
class EnemyHUD;
class MarkUpOwner;
class PlayerController;
class ProjectileCore;
class ShieldDestruction;
class SkinnedMeshRenderer;
class SMk_Spawn;
enum class DamageType : std::int32_t;

/// Weighs its actions in each frame, and calls them as ActionWeights tells. AIBrainManager makes it.
class AIBrain final : public Component, public IPoolRecycleable, public IPauseable, public IHealthCarrier
{
    REFLECTED_OBJECT(AIBrain)

public:
    static constexpr int frameOrder = MissionOrder::brains;

    Ref<Animator> linkedAnimator;      ///< moves with the figure until that is unparented
    TRANSIENT bool isEnemy = true;     ///< of the player
    TRANSIENT bool spawnActive = true; ///< the figure appears at once
    TRANSIENT WeaponOwner weaponOwnerType = WeaponOwner::Enemy;
    TRANSIENT int numHitsOnNewShell = 0;
    TRANSIENT float aliveTime = 0; ///< in seconds
    TRANSIENT bool hasHitAction = false;
    TRANSIENT bool isDisguised = false; ///< looks like a civilian
    TRANSIENT ReplicaKey replicaKey;
    TRANSIENT std::string hiddenTargetID;     ///< of a live event's hidden target
    TRANSIENT Ref<Transform> targetTransform; ///< what it attacks

    // ---- Its figure

    /// Null without one.
    CharController* OwnerChar() const;
    /// The same if it is the player's, or null.
    PlayerController* OwnerPlayerController() const;
    Animator* OwnerAnim() const;
    SkinnedMeshRenderer* GetFirstSkinnedMeshRenderer() const;
    AIBrainStatus* BrainStatus() const;
    /// Made when it is first asked for. Null if the figure isn't to walk.
    AIPathBrain* PathBrain();
    MarkUpOwner* GetMarkUpOwner() const;
    /// Where its objects go. The first hint stays.
    int LayerHint() const;
    void SetLayerHint(int layer);
    bool SetRender(bool show, bool forced);
    bool IsRendering() const;
    void SetSkinUpdateOffscreen(bool update);
    std::string EnemyTypeID() const;
    bool IsFemale(bool refreshSkin);
    /// Moves its object out of whatever carries it.
    bool UnparentBrain(bool unparentLinkedAnimator, float heightAdjust, bool hide);

    // ---- Its animation

    /// Whether there is one for its weapon and actions.
    bool SetAnimController();
    bool SetAnimController_Raw(std::string_view controller);
    void ReturnToPreviousAnimController();
    /// How the clips of this frame move the figure.
    void SetAnimatorMovement(Vector3 movement, Quaternion rotation);
    void AnimEventPlaySound(std::string_view sound);
    bool AnimEventRagdollMe();

    // ---- Its actions

    /// Null if it has none of that token, or class. Ask anew each time: a brain may get other actions.
    AIAction* FindAIAction(std::string_view token) const;
    template<class T>
    T* FindAction() const
    {
        return static_cast<T*>(FindAction(*reflect::TypeOf<T>()));
    }
    /// Fails if there is one of the same class.
    bool RegisterAIAction(std::shared_ptr<AIAction> action);
    /// These go to each action.
    void PostCharacterSetup();
    void PostWeaponAdd();
    void OnSpawned();
    void RelayUserEvent(std::string_view id, void* data);
    void RelayTimelineMessageToAIActions(std::string_view range, const TimelineEvent& event);

    // ---- Health and death

    int GetID() const override;
    float GetHealth() const override;
    float MaxHealth() const;
    /// From 0 to 1.
    float NormalisedHealth() const;
    bool IsDead() const;
    void SetHealth(float amount);
    void SetFullHealth(float amount, float max);
    /// Defence takes it first.
    void SetDamage(float damage);
    void HitBrainWithKillDamage(DamageType type, AIBrain* killer);
    void UpdateHealthRegeneration();
    bool CanHitBrain(HitInfo& hit);
    void HitBrain(HitInfo& hit);
    void HitBrain(HitInfo& hit, AIBrain* killer);
    void KillMe();
    void KillMe(HitInfo* hit);
    void InstantDestroy();
    void RemoveBrainAndRagdoll();
    void ResetRagdoll();
    /// The chance is from 0 to 1.
    void ActivateRagdollFromAnim(float chance);
    void PauseAtDeathEnd();
    void ProceedToDeathEnd();
    void RegisterProjectileHit(const ProjectileCore& core);

    // ---- What it means to the mission

    void UpdateCriteriaHit(HitInfo& hit);
    void UpdateCriteriaExit();
    void ResolveItemHitCriteria(HitInfo& hit, std::vector<MissionCriteria::Entry>& entries);
    bool IsPlayer() const;
    bool IsEnemy(bool spawnClassCheck, bool spawnFriendlyFlagCheck);
    void RemoveDisguise();
    bool IsDestructible() const;
    bool IsBuddy() const;
    /// Null if no spawn point has made it, or once it was removed.
    const std::shared_ptr<SMk_Spawn>& MarkUpSpawner() const { return markupSpawner; }
    std::string GetMarkUpID() const;
    /// Gives back the markers that it holds.
    void CleanUpMarkUps();
    void HandleTriggeredRemoval();
    /// Before it gets other actions, or ends.
    void DestroyBrainBits();
    void SetReturnToPool(bool autoSpawn);

    // ---- Targets, weapons and what it carries

    /// Where others aim at it. -1 takes any such place, -2 the next one each time.
    Transform* GetTargetPosition(int index);
    Transform* GetAttackTargetTransform();
    /// Whether it has the target in its sights now.
    bool AdjustAimToTargetPoint(Vector3 target, float trackWeight, float rate, bool clampFacing, bool doRaycastCheck);
    /// Below 0 the clip is filled.
    void ReloadWeapon(int clipSize = -1);
    SceneObject* AddPropObject(std::string_view propID, std::string_view attachToBoneID);
    void RegisterPropObject(SceneObject& prop);
    void ClearPropObjects();
    ShieldDestruction* GetShield();

    // ---- Tags, and its part of the HUD

    bool CanTag() const;
    void OnTagBrain(bool tag);
    void OnScopeOver(int frame, bool zoomed, bool showDontShoot);
    void AttachHUD(EnemyHUD& hud);
    void DetachHUD();
    bool InScopeCoolDownPeriod() const;
    /// In seconds.
    float TagTime() const;

    void EachFrame() override;
    void EachFrameLate() override;
    void OnPause(bool doPause) override;
    void PoolObject_Start() override;
    void PoolObject_OnDestroy() override;

private:
    using Actions = std::vector<std::shared_ptr<AIAction>>;

    void LetGo() override;
    AIAction* FindAction(const reflect::Type& type) const;
    /// Chooses who is active and who runs in the background, and returns the highest weight outside that.
    int EvaluateActions();

    Actions actions; ///< in the order in which they came
    Actions activeActions;
    Actions backgroundActions; ///< stay until an action wants no others
    std::shared_ptr<SMk_Spawn> markupSpawner;
};
