/*
 * Answers questions about one hit and takes in what its victims change. The body part comes from
 * the bits in drcCollisionTag by way of GetBodyPart, which the priorities and the texts on the
 * screen share. Health is read through the projectile where there is one, so that a test sees its
 * own account of it. The bonuses of a kill have to be worked out after the tag is settled, since
 * ClearDRCInfo wipes both.
 */
#include "world/weapons/HitInfo.h"

#include "ai/brain/AIBrain.h"
#include "ai/character/BrainHealth.h"
#include "engine/NumberText.h"
#include "engine/physics/Collider.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextManager.h"
#include "world/characters/CharController.h"
#include "world/weapons/IHealthCarrier.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"

namespace
{

// Either source is enough, as a hit may come with a projectile, a weapon, both or neither. With
// neither it is by nobody.
bool IsBy(const HitInfo& hit, WeaponOwner owner)
{
    return (hit.attackingProjCore && hit.attackingProjCore->ownerType == owner) ||
           (hit.attackingWeapon && hit.attackingWeapon->ownerType == owner);
}

struct BodyPart {
    int tag = 0;
    int priority = 0; ///< of several that a shot hits, the highest counts
};

// Armour doesn't change the part: on the head it is 8 | 64 = 72, which without the armour bit is
// Head again, with 40. The rest is compared as a whole, so a tag that joins parts, such as Head |
// Arm = 24, gives 0 for both numbers.
BodyPart GetBodyPart(int tag)
{
    if (tag == HitTag::Explosion)
        return {HitTag::Body, MetaConstsManager::metaConsts->projectileExplosiveHitBias};
    switch (tag & ~HitTag::Armour) {
    case HitTag::OtherBody:
    case HitTag::Body:
        return {HitTag::Body, 30};
    case HitTag::Head:
        return {HitTag::Head, 40};
    case HitTag::Arm:
        return {HitTag::Arm, 20};
    case HitTag::Leg:
        return {HitTag::Leg, 10};
    default:
        return {};
    }
}

} // namespace

// Goes field by field, as the copy constructor is deleted. A new field that the next victim needs
// has to be added here, or it silently starts at its default. The projectile is shared with the
// first hit, not duplicated.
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
    copy->armourDamageScale = armourDamageScale;
    copy->multiKillHitCount = multiKillHitCount;
    return copy;
}

bool HitInfo::IsHeadShot() const
{
    return drcCollisionTag & HitTag::Head;
}

bool HitInfo::IsArmourHit() const
{
    return drcCollisionTag & HitTag::Armour;
}

bool HitInfo::IsExplosiveHit() const
{
    return drcCollisionTag & HitTag::Explosion;
}

// The weapon itself comes first, then the one that fired the projectile, and the stored name last.
// The reference points into that weapon or into this hit, so it must not outlive them.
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

float HitInfo::GetHealth(const IHealthCarrier& carrier) const
{
    // A shot that is only tried out keeps its own account of the health in the projectile, while
    // the carrier's stays as it was.
    return attackingProjCore ? attackingProjCore->GetHealthCarrierHealth(&carrier) : carrier.GetHealth();
}

bool HitInfo::DoesThisHitKill(const IHealthCarrier* carrier) const
{
    const float health = carrier ? GetHealth(*carrier) : 0;
    // The health must be above 0 first, so that nobody is killed twice: 30 damage kills at a
    // health of 30, but not at 0.
    return health > 0 && health - damage <= 0;
}

bool HitInfo::IsHealthCarrierDead(const IHealthCarrier* carrier) const
{
    // Also true of a carrier that reports 0 because it has no health to lose.
    return carrier && GetHealth(*carrier) <= 0;
}

// ---- Which part of the body it is

int HitInfo::GetBodyPartPriority(int tag)
{
    return GetBodyPart(tag).priority;
}

int HitInfo::GetBaseBodyPartTag() const
{
    return GetBodyPart(drcCollisionTag).tag;
}

Collider* HitInfo::GetReceivingCollider(bool forced)
{
    // Nothing is looked up or remembered on this way out.
    if (!drcHit && !forced)
        return receivingCollider;
    // The search runs once and its result stays in drcCollider, so hitPoint should be final before
    // the first call. Later calls return the same collider even if the point has moved.
    if (CharController* figure = !drcCollider && hitBrain ? hitBrain->OwnerChar() : nullptr)
        drcCollider = figure->FindNearestCollider(hitPoint);
    if (!drcCollider)
        drcCollider = receivingCollider;
    return drcCollider;
}

std::string HitInfo::GetHitRagdollRigidbodyName()
{
    const Collider* collider = GetReceivingCollider(false);
    return collider ? std::string(CharController::RemapBoneNameNormalToPuppet(collider->GetName())) : std::string();
}

Vector3 HitInfo::GetHitExitPoint()
{
    constexpr float reach = 2; // in metres: thicker than any figure
    const Collider* collider = GetReceivingCollider(false);
    // Looks back from behind the victim, so that the first surface it meets is the far one. For a
    // shot along x that hits at 0 a body 0.3 thick, the ray starts at 2, runs towards 0 and meets
    // the body at 0.3. hitFromDir must have length 1 for the reach to be in metres.
    const auto exit = collider ? collider->Cast({hitPoint + hitFromDir * reach, -hitFromDir}, reach) : std::nullopt;
    return exit ? exit->point : hitPoint;
}

void HitInfo::ClearDRCInfo()
{
    drcHit = false;
    // The bonuses go with the tag, as HeadShot among them was derived from it.
    drcCollisionTag = hitBonus = 0;
    drcCollider = nullptr;
}

void HitInfo::ForceExplosiveHit()
{
    drcCollisionTag |= HitTag::Explosion;
}

// ---- What the player is told

bool HitInfo::GetHitText(std::string& text, Color& colour) const
{
    constexpr Color red{0.8f, 0, 0, 1}, green{0, 0.8f, 0, 1};
    const auto say = [&](std::string_view key, Color textColour) {
        text = TextManager::Msg(key);
        colour = textColour;
        return true;
    };
    // The order decides what is said: a critical hit on the leg is called critical, and a deadly
    // explosion is called that whatever part it struck. An explosion that doesn't kill goes on to
    // the body parts.
    if (hitModifier.criticalHit)
        return say("TX_HitInfo_CriticalHit", red);
    if (damageType == DamageType::Splash && kill)
        return say("TX_HitInfo_Explosive", green);
    switch (GetBaseBodyPartTag()) {
    case HitTag::Body:
        return say("TX_HitInfo_BodyShot", green);
    case HitTag::Head:
        return say("TX_HitInfo_HeadShot", red);
    case HitTag::Arm:
        return say("TX_HitInfo_ArmShot", green);
    case HitTag::Leg:
        return say("TX_HitInfo_LegShot", green);
    default:
        text.clear();
        colour = Color::white;
        return false;
    }
}

// Only adds bits, so that a head shot from far away becomes 1 | 8 = 9. Without a brain, the head
// and the distance still count.
void HitInfo::UpdateHitBonusOnBrainKilled(AIBrain* brain)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (IsHeadShot())
        hitBonus |= HeadShot;
    if (brain && brain->health->numHitsOnNewShell == 0)
        hitBonus |= OneShotKill;
    if (brain && brain->health->aliveTime < consts.hitBonusFastKillTime)
        hitBonus |= FastKill;
    // Measured from where the projectile began, not from where the attacker is now. A hit without
    // a projectile can't earn this one.
    if (attackingProjCore && Distance(attackingProjCore->initialState.pos, hitPoint) > consts.hitBonusLongDistanceKillDistance)
        hitBonus |= LongDistance;
}

void HitInfo::RequestDisplayDamageAmount(std::int64_t value, float drawScale)
{
    // Rounds to a whole number, so 12.6 shows 13, while 0.4 becomes 0 and isn't shown. The limit
    // keeps llrint within 64 bits, which end near 9.2e18.
    damageToDisplay = value > 0 ? value : std::llrint(std::min(damage, 1e18f));
    damageDrawScale = drawScale;
}

void HitInfo::DisplayDamageAmount() const
{
    if (damageToDisplay > 0)
        GameHUDManager::Instance()->ScoreMessages().AddMessage(
            hitPoint, {.text = ToText(damageToDisplay), .colour = {1, 0, 0, 1}, .scale = damageDrawScale, .depthBias = 1});
}

void HitInfo::RecordRBDamage(std::int64_t& damageDone, std::int64_t totalDamage, std::int64_t maxDamage)
{
    // The projectile doesn't keep its shell alive. Once that is gone, the damage is neither cut
    // nor counted.
    const auto shell = attackingProjCore ? attackingProjCore->shell.lock() : nullptr;
    if (!shell)
        return;
    MissionCriteriaUpdate& shot = shell->GetCriteriaUpdate();
    // totalDamage must not include this shot's earlier hits, as they are taken off separately.
    // With a maximum of 1000, a total of 900 and 60 from this shot so far, a hit of 80 is cut to
    // 40, which the caller gets back in damageDone.
    damageDone = std::min(damageDone, maxDamage - totalDamage - shot.raidBossDamage);
    shot.raidBossDamage += damageDone;
    ++shot.raidBossHits;
}
