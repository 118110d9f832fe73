#include "world/weapons/WeaponController.h"

#include "ai/brain/AIBrain.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "content/game/GameAsset.h"
#include "world/characters/IKMode.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponStats.h"

AIBrain* WeaponController::GetOwnerBrain()
{
    return GetSceneObject().GetComponentInParent<AIBrain>(true);
}

void WeaponController::SetWeaponStats(std::shared_ptr<const WeaponStats> stats)
{
    weaponStats = std::move(stats);
    const auto* card = CardDefinitionManager::GetCatalogue().Find<WeaponCardDefinition>(GetBaseID());
    weaponType = card ? card->weaponType : "";
    currentClipAmmo = weaponStats ? weaponStats->clipCapacity : 0;
}

std::shared_ptr<const ProjectileInfo> WeaponController::GetProjectileInfo() const
{
    return {};
}

std::string WeaponController::GetBaseID() const
{
    return weaponStats ? weaponStats->baseID : std::string();
}

float WeaponController::GetDamagePerBlast() const
{
    return 0;
}

bool WeaponController::IsGun() const
{
    using enum WeaponStats::WeaponType;
    constexpr std::array guns{Rifle, Assault, Pistol, Shotgun, Automatic};
    return weaponStats && std::ranges::find(guns, weaponStats->weaponType) != guns.end();
}

bool WeaponController::IsGadget() const
{
    return weaponStats && weaponStats->weaponType == WeaponStats::WeaponType::Gadget;
}

bool WeaponController::IsDualWield() const
{
    return weaponStats && !weaponStats->dualWieldID.empty();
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

void WeaponController::Reload(int forceClipAmount)
{
    const int full = weaponStats ? weaponStats->clipCapacity : 0;
    currentClipAmmo = forceClipAmount < 0 ? full : forceClipAmount;
}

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

void WeaponController::SetRender(bool show)
{
    if (auto* model = GetSceneObject().GetComponent<IGameAssetInstance>())
        model->Show(show);
}

void WeaponController::SetTimeScalar(float /*scalar*/) {}
void WeaponController::SetWeaponAnims(std::span<const WeaponAnimTypeID> /*shown*/) {}
void WeaponController::SynchroniseWeaponAnims(Animator& /*animator*/, const AnimatorStateInfo& /*state*/) {}

std::string WeaponController::GetAnimSetName(WeaponOwner owner, std::string_view prefix) const
{
    if (!weaponStats)
        return {};
    if (owner == WeaponOwner::Player)
        return WeaponStats::GetAnimSetName("ARMS", weaponStats->asSuffixPlayer, false);
    return WeaponStats::GetAnimSetName(prefix, owner == WeaponOwner::Enemy ? weaponStats->asSuffixEnemy : weaponStats->asSuffixUI, true);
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
