// ProjectileCore.h: the flight of a single bullet or pellet, and what it does to those in its way.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/Ref.h"
#include "world/weapons/HitModifier.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/RCHit.h"
#include "world/weapons/WeaponOwner.h"

class AIBrain;
class CharController;
class HitInfo;
class IHealthCarrier;
class Shell;
class Transform;
class WeaponController;
struct ProjectileInfo;

/// Its shell uses it again for later shots, unless somebody still holds it. What it was fired with stays with it, whatever the weapon fires
/// next.
class ProjectileCore : public std::enable_shared_from_this<ProjectileCore>
{
public:
    enum Flags : std::int32_t {
        InstantHit = 1,           ///< does all of its flight in the next step
        UseLastRaycast = 2,       ///< goes by the hits that a test has just found
        SceneryNonBlocking = 4,   ///< flies through walls
        IgnoreArmour = 8,         ///< all that it hits counts as bare
        MissShot = 16,            ///< hits nothing, and ends at its target
        ForceHideProjectile = 32, ///< nobody sees it
    };
    struct State {
        bool active = false;
        Vector3 pos;
        Quaternion rot;
        Vector3 dir;        ///< in which it flies, of length 1
        float life = 0;     ///< seconds of flight that are left
        float distance = 0; ///< that it has flown, in metres
        float damage = 0;   ///< that it can still do
    };
    /// Learns of each hit that counts, and whether it has killed a figure.
    using HitDelegate = std::function<void(const RCHit& hit, bool kill)>;

    virtual ~ProjectileCore() = default;

    // ---- What it is

    std::weak_ptr<Shell> shell;
    Ref<WeaponController> ownerWeapon; ///< null once it has landed
    WeaponOwner ownerType = WeaponOwner::Unknown;
    std::string ownerID; ///< of who fires: see WeaponController
    int blastIndex = 0;  ///< which of those that fly at once
    HitTestType hitTestType = HitTestType::Normal;
    DamageType damageType = DamageType::Normal;
    HitModifier hitModifier;
    float speed = 1; ///< in metres per second
    float splashRadius = 0;
    float splashDamage = 0; ///< as a share of the damage that it has left
    int flags = 0;          ///< see Flags
    int initialFrameNo = 0; ///< in which it was fired

    State state;
    State initialState;                  ///< when it was fired
    Vector3 lastHitPoint, lastHitNormal; ///< of the last figure that it has hit

    // ---- What it is meant for, if anything

    Vector3 targetPos;
    Ref<CharController> targetChar;
    bool targetCharOnly = false;    ///< it can hit nobody else
    Ref<Transform> targetTransform; ///< that a missile follows

    /// Null without a weapon.
    const std::shared_ptr<const ProjectileInfo>& GetProjectileInfo() const { return info; }
    /// Any of these.
    bool GetFlag(int flag) const { return flags & flag; }
    void SetFlag(int flag) { flags |= flag; }
    void ClearFlag(int flag) { flags &= ~flag; }

    // ---- Whom it has hit

    bool HasBrainHit(const AIBrain& brain) const;
    void AddBrainHit(AIBrain& brain);
    /// The shot counts as the brain's killer.
    bool HasBrainKilled(const AIBrain& brain) const;
    /// It has hit and killed the brain, and flies on without hitting it again.
    void AddIgnoreBrain(HitInfo& hit, AIBrain& brain);
    /// It can hit everybody again.
    void ResetIgnoreBrains();

    // ---- Hits that others bring about

    /// Of this bullet, without any damage yet.
    std::shared_ptr<HitInfo> CreateHitInfo(const RCHit& rcHit, DamageType type, WeaponController* weapon, HitTestType test);
    /// Takes the damage from the brain, if that can be hurt now or if it is forced.
    void HitBrain(AIBrain& brain, HitInfo& hit, bool forceBrainDamage);
    /// Whatever its health. Does nothing if the shot has killed it before.
    void DoManualKill(HitInfo& hit, AIBrain& brain);
    /// Of all of these.
    void DoManualKills(HitInfo& hit, const std::vector<Ref<AIBrain>>& brains, DamageType type);
    /// An explosion, with the same damage for all within its radius, in metres. Its owner, who may be null, is spared. The depth counts
    /// the explosions that have led to this one.
    void DoSplashDamage(Vector3 pos, float radius, float damage, const RCHit& rcHit, AIBrain* splashOwner, int splashHitDepth);
    /// As the shot sees it: one that is only a test keeps books of its own.
    float GetHealthCarrierHealth(const IHealthCarrier* carrier) const;
    /// Only for a test.
    void SetHealthCarrierHealth(const IHealthCarrier& carrier, float health);

    // ---- Its flight. For its shell

    struct Launch {
        Vector3 pos;
        Quaternion rot;
        Vector3 dir;
        int blastIndex = 0;
        int flags = 0;
        std::optional<Vector3> killShotPoint = {}; ///< where it hits, if the kill camera follows it
    };
    void Initialise(Shell& firedBy, const Launch& launch);
    /// Goes on as the other one would, for a test of where that leads.
    void InitialiseFromExisting(Shell& testedBy, const ProjectileCore& other);
    /// Nothing lies in the way of the next step, which goes by that if it has UseLastRaycast.
    bool SeesNothing(float seconds, std::vector<RCHit>& hits);
    /// It has found out for this one what lies in the way.
    void TakeRaysOf(const ProjectileCore& test);
    /// Back to where it was fired. The kill camera follows it from there to that point.
    void BeginKillShot(Vector3 hitPoint);
    /// Back to where it was fired.
    void ResetToInitialState(bool keepDamage, bool keepBrainsHit);
    void Release();

    // A step consists of these three. The hits are the shell's, and null if it can't hit anything.
    virtual void PreUpdate(float seconds);
    /// Without a handler it shows its hits itself.
    virtual void Process(std::vector<RCHit>* hits, const HitDelegate& handler);
    virtual void PostUpdate(const std::vector<RCHit>* hits);

    /// Or else it is where physics moves what one sees of it.
    virtual bool MovesItself() const { return true; }

    // The parts of the second, for several that fly at once and whose hits are dealt with in one order.
    bool IsValidHit(std::vector<RCHit>* hits);
    void GatherRaycastHits(std::vector<RCHit>& hits, bool sort);
    void ProcessRaycastHit(RCHit& hit, int index, const HitDelegate& handler);
    void ProcessSplashDamage(const std::vector<RCHit>& hits);
    /// Nothing has stopped it in this step.
    bool CanProcess() const { return updateValidHit && !updateBlocked; }
    bool IsEnemy() const { return ownerType == WeaponOwner::Enemy; }

protected:
    /// It has been fired anew.
    virtual void WhenLaunched() {}
    /// Seconds of the step that it does now.
    float GetTimestep() const { return updateTimestep; }

private:
    void Clear();
    void ForgetHits();
    void AdjustSpeedForKillShot(Vector3 hitPoint);
    bool ReachedTargetPos() const;
    /// In metres, of a step.
    float GetRayLength(float seconds) const;
    void FindColliders(const Ray& ray, std::vector<RCHit>& hits) const;
    /// Thin for a radius of 0.
    void DoRaycast(const Ray& ray, float radius, std::uint32_t layers, std::vector<RCHit>& hits) const;
    bool CanHit(const RCHit& hit) const;
    void CheckAddEnemyTargetHit(std::vector<RCHit>& hits);
    bool DRCCollisionTest(const Ray& ray, RCHit& hit);
    void StoreInsideColliderHits(const RCHit& hit, const Ray& ray);
    void ProcessHit(RCHit& hit, const HitDelegate& handler);
    void HitDestruction(RCHit& hit);
    bool HitFigure(RCHit& hit, AIBrain& brain);
    void CheckForOutOfRangeDamage(float distance);
    static bool CanCauseBrainDamage(const AIBrain& brain);
    void OnProjectileHit(const RCHit& hit, bool kill);
    /// The mark may have no name.
    static void Impact(const std::string& effect, const std::string& mark, Vector3 point, Vector3 normal);
    void SpawnTracer(const std::vector<RCHit>* hits) const;

    std::shared_ptr<const ProjectileInfo> info;
    float lifetime = 0;             ///< in seconds
    float range = 0;                ///< in metres: beyond it does less damage
    float raycastRadius = 0;        ///< in metres
    bool forceImpactEffect = false; ///< it explodes where it ends
    bool tracerSpawned = false;
    bool finalKillshotHitEffectSpawned = false;

    std::vector<std::int32_t> brainsHit;       ///< these three by their instance ids
    std::vector<std::int32_t> brainsDRCTested; ///< in this step
    std::vector<std::int32_t> brainsDRCHit;
    std::vector<RCHit> insideColliderHits; ///< of figures in whose colliders the last step has ended

    // Of the step that it does now.
    State prevState;
    float updateTimestep = 0;
    float updateRayDist = 0;
    bool updateValidHit = false;
    bool updateBlocked = false;
    int updateLastHitIndex = -1;
};
