/*
 * Makes an enemy a walking bomb that goes off when hit, on arrival, on a message or after a random
 * delay. The last three go through ExplodeSelf, which has a dummy shell hit him, so they meet real
 * hits in ActionProcessHit. There WillTriggerSuicideExplosion decides, MakeExplosion raises the
 * damage, HandOver passes the hit to AIAction_Hit and DoSplashDamage hurts the surroundings. These
 * steps may remove the brain, hence the repeated HasBrain checks. The zombie variant shares them
 * but can wait for death before it explodes.
 */
#include "ai/bosses/AIAction_SuicideBomber.h"

#include "ai/brain/AIBrain.h"
#include "ai/character/AIAction_Messaging.h"
#include "ai/hits/AIAction_Hit.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "core/RandomDirection.h"
#include "engine/Callback.h"
#include "engine/Time.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/WayPointPath.h"
#include "timeline/TimelineController.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/RCHit.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

const AIActionRegistration<AIAction_SuicideBomber> bomber("enemysuicidebomber");
const AIActionRegistration<AIAction_ZombieSuicideBoomer> boomer("zombiesuicideboomer");

} // namespace

// ---- Its life

void AIAction_SuicideBomber::InitialiseAction()
{
    AIAction_SeekCover::InitialiseAction();
    if (canExplodeEarly) {
        // The flag changes its meaning here: until now it says that he may explode early, from
        // here on that the buff is in force as well.
        canExplodeEarly = BuffManager::Instance()->ModifyStat(0, BuffManager::EarlyExplodeHash) > 0;
        earlyExplodeTimer = canExplodeEarly ? Rand::RandomFloat(1, 10) : 0;
    }
    // Drawn once and kept, so that MakeExplosion and DoSplashDamage work from the same centre as
    // long as he stands still.
    splashDamageFixedOffset = RandomFastDirection();
}

void AIAction_SuicideBomber::LateInit()
{
    AIAction_SeekCover::LateInit();
    AIBrain& brain = OwnerBrain();
    if (!tlc)
        tlc = brain.GetSceneObject().GetComponentInChildren<TimelineController>(true);
    if (tlc)
        tlc->PlayRange(defaultRange, true);
    Rearm();
    if (auto* hit = brain.FindActionOfKind<AIAction_Hit>())
        hit->isBoomer = true;
    if (actionMoveTo) // His path tells of its end only once, and he may still be outside a small cover then.
        actionMoveTo->RegisterAtTargetAction(Bind<&AIAction_SuicideBomber::Arrive>(this));
}

void AIAction_SuicideBomber::OnRemove()
{
    if (auto* hit = OwnerBrain().FindActionOfKind<AIAction_Hit>())
        hit->isBoomer = false;
    // This undoes the registration in LateInit with the same binding, so that the path doesn't
    // call an action that has been removed.
    if (actionMoveTo)
        actionMoveTo->DeRegisterAtTargetAction(Bind<&AIAction_SuicideBomber::Arrive>(this));
    AIAction_SeekCover::OnRemove();
}

int AIAction_SuicideBomber::EvaluateWeight()
{
    if (canExplodeEarly && earlyExplodeTimer > 0) {
        // The countdown lives in the weighing, so it runs at the right speed only if this is
        // called once a frame. Having passed zero, it fails the outer test, and the blast isn't
        // started again.
        earlyExplodeTimer -= Time::delta;
        if (earlyExplodeTimer <= 0) {
            GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffChanceEarlyExplode", DisplayType::Percent_1DP_Trim);
            ExplodeSelf(nullptr);
            if (!HasBrain())
                return ActionWeights::INACTIVE;
        }
    }
    return AIAction_SeekCover::EvaluateWeight();
}

// ---- Where its way ends

void AIAction_SuicideBomber::HandleLocationReached()
{
    if (AtTargetPoint(true))
        Arrive();
    else
        AIAction_SeekCover::HandleLocationReached(); // A path of covers leads on.
}

void AIAction_SuicideBomber::Arrive()
{
    const SMk_Base* target = actionMoveTo->GetSMkTarget().get();
    const auto* waypoint = dynamic_cast<const SMk_Waypoint*>(target);
    const auto* cover = dynamic_cast<const SMk_Cover*>(target);
    // A cast of null yields null, so without a target there is no goal. A waypoint counts if it is
    // an action point, a cover unless it is a mere stage on a path of covers.
    const bool isGoal = waypoint ? waypoint->IsAction() : cover && cover->coverType != SMk_Cover::SMk_CoverType::CoverPath;
    if (explodeAtLocation && isGoal && HasBrain())
        ExplodeSelf(nullptr);
}

void AIAction_SuicideBomber::ReceiveCrossActionMessage(std::string_view message, AIAction& /*source*/)
{
    if (message == "Action" && explodeAtLocation)
        ExplodeSelf(nullptr);
}

// ---- What sets it off

void AIAction_SuicideBomber::ExplodeSelf(const HitInfo* hit)
{
    if (manualExplode)
        return;
    // Without a hit to pass on, the shell has no weapon and counts as a normal hit rather than a
    // test.
    const auto shell = ShellManager::Instance()->CreateShell(hit ? hit->attackingWeapon.Get() : nullptr,
                                                             hit ? hit->hitTestType : HitTestType::Normal, true);
    if (!shell)
        return;
    shell->DummyInit(OwnerBrain().GetMarkUpID());
    // The lambda holds locals by reference, so it must run before this method returns. Its own
    // early return leaves just the lambda, and DummyRelease still follows.
    shell->HitInfoExecute(DamageType::Splash, std::numeric_limits<float>::max(), hit, [&](HitInfo& blast) {
        if (!HasBrain())
            return;
        AIBrain& brain = OwnerBrain();
        const bool wasDead = brain.IsDead();
        ActionProcessHit(blast);
        if (!wasDead && brain.IsDead())
            shell->AddBrainKilled(brain, blast);
    });
    shell->DummyRelease();
}

bool AIAction_SuicideBomber::WillTriggerSuicideExplosion(HitInfo& hit, bool setTriggered)
{
    if (!CanActionProcessHit(hit) || (!hit.IsExplosiveHit() && !alwaysExplode))
        return false;
    // A real hit uses up the bomb: the first call with setTriggered gets true, later ones false
    // until it is rearmed. Without setTriggered this merely asks.
    if (hit.IsHitTestTypeNormal())
        return !(setTriggered ? std::exchange(bombTriggered, true) : bombTriggered);
    const auto test = hit.attackingProjCore ? hit.attackingProjCore->shell.lock() : nullptr;
    const int id = test ? test->id : -1;
    // Tests leave bombTriggered alone and remember the shell instead. If shell 7 tests twice, it
    // gets true, then false; shell 8 gets true again. A test without a living shell isn't held
    // back by testedShell.
    const bool isUsedUp = bombTriggered || (test && testedShell == id);
    if (setTriggered)
        testedShell = id;
    return !isUsedUp;
}

void AIAction_SuicideBomber::MakeExplosion(HitInfo& hit) const
{
    hit.damageType = DamageType::Splash;
    hit.damage = std::numeric_limits<float>::max();
    hit.hitOwnerPos = GetSplashCentre();
    hit.splashRadius = splashRadius;
}

void AIAction_SuicideBomber::HandOver(HitInfo& hit, bool explodes) const
{
    if (auto* action = OwnerBrain().FindActionOfKind<AIAction_Hit>())
        explodes ? action->BlowUp(hit) : action->TakeHit(hit);
}

bool AIAction_SuicideBomber::ActionProcessHit(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    const bool wasDead = brain.IsDead();
    // IsArmed comes first, so a hit on an unarmed bomb doesn't use it up.
    const bool explodes = IsArmed() && WillTriggerSuicideExplosion(hit, true);
    if (explodes) {
        MakeExplosion(hit);
        hit.splashOwnerBrain = &brain;
        if (hit.attackingProjCore) // What it sets off in its turn doesn't hit it once more.
            hit.attackingProjCore->AddBrainHit(brain);
    }
    HandOver(hit, explodes);
    if (!explodes || !HasBrain())
        return false;
    DoSplashDamage(hit, false);
    // A test ends here: it has worked out the splash, but must neither kill him nor remove him.
    if (!hit.IsHitTestTypeNormal() || !HasBrain())
        return false;
    if (!wasDead && brain.IsDead())
        brain.DieOf(hit);
    if (removeOnDeath)
        brain.RemoveBrainAndRagdoll();
    return false;
}

// ---- It explodes

Vector3 AIAction_SuicideBomber::GetSplashCentre() const
{
    return OwnerBrain().GetTransform().GetPosition() + splashDamageFixedOffset;
}

void AIAction_SuicideBomber::DoSplashDamage(HitInfo& hit, bool forceHit)
{
    // This copy of the pointer keeps the projectile alive through the splash, even if the hit lets
    // go of it meanwhile.
    const std::shared_ptr<ProjectileCore> shot = hit.attackingProjCore;
    if (splashRadius <= 0 || splashDamage <= 0 || !shot)
        return;
    if (forceHit)
        shot->hitTestType = HitTestType::Normal;
    shot->DoSplashDamage(GetSplashCentre(), splashRadius, splashDamage, {}, hit.splashOwnerBrain, hit.splashHitDepth + 1);
    // The effect belongs to real hits. It is also skipped when the early return above finds no
    // radius, damage or projectile.
    if (hit.IsHitTestTypeNormal() && HasBrain())
        DoSuicideExplodeEffect();
}

void AIAction_SuicideBomber::DoSuicideExplodeEffect()
{
    if (!explodeRange.empty() && tlc) {
        tlc->PlayRange(explodeRange);
        return;
    }
    AIBrain& brain = OwnerBrain();
    CharController* figure = useSpinePos ? brain.OwnerChar() : nullptr;
    const Transform* spine = figure ? figure->GetAnimBone(AnimBoneID::Spine) : nullptr;
    WeaponEffects::CreateVFX(explodeEffect, (spine ? *spine : brain.GetTransform()).GetPosition(), Vector3::up, nullptr);
}

// ---- Zombies

void AIAction_ZombieSuicideBoomer::PostCharacterSetup()
{
    AIAction_SuicideBomber::PostCharacterSetup();
    messaging = OwnerBrain().FindAction<AIAction_Messaging>();
    isBoomer = true;
}

void AIAction_ZombieSuicideBoomer::BrainUpdate()
{
    // Boom starts this at 0.05 s. At 30 frames a second, the first update leaves about 0.017 and
    // the second falls below zero and hides the body, once.
    if (hideBodyDelay > 0) {
        hideBodyDelay -= Time::delta;
        CharController* figure = OwnerBrain().OwnerChar();
        if (hideBodyDelay <= 0 && figure)
            figure->SetSkinAndWeaponRenderState(false, false, true);
    }
    AIAction_SuicideBomber::BrainUpdate();
}

bool AIAction_ZombieSuicideBoomer::ActionProcessHit(HitInfo& hit)
{
    const AIBrain& brain = OwnerBrain();
    if (!explodeZeroHealth) {
        const bool explodes = IsArmed() && WillTriggerSuicideExplosion(hit, true);
        if (explodes)
            MakeExplosion(hit);
        HandOver(hit, explodes);
        return HasBrain() && explodes && Boom(hit, false);
    }
    // In this mode the hit lands as an ordinary one first, and the bomb follows only if he is
    // dead. A test takes no health, so DoesThisHitKill has to foretell the outcome.
    HandOver(hit, false);
    const bool dies = HasBrain() && (brain.IsDead() || (!hit.IsHitTestTypeNormal() && !hit.cancelDamage && hit.DoesThisHitKill(&brain)));
    // The trigger is asked last, so a hit he survives doesn't use up the bomb. Death alone isn't
    // enough: the hit must still be explosive, unless alwaysExplode is set.
    return dies && IsArmed() && WillTriggerSuicideExplosion(hit, true) && Boom(hit, false);
}

bool AIAction_ZombieSuicideBoomer::Boom(HitInfo& hit, bool delayedExplosion)
{
    // After a death by an ordinary hit, the hit hasn't been turned into a blast yet; in the other
    // mode this merely sets the same values again.
    MakeExplosion(hit);
    if (hit.attackingProjCore)
        hit.attackingProjCore->AddBrainHit(OwnerBrain());
    DoSplashDamage(hit, delayedExplosion);
    if (!hit.IsHitTestTypeNormal() || !HasBrain())
        return true;
    if (messaging)
        messaging->CheckForDeathMessage();
    hideBodyDelay = 0.05f;
    return true;
}

#include "ai/bosses/AIAction_SuicideBomber.described.h"
