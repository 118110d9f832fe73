#include "world/weapons/ProjectileCore.h"

#include "world/weapons/HitInfo.h"

std::shared_ptr<const ProjectileInfo> ProjectileCore::GetProjectileInfo() const
{
    return {};
}

bool ProjectileCore::HasBrainKilled(const AIBrain& /*brain*/) const
{
    return false;
}

void ProjectileCore::AddIgnoreBrain(HitInfo& /*hit*/, AIBrain& /*brain*/) {}

std::shared_ptr<HitInfo> ProjectileCore::CreateHitInfo(const RCHit& /*rcHit*/, DamageType /*type*/, WeaponController* /*weapon*/,
                                                       HitTestType /*test*/, bool /*armourPiercingRound*/)
{
    return {};
}

void ProjectileCore::HitBrain(AIBrain& /*brain*/, HitInfo& /*hit*/, bool /*forceBrainDamage*/) {}
void ProjectileCore::DoManualKill(HitInfo& /*hit*/, AIBrain& /*brain*/) {}

void ProjectileCore::DoSplashDamage(Vector3 /*pos*/, float /*radius*/, float /*damage*/, const RCHit& /*rcHit*/, AIBrain* /*splashOwner*/,
                                    int /*splashHitDepth*/)
{
}

void ProjectileCore::DoRaycast(Vector3 /*from*/, Vector3 /*direction*/, float /*distance*/, float /*radius*/, int /*layers*/,
                               std::vector<RCHit>& /*hits*/)
{
}
