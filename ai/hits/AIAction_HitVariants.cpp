/*
 * Three kinds of figure that take hits differently, each changing one step of AIAction_Hit and
 * leaving the rest to it. The sponge scales damage by the type of weapon, the civilian counts hits
 * instead of damage, and the vulnerable one lets its animator decide when it can be hurt. Their
 * changes come before the call to the base, which then applies buffs and takes the health.
 */
#include "ai/hits/AIAction_HitVariants.h"

#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

const AIActionRegistration<AIAction_HitSponge> sponge("hitsponge");
const AIActionRegistration<AIAction_HitCivilian> civilian("civilianhit");
const AIActionRegistration<AIAction_HitVulnerable> vulnerable("hitvulnerable");

// Holds pointers to members, not values, so one table serves all sponges and each reads its own
// numbers.
struct WeaponMultiplier {
    std::string_view weaponType;
    float AIAction_HitSponge::* all;
    float AIAction_HitSponge::* head;
};
constexpr std::array multipliers{
    WeaponMultiplier{"rifle", &AIAction_HitSponge::rifle, &AIAction_HitSponge::rifleHead},
    WeaponMultiplier{"assault", &AIAction_HitSponge::assault, &AIAction_HitSponge::assaultHead},
    WeaponMultiplier{"shotgun", &AIAction_HitSponge::shotgun, &AIAction_HitSponge::shotgunHead},
    WeaponMultiplier{"automatic", &AIAction_HitSponge::automatic, &AIAction_HitSponge::automaticHead},
    WeaponMultiplier{"pistol", &AIAction_HitSponge::pistol, &AIAction_HitSponge::pistolHead},
};

} // namespace

void AIAction_HitSponge::ApplyBuffs(HitInfo& hit)
{
    // The base reads the head shot factor from the member, so it is swapped for this one call.
    // Left in place, it would also count for the next weapon that isn't in the table.
    const float usualMultiplier = headshotMultiplier;
    const auto found = hit.attackingWeapon ? std::ranges::find(multipliers, hit.attackingWeapon->weaponType, &WeaponMultiplier::weaponType)
                                           : multipliers.end();
    if (found != multipliers.end()) {
        // With 0.5 for rifles and 3 for their head shots, 40 becomes 20, and 60 at the head before
        // other buffs.
        hit.damage *= this->*found->all;
        headshotMultiplier = this->*found->head;
    }
    AIAction_Hit::ApplyBuffs(hit);
    headshotMultiplier = usualMultiplier;
}

std::string AIAction_HitSponge::ActionStatus()
{
    std::string status = AIAction_Hit::ActionStatus();
    for (const WeaponMultiplier& each : multipliers)
        status += fmt::format("\n{}: {}[Head x{}]", each.weaponType, this->*each.all, this->*each.head);
    return status;
}

// ---- Civilians

void AIAction_HitCivilian::PostCharacterSetup()
{
    // Health is a number of hits here: with 3, three hits of damage 1 kill, as long as no buff
    // changes that 1.
    OwnerBrain().SetFullHealth(hitCount, hitCount);
}

bool AIAction_HitCivilian::CanActionProcessHit(HitInfo& hit)
{
    if (nexthitAllowedTime <= 0)
        return true;
    ApplyBuffs(hit);
    const auto now = static_cast<float>(Time::RealtimeSinceStart());
    if (now <= nexthitAllowedTime)
        return false;
    // A test hit doesn't start the wait, or it would block the real shot that follows it.
    if (hit.IsHitTestTypeNormal())
        nexthitAllowedTime = now + rejectDelay;
    return true;
}

void AIAction_HitCivilian::TakeHit(HitInfo& hit)
{
    AIBrain* attacker = hit.attackingWeapon ? hit.attackingWeapon->GetOwnerBrain() : nullptr;
    // Without the check each hit counts as 1. With it, only those from a weapon whose owner is no
    // enemy do; others keep their damage.
    if (!doEnemyCheck || (attacker && !attacker->IsEnemy(false, false)))
        hit.damage = 1;
    AIAction_Hit::TakeHit(hit);
}

// ---- Who can't always be hurt

void AIAction_HitVulnerable::TakeHit(HitInfo& hit)
{
    const Ref<Animator> animator = OwnerBrain().OwnerAnim();
    // Read before the damage is done, so that a death can't change the answer used below.
    const bool canBeHurt = animValControl && animator && animator->GetNumber(AnimationConstants::animVAR_isVulnerable) > 0.5f;
    if (hit.IsHitTestTypeNormal())
        isVulnerable = canBeHurt;
    // Test hits are refused too, so they foretell what the real one does. If rejectIfNotVulnerable
    // is off, the hit hurts as usual but doesn't set the animator's flag.
    if (!canBeHurt && rejectIfNotVulnerable) {
        hit.cancelDamage = true;
        return;
    }
    AIAction_Hit::TakeHit(hit);
    if (canBeHurt && triggerOnVulnerableHit && hit.IsHitTestTypeNormal() && animator)
        animator->SetFlag(AnimationConstants::animTR_ActivateVulnerableHit);
}

std::string AIAction_HitVulnerable::ActionStatus()
{
    return fmt::format("{}, vulnerable in last hit? {}", AIAction_Hit::ActionStatus(), isVulnerable);
}

#include "ai/hits/AIAction_HitVariants.described.h"
