#include "world/weapons/WeaponController.h"

#include "engine/SceneObject.h"
#include "world/characters/IKMode.h"
#include "world/weapons/Shell.h"

AIBrain* WeaponController::GetOwnerBrain()
{
    return nullptr;
}

void WeaponController::SetWeaponStats(std::shared_ptr<const WeaponStats> /*stats*/) {} // NOLINT(performance-unnecessary-value-param)

std::shared_ptr<const ProjectileInfo> WeaponController::GetProjectileInfo() const
{
    return {};
}

std::string WeaponController::GetBaseID() const
{
    return {};
}

float WeaponController::GetDamagePerBlast() const
{
    return 0;
}

bool WeaponController::IsGun() const
{
    return false;
}

bool WeaponController::IsGadget() const
{
    return false;
}

bool WeaponController::IsDualWield() const
{
    return false;
}

bool WeaponController::HasScopeOverlay() const
{
    return false;
}

bool WeaponController::IsSupercharged() const
{
    return false;
}

WeaponController* WeaponController::GetAltWeapon() const
{
    return nullptr;
}

bool WeaponController::GetAltFire() const
{
    return false;
}

bool WeaponController::CanFire() const
{
    return false;
}

bool WeaponController::CanFireNow() const
{
    return false;
}

bool WeaponController::CanFireAfterTimestep() const
{
    return false;
}

bool WeaponController::IsBulletInChamber() const
{
    return false;
}

bool WeaponController::GetBoltActionRequired() const
{
    return false;
}

void WeaponController::SetBoltActionRequired(bool /*required*/) {}
void WeaponController::Reload(int /*forceClipAmount*/) {}
void WeaponController::FreezeWeapon(float /*seconds*/) {}
void WeaponController::SetTargetPosition(Vector3 /*target*/) {}
void WeaponController::SetSourcePosition(bool /*overrideSource*/, Vector3 /*source*/) {}
void WeaponController::SetTargetChar(CharController* /*character*/, bool /*targetCharOnly*/) {}
void WeaponController::SetTargetTransform(Transform* /*target*/) {}
void WeaponController::SetProjectileFlags(int /*flags*/) {}

void WeaponController::SetObjectiveInfo(bool /*killShot*/, bool /*objectiveCompletionShot*/, bool /*showCamera*/,
                                        const RCHit& /*killShotHit*/)
{
}

void WeaponController::ProcessBuffs() {}
void WeaponController::ForceRandomSeed(bool /*force*/, int /*seed*/) {}
void WeaponController::StartFiring() {}
void WeaponController::StopFiring(bool /*useAlt*/) {}

bool WeaponController::FireAsAnim(Vector3 /*target*/)
{
    return false;
}

bool WeaponController::FireBurst(int /*amount*/, Vector3 /*target*/)
{
    return false;
}

bool WeaponController::FireNow(const WeaponStats& /*stats*/, Transform* /*targetTransform*/, HitTestType /*test*/)
{
    return false;
}

void WeaponController::SetManualFiring(bool /*manual*/) {}

bool WeaponController::TestFire(Vector3 /*source*/, Vector3 /*direction*/, RCHit& /*anyHit*/)
{
    return false;
}

bool WeaponController::TestFireMissionCriteria(Vector3 /*source*/, Vector3 /*target*/, RCHit& /*anyHit*/, RCHit& /*killShotHit*/,
                                               MissionCriteriaUpdate& /*update*/, std::vector<MissionCriteria::Entry>& /*entries*/)
{
    return false;
}

void WeaponController::OnTakeKillShot(bool /*checkDeferMuzzleFlash*/) {}
void WeaponController::StopAudio() {}
void WeaponController::SetRender(bool /*show*/) {}
void WeaponController::SetTimeScalar(float /*scalar*/) {}
void WeaponController::SetWeaponAnims(std::span<const WeaponAnimTypeID> /*shown*/) {}
void WeaponController::SynchroniseWeaponAnims(Animator& /*animator*/, const AnimatorStateInfo& /*state*/) {}

std::string WeaponController::GetAnimSetName(WeaponOwner /*owner*/, std::string_view /*prefix*/) const
{
    return {};
}

void WeaponController::Drop(Vector3 /*impulse*/) {}

IKMode WeaponController::GetIKMode() const
{
    return IKMode::None;
}

Vector3 WeaponController::GetIKNormalOffset(float /*aspectRatio*/) const
{
    return {};
}

Vector3 WeaponController::GetIKADSOffset(float /*aspectRatio*/) const
{
    return {};
}

float WeaponController::GetIKADSPitch() const
{
    return 0;
}

#include "world/weapons/WeaponController.described.h"
