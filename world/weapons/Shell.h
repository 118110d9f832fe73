// Shell.h: a shot, with all the bullets or pellets that fly at once.
//
//     const std::shared_ptr<Shell> shell = ShellManager::Instance()->CreateShell(weapon, HitTestType::Normal, true);
#pragma once

#include <functional>
#include <span>
#include <string_view>

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "flow/sessions/MissionOrder.h"
#include "world/weapons/ProjectileCore.h"

class MissionCriteriaUpdate;
class ObjectPool;
class Projectile;
struct WeaponStats;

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

/// It may also only try out what a shot would do, or carry damage that no bullet brings. ShellManager uses it again for later shots, unless
/// somebody still holds it.
class Shell final : public std::enable_shared_from_this<Shell>
{
public:
    using HitDelegate = ProjectileCore::HitDelegate;

    Shell();
    ~Shell();

    int id = 0; ///< a later shot has a higher one

    // ---- What it was fired with

    Ref<WeaponController> ownerWeapon; ///< null without one, and once it is over
    WeaponOwner ownerType = WeaponOwner::Unknown;
    HitTestType hitTestType = HitTestType::Normal;
    std::shared_ptr<const WeaponStats> stats;   ///< null without a weapon, as the next one
    std::shared_ptr<const ProjectileInfo> info; ///< of the weapon's next shot, when the shell was made

    // ---- Firing

    void Fire(const ShellLaunch& launch);
    /// Does all of its flight at once, and tells the handler of each hit. Afterwards it knows what it would have killed.
    void TestFire(const ShellLaunch& launch, const HitDelegate& handler);
    /// How one of those that fly at once is turned away from the direction of the shot. Draws random numbers, so ask in their order.
    Quaternion ApplyBlastRotation(int blastIndex, Quaternion rotation);
    /// Any of ProjectileCore::Flags, for all its bullets.
    void SetProjectileFlag(int flag);
    void ForceInstantComplete();

    // ---- What becomes of it

    bool IsActive() const { return active; }
    /// The camera follows it, as it decides the mission.
    bool IsKillshot() const { return killshot; }
    /// It flies again, and hits what it has hit before.
    bool UsingCachedHits() const { return usingCachedHits; }
    std::span<const std::shared_ptr<ProjectileCore>> Cores() const { return cores; }
    /// Null if there is no such bullet.
    std::shared_ptr<ProjectileCore> GetProjectileCore(int index) const;
    /// Null also if nobody sees it.
    Projectile* GetProjectile(int index) const;
    /// That which the camera follows.
    Projectile* GetKillProjectile() const { return GetProjectile(killshotBlastIndex); }

    /// What the mission is told of it at its end.
    MissionCriteriaUpdate& GetCriteriaUpdate() const { return *criteria; }
    void AddBrainHit(const AIBrain& brain);
    bool HasBrainKilled(const AIBrain& brain) const;
    void AddBrainKilled(AIBrain& brain, HitInfo& hit);

    /// What a test would leave of it. At first its own health, and 0 for null.
    float GetHealthCarrierHealth(const IHealthCarrier* carrier) const;
    void SetHealthCarrierHealth(const IHealthCarrier& carrier, float health);
    /// Counts another bullet that hits it. Whether it has been hit by as many as can hurt it.
    bool CountHit(const IHealthCarrier& carrier);

    // ---- Damage without a bullet. In this order, on a shell under manual control

    /// The id is that of the attacker, or empty for the weapon's owner.
    void DummyInit(std::string_view ownerID);
    /// Gives the hit to the action, which brings it to the victim. The reference, which may be null, says where it comes from.
    void HitInfoExecute(DamageType type, float damage, const HitInfo* reference, const std::function<void(HitInfo& hit)>& action);
    /// The mission counts what was killed.
    void DummyRelease() { ReleaseCores(); }

    // ---- For its bullets

    void OnProjectileRelease(ProjectileCore& core);
    /// That which the camera follows.
    bool IsKillshotBlast(const ProjectileCore& core) const;

private:
    friend class ShellManager;

    /// What it needs of the weapon, which may be null.
    struct Shape {
        std::shared_ptr<const WeaponStats> stats;
        std::shared_ptr<const ProjectileInfo> info;
        int kind = 0; ///< of its bullets: a type of weapon, or 0 for most
        int blastCount = 1;
        int blastDamageCount = 0; ///< how many of these hurt the same target
        bool blastDamageLimit = false;
    };
    struct CarrierState {
        int id = 0;
        int hits = 0;
        std::optional<float> health; ///< nothing while it has its own
    };

    static Shape GetShape(const WeaponController* weapon, HitTestType hitTestType, bool manualControl);
    bool CanServe(const Shape& wanted);
    void Initialise(int newID, WeaponController* weapon, HitTestType type, bool isManual, Shape newShape);
    CarrierState& FindCarrier(const IHealthCarrier& carrier);
    void Launch(const ShellLaunch& launch, int flags, std::optional<Vector3> killShotPoint);

    void Update(bool forced, const HitDelegate& handler);
    /// Nothing while the game is paused.
    std::optional<float> GetDeltaTime() const;
    void UpdateBlast(float seconds, const HitDelegate& handler);
    void UpdateSingleBlast(float seconds, const HitDelegate& handler);
    void UpdateMultiBlast(float seconds, const HitDelegate& handler);
    /// After each step of a bullet.
    void FinishStep(ProjectileCore& core);

    /// Only a shot that is seen to fly decides the mission in mid-air.
    bool MayBecomeKillShot() const;
    /// The next step hits nothing.
    bool SeesNothing(float seconds);
    /// Whether the next step would decide the mission. Then the shot flies again, and the kill camera follows it.
    bool DoKillShotTestFire(float seconds);
    bool CompletesMission(const Shell& test) const;
    void BecomeKillShot(const Shell& test, const RCHit& hit);
    void AimMuzzleFlash() const;
    void AnnounceKillShot(const RCHit& hit, bool completionShot);

    void CreateProjectile(int blastIndex);
    void ReleaseCores();
    void ForceDestroyProjectiles();
    void StopProjectileAfterlife();
    void Release();

    bool active = false;
    bool manualControl = false;
    Shape shape;
    int blastCount = 0;          ///< of bullets that have landed
    float spreadCircleAngle = 0; ///< by which the rings of pellets are turned
    std::vector<std::shared_ptr<ProjectileCore>> cores;
    std::vector<Ref<Projectile>> projectiles; ///< one for each of these
    std::vector<CarrierState> carriers;       ///< whom it has hit
    std::unique_ptr<MissionCriteriaUpdate> criteria;

    bool killshot = false;
    bool killshotComplete = false; ///< the bullet that the camera follows has landed
    bool usingCachedHits = false;
    int killshotBlastIndex = 0;
    int killshotExpectedKillCount = 0;
};

/// Moves all shots.
class ShellManager final : public MonoSingletonAuto<ShellManager>, public IGameSession
{
    REFLECTED_OBJECT(ShellManager)

public:
    static constexpr int frameOrder = MissionOrder::shots;

    /// The weapon may be null. A shell under manual control doesn't fly by itself.
    std::shared_ptr<Shell> CreateShell(WeaponController* weapon, HitTestType hitTestType, bool manualControl);
    /// Those on their way are lost.
    void Initialise();

    /// The shot on its way that decides the mission. Null without one.
    std::shared_ptr<Shell> GetKillshotShell() const;
    /// It arrives at once.
    void KillshotForceComplete();
    /// What the last test of a kill shot has hit, the real one will hit, too.
    void StashKillShotRaycastHits();
    /// They land where they are.
    void StopAllShells(const Shell* exceptThisOne);
    /// Makes room in that pool: nobody sees the shot any more that has the least way before it. Whether there was one.
    bool KillOldestProjectile(const ObjectPool& pool);

    void EachFrame() override;
    void OnMissionStart(SessionMission& mission) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    friend class Shell;

    static constexpr int maximumBlasts = 16; ///< more than these hit nothing

    /// What shots have hit in their last step. All share it.
    struct HitLists {
        std::array<std::vector<RCHit>, maximumBlasts> ofBlasts;
        std::vector<RCHit> merged; ///< of a shot with several blasts, the nearest first
    };

    /// Null for a blast that hits nothing.
    std::vector<RCHit>* GetRaycastHits(const Shell& shell, int blastIndex);
    /// The distances of what these have just hit no longer count from the last step.
    void CountFromLaunch(std::span<const std::shared_ptr<ProjectileCore>> cores);
    std::shared_ptr<Shell> CreateShell(WeaponController* weapon, HitTestType hitTestType, bool manualControl, Shell::Shape shape);
    HitLists& GetHitLists(const Shell& shell) { return shell.usingCachedHits ? stashed : current; }

    std::vector<std::shared_ptr<Shell>> shells; ///< also those that are over, for later shots
    int nextAvailableID = 0;
    HitLists current;
    HitLists stashed; ///< of the shot that decides the mission
};
