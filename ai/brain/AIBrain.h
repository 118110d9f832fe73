// AIBrain.h: what a figure does, be it an enemy, the player or somebody at a wheel. It does so by its actions.
//
// What it knows stands in parts, which are its first fields, and what it does with that in the sources beside them.
#pragma once

#include <memory>
#include <optional>

#include "ai/brain/AIAction.h"
#include "core/ObjectPool.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"
#include "flow/sessions/PauseManager.h"
#include "flow/sessions/ReplicaKey.h"
#include "world/weapons/IHealthCarrier.h"
#include "world/weapons/WeaponOwner.h"

class AIBrainStatus;
class AIPathBrain;
class Animator;
class AnimatorController;
class CharController;
class CharacterSkinInstance;
class DeathAnimatorController;
class EnemyHUD;
class MarkUp;
class MarkUpOwner;
class Material;
class PlayerController;
class ProjectileCore;
class RagdollDeath2;
class ShieldDestruction;
class SkinnedMeshRenderer;
class SMk_Player;
class SMk_Spawn;
class SMk_Waypoint;
class WeaponController;
enum class DamageType : std::int32_t;
enum class TagType : std::int32_t;
struct Bounds;
struct BrainBody;
struct BrainHealth;
struct BrainMarker;
struct BrainOverrides;
struct BrainTurn;

/// A behaviour that an author has prepared for one brain.
struct AIMultiAction {
    REFLECTED(AIMultiAction)

    std::string multiActionName;
    std::string actionString; ///< see BehaviourText.h
};

/// Weighs its actions in each frame, and calls them as ActionWeights tells. AIBrainManager makes it.
class AIBrain final : public Component, public IPoolRecycleable, public IPauseable, public IHealthCarrier
{
    REFLECTED_OBJECT(AIBrain)

public:
    static constexpr int frameOrder = MissionOrder::brains;

    AIBrain();
    ~AIBrain() override;

    // Its parts. A new field belongs into one of them: then only those are compiled who include it.
    TRANSIENT const std::unique_ptr<BrainBody> body;           ///< its figure: ai/body/BrainBody.h
    TRANSIENT const std::unique_ptr<BrainHealth> health;       ///< health and death: ai/character/BrainHealth.h
    TRANSIENT const std::unique_ptr<BrainMarker> marker;       ///< its spawn point, and what the player reads: ai/character/BrainMarker.h
    TRANSIENT const std::unique_ptr<BrainOverrides> overrides; ///< what its text says about the figure: ai/character/BrainOverrides.h
    TRANSIENT const std::unique_ptr<BrainTurn> turn;           ///< what it does now: ai/brain/BrainTurn.h

    Ref<Animator> linkedAnimator; ///< moves with the figure until that is unparented
    std::vector<AIMultiAction> multiActions;
    TRANSIENT bool brainActive = true; ///< it has no turn otherwise, but for late calls
    TRANSIENT float stairSpeedMult = 1;
    TRANSIENT std::string remapBrainAudio; ///< what the names of its sounds have in place of "enemy"
    TRANSIENT bool isEnemy = true;         ///< of the player
    TRANSIENT bool spawnActive = true;     ///< the figure appears at once
    TRANSIENT WeaponOwner weaponOwnerType = WeaponOwner::Enemy;
    TRANSIENT bool hasHitAction = false;
    TRANSIENT bool isDisguised = false; ///< looks like a civilian
    TRANSIENT ReplicaKey replicaKey;
    TRANSIENT std::string hiddenTargetID;     ///< of a live event's hidden target
    TRANSIENT Ref<Transform> targetTransform; ///< what it attacks
    TRANSIENT bool hasPathBrainHint = true;   ///< the figure can walk

    // ---- Its figure

    /// Null without one.
    CharController* OwnerChar() const;
    /// The figure's controller if it is the player's, or null.
    PlayerController* OwnerPlayerController() const;
    Animator* OwnerAnim();
    SkinnedMeshRenderer* GetFirstSkinnedMeshRenderer() const;
    AIBrainStatus* BrainStatus() const;
    /// Made when it is first asked for. Null if the figure isn't to walk.
    AIPathBrain* PathBrain();
    /// Lets its rig fall, and stand on the ground by its capsule. False if that has no body or capsule, or does so already.
    bool InitPathBrainPhysics();
    /// It stands for the rest of this frame.
    void KillPathSpeed();
    MarkUpOwner* GetMarkUpOwner() const;
    CharacterSkinInstance* GetSkin() const;
    /// Hides whatever its skin has on the head.
    void TurnOffHeadElements();
    /// Where its objects go. The first hint stays.
    int LayerHint() const;
    void SetLayerHint(int layer);
    bool SetRender(bool show, bool forced);
    bool IsRendering() const;
    /// Its skin turns white for a moment.
    void Flash();
    void SetSkinUpdateOffscreen(bool update);
    void SetSkinBounds(const Bounds& bounds);
    /// None without a skin.
    const std::vector<Ref<Material>>& GetSkinMaterials();
    /// By which deaths are chosen: its skin's flag "cat=", or "default".
    const std::string& EnemyTypeID() const;
    /// Its skin's flag "audio=", or empty.
    const std::string& EnemyTypeAudioSuffix() const;
    bool IsFemale() const;
    /// Moves its object out of whatever carries it.
    bool UnparentBrain(bool unparentLinkedAnimator, float heightAdjust, bool hide);

    // ---- Its animation

    /// Whether there is one for its weapon and actions.
    bool SetAnimController();
    /// The one of that name that suits its weapon.
    bool SetAnimController(std::string_view controller);
    bool SetAnimController_Raw(std::string_view controller);
    /// At the end of the frame.
    void ReturnToPreviousAnimController();
    /// Of a parameter that its controller may lack.
    float GetAnimFloat(std::int32_t parameter, float otherwise);
    /// Rich text for developers.
    std::string GetAnimationValues();

    /// How the clips of this frame move the figure. Its actions decide what becomes of it.
    void SetAnimatorMovement(Vector3 movement, Quaternion rotation);
    TRANSIENT bool applyAnimatorMovement = true; ///< false drops the next one
    float AnimMovementSpeed() const;
    /// 1 in place of 0 or less.
    void SetAnimMovementScale(float scale);
    /// Moves and turns its object by them.
    void ApplyAnimPlaceAnimMovement(float scale);

    // What its clips tell.
    void OnAnimEvent_AIBrainHandler(std::string_view event);
    void OnAnimEvent_MessageRelay(std::string_view message);
    void AnimEventPlaySound(std::string_view sound);
    bool AnimEventRagdollMe();
    bool AnimEventUnparentBrain();

    /// Replaces what the clips do to the bone, until this life ends. A null bone changes nothing.
    void AddIKPassBoneRotation(Transform* bone, Quaternion localRotation);
    /// The clips have made a pose, which may be corrected now.
    void CorrectPose();

    // ---- Its actions

    /// Null if it has none of that token, or class. Ask anew each time: a brain may get other actions.
    /// By their token, those can be found, too, that have done their work and left.
    AIAction* FindAIAction(std::string_view token) const;
    template<class T>
    T* FindAction() const
    {
        return static_cast<T*>(FindAction(*reflect::TypeOf<T>()));
    }
    /// The first one that is a T or derives from it.
    template<class T>
    T* FindActionOfKind() const
    {
        return static_cast<T*>(FindActionOfKind(*reflect::TypeOf<T>()));
    }
    /// The same as FindAction for the brains on this object and below it, or above it.
    template<class T>
    T* FindActionInChildren() const
    {
        return static_cast<T*>(FindActionInChildren(*reflect::TypeOf<T>()));
    }
    template<class T>
    T* FindActionInParents() const
    {
        return static_cast<T*>(FindActionInParents(*reflect::TypeOf<T>()));
    }
    /// Fails if there is one of the same class.
    bool RegisterAIAction(std::shared_ptr<AIAction> action);
    /// Before the next frame. Nothing happens if it has none.
    void RemoveAction(const reflect::Type& type);
    /// Replaces all that it has, also while one of them is at work. See BehaviourText.h.
    void SetAIActions(const std::string& behaviour);
    /// The same behaviours with another text wherever the token stands.
    static std::vector<std::string> TokenizeAIStrings(std::vector<std::string> behaviours, std::string_view token,
                                                      std::string_view replacement);
    /// The behaviour that it has.
    const std::string& ActionString() const;
    /// One of multiActions, and the first for a number that none has. It begins with the next frame, unless it is to be at once.
    void SetMultiActionIndex(int index, bool atOnce);
    /// "NONE" without one.
    const std::string& ActiveMultiAction() const;
    /// These go to each action.
    void PostCharacterSetup();
    void PostWeaponAdd();
    void OnSpawned();
    void RelayUserEvent(std::string_view id, void* data);
    void RelayTimelineMessageToAIActions(std::string_view range, const TimelineEvent& event);
    /// To all but its source.
    void SendCrossActionMessage(std::string_view message, AIAction& source);
    void SendAnimationStateMessage(std::string_view message, bool entered);
    /// The next waypoint is null at the end of the path.
    void HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next);

    /// For those who bring news to all actions. Who comes meanwhile isn't called. It ends, and returns false, when one of them has given
    /// the brain other actions.
    template<class Call>
    bool ForEachAction(Call call)
    {
        return ForEach(actions, call);
    }

    // ---- Where it is

    /// Over the ground, in metres per second.
    float CurrentMoveSpeed() const;
    /// Whether the main camera has it in its picture, or not further beside it than these parts of its width and height.
    bool IsOnScreen(float widthOff, float heightOff) const;
    bool IsOffScreen(float widthOff, float heightOff) const { return !IsOnScreen(widthOff, heightOff); }

    // ---- For actions that follow a finger, by its index in InputManager

    static bool PressDown(int index);
    static bool Press(int index);
    static bool PressUp(int index);
    /// In pixels. Nothing unless it touches the screen.
    static std::optional<Vector2> PressPosition(int index);

    // ---- Health and death

    int GetID() const override;
    float GetHealth() const override;
    float MaxHealth() const;
    /// From 0 to 1.
    float NormalisedHealth() const;
    bool IsDead() const;
    void SetHealth(float amount);
    void SetFullHealth(float amount, float max);
    void ResetHealth();
    void SetDefence(float amount);
    float Defence() const;
    /// Defence takes it first.
    void SetDamage(float damage);
    void HitBrainWithKillDamage(DamageType type, AIBrain* killer);
    void UpdateHealthRegeneration();
    bool CanHitBrain(HitInfo& hit);
    /// Actions are asked in their order until one deals with it. In its first frame it can't be hit, if the server says so. The mission
    /// hears of it if the brain dies.
    void HitBrain(HitInfo& hit);
    void HitBrainAllowFirstFrameKill(HitInfo& hit);
    void HitBrain(HitInfo& hit, AIBrain* killer);
    /// The mission decides its fate, such as a boss's.
    void SetImpendingDeath();
    /// By a hit that nobody survives.
    void KillMe();
    /// After so many seconds.
    void DelayedKill(float delay);
    /// It is dead, whatever health it had, and the level and the mission hear of it. Only the first death of a life counts.
    void DieOf(HitInfo& hit);
    /// It is gone, and no action sees a hit.
    void InstantDestroy();
    void RemoveBrainAndRagdoll();
    /// What lets its figure fall, and what else shows its death. Null if it has none.
    RagdollDeath2* GetRagdollDeath() const;
    DeathAnimatorController* GetDeathAnimatorController() const;
    void ResetRagdoll();
    /// The chance is from 0 to 1.
    void ActivateRagdollFromAnim(float chance);
    void PauseAtDeathEnd();
    void ProceedToDeathEnd();
    void RegisterProjectileHit(const ProjectileCore& core);

    // ---- What it means to the mission

    /// Counts that for its spawn point.
    void UpdateCriteriaCustom(std::string_view criterion);
    void UpdateCriteriaExit();
    bool IsPlayer() const;
    bool IsEnemy(bool spawnClassCheck, bool spawnFriendlyFlagCheck);
    void RemoveDisguise();
    bool IsDestructible() const;
    bool IsBuddy() const;
    /// Null if no spawn point has made it, or once it was removed.
    const std::shared_ptr<SMk_Spawn>& MarkUpSpawner() const;
    std::string GetMarkUpID() const;
    /// The marker itself, or null.
    MarkUp* GetMarkUp() const;
    /// To the commands that the level's script has tied to its marker.
    void SendToMarkUp(std::string_view message);
    /// "DEATH", but only once in each life, whichever of its actions tells it.
    void TellDeath();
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
    /// Turns its object over the ground, by so many degrees a second.
    void AdjustFacingToTargetPoint(Vector3 target, float turnSpeed);
    /// In the next pose its head looks there. The weight is from 0 to 1.
    void SetLookAt(Vector3 position, float weight);
    Vector3 GetLookAtPosition() const;
    /// Whether no wall stands in the way. The direction may have any length.
    static bool DoRaycastFireCheck(Vector3 source, Vector3 direction, float distance);
    /// Whether its weapon has a free line of fire. Looks only when it's the turn of that slot: see ScenarioManager::rcSpreadIndex.
    bool DoRaycastFireCheck(Vector3 target, int spreadWorkIndex);

    /// The current one, or null.
    WeaponController* GetWeapon() const;
    /// Below 0 the clip is filled.
    void ReloadWeapon(int clipSize = -1);
    /// Its tip is where the new parent is.
    void ReparentWeapon(Transform& newParent);
    int GetShotsLeft() const;
    /// Null if it can't be made. The bone is an AnimBoneID by name; without one it hangs on the figure itself.
    SceneObject* AddPropObject(std::string_view propID, std::string_view attachToBoneID);
    /// It goes with this life.
    void RegisterPropObject(SceneObject& prop);
    void DeRegisterPropObject(const SceneObject& prop);
    void ClearPropObjects();
    ShieldDestruction* GetShield();

    // ---- Tags, and its part of the HUD

    bool CanTag() const;
    void OnTagBrain(bool tag);
    /// What the player reads of it is found out anew.
    void ForceTaggingRefresh();
    /// Of a figure that has one, else empty.
    const std::string& GetScreenName();
    /// What the player reads while he looks at it.
    const std::string& GetTaggingID();
    void OnScopeOver(int frame, bool zoomed, bool showDontShoot);
    void AttachHUD(EnemyHUD& hud);
    void DetachHUD();
    bool InScopeCoolDownPeriod() const;
    /// How long the scope must rest on it, in seconds.
    float TagTime() const;
    void ForceHealthShow();

    void EachFrame() override;
    void EachFrameLate() override;
    void OnPause(bool doPause) override;
    void PoolObject_Start() override;
    void PoolObject_OnDestroy() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

private:
    friend class AIBrainManager;

    void SetAnimController(AnimatorController* controller);
    void PostAnimSetup();
    std::string GetAnimControllerNameByWeaponType(std::string_view controller) const;
    /// Finds what its figure consists of, before that carries others.
    void StartUpBody();
    /// The figure is as it was before this life.
    void ForgetBody();
    std::shared_ptr<SMk_Player> GetPlayerSpawn() const;
    TagType GetTagType();
    /// To the mission, once in each life. A shot does that itself at its end, for all that it has killed.
    void ReportDeath(HitInfo& hit);

    using Actions = std::vector<std::shared_ptr<AIAction>>;

    void LetGo() override;
    AIAction* FindAction(const reflect::Type& type) const;
    AIAction* FindActionOfKind(const reflect::Type& type) const;
    AIAction* FindActionInChildren(const reflect::Type& type) const;
    AIAction* FindActionInParents(const reflect::Type& type) const;

    // ---- How it gets its actions, in this order

    void StartUpBrain();
    /// The marker may be null.
    void OnCreateBrain(std::shared_ptr<SMk_Spawn> spawn, std::string_view behaviour);
    void InitialiseActions(const std::string& behaviour);
    void ClearOutActions();
    /// The only place that tells the point of a figure that goes. With autoSpawn another one comes at once.
    void LeaveSpawnPoint(bool autoSpawn);
    /// The figure's next life begins as its first one did. Parts need nothing; a field of this class itself is also reset here.
    void ForgetLife();

    // ---- Its frame

    template<class List, class Call>
    bool ForEach(const List& list, Call call)
    {
        const int current = behaviourCount;
        for (std::size_t i = 0, count = list.size(); i < count; ++i) {
            call(*list[i]);
            if (behaviourCount != current)
                return false;
        }
        return true;
    }
    void ApplyMultiAction();
    void MeasureSpeed();
    void FadeSkin();
    void RunActions();
    void RemoveActions();
    /// Chooses who is active and who runs in the background, and returns the highest weight outside that.
    int EvaluateActions();

    Actions actions;        ///< in the order in which they came
    int behaviourCount = 0; ///< how often it has got other actions
};
