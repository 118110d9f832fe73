// HitInfo.h: a hit as its victim sees it.
//
//     if (hit.IsHeadShot() && hit.AttackerIsPlayer())
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Math.h"
#include "engine/Ref.h"
#include "world/weapons/HitModifier.h"
#include "world/weapons/HitTypes.h"

class AIBrain;
class Collider;
class IHealthCarrier;
class ProjectileCore;
class WeaponController;

/// Lists of kills and delayed deaths keep it by shared_from_this. The victims change it: what they write here, the shot and the rest of
/// the victims go by.
class HitInfo final : public std::enable_shared_from_this<HitInfo>
{
public:
    /// What makes a kill a special one. They can come together.
    enum HitBonus : std::int32_t { HeadShot = 1, OneShotKill = 2, FastKill = 4, LongDistance = 8 };

    HitInfo() = default;
    HitInfo(const HitInfo&) = delete;
    /// The same hit for somebody else: what belonged to the first victim alone, such as the number to show, begins anew.
    std::shared_ptr<HitInfo> CopyForAnother() const;

    DamageType damageType = DamageType::Normal;
    HitTestType hitTestType = HitTestType::Normal;

    // ---- Who has fired. Any of these may be null

    Ref<WeaponController> attackingWeapon;
    std::string attackingWeaponType; ///< where there is no weapon: see GetWeaponType
    std::shared_ptr<ProjectileCore> attackingProjCore;

    // ---- What was hit, and where

    Ref<Collider> receivingCollider;
    Ref<AIBrain> hitBrain;         ///< null for scenery
    Ref<AIBrain> splashOwnerBrain; ///< who exploded; that hurts everybody else
    int hitCount = 0;              ///< how many figures the shot had hit before
    int splashHitDepth = 0;        ///< how many explosions had to set off each other for it
    Vector3 hitPoint;
    Vector3 hitNormal{0, 0, 1};
    Vector3 hitFromDir{0, 0, 1}; ///< in which the shot flies, or from the explosion to the victim
    Vector3 hitOwnerPos;         ///< where the explosion was

    // ---- What it does

    float damage = 0;  ///< afterwards, what the victim has left of it
    bool kill = false; ///< the victim was alive, and isn't now
    bool aff = true;   ///< the player may hurt his own side
    HitModifier hitModifier;

    bool drcHit = false;             ///< a triangle of the figure was hit
    int drcCollisionTag = 0;         ///< what was hit: see HitTag
    Ref<Collider> drcCollider;       ///< see GetReceivingCollider
    float splashRadius = -1;         ///< below 0 if it's no explosion
    float normalisedSplashDist = -1; ///< 1 in the middle of an explosion, 0 at its edge
    float freezeWeaponTime = 0;      ///< in seconds: how long the victim can't fire
    int hitBonus = 0;                ///< see HitBonus
    float armourDamageScale = 0;

    bool cancelDamage = false; ///< it is no kill, and a test takes no health
    float forcedRagdollImpactScale = 1;

    std::int64_t damageToDisplay = 0; ///< a number that rises from the victim; 0 for none
    float damageDrawScale = 1;
    int multiKillHitCount = -1; ///< how many enemies the shot has killed, once the mission knows

    // ---- Questions

    bool IsHitTestTypeNormal() const { return hitTestType == HitTestType::Normal; }
    bool IsHeadShot() const;
    bool IsArmourHit() const;
    bool IsExplosiveHit() const;
    /// By which buffs and the mission go, such as "rifle". Empty if it's unknown.
    const std::string& GetWeaponType() const;
    bool AttackerIsPlayer() const;
    bool AttackerIsGatbot() const;
    /// Any of these, see HitBonus.
    bool HasHitBonus(int flags) const;
    /// False for null, and for what is dead already.
    bool DoesThisHitKill(const IHealthCarrier* carrier) const;
    /// Also if it is so only in the books of a test. False for null.
    bool IsHealthCarrierDead(const IHealthCarrier* carrier) const;
    /// One part of HitTag, which is Body for all of the body. 0 if it's unknown.
    int GetBaseBodyPartTag() const;
    /// Of a HitTag: where a shot hits several parts, the highest counts. 0 if it's unknown.
    static int GetBodyPartPriority(int tag);
    /// That of the puppet's bone, or empty.
    std::string GetHitRagdollRigidbodyName();
    /// May be null. For hits on triangles, or if it's forced, the figure's collider that is next to the point.
    Collider* GetReceivingCollider(bool forced);
    /// Where the shot leaves what it has hit; the hit point if that isn't known.
    Vector3 GetHitExitPoint();
    /// What a kill is called on the screen. False if there is nothing to say.
    bool GetHitText(std::string& text, Color& colour) const;

    // ---- Changes

    /// It is nobody's head, arm or armour any more.
    void ClearDRCInfo();
    void ForceExplosiveHit();
    /// The brain may be null.
    void UpdateHitBonusOnBrainKilled(AIBrain* brain);
    /// The hit's own damage for 0.
    void RequestDisplayDamageAmount(std::int64_t value, float drawScale);
    void DisplayDamageAmount() const;
    /// Of a boss that many players fight together: adds it to the shot's damage, and cuts it off where it would exceed the maximum.
    void RecordRBDamage(std::int64_t& damageDone, std::int64_t totalDamage, std::int64_t maxDamage);

private:
    float GetHealth(const IHealthCarrier& carrier) const;
};
