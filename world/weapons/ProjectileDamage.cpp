// What a bullet does to those that it hits.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "core/ObjectPoolManager.h"
#include "core/ScratchList.h"
#include "engine/physics/Collider.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/weapons/DestructionBase.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponEffects.h"
#include "world/weapons/marks/Decal.h"

namespace
{

constexpr float leastDamage = 1; ///< of what only looks as if it hurt

/// A later pellet of the same shot has hit something worse.
void RaiseBodyPart(HitInfo& known, const HitInfo& hit)
{
    // An equal priority keeps the known part, so the order of equal pellets doesn't matter.
    // Otherwise the bits of the part are replaced, and the other bits of the tag stay.
    if (HitInfo::GetBodyPartPriority(hit.drcCollisionTag) <= HitInfo::GetBodyPartPriority(known.drcCollisionTag))
        return;
    known.drcCollisionTag = (known.drcCollisionTag & ~HitTag::Parts) | hit.GetBaseBodyPartTag();
    if (known.IsHeadShot())
        known.hitBonus |= HitInfo::HeadShot;
}

} // namespace

// ---- Hits of its flight

void ProjectileCore::ProcessRaycastHit(RCHit& hit, int index, const HitDelegate& handler)
{
    const auto owner = shell.lock();
    // Cached hits serve several steps and measure their distance from the launch. After 20 metres
    // of flight, a step with a ray of 10 deals with those up to 30 and leaves the rest for later;
    // the mark keeps a hit from counting twice.
    if (owner && owner->UsingCachedHits()) {
        if (hit.consumed || hit.distance > state.distance + updateRayDist)
            return;
        hit.consumed = true;
    }
    if (!IsEnemy() && !hit.drcValid)
        return;
    ProcessHit(hit, handler);
    // Set past the early returns, so that the splash starts from a hit that was really dealt with.
    updateLastHitIndex = index;
    // Comparing with exactly 0 works because life and damage are set to 0 or clamped there, not
    // just brought near it.
    updateBlocked = hit.blockingHit || state.life == 0 || state.damage == 0;
}

void ProjectileCore::ProcessHit(RCHit& hit, const HitDelegate& handler)
{
    if (state.life == 0)
        return;
    bool kill = false, stops = false;
    if (AIBrain* brain = hit.aiBrain) {
        // A ranging test asks how far the bullet gets, so it ends at the first figure and hurts
        // nobody.
        if (hitTestType == HitTestType::RangingTest)
            stops = true;
        else
            kill = HitFigure(hit, *brain);
    } else {
        if (DestructionBase* destruction = hit.destruction)
            hit.blockingHit = !destruction->CanShootThrough(hitTestType);
        // The ranging test goes on through this without telling the handler.
        if (hit.destruction && hitTestType == HitTestType::RangingTest && !hit.blockingHit)
            return;
        if (hit.destruction && hitTestType != HitTestType::RangingTest)
            HitDestruction(hit);
        stops = hit.blockingHit;
    }
    // Figures don't come this way except in a ranging test: HitFigure ends the flight itself.
    if (stops) {
        state.pos = hit.point;
        state.life = 0;
    }
    if (handler)
        handler(hit, kill);
    else
        OnProjectileHit(hit, kill);
}

void ProjectileCore::HitDestruction(RCHit& hit)
{
    const auto record = CreateHitInfo(hit, damageType, ownerWeapon, hitTestType);
    CheckForOutOfRangeDamage(hit.distance);
    record->damage = state.damage;
    const float health = GetHealthCarrierHealth(hit.destruction);
    const auto owner = shell.lock();
    // When CountHit says so, the hit does at most 1 damage, but it still reaches the object and
    // its effects.
    if (health > 0 && owner && owner->CountHit(*hit.destruction))
        record->damage = std::min(leastDamage, record->damage);
    hit.destruction->OnProjectileHit(*record);
    hit.drcHit = record->drcHit;
    hit.collisionTag = record->drcCollisionTag;
    // The record is read again, as OnProjectileHit may have changed its damage.
    const float healthLeft = std::max(health - record->damage, 0.f);
    record->kill = health > 0 && healthLeft == 0;
    if (const DestructionBase* destruction = hit.destruction)
        SetHealthCarrierHealth(*destruction, healthLeft);
    // The bullet loses what the object had to give, not what it was hit with: 100 damage against
    // 30 health leaves 70 for what lies behind.
    state.damage = std::max(state.damage - (health - healthLeft), 0.f);
}

/// Whether it has killed the figure.
bool ProjectileCore::HitFigure(RCHit& hit, AIBrain& brain)
{
    if (HasBrainHit(brain))
        return false;
    // Has to happen before CreateHitInfo copies the tag. What explodes goes no further than this
    // figure, and its armour doesn't count.
    if (forceImpactEffect) {
        hit.blockingHit = true;
        hit.collisionTag &= ~HitTag::Armour;
    }
    const auto record = CreateHitInfo(hit, damageType, ownerWeapon, hitTestType);
    // Comes before the modifier is copied into the record, which thereby learns that the hit was
    // out of range.
    CheckForOutOfRangeDamage(hit.distance);
    record->hitModifier = hitModifier;
    if (hitTestType == HitTestType::Normal)
        record->freezeWeaponTime = hitModifier.freezeWeaponTime;
    if (hitModifier.criticalHit)
        state.damage *= MetaConstsManager::metaConsts->criticalHitScale;
    bool isStoppedByArmour = false;
    // Armour scales the damage that the bullet keeps: 100 at a scale of 0.5 becomes 50. At 0 or
    // less the armour stops it, and at most 1 is left for show.
    if (record->IsArmourHit() && !hitModifier.armourPiercing) {
        isStoppedByArmour = hitModifier.armourDamageScale <= 0;
        state.damage = isStoppedByArmour ? std::min(leastDamage, state.damage) : state.damage * hitModifier.armourDamageScale;
    }
    if (hitTestType == HitTestType::Normal)
        brain.RegisterProjectileHit(*this);
    const auto owner = shell.lock();
    // A hit that armour has stopped isn't passed to CountHit, because the condition ends before
    // that call.
    if (!isStoppedByArmour && owner && owner->CountHit(brain))
        state.damage = std::min(leastDamage, state.damage);

    const float damage = state.damage;
    record->damage = damage;
    HitBrain(brain, *record, false);
    // HitBrain leaves in the record what it hasn't used. With 100 damage against 60 health that is
    // 40, so the loss is 60.
    float loss = damage - record->damage;
    const int multiKills = info ? info->potentialMultiKills : 0;
    // The list doesn't contain this figure yet, so AddBrainHit has to stay below. With
    // potentialMultiKills at 3, a kill costs nothing while fewer than two figures were hit before;
    // from the third on it costs at least half of the damage.
    if (record->kill && !isStoppedByArmour && multiKills > 0)
        loss = static_cast<int>(brainsHit.size()) < multiKills - 1 ? 0 : std::max(loss, damage / 2);
    state.damage = std::max(state.damage - loss, 0.f);

    AddBrainHit(brain);
    if (owner && record->kill)
        owner->AddBrainKilled(brain, *record);
    else if (HitInfo* known = owner && owner->Cores().size() > 1 ? owner->GetCriteriaUpdate().GetBrainKilledEntry(brain) : nullptr)
        RaiseBodyPart(*known, *record);
    lastHitPoint = hit.point;
    lastHitNormal = hit.normal;
    if (hit.blockingHit || state.damage == 0) {
        state.pos = prevState.pos + prevState.dir * hit.distance;
        state.life = 0;
    }
    return record->kill;
}

void ProjectileCore::CheckForOutOfRangeDamage(float distance)
{
    // The flag makes the reduction happen once in a flight, however many hits follow.
    if (ownerType != WeaponOwner::Player || hitModifier.outOfRange)
        return;
    const auto owner = shell.lock();
    const bool countsFromLaunch = owner && owner->UsingCachedHits();
    // Cached hits are measured from the launch, others from the start of the step. With a range of
    // 50, a hit 10 metres ahead after 45 of flight is at 55 and does less.
    if (distance + (countsFromLaunch ? 0 : state.distance) <= range)
        return;
    hitModifier.outOfRange = true;
    state.damage *= PlayerController::playerSettings->weaponDamageOutOfRangeScalar;
}

// ---- Figures

bool ProjectileCore::CanCauseBrainDamage(const AIBrain& brain)
{
    // Whoever isn't a player needs a hit action to be hurt. A player without a controller can be
    // hurt.
    if (!brain.IsPlayer())
        return brain.hasHitAction;
    PlayerController* player = brain.OwnerPlayerController();
    return !player || !player->IsImmune();
}

void ProjectileCore::HitBrain(AIBrain& brain, HitInfo& hit, bool forceBrainDamage)
{
    if (!forceBrainDamage && !CanCauseBrainDamage(brain)) {
        // On return the damage is what is left for the bullet. With 0 left, HitFigure counts all
        // of it as lost, and the flight ends here.
        hit.damage = 0;
        return;
    }
    const float damage = hit.damage;
    const float health = GetHealthCarrierHealth(&brain);
    float healthLeft = health;
    const bool isPlayer = brain.IsPlayer();
    // The hit may remove the figure, so what follows goes through this reference and not through
    // the brain.
    const Ref<AIBrain> victim = &brain;
    if (brain.CanHitBrain(hit)) {
        // DoManualKills uses one record for several brains, so the results of the one before have
        // to go.
        hit.damageToDisplay = 0;
        hit.hitBonus = 0;
        hit.cancelDamage = false;
        brain.HitBrain(hit);
        // A real hit reads the health back; a figure that is gone reads as 0, and healing during
        // the hit doesn't count as negative damage. A test works it out instead.
        if (hitTestType == HitTestType::Normal)
            healthLeft = std::min(GetHealthCarrierHealth(victim), health);
        else if (!hit.cancelDamage)
            healthLeft = std::max(health - hit.damage, 0.f);
        hit.kill = !hit.cancelDamage && health > 0 && healthLeft == 0;
        hit.DisplayDamageAmount();
    }
    const float caused = hit.damage;
    // If CanHitBrain has refused, no health is lost and the bullet keeps its full damage. With
    // magicBulletMult it keeps that even after a kill.
    hit.damage = hitModifier.magicBulletMult > 0 ? damage : damage - (health - healthLeft);
    // Rounding could leave a tiny rest, and with it the bullet would fly on.
    if (hit.damage < 0.0001f)
        hit.damage = 0;
    if (MissionInstance* mission = hitTestType == HitTestType::Normal ? MissionManager::Current() : nullptr) {
        if (isPlayer) {
            ++mission->plyHitsReceived;
            mission->plyDamageReceived += health - healthLeft;
        }
        if (ownerType == WeaponOwner::Player && hit.damageType == DamageType::Normal)
            mission->totalDamageCaused += caused;
    }
    if (victim)
        SetHealthCarrierHealth(*victim, healthLeft);
}

void ProjectileCore::DoManualKill(HitInfo& hit, AIBrain& brain)
{
    if (HasBrainKilled(brain))
        return;
    const Transform* target = brain.GetTargetPosition(-1);
    hit.hitPoint = (target ? *target : brain.GetTransform()).GetPosition();
    hit.damageType = DamageType::ForceKill;
    hit.damage = std::numeric_limits<float>::max();
    // Noted before the damage is dealt, so that a kill which this one sets off finds the brain
    // already counted.
    AddIgnoreBrain(hit, brain);
    HitBrain(brain, hit, true);
}

void ProjectileCore::DoManualKills(HitInfo& hit, const std::vector<Ref<AIBrain>>& brains, DamageType type)
{
    hit.damageType = type;
    // Goes over a copy, since a kill may change the list that was passed in. Brains that have gone
    // meanwhile are skipped.
    for (AIBrain* brain : std::vector(brains))
        if (brain)
            DoManualKill(hit, *brain);
}

std::shared_ptr<HitInfo> ProjectileCore::CreateHitInfo(const RCHit& rcHit, DamageType type, WeaponController* weapon, HitTestType test)
{
    auto hit = std::make_shared<HitInfo>();
    hit->hitTestType = test;
    hit->damageType = type;
    hit->attackingWeapon = weapon;
    // The core has to be owned by a shared_ptr, or this throws.
    hit->attackingProjCore = shared_from_this();
    hit->receivingCollider = rcHit.collider;
    hit->hitBrain = rcHit.aiBrain;
    hit->hitPoint = rcHit.point;
    hit->hitNormal = rcHit.normal;
    hit->hitFromDir = state.dir;
    hit->drcHit = rcHit.drcHit;
    hit->drcCollisionTag = rcHit.collisionTag;
    // Those hit before this one, as the brain is added to the list only after its hit.
    hit->hitCount = static_cast<int>(brainsHit.size());
    if (weapon)
        hit->aff = weapon->aff;
    return hit;
}

float ProjectileCore::GetHealthCarrierHealth(const IHealthCarrier* carrier) const
{
    // A test without a shell falls back to the real health. Without a carrier the health is 0.
    const auto owner = hitTestType == HitTestType::Normal ? nullptr : shell.lock();
    const float health = owner ? owner->GetHealthCarrierHealth(carrier) : carrier ? carrier->GetHealth() : 0;
    return std::max(0.f, health);
}

void ProjectileCore::SetHealthCarrierHealth(const IHealthCarrier& carrier, float health)
{
    if (const auto owner = hitTestType == HitTestType::Normal ? nullptr : shell.lock())
        owner->SetHealthCarrierHealth(carrier, health);
}

// ---- Explosions

void ProjectileCore::ProcessSplashDamage(const std::vector<RCHit>& hits)
{
    if (!forceImpactEffect || updateLastHitIndex < 0 || updateLastHitIndex >= static_cast<int>(hits.size()))
        return;
    const RCHit hit = hits[updateLastHitIndex];
    if (!hit.blockingHit)
        return;
    // Scenery hasn't been checked for range yet. After a figure or an object this changes nothing
    // more, as the flag is set already.
    CheckForOutOfRangeDamage(hit.distance);
    // A share of 0.5 with 80 damage left makes 40. A figure that was hit directly is on the list
    // of brains hit, so the splash spares it.
    DoSplashDamage(hit.point, splashRadius, splashDamage * state.damage, hit, nullptr, 0);
}

void ProjectileCore::DoSplashDamage(Vector3 pos, float radius, float damage, const RCHit& rcHit, AIBrain* splashOwner, int splashHitDepth)
{
    struct Victim {
        Ref<AIBrain> brain;
        std::shared_ptr<HitInfo> hit;
    };
    const AIBrain* attacker = ownerWeapon ? ownerWeapon->GetOwnerBrain() : nullptr;
    std::vector<Victim> victims;
    // Victims are gathered before anybody is hurt, because a hit can kill, remove figures or set
    // off further explosions, and so change who is there.
    for (AIBrain* brain : ScratchList<Ref<AIBrain>>(AIBrainManager::Instance()->BrainList())) {
        if (!brain || brain == splashOwner || HasBrainHit(*brain) || (targetCharOnly && brain->OwnerChar() != targetChar))
            continue;
        if (hitModifier.explosiveRound && (brain == attacker || !brain->IsEnemy(false, false)))
            continue;
        const Vector3 place = brain->GetTransform().GetPosition();
        const float distance = Distance(place, pos);
        // Also leaves out everybody for a radius of 0, so the division below can't be by zero.
        if (distance >= radius)
            continue;
        const auto hit = CreateHitInfo(rcHit, damageType, ownerWeapon, hitTestType);
        CharController* figure = brain->OwnerChar();
        hit->hitBrain = brain;
        hit->hitPoint = figure ? figure->GetHeadPos() : pos;
        hit->hitOwnerPos = pos;
        hit->splashOwnerBrain = splashOwner;
        hit->damage = damage;
        hit->damageType = DamageType::Splash;
        hit->splashRadius = radius;
        // 1 at the centre and towards 0 at the edge: 2 metres away with a radius of 5 gives 0.6.
        hit->normalisedSplashDist = 1 - distance / radius;
        hit->hitFromDir = Normalize(place - pos);
        hit->splashHitDepth = splashHitDepth;
        victims.push_back({brain, hit});
    }
    for (const auto& [brain, hit] : victims) {
        if (!brain)
            continue;
        HitBrain(*brain, *hit, false);
        // Asked again, as the hit itself may have removed the figure.
        if (!brain)
            continue;
        AddBrainHit(*brain);
        const auto owner = shell.lock();
        if (owner && hit->kill)
            owner->AddBrainKilled(*brain, *hit);
    }
}

// ---- What one sees of it

void ProjectileCore::OnProjectileHit(const RCHit& hit, bool kill)
{
    if (!info || hitTestType != HitTestType::Normal)
        return;
    const bool isHarmless = state.damage == 0 && hit.aiBrain && !hit.aiBrain->hasHitAction;
    const bool isScenery = !hit.aiBrain && hit.blockingHit;
    // An Enemy's explosive shows its effect only where it stops; that of others does so at each
    // hit.
    const bool explodes = forceImpactEffect && (!IsEnemy() || hit.blockingHit || state.life == 0);
    if (isHarmless || isScenery || explodes) {
        if (isHarmless || (hit.collisionTag & HitTag::Armour))
            Impact(info->hitEffectArmour, "", hit.point, hit.normal);
        else
            Impact(info->hitEffect, info->hasHitDecal ? info->hitDecal : "", hit.point, hit.normal);
    }
    const auto owner = shell.lock();
    // The exchange stands last, so that only a kill by the killshot blast uses up the one time
    // that this effect is shown.
    if (!kill || !owner || !owner->IsKillshotBlast(*this) || std::exchange(finalKillshotHitEffectSpawned, true))
        return;
    WeaponEffects::CreateVFX(info->hitEffectFinalKillshot, hit.point, hit.normal, nullptr);
    if (hit.collider)
        WeaponEffects::CreateVFX(info->hitEffectFinalKillshotParented, hit.point, -state.dir, &hit.collider->GetTransform());
}

void ProjectileCore::Impact(const std::string& effect, const std::string& mark, Vector3 point, Vector3 normal)
{
    WeaponEffects::CreateVFX(effect, point, normal, nullptr);
    SceneObject* object = WeaponEffects::CreateVFX(mark, point, -normal, nullptr);
    Decal* decal = object ? object->GetComponent<Decal>() : nullptr;
    // Without a name for the mark, or without a Decal on its object, the effect alone is shown.
    if (!decal)
        return;
    decal->BuildDecal(true);
    ObjectPoolManager::Destroy(object);
}
