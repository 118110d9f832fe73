// Shell.h: a shot, with all the bullets or pellets that fly at once.
//
//     const std::shared_ptr<Shell> shell = ShellManager::Instance()->CreateShell(weapon, HitTestType::Normal, true);
#pragma once

#include <functional>
#include <string_view>

#include "core/Singletons.h"
#include "flow/sessions/MissionOrder.h"

class AIBrain;
class CharController;
class HitInfo;
class Projectile;
class ProjectileCore;
class WeaponController;
enum class DamageType : std::int32_t;
enum class HitTestType : std::int32_t;

/// Whence and whither. The last three are what it is meant for, if anything.
struct ShellLaunch {
    Vector3 position;
    Quaternion rotation;
    Vector3 direction;
    Vector3 target;
    Ref<CharController> targetChar;
    bool targetCharOnly = false; ///< it passes everybody else
    Ref<Transform> targetTransform;
};

/// It may also only try out what a shot would do, or carry damage that no bullet brings. ShellManager uses it again for later shots.
class Shell final : public std::enable_shared_from_this<Shell>
{
public:
    int id = 0; ///< a later shot has a higher one

    void Fire(const ShellLaunch& launch);

    /// The camera follows it, as it decides the mission.
    bool IsKillshot() const;
    /// Null if there is no such bullet.
    std::shared_ptr<ProjectileCore> GetProjectileCore(int index) const;
    /// Null also if nobody sees it.
    Projectile* GetProjectile(int index) const;

    bool HasBrainKilled(const AIBrain& brain) const;
    void AddBrainKilled(AIBrain& brain, HitInfo& hit);

    // ---- Damage without a bullet. In this order, on a shell under manual control

    /// The id is that of the attacker, or empty for the weapon's owner.
    void DummyInit(std::string_view ownerID);
    /// Gives the hit to the action, which brings it to the victim. The reference, which may be null, says where it comes from.
    void HitInfoExecute(DamageType type, float damage, const HitInfo* reference, const std::function<void(HitInfo& hit)>& action);
    /// The mission counts what was killed.
    void DummyRelease();
};

/// Moves all shots.
class ShellManager final : public MonoSingletonAuto<ShellManager>
{
    REFLECTED_OBJECT(ShellManager)

public:
    static constexpr int frameOrder = MissionOrder::shots;

    /// The weapon may be null. A shell under manual control doesn't fly by itself.
    std::shared_ptr<Shell> CreateShell(WeaponController* weapon, HitTestType hitTestType, bool manualControl);

    /// The shot on its way that decides the mission. Null without one.
    std::shared_ptr<Shell> GetKillshotShell() const;
    /// It arrives at once.
    void KillshotForceComplete();
    /// What the last test of a kill shot has hit, the real one will hit, too.
    void StashKillShotRaycastHits();
};
