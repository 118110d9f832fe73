#include "world/characters/CharController.h"

#include "engine/SceneObject.h"
#include "world/weapons/WeaponController.h"

void CharController::PoolInit() {}
void CharController::PoolDestroy() {}
void CharController::PostSpawn() {}
void CharController::OnPause(bool /*doPause*/) {}
void CharController::Kill() {}

bool CharController::IsDead() const
{
    return false;
}

void CharController::SetFlaggedForRemoval() {}

AIBrain* CharController::GetAIBrain()
{
    return nullptr;
}

Animator* CharController::GetAnimator()
{
    return nullptr;
}

Transform* CharController::GetAnimBone(AnimBoneID /*id*/)
{
    return nullptr;
}

Transform* CharController::GetAnimBone(std::string_view /*id*/)
{
    return nullptr;
}

Transform* CharController::GetHead()
{
    return nullptr;
}

Vector3 CharController::GetHeadPos()
{
    return {};
}

const std::vector<Ref<DRCM>>& CharController::DRCMs()
{
    static const std::vector<Ref<DRCM>> none;
    return none;
}

const std::vector<Ref<Material>>& CharController::GetSkinMaterials()
{
    static const std::vector<Ref<Material>> none;
    return none;
}

Collider* CharController::FindNearestCollider(Vector3 /*hitPoint*/)
{
    return nullptr;
}

std::string_view CharController::RemapBoneNameNormalToPuppet(std::string_view /*name*/)
{
    return {};
}

void CharController::SetSkinAndWeaponRenderState(bool /*skinShow*/, bool /*weaponShow*/, bool /*forced*/) {}

bool CharController::SetReplicaRenderState(bool /*localState*/, bool /*remoteState*/)
{
    return false;
}

WeaponController* CharController::AddWeapon(SceneObject* /*weapon*/, bool /*leftHand*/)
{
    return nullptr;
}

void CharController::DestroyWeapons() {}

WeaponController* CharController::GetWeapon() const
{
    return nullptr;
}

WeaponController* CharController::GetWeapon(std::string_view /*baseID*/) const
{
    return nullptr;
}

WeaponController* CharController::GetWeaponByIndex(int /*index*/) const
{
    return nullptr;
}

WeaponController* CharController::GetWeaponPrevious() const
{
    return nullptr;
}

std::string CharController::GetWeaponPreviousID() const
{
    return {};
}

int CharController::GetWeaponCount() const
{
    return 0;
}

int CharController::GetWeaponBaseIDToIndex(std::string_view /*baseID*/) const
{
    return 0;
}

bool CharController::OwnsWeapon(const WeaponController& /*weapon*/) const
{
    return false;
}

void CharController::SetCurrentWeapon(int /*index*/) {}

int CharController::WeaponCycle(int /*index*/, int /*direction*/, bool /*gunsOnly*/) const
{
    return 0;
}

void CharController::WeaponSwitch(int /*index*/, bool /*canShow*/, bool /*forced*/, int /*newWeaponAnim*/) {}
void CharController::ActivateCurrentWeapon(bool /*canChangeAnim*/, int /*newWeaponAnim*/, bool /*forceZoomReset*/) {}
void CharController::DeactivateCurrentWeapon() {}
void CharController::SetWeaponSwitchEnabled(bool /*enabled*/) {}

std::string_view CharController::GetWeaponParentBoneName(const WeaponController& /*weapon*/, bool /*leftHand*/) const
{
    return {};
}

void CharController::ReparentWeapon(Transform* /*newParent*/, Transform* /*gripLocator*/) {}
void CharController::SetWeaponRenderState(bool /*show*/) {}
void CharController::DropWeapons(Vector3 /*impulse*/) {}
void CharController::FreezeWeapons(float /*seconds*/) {}
void CharController::SetWeaponDeferKillShotMuzzleFlash(bool /*defer*/) {}

#include "world/characters/CharController.described.h"
