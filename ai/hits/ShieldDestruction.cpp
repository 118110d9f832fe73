/*
 * Takes a shield from its setup through its hits to its breaking and fading. A hit lowers its
 * health; at zero it breaks at once, or the hit is kept in killHit until destroyTimer ends in
 * EachFrame. Breaking drops the shield through its holder or schedules his change of pose, starts
 * the range "Destroyed", and may kill the carrier. Once fadingOut is set and no hit is waiting,
 * shots pass through. A shield that is used again needs InitialiseShield or PlayTimelineIntro
 * first, as these clear the flags and the waiting hit.
 */
#include "ai/hits/ShieldDestruction.h"

#include "ai/bosses/AIAction_SuicideBomber.h"
#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFireShield.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "core/DestroyDelayed.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "timeline/TimelineController.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/Props.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// Whether the time ends in this frame.
bool Elapses(float& timer)
{
    // A timer at 0 is idle, and the end is reported once. With frames of 0.016, a timer of 0.02
    // goes to 0.004 and then to -0.012, which returns true; after that it is idle again.
    if (timer <= 0)
        return false;
    timer -= Time::delta;
    return timer <= 0;
}

} // namespace

// ---- Its life

void ShieldDestruction::Initialise()
{
    if (!ownerBrain && ownerTrans)
        ownerBrain = ownerTrans->GetSceneObject().GetComponent<AIBrain>();
    const SceneObject& object = GetSceneObject();
    tracker = object.GetComponentInChildren<PropBoneTracker>(true);
    destroyDelayed = object.GetComponentInChildren<DestroyDelayed>(true);
    const auto* body = destroyDelayed ? nullptr : object.GetComponentInParent<Rigidbody>();
    // A body that has a brain is the carrier's own, and its delayed destruction must not be taken
    // for that of the shield.
    if (body && !body->GetSceneObject().GetComponent<AIBrain>()) // Beside it in the same prop.
        destroyDelayed = body->GetSceneObject().GetComponentInChildren<DestroyDelayed>(true);
    // Held back while the shield is carried; HandleDropped switches it on.
    if (destroyDelayed)
        destroyDelayed->SetEnabled(false);
}

void ShieldDestruction::InitialiseShield(float startingHealth, AIBrain* owner, AIAction_AimAndFireShield* holder, float newDestroyDelay)
{
    if (owner)
        ownerBrain = owner;
    if (holder)
        aiShieldOwner = holder->weak_from_this();
    // Comes after the owner is set, because Initialise looks at ownerTrans only if no owner is
    // known.
    Initialise();
    SetHealth(startingHealth);
    if (dropOnDestroy)
        MeshColliderEnable(true);
    destroyDelay = newDestroyDelay;
    destroyTimer = poseTimer = effectTimer = 0;
    killHit = nullptr;
    fadingOut = destroyCalled = false;
}

void ShieldDestruction::EachFrame()
{
    if (Elapses(destroyTimer))
        if (const auto hit = std::exchange(killHit, nullptr))
            Break(*hit);
    if (Elapses(poseTimer))
        SwitchToNoShieldAnim();
    // A shield that is fading already, as after DestroyShield, doesn't start its range a second
    // time.
    if (Elapses(effectTimer) && !fadingOut)
        PlayTimelineDestroyed();
}

void ShieldDestruction::MeshColliderEnable(bool enable)
{
    if (meshCollider)
        meshCollider->SetEnabled(enable);
    if (!dropOnDestroy)
        return;
    if (boxCollider)
        boxCollider->SetEnabled(!enable);
    if (hitCollider)
        hitCollider->SetEnabled(false);
}

// ---- What one sees of it

void ShieldDestruction::PlayTimelineIntro()
{
    fadingOut = destroyCalled = false;
    destroyTimer = 0;
    killHit = nullptr;
    if (health <= 0) // It would stop all shots, and none could destroy it.
        health = currentHealth;
    if (timeline)
        timeline->PlayRange("Intro", true);
}

void ShieldDestruction::BeginShutdown(std::string_view range)
{
    // Set even without a timeline, because shots pass by this flag and not by the animation.
    fadingOut = true;
    if (timeline)
        timeline->PlayRange(range);
}

void ShieldDestruction::PlayTimelineOutro()
{
    BeginShutdown("Outro");
}

void ShieldDestruction::PlayTimelineDestroyed()
{
    BeginShutdown("Destroyed");
}

void ShieldDestruction::SwitchToNoShieldAnim() const
{
    const auto holder = aiShieldOwner.lock();
    AIBrain* brain = holder && holder->HasBrain() ? &holder->OwnerBrain() : nullptr;
    if (Animator* animator = brain && !brain->IsDead() ? brain->OwnerAnim() : nullptr)
        animator->SetFlag(AnimationConstants::animVAR_HasShield, false);
}

// ---- It is hit

bool ShieldDestruction::CanShootThrough(HitTestType test)
{
    if (IsGone())
        return true;
    // Test shots are turned away before the buff is asked, so to them the shield stays solid until
    // it is gone.
    if (test != HitTestType::Normal || BuffManager::Instance()->ModifyStat(0, BuffManager::PenetrateShieldHash) <= 0.5f)
        return false;
    GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffPenetrateShield", DisplayType::Percent_1DP_Trim);
    constexpr float almostNothing = 0.001f; // The shot itself destroys it.
    health = std::min(health, almostNothing);
    return true;
}

void ShieldDestruction::OnProjectileHit(HitInfo& hit)
{
    // Raised before the test for a kill below, so that it sees the full damage: with 20 health
    // left, a hit of 5 becomes 20 and one of 50 stays.
    if (oneHitKill)
        hit.damage = std::max(hit.damage, health);
    if (killOwnerOnHit && hit.DoesThisHitKill(this))
        SetOffOwner(hit);
    if (hit.IsHitTestTypeNormal())
        ApplyDamage(hit);
}

void ShieldDestruction::SetOffOwner(HitInfo& hit)
{
    auto* bomber = ownerBrain ? ownerBrain->FindActionOfKind<AIAction_SuicideBomber>() : nullptr;
    if (!bomber)
        return;
    hit.ForceExplosiveHit();
    if (!bomber->WillTriggerSuicideExplosion(hit, true))
        return;
    // The blast counts as the carrier's only while it is dealt; afterwards the hit gets its former
    // owner back.
    const Ref<AIBrain> previousOwner = std::exchange(hit.splashOwnerBrain, ownerBrain);
    bomber->DoSplashDamage(hit, false);
    hit.splashOwnerBrain = previousOwner;
}

void ShieldDestruction::ApplyDamage(HitInfo& hit)
{
    // Also covers the wait before a delayed break, so that further shots can't restart
    // destroyTimer or replace killHit.
    if (GetHealth() <= 0)
        return;
    health = std::max(health - hit.damage, 0.f);
    if (health > 0) {
        if (timeline)
            timeline->PlayRange("Hit", true);
    } else if (destroyDelay > 0) {
        // Shared, because the shot may be over before the delay ends and Break still needs its
        // point and direction.
        killHit = hit.shared_from_this();
        destroyTimer = destroyDelay;
    } else {
        Break(hit);
    }
}

void ShieldDestruction::Break(const HitInfo& hit)
{
    DestroyShield(hit.hitPoint, hit.hitFromDir);
    if (killOwnerOnHit)
        DestroyOwner(hit);
}

void ShieldDestruction::DestroyShield(Vector3 vImpactPos, Vector3 vHitDir)
{
    if (std::exchange(destroyCalled, true))
        return;
    if (const auto holder = aiShieldOwner.lock(); !holder) {
        if (tracker)
            tracker->StopTracking();
    } else if (dropOnDestroy) {
        MeshColliderEnable(false);
        // The cast holds because InitialiseShield, which alone fills aiShieldOwner, takes a holder
        // of this type. He is forgotten only if he did let go.
        if (static_cast<AIAction_AimAndFireShield&>(*holder).DropShield(vImpactPos, vHitDir, Rand::RandomFastFloat(0.1f, 0.5f), false))
            aiShieldOwner.reset();
    } else {
        // The holder stays known here, as SwitchToNoShieldAnim needs him when this time is over.
        poseTimer = switchAnimDelay;
    }
    PlayTimelineDestroyed();
}

/// The kill is that of the shot, which may be over by now: so the mission hears of it at once.
void ShieldDestruction::DestroyOwner(const HitInfo& hit)
{
    AIBrain* owner = ownerBrain;
    // The carrier may have died already, for instance in the blast that SetOffOwner caused.
    if (!owner || owner->IsDead())
        return;
    const auto kill = hit.CopyForAnother();
    kill->ClearDRCInfo();
    kill->attackingProjCore = nullptr;
    kill->damageType = DamageType::Normal;
    // The largest float uses up whatever health is left. The collider is cleared below because the
    // shot struck the shield and not the carrier's body.
    kill->damage = std::numeric_limits<float>::max();
    kill->hitBrain = owner;
    kill->receivingCollider = nullptr;
    if (!ownerTimeline || killOwnerRange.empty())
        return owner->HitBrain(*kill);
    ownerTimeline->PlayRange(killOwnerRange, true);
    owner->DieOf(*kill);
}

void ShieldDestruction::HandleDropped()
{
    // Without a timeline there is nothing to play, and 0 leaves the timer idle.
    effectTimer = timeline ? dropEffectDelay : 0;
    if (destroyDelayed)
        destroyDelayed->SetEnabled(true);
}

#include "ai/hits/ShieldDestruction.described.h"
