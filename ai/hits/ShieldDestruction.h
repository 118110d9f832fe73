// ShieldDestruction.h: a shield that somebody carries, until it has taken too many shots.
#pragma once

#include <memory>

#include "engine/Math.h"
#include "world/weapons/DestructionBase.h"

class AIAction;
class AIAction_AimAndFireShield;
class BoxCollider;
class Collider;
class DestroyDelayed;
class HitInfo;
class MeshCollider;
class PropBoneTracker;
class TimelineController;

/// Lies on the template of the shield, any part of which may be missing. Delays are in seconds.
class ShieldDestruction final : public DestructionBase
{
    REFLECTED_OBJECT(ShieldDestruction)

public:
    float health = 100;
    Ref<MeshCollider> meshCollider;   ///< its shape while it is held
    Ref<BoxCollider> boxCollider;     ///< and once it was dropped
    Ref<Collider> hitCollider;        ///< is off from the beginning, if it can be dropped
    Ref<TimelineController> timeline; ///< has the ranges "Intro", "Hit", "Destroyed" and "Outro"
    bool dropOnDestroy = true;        ///< otherwise its holder changes his pose after the next time
    float switchAnimDelay = 0.5f;
    float dropEffectDelay = 1; ///< from its fall to the range "Destroyed"
    bool oneHitKill = false;   ///< any hit destroys it

    bool killOwnerOnHit = false;           ///< who carries it dies with it
    Ref<Transform> ownerTrans;             ///< has the brain of who carries it, if nobody else says so
    Ref<TimelineController> ownerTimeline; ///< with the next one: shows his death
    std::string killOwnerRange;

    /// Its holder may be null.
    void InitialiseShield(float startingHealth, AIBrain* owner, AIAction_AimAndFireShield* holder, float newDestroyDelay);
    /// Later calls do nothing.
    void DestroyShield(Vector3 vImpactPos, Vector3 vHitDir);
    /// Its holder has let it go.
    void HandleDropped();
    /// From its shape while it is held to that on the ground, or back.
    void MeshColliderEnable(bool enable);

    void PlayTimelineIntro();
    void PlayTimelineOutro();
    void PlayTimelineDestroyed();
    /// It is going, and stops no shots any more.
    bool InShutdown() const { return fadingOut; }

    void SetHealth(float h) { health = currentHealth = h; }
    float CurrentHealth() const { return currentHealth; } ///< that it began with

    void OnProjectileHit(HitInfo& hit) override;
    bool CanShootThrough(HitTestType test) override;
    AIBrain* GetOwnerBrain() const override { return ownerBrain; }
    float GetHealth() const override { return IsGone() ? 0 : health; }

    void WhenCreated() override { Initialise(); }
    void EachFrame() override;

private:
    void Initialise();
    /// Shots pass, and lose nothing.
    bool IsGone() const { return fadingOut && !killHit; }
    void SetOffOwner(HitInfo& hit);
    void ApplyDamage(HitInfo& hit);
    void Break(const HitInfo& hit);
    void DestroyOwner(const HitInfo& hit);
    void SwitchToNoShieldAnim() const;
    void BeginShutdown(std::string_view range);

    float currentHealth = 100;
    Ref<AIBrain> ownerBrain;
    std::weak_ptr<AIAction> aiShieldOwner; ///< who holds it in his hand
    Ref<PropBoneTracker> tracker;
    Ref<DestroyDelayed> destroyDelayed;
    bool fadingOut = false;
    bool destroyCalled = false;
    std::shared_ptr<HitInfo> killHit; ///< that destroys it when the first of these times is over
    float destroyDelay = 0;
    float destroyTimer = 0;
    float poseTimer = 0;
    float effectTimer = 0;
};
