/*
 * Works out what a hit costs a figure, takes it from its health, and shows the wound or the death.
 * A hit runs through TakeHit, which lets ApplyBuffs change its damage and then has LoseHealth pass
 * it to Survive or Die. Test hits stop in LoseHealth, after the damage is known and before health
 * changes. EvaluateWeight, called again and again, drives what takes time: the bleeding after a
 * shot, and a death effect that Die has put off.
 */
#include "ai/hits/AIAction_Hit.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "cards/CardDefinitionManager.h"
#include "cards/StatDisplay.h"
#include "cards/ThemeManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextManager.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/DeathMatrixManager.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/characters/death/RagdollManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

const AIActionRegistration<AIAction_Hit> registration("hit");

/// What a weapon and the player's buffs add to damage in the events of a theme.
struct ThemeBuff {
    std::string_view name; ///< also that of the weapon's bonus
    std::int32_t stat = 0; ///< 0 if the weapon alone counts
    bool isOfRobots = false;
};
// DoboRBDamage has no stat, so only the weapon's own bonus counts for it.
constexpr std::array themeBuffs{
    ThemeBuff{"AlienDamage", BuffManager::AlienDamageHash},
    ThemeBuff{"RobotDamage", BuffManager::RobotDamageHash, true},
    ThemeBuff{"DoboDamage", BuffManager::DoboDamageHash},
    ThemeBuff{"DoboRBDamage"},
};

void ShowBuff(const HitInfo& hit, std::string_view buff)
{
    // A test hit mustn't light up the panel.
    if (hit.IsHitTestTypeNormal())
        GameHUDManager::Instance()->AddBuffPanelIfEquipped(buff, DisplayType::Percent_1DP_Trim);
}

/// Null for a hit by no weapon. That only knows what its next shot is.
std::shared_ptr<const ProjectileInfo> GetProjectile(const HitInfo& hit)
{
    if (hit.attackingProjCore && hit.attackingProjCore->GetProjectileInfo())
        return hit.attackingProjCore->GetProjectileInfo();
    return hit.attackingWeapon ? hit.attackingWeapon->GetProjectileInfo() : nullptr;
}

void ShowMiss(const HitInfo& hit, std::string_view key)
{
    GameHUDManager::Instance()->ScoreMessages().AddMessage(hit.hitPoint, {.text = TextManager::Msg(key), .colour = {1, 0, 0, 1}});
}

} // namespace

// ---- Its life

void AIAction_Hit::InitialiseAction()
{
    OwnerBrain().hasHitAction = true;
    deathIndex = -1;
    // Only a value below 0 is replaced by the common one. 0 stays and means that the effect of an
    // explosion isn't put off.
    if (deathEffectExplosionDelay < 0)
        deathEffectExplosionDelay = RagdollManager::Get().explosiveSplatDelay;
}

void AIAction_Hit::LateInit()
{
    AIBrain& brain = OwnerBrain();
    if (RagdollDeath2* ragdoll = brain.GetRagdollDeath()) {
        if (ragdoll->ragwalker)
            ragdoll->ragwalker->SetEnabled(true);
        ragdoll->ResetRagdollDeath();
        ragdoll->doCrouchCheck = doRDCrouchCheck;
    }
    if (const ProjectileDef* blood = vfx.empty() ? nullptr : ProjectileManager::GetProjectileDef(vfx)) {
        if (!blood->hitDecal.empty())
            vfxOverrides[hitVFXType::BloodDecal] = blood->hitDecal;
        if (!blood->hitEffectBloodPool.empty())
            vfxOverrides[hitVFXType::BloodPuddle] = blood->hitEffectBloodPool;
    }
    // Emptied first, because a name listed twice would multiply the damage twice if this runs
    // again.
    buffTypesList.clear();
    // "AlienDamage.RobotDamage" gives two names. Empty parts, as from a dot at the end, are
    // dropped.
    for (const auto part : std::views::split(buffTypes, '.'))
        if (!part.empty())
            buffTypesList.emplace_back(part.begin(), part.end());
    // The mission's theme is asked only if buffTypes has named nothing, so a figure's own list
    // replaces it and isn't added to it.
    if (const MissionInstance* mission = buffTypesList.empty() ? MissionManager::Current() : nullptr)
        if (const auto theme = ThemeManager::GetThemeFromMissionType(mission->MissionType()); theme != ThemeManager::Theme::Unknown)
            buffTypesList.push_back(ThemeManager::GetDamageBuff(theme));
    if (!timelineDeath.empty())
        tlc = brain.GetSceneObject().GetComponentInChildren<TimelineController>(true);
    if (brain.MarkUpSpawner())
        deathSound += brain.EnemyTypeAudioSuffix();
}

void AIAction_Hit::OnRemove()
{
    ReleaseTimedHit();
}

int AIAction_Hit::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    // Comes before the check for death, so if the bleeding takes the last health, this same call
    // already answers with DEATH.
    UpdateTimedHit();
    if (!brain.IsDead())
        return ActionWeights::BACKGROUND;
    // DoDeathAnimAndVFX starts this timer. With 0.25 seconds left and steps of 0.1 it runs out on
    // the third call. After that it is no longer above 0, so the effect starts once.
    if (deathFXDelayTimer > 0) {
        deathFXDelayTimer -= Time::delta;
        // The exchange gives the stored hit away, so this action doesn't keep it alive any longer.
        if (deathFXDelayTimer <= 0)
            if (DeathAnimatorController* death = brain.GetDeathAnimatorController())
                death->ActivateDeathEffect(std::exchange(hitBy, nullptr), this, deathIndex);
    }
    return ActionWeights::DEATH;
}

std::string AIAction_Hit::ActionStatus()
{
    std::string status = fmt::format("{}, Health {}", AIAction::ActionStatus(), OwnerBrain().GetHealth());
    if (!lastWeapon)
        return status + "\nNO LAST HIT INFO";
    const AIBrain* attacker = lastWeapon->GetOwnerBrain();
    return fmt::format("{}\nhit owner {}\nweapon: {}", status, attacker ? attacker->GetName() : "", lastWeapon->GetName());
}

// ---- Damage

void AIAction_Hit::ApplyThemeBuff(HitInfo& hit, std::string_view name) const
{
    const auto buff = std::ranges::find(themeBuffs, name, &ThemeBuff::name);
    // A name that isn't in the table changes nothing, nor does a hit with a splash depth above 0.
    if (buff == themeBuffs.end() || hit.splashHitDepth > 0)
        return;
    const auto* card =
        hit.attackingWeapon ? CardDefinitionManager::CardDefinition<WeaponCardDefinition>(hit.attackingWeapon->GetBaseID()) : nullptr;
    // The bonus is a factor: 1.5 turns 100 into 150. 0 stands for no bonus and is skipped, as it
    // would wipe out the damage.
    if (const float bonus = card ? card->GetDamageBonusOrFull(name) : 0; bonus != 0)
        hit.damage *= bonus;
    if (buff->stat == 0)
        return;
    hit.damage = BuffManager::Instance()->ModifyStat(hit.damage, buff->stat, {.weaponType = hit.GetWeaponType()});
    // Like the head shot factor below, this is reached only for themes with a stat. 0 or less
    // means there is none.
    if (hit.hitModifier.magicBulletMult > 0)
        hit.damage *= hit.hitModifier.magicBulletMult;
    const float forHead = MetaConstsManager::metaConsts->robotHeadShotDamageMult;
    if (buff->isOfRobots && hit.IsHeadShot() && forHead != 0)
        hit.damage *= forHead;
}

void AIAction_Hit::SpareFriend(HitInfo& hit)
{
    if (!hit.AttackerIsPlayer() || !hit.hitModifier.noFriendlyFire)
        return;
    // The hit still goes on to LoseHealth, only with nothing to take.
    hit.damage = 0;
    ShowBuff(hit, "buffPathPerk2");
}

// Multiplies step by step, so the factors build on each other. The theme comes first, then the
// side the figure is on, then the head shot. TakeHit calls it for test hits too, so it may change
// the hit but not the figure.
void AIAction_Hit::ApplyBuffs(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    const bool isEnemy = brain.IsEnemy(false, false);
    for (const std::string& buff : buffTypesList)
        ApplyThemeBuff(hit, buff);
    // Enemies get the player's bonus against them. Of the others, destructible things are left out
    // of the perk that spares friends.
    if (isEnemy)
        hit.damage = BuffManager::Instance()->ModifyStat(hit.damage, BuffManager::EnemyDamageHash, {.weaponType = hit.GetWeaponType()});
    else if (!brain.IsDestructible())
        SpareFriend(hit);
    // Checked after SpareFriend, so a friend whose damage has become 0 doesn't show the critical
    // hit buff.
    if (hit.hitModifier.criticalHit && hit.damage > 0 && !hit.IsArmourHit())
        ShowBuff(hit, "buffStoryPerk5");
    // On top of the robots' head shot factor, if that applied: 40 with a multiplier of 2.5 becomes
    // 100.
    if (hit.IsHeadShot())
        hit.damage *= headshotMultiplier;
    // Comes last, so that no earlier bonus can bring back damage to somebody who is no enemy.
    if (!hit.aff && !isEnemy && (hit.AttackerIsPlayer() || hit.AttackerIsGatbot()))
        hit.damage = 0;
}

bool AIAction_Hit::ActionProcessHit(HitInfo& hit)
{
    // A boomer's bomb calls TakeHit or BlowUp itself; taking the hit here as well would count it
    // twice.
    if (!isBoomer)
        TakeHit(hit);
    return false;
}

void AIAction_Hit::TakeHit(HitInfo& hit)
{
    ApplyBuffs(hit);
    LoseHealth(hit);
}

// Tries the usual way first, so that a derived TakeHit can do its own work. That may cancel the
// hit or set its damage to 0, so both are put right again and LoseHealth is called directly, past
// all buffs. A test hit kills nobody here either, as LoseHealth turns it away.
void AIAction_Hit::BlowUp(HitInfo& hit)
{
    constexpr float endless = std::numeric_limits<float>::max();
    hit.damage = endless;
    TakeHit(hit);
    hit.damage = endless;
    hit.cancelDamage = false;
    // The first try may already have killed the figure, or even left this action without a brain.
    if (HasBrain() && !OwnerBrain().IsDead())
        LoseHealth(hit);
}

void AIAction_Hit::LoseHealth(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    // Must be read before SetDamage, as afterwards a fresh death looks like an old one.
    const bool wasDead = brain.IsDead();
    // For a test hit the answer is already in hit.damage. The dead take no more hits, except a
    // ForceKill, which goes through Die again.
    if (!hit.IsHitTestTypeNormal() || (wasDead && hit.damageType != DamageType::ForceKill))
        return;
    lastWeapon = hit.attackingWeapon;
    brain.SetDamage(hit.damage);
    if (!brain.IsDead())
        return Survive(hit);
    Die(hit);
    // A ForceKill on a figure that was already dead makes no second cry.
    if (!wasDead && !deathSound.empty())
        Sound::Play(deathSound, &brain.GetSceneObject());
}

// ---- Who survives

void AIAction_Hit::HintAtBetterWeapon(const HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    const MissionInstance* mission = MissionManager::Current();
    const auto wanted = mission ? mission->RecommendedWeaponSpec() : nullptr;
    if (!wanted || !hit.attackingWeapon || !hit.AttackerIsPlayer() || !brain.IsEnemy(false, false))
        return;
    // Damage is measured against full health, not what is left. With 300 health, a shot of 200 and
    // a recommended weapon of 350, the hint is about damage. Range is looked at only if that one
    // doesn't apply.
    const auto& stats = hit.attackingWeapon->GetWeaponStats();
    if (!stats)
        return;
    // This hit may be one pellet of several: the shot's damage is that of all.
    if (stats->shotDamage < brain.MaxHealth() && wanted->GetStat(WeaponStatID::Damage) >= brain.MaxHealth())
        GameHUDManager::Instance()->TriggerEnemySurvived("TX_INGAME_EnemySurvived_Damage");
    else if (hit.hitModifier.outOfRange && wanted->GetStat(WeaponStatID::Range) > stats->shotRange)
        GameHUDManager::Instance()->TriggerEnemySurvived("TX_INGAME_EnemySurvived_Range");
}

void AIAction_Hit::Survive(const HitInfo& hit)
{
    HintAtBetterWeapon(hit);
    DoImpactVFX_Hit(GetProjectile(hit).get(), hit);
    if (hit.IsArmourHit() && hit.drcCollisionTag & HitTag::MissedHead)
        ShowMiss(hit, "TX_PVP_HeadShot_Miss");
    if (hit.IsArmourHit() && hit.drcCollisionTag & HitTag::MissedArmour)
        ShowMiss(hit, "TX_PVP_Armour_Miss");
    // Only direct shots from the player's weapon can start the bleeding; splash damage doesn't.
    if (hit.attackingWeapon && hit.attackingWeapon->ownerType == WeaponOwner::Player && hit.damageType == DamageType::Normal)
        CheckForTimedHit(hit);
}

// ---- Who dies

void AIAction_Hit::Die(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    // A timeline replaces both clip and ragdoll. Otherwise the ragdoll steps in only when no clip
    // or effect takes the death, with -1 for no force scale.
    if (timelineDeath.empty() && !DoDeathAnimAndVFX(&hit) && allowRagdoll)
        DoRagdoll(hit, -1);
    brain.DieOf(hit);
    if (AIBrainStatus* status = brain.BrainStatus())
        status->NotifyStatusChange(AIStatus::Dead, true);
    if (tlc)
        tlc->PlayRange(timelineDeath);
    // The direction has length 1 and the lift is at most 0.2, so after a level shot the weapons
    // fly up by no more than about 11 degrees.
    if (CharController* figure = brain.OwnerChar())
        figure->DropWeapons(Normalize(hit.hitFromDir) + Vector3::up * Rand::RandomFastFloat(0, 0.2f));
}

bool AIAction_Hit::DoDeathAnimAndVFX(HitInfo* hit)
{
    using Modifier = DeathMatrixManager::HitModifierTypes;

    AIBrain& brain = OwnerBrain();
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(AnimationConstants::animTR_DeathStop);
    const auto projectile = hit ? GetProjectile(*hit) : nullptr;
    const bool isSplash = hit && hit->damageType == DamageType::Splash;
    // The first that applies wins: splash, then the override, then the projectile's special kill,
    // and "normal" if all are empty.
    std::string source = isSplash ? "splash" : deathTypeOverride;
    if (source.empty() && projectile)
        source = projectile->specialKill;
    // Kept in a member, because a delayed effect needs it again when EvaluateWeight starts it.
    deathIndex = DeathMatrixManager::Instance()->GetDeathMatrixIndex(
        &brain, source.empty() ? "normal" : source,
        hit && hit->drcCollisionTag == HitTag::Explosion ? Modifier::explodeDRC : Modifier::NoModifier);
    if (hit)
        DoImpactVFX_Death(projectile.get(), *hit);
    // The body falls at once and the effect follows later. Returning true keeps Die from starting
    // a second ragdoll.
    if (isSplash && deathEffectExplosionDelay > 0) {
        if (allowRagdoll)
            DoRagdoll(*hit, -1);
        deathFXDelayTimer = deathEffectExplosionDelay;
        // Shares ownership, since the hit must outlive this call until the timer ends. It
        // therefore has to be held by a shared_ptr already.
        hitBy = hit->shared_from_this();
        return true;
    }
    DeathAnimatorController* death = brain.GetDeathAnimatorController();
    // Without a controller this is false, and Die falls back on the ragdoll.
    return death && death->ActivateDeathEffect(hit ? hit->shared_from_this() : nullptr, this, deathIndex);
}

#include "ai/hits/AIAction_Hit.described.h"
