// ProjectileCore.h: the flight of a single bullet or pellet, and what it does to those in its way.
#pragma once

#include <memory>
#include <vector>

#include "engine/Math.h"
#include "engine/Ref.h"
#include "world/weapons/HitTypes.h"

class AIBrain;
class CharController;
class HitInfo;
class Shell;
class WeaponController;
struct ProjectileInfo;
struct RCHit;

/// Its shell uses it again for later shots.
class ProjectileCore : public std::enable_shared_from_this<ProjectileCore>
{
public:
    /// What is special about a shot. The bits can come together.
    enum Flags : std::int32_t {
        InstantHit = 1,         ///< arrives in the same frame
        UseLastRaycast = 2,     ///< hits what the last one has hit
        SceneryNonBlocking = 4, ///< flies through scenery
        IgnoreArmour = 8,
        MissShot = 16,
        ForceHideProjectile = 32
    };

    std::weak_ptr<Shell> shell;
    Ref<WeaponController> ownerWeapon;
    DamageType damageType = DamageType::Normal;
    float speed = 1; ///< in metres per second
    Ref<CharController> targetChar;
    bool targetCharOnly = false; ///< it can hit nobody else

    /// Null without a weapon.
    std::shared_ptr<const ProjectileInfo> GetProjectileInfo() const;
    /// The shot counts as the brain's killer.
    bool HasBrainKilled(const AIBrain& brain) const;
    /// It has hit and killed the brain, and flies on without hitting it again.
    void AddIgnoreBrain(HitInfo& hit, AIBrain& brain);

    /// Of this bullet, without any damage yet.
    std::shared_ptr<HitInfo> CreateHitInfo(const RCHit& rcHit, DamageType type, WeaponController* weapon, HitTestType test,
                                           bool armourPiercingRound);
    /// Takes the damage from the brain, if that can be hurt now or if it is forced.
    void HitBrain(AIBrain& brain, HitInfo& hit, bool forceBrainDamage);
    /// Whatever its health. Does nothing if the shot has killed it before.
    void DoManualKill(HitInfo& hit, AIBrain& brain);
    /// An explosion, with the same damage for all within its radius, in metres. Its owner, who may be null, is spared. The depth counts
    /// the explosions that have led to this one.
    void DoSplashDamage(Vector3 pos, float radius, float damage, const RCHit& rcHit, AIBrain* splashOwner, int splashHitDepth);

    /// Adds what a ray, or a ball of that radius, meets on those layers, in no order.
    static void DoRaycast(Vector3 from, Vector3 direction, float distance, float radius, int layers, std::vector<RCHit>& hits);
};
