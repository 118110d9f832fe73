#include "world/weapons/HitInfo.h"

#include "world/weapons/IHealthCarrier.h"

std::shared_ptr<HitInfo> HitInfo::CopyForAnother() const
{
    return {};
}

bool HitInfo::IsHeadShot() const
{
    return false;
}

bool HitInfo::IsArmourHit() const
{
    return false;
}

bool HitInfo::IsExplosiveHit() const
{
    return false;
}

bool HitInfo::AttackerIsPlayer() const
{
    return false;
}

bool HitInfo::AttackerIsGatbot() const
{
    return false;
}

bool HitInfo::HasHitBonus(int /*flags*/) const
{
    return false;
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
