// CharController.h: a figure of a mission, whoever it is: its bones, and the weapons that it carries.
#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "core/ObjectPool.h"
#include "engine/Map.h"
#include "flow/sessions/PauseManager.h"
#include "world/characters/AnimBoneID.h"

class AIBrain;
class Animator;
class Collider;
class DRCM;
class Material;
class Rigidbody;
class WeaponController;
enum class Layers;

/// The player's own figure does some of it in his way.
class CharController : public Component, public IPoolRecycleable, public IPauseable
{
    REFLECTED_OBJECT(CharController)

public:
    // ---- From its spawn to its end

    void PoolObject_Start() override { PoolInit(); }
    void PoolObject_OnDestroy() override { PoolDestroy(); }
    virtual void PoolInit();
    virtual void PoolDestroy();
    /// It is in its place, and has its weapons.
    virtual void PostSpawn();
    void OnPause(bool doPause) override;
    void Kill();
    bool IsDead() const;
    /// It goes, with its weapons, in the next frame.
    void SetFlaggedForRemoval() { flaggedForRemoval = true; }
    void ClearFlaggedForRemoval() { flaggedForRemoval = false; }
    bool IsFlaggedForRemoval() const { return flaggedForRemoval; }
    void EachFrame() override;

    // ---- What it consists of. Any of these may be null

    AIBrain* GetAIBrain();
    Animator* GetAnimator();
    Transform* GetAnimBone(AnimBoneID id);
    /// By the name or the number of an AnimBoneID.
    Transform* GetAnimBone(std::string_view id);
    Transform* GetHead();
    Transform* GetNeck() const { return FindBone("Neck"); }
    /// Below it are all bones.
    Transform* GetGameRoot() const { return FindBone("GameRoot"); }
    // The world's origin if it has none.
    Vector3 GetHeadPos();
    Vector3 GetGameRootPos() const;
    /// The body that its colliders belong to, once it has spawned.
    Rigidbody* GetRigidbody() const { return rigidbodyRef; }
    const std::vector<Ref<DRCM>>& DRCMs();
    const std::vector<Ref<Material>>& GetSkinMaterials();
    /// Not one of its puppet.
    Collider* FindNearestCollider(Vector3 hitPoint);
    // The puppet calls one of its bones otherwise.
    static std::string_view RemapBoneNameNormalToPuppet(std::string_view name);
    static std::string_view RemapBoneNamePuppetToNormal(std::string_view name);

    void SetSkinAndWeaponRenderState(bool skinShow, bool weaponShow, bool forced);
    /// In a match: as this player sees the figure, and as the other one does. False if there is no match.
    bool SetReplicaRenderState(bool localState, bool remoteState);

    // ---- Its weapons, in the order in which they came. Those asked for may be null, and an index that doesn't exist changes nothing

    const std::vector<Ref<WeaponController>>& Weapons() const { return weapons; }
    /// Null if the object is no weapon.
    WeaponController* AddWeapon(SceneObject* weapon, bool leftHand);
    void DestroyWeapons();
    /// The current one.
    WeaponController* GetWeapon() const;
    /// By the friendly id of its card.
    WeaponController* GetWeapon(std::string_view baseID) const;
    WeaponController* GetWeaponByIndex(int index) const;
    WeaponController* GetWeaponPrevious() const;
    /// Empty if there is none.
    std::string GetWeaponPreviousID() const;
    int GetWeaponCount() const;
    /// -1 if it has none.
    int GetWeaponBaseIDToIndex(std::string_view baseID) const;
    bool OwnsWeapon(const WeaponController& weapon) const;

    /// Only notes it.
    void SetCurrentWeapon(int index);
    /// The next one in that direction, below 0 for backwards.
    int WeaponCycle(int index, int direction, bool gunsOnly) const;
    /// Takes the next one.
    void WeaponCycle();
    /// The animation is the number of that by which the new one is taken up; 0 for none.
    virtual void WeaponSwitch(int index, bool canShow, bool forced, int newWeaponAnim);
    virtual void ActivateCurrentWeapon(bool canChangeAnim, int newWeaponAnim, bool forceZoomReset);
    virtual void DeactivateCurrentWeapon();
    virtual void SetWeaponSwitchEnabled(bool enabled);

    /// Of the bone that holds it.
    virtual std::string_view GetWeaponParentBoneName(const WeaponController& weapon, bool leftHand) const;
    /// The current one, by its grip. Both may be null; then it is the figure itself, or the weapon's origin.
    void ReparentWeapon(Transform* newParent, Transform* gripLocator);
    /// The current one.
    void SetWeaponRenderState(bool show);
    void DropWeapons(Vector3 impulse);
    void FreezeWeapons(float seconds);
    /// See WeaponController::deferKillShotMuzzleFlash. Also those of its double in a match.
    void SetWeaponDeferKillShotMuzzleFlash(bool defer);
    /// Rounds in the current one.
    int WeaponClipAmmo() const;

    // ---- What else it carries, by ids. Whoever hands something over may let it go before that is destroyed

    /// An empty or unknown bone stands for the figure itself.
    void AttachEquipmentToBone(SceneObject& equipment, std::string_view boneName, const std::string& id);
    void EnableEquipment(std::string_view id, bool enabled);
    /// Null if it has none.
    SceneObject* GetEquipment(std::string_view id) const;
    void SetEquipmentLayer(Layers layer);
    /// It stays where it is.
    void ReleaseEquipment(const SceneObject& object);
    void ReleaseAllEquipment() { equipment.clear(); }
    /// It falls down, and is gone after so many seconds.
    void DropEquipment(SceneObject& object, float destroyDelay);
    void DropEquipment(std::string_view id, float destroyDelay);
    void DropAllEquipment(float destroyDelay);

protected:
    /// The one that belongs to the figure, not to its puppet. Null if there is none.
    Transform* FindBone(std::string_view name) const;

private:
    static constexpr std::size_t boneCount = 11;

    void DestroyCharacterAndWeapons();
    bool HasWeapon(int index) const { return index >= 0 && index < static_cast<int>(weapons.size()); }

    std::vector<Ref<WeaponController>> weapons;
    int selectedWeapon = 0;
    int previousWeapon = -1;
    Ref<Rigidbody> rigidbodyRef;
    Map<std::string, Ref<SceneObject>> equipment;
    std::array<std::optional<Ref<Transform>>, boneCount> bones; ///< by AnimBoneID, once somebody has asked; null for one that it lacks
    bool flaggedForRemoval = false;
};
