#include "world/weapons/HitInfo.h"

#include "world/weapons/IHealthCarrier.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/WeaponController.h"

namespace
{

constexpr int headTag = 8, armourTag = 64, explosionTag = 128;

bool IsBy(const HitInfo& hit, WeaponOwner owner)
{
    const WeaponController* weapon = hit.attackingProjCore ? hit.attackingProjCore->ownerWeapon.Get() : nullptr;
    return (weapon && weapon->ownerType == owner) || (hit.attackingWeapon && hit.attackingWeapon->ownerType == owner);
}

} // namespace

std::shared_ptr<HitInfo> HitInfo::CopyForAnother() const
{
    auto copy = std::make_shared<HitInfo>();
    copy->damageType = damageType;
    copy->hitTestType = hitTestType;
    copy->attackingWeapon = attackingWeapon;
    copy->attackingWeaponType = attackingWeaponType;
    copy->attackingProjCore = attackingProjCore;
    copy->receivingCollider = receivingCollider;
    copy->hitBrain = hitBrain;
    copy->hitCount = hitCount;
    copy->splashHitDepth = splashHitDepth;
    copy->hitPoint = hitPoint;
    copy->hitNormal = hitNormal;
    copy->hitFromDir = hitFromDir;
    copy->damage = damage;
    copy->kill = kill;
    copy->aff = aff;
    copy->hitModifier = hitModifier;
    copy->drcHit = drcHit;
    copy->drcCollisionTag = drcCollisionTag;
    copy->drcCollider = drcCollider;
    copy->splashRadius = splashRadius;
    copy->normalisedSplashDist = normalisedSplashDist;
    copy->freezeWeaponTime = freezeWeaponTime;
    copy->hitBonus = hitBonus;
    copy->armourPiercingRound = armourPiercingRound;
    copy->armourDamageScale = armourDamageScale;
    copy->addedToCriteria = addedToCriteria;
    copy->multiKillHitCount = multiKillHitCount;
    return copy;
}

bool HitInfo::IsHeadShot() const
{
    return drcCollisionTag & headTag;
}

bool HitInfo::IsArmourHit() const
{
    return drcCollisionTag & armourTag;
}

bool HitInfo::IsExplosiveHit() const
{
    return drcCollisionTag & explosionTag;
}

const std::string& HitInfo::GetWeaponType() const
{
    const WeaponController* weapon = attackingWeapon;
    if (!weapon && attackingProjCore)
        weapon = attackingProjCore->ownerWeapon;
    return weapon ? weapon->weaponType : attackingWeaponType;
}

bool HitInfo::AttackerIsPlayer() const
{
    return IsBy(*this, WeaponOwner::Player);
}

bool HitInfo::AttackerIsGatbot() const
{
    return IsBy(*this, WeaponOwner::Gatbot);
}

bool HitInfo::HasHitBonus(int flags) const
{
    return hitBonus & flags;
}

bool HitInfo::DoesThisHitKill(const IHealthCarrier* /*carrier*/) const
{
    return false;
}

int HitInfo::GetBaseBodyPartTag() const
{
    return 0;
}

std::string HitInfo::GetHitRagdollRigidbodyName()
{
    return {};
}

Collider* HitInfo::GetReceivingCollider(bool /*forced*/)
{
    return nullptr;
}

bool HitInfo::GetHitText(std::string& /*text*/, Color& /*colour*/) const
{
    return false;
}

void HitInfo::ClearDRCInfo() {}
void HitInfo::ForceExplosiveHit() {}
void HitInfo::UpdateHitBonusOnBrainKilled(AIBrain* /*brain*/) {}
void HitInfo::RequestDisplayDamageAmount(std::int64_t /*value*/, float /*drawScale*/) {}
void HitInfo::RecordRBDamage(std::int64_t& /*damageDone*/, std::int64_t /*totalDamage*/, std::int64_t /*maxDamage*/) {}
