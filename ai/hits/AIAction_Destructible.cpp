/*
 * Gives an object health and lets it blow up through the projectile that destroyed it.
 * PostCharacterSetup settles health and splash damage from its own settings and the mission's
 * variables. ActionProcessHit filters hits through CanActionProcessHit, applies the damage and, on
 * death, deals the splash, starts the timeline's death range and reports the death. EvaluateWeight
 * then follows that range and can remove the object when it is over.
 */
#include "ai/hits/AIAction_Destructible.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/RCHit.h"

namespace
{

const AIActionRegistration<AIAction_Destructible> destructible("destructible");

} // namespace

void AIAction_Destructible::InitialiseAction()
{
    OwnerBrain().hasHitAction = true;
}

void AIAction_Destructible::PostCharacterSetup()
{
    AIBrain& brain = OwnerBrain();
    timeline = brain.GetSceneObject().GetComponentInChildren<TimelineController>(true);
    if (timeline)
        Helper::SetLayer(timeline->GetSceneObject(), Layers::Default, true);
    // A positive override always wins. Otherwise only an object that is dead at this point is
    // refilled, and a living one keeps its health.
    if (healthOverride > 0)
        brain.SetHealth(healthOverride);
    else if (brain.IsDead())
        brain.SetFullHealth(1, 1);
    const MissionInstance* mission = MissionManager::Current();
    if (!mission)
        return;
    const MissionVariables& variables = mission->GetMissionData()->resolvedMissionVariables;
    float multiplier = 1;
    if (splashDamageEnemyHealthOverride) {
        splashDamage = static_cast<float>(variables.Var(MissionVariables::enemyHealth));
        multiplier = splashDamageMult;
    }
    // The larger factor counts, not the product: a splashDamageMult of 2 with 150 percent stays 2,
    // with 300 percent it becomes 3. A percentage below 100 never lowers the damage.
    if (const auto percent = static_cast<float>(variables.Var(MissionVariables::enemyHealthPercent)); useMissionMult && percent != 100)
        multiplier = std::max(multiplier, percent / 100);
    splashDamage *= multiplier;
}

int AIAction_Destructible::EvaluateWeight()
{
    if (!isDead)
        return ActionWeights::BACKGROUND;
    const TimelineRangeEntry* range = timeline ? timeline->GetActiveRange() : nullptr;
    // No active range, or a different one, means the death range has ended. Without a timeline the
    // object isn't removed here.
    if (removeAfterTLDeath && timeline && (!range || range->identifier != deadRange))
        OwnerBrain().RemoveBrainAndRagdoll();
    return ActionWeights::INACTIVE;
}

bool AIAction_Destructible::CanActionProcessHit(HitInfo& hit)
{
    const bool isSplash = hit.damageType == DamageType::Splash;
    // Damage of the largest float marks a kill by script, which passes even where shots or direct
    // hits are refused.
    const bool isByScript = hit.damage >= std::numeric_limits<float>::max();
    if (!isByScript && (!canBeShot || (splashHitOnly && !isSplash)))
        return false;
    if (!isByScript && splashHitOnly)
        return true;
    // With firstHitDetonateOnly an explosive object accepts a direct shot only if its hitCount is
    // still 0. Splash, and objects that don't explode, are exempt.
    return isSplash || !firstHitDetonateOnly || !Explodes() || hit.hitCount < 1;
}

bool AIAction_Destructible::ActionProcessHit(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    if (isDead || brain.IsDead() || !CanActionProcessHit(hit) || hit.splashOwnerBrain == &brain)
        return false;
    // A test hit changes no health and is never reported as handled, but if it would kill, the
    // splash is passed on so that the test covers it too.
    if (!hit.IsHitTestTypeNormal()) {
        if (hit.DoesThisHitKill(&brain))
            DoSplashDamage(hit);
        return false;
    }
    brain.SetDamage(hit.damage);
    if (!brain.IsDead())
        return true;
    // Must be set before the splash: a neighbour that it sets off may splash back, and the check
    // at the top then stops the two from triggering each other forever.
    isDead = true;
    DoSplashDamage(hit);
    if (timeline)
        timeline->PlayRange(deadRange);
    brain.TellDeath();
    return true;
}

void AIAction_Destructible::DoSplashDamage(HitInfo& hit)
{
    // This copy of the pointer keeps the projectile alive until the splash is done, even if the
    // hit lets go of it meanwhile.
    const std::shared_ptr<ProjectileCore> shot = hit.attackingProjCore;
    if (!shot)
        return;
    AIBrain& brain = OwnerBrain();
    shot->AddIgnoreBrain(hit, brain);
    if (!Explodes())
        return;
    if (hitTargetCharOnly) {
        shot->targetChar = targetChar;
        shot->targetCharOnly = true;
    }
    const Vector3 place = brain.GetTransform().GetPosition();
    // The depth grows by one with each object in a chain: a hit of depth 0 causes splash of depth
    // 1, and what that sets off passes on 2.
    shot->DoSplashDamage(place, splashRadius, splashDamage, {.collider = hit.receivingCollider, .point = place}, &brain,
                         hit.splashHitDepth + 1);
}

#include "ai/hits/AIAction_Destructible.described.h"
