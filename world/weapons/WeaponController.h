// WeaponController.h: a weapon that somebody carries.
//
//     weapon.SetTargetPosition(target);
//     if (weapon.CanFire())
//         weapon.FireBurst(3, target);
//
// Besides WeaponController.cpp, its functions stand in WeaponFiring, WeaponTestFire, WeaponOverlays and WeaponControllerDualWield beside
// it, and in looks/WeaponAnims.
#pragma once

#include <functional>
#include <map>
#include <span>
#include <string_view>
#include <vector>

#include "core/ObjectPool.h"
#include "flow/logic/LogicController.h"
#include "flow/sessions/MissionOrder.h"
#include "vfx/VFXTimeControlContainer.h"
#include "world/weapons/RCHit.h"
#include "world/weapons/WeaponOwner.h"

class AIBrain;
class Animator;
class CharController;
class MissionCriteriaUpdate;
class MuzzleFlashControllerBase;
class Shell;
class TimelineController;
class WeaponAnimator;
class WeaponAnimRoot;
class WeaponBarrelSpinner;
enum class AnimBoneID : std::int32_t;
enum class HitTestType : std::int32_t;
enum class IKMode : std::int32_t;
enum class WeaponAnimTypeID : std::int32_t;
struct AnimatorStateInfo;
struct MissionCriteriaEntry;
struct ProjectileInfo;
struct WeaponStats;

/// Of two that are carried as a pair, all others talk to the first, which lets them fire in turn.
class WeaponController : public LogicController, public IPoolRecycleable
{
    REFLECTED_OBJECT(WeaponController)

public:
    static constexpr int frameOrder = MissionOrder::weapons;
    static constexpr int endlessClip = 1000; ///< one with as many shots never runs down

    enum class WeaponMode : std::int32_t { Idle = 0, Fire = 1, Drop = 2 };

    // ---- Places of its model, any of which it may lack

    Ref<Transform> weaponTipLocator; ///< where shots leave it
    Ref<Transform> rightHandLocator;
    Ref<Transform> leftHandLocator;
    Ref<Transform> leftHandLocator_UI; ///< for figures of the menus
    Ref<Transform> sightsLocator;

    // ---- Who has it

    TRANSIENT WeaponOwner ownerType = WeaponOwner::Unknown;
    TRANSIENT std::string ownerID;                ///< the marker that has placed him, or empty
    TRANSIENT Ref<WeaponController> masterWeapon; ///< the first of a pair, if this is the second: they share the time between shots
    /// Null if nobody has had it. It stays his when he drops it.
    AIBrain* GetOwnerBrain();

    // ---- What it is

    std::string weaponType; ///< that of its card
    /// Then it is full, and as new.
    void SetWeaponStats(std::shared_ptr<const WeaponStats> stats);
    /// Null until somebody has set them.
    const std::shared_ptr<const WeaponStats>& GetWeaponStats() const { return weaponStats; }
    /// Those of the next shot. Null without stats.
    std::shared_ptr<const ProjectileInfo> GetProjectileInfo() const;
    /// The friendly id of its card, or empty.
    std::string GetBaseID() const;
    float GetDamagePerBlast() const;
    bool IsGun() const;
    bool IsGadget() const;
    bool IsDualWield() const;
    bool HasScopeOverlay() const;
    bool HasCrosshairsOverlay() const;
    /// The other one of a pair, or null.
    virtual WeaponController* GetAltWeapon() const { return nullptr; }
    /// It's the other one's turn.
    virtual bool GetAltFire() const { return false; }

    /// For a while it fires without end, faster and harder.
    void StartWeaponSupercharge();
    void StopWeaponSupercharge();
    bool IsSupercharged() const { return weaponStatsOriginal != nullptr; }

    // ---- Whether it can fire

    bool CanFire() const;
    /// It is neither too soon nor too hot.
    virtual bool CanFireNow() const;
    /// Whether it will be neither too soon nor too hot in the next frame.
    virtual bool CanFireAfterTimestep() const;
    virtual bool IsBulletInChamber() const;
    bool IsFiring() const;
    bool IsBoltAction() const;
    bool GetBoltActionRequired() const { return boltActionRequired; }
    void SetBoltActionRequired(bool required) { boltActionRequired = required; }
    TRANSIENT int currentClipAmmo = 0;
    /// Fills it for a number below 0.
    virtual void Reload(int forceClipAmount);
    void EmptyClipAmmo() { currentClipAmmo = 0; }
    /// It can't fire for that time, however slow the game is.
    void FreezeWeapon(float seconds) { freezeTimer = seconds; }

    struct AmmoInfo {
        int clip = 0; ///< shots that are left, of both of a pair
        int capacity = 0;
    };
    virtual AmmoInfo ACLoadInfo() const;
    /// From 0 to 1.
    float AHLoadInfo() const;
    struct RateInfo {
        float current = 0; ///< shots per second
        float normal = 0;  ///< the same without supercharge
    };
    RateInfo ARLoadInfo() const;

    // ---- The next shot

    virtual void SetTargetPosition(Vector3 target) { fireTarget = target; }
    /// From where it flies, if not from the weapon's tip.
    virtual void SetSourcePosition(bool overrideSource, Vector3 source);
    /// In place of the weapon's tip. Null for that.
    void SetRemoteTransform(Transform* transform) { remoteTransform = transform; }
    /// Null if the model has no tip.
    virtual Transform* GetBulletLaunchTransform() const;
    /// Null for nobody. The shot may pass everybody else.
    void SetTargetChar(CharController* character, bool targetCharOnly);
    /// What a missile follows, or null.
    void SetTargetTransform(Transform* target) { targetTransform = target; }
    /// See ProjectileCore.
    virtual void SetProjectileFlags(int flags) { projectileFlags = flags; }
    virtual int GetProjectileFlags() const { return projectileFlags; }

    /// What the attacker has found out about it.
    struct ObjectiveInfo {
        bool killShot = false;
        bool objectiveCompletionShot = false;
        bool showCamera = false;
        RCHit killShotHit;
    };
    virtual void SetObjectiveInfo(bool killShot, bool objectiveCompletionShot, bool showCamera, const RCHit& killShotHit);
    const ObjectiveInfo& GetObjectiveInfo() const { return objectiveInfo; }

    /// What the player's buffs make of it.
    struct NextShotBuffs {
        bool critical = false;
        bool noFriendlyFire = false;
        float magicBulletMult = 0;
        bool explosiveRound = false;
        bool armourPiercing = false;
        float armourDamageScale = 0; ///< 0.25 for a quarter
    };
    /// Lets the buffs decide that.
    void ProcessBuffs();
    void InitBuffFlags() { nextShot = {}; }
    const NextShotBuffs& GetNextShotBuffs() const { return nextShot; }
    /// To be asked once for each shot of an enemy, whose weapon misses in a fixed rhythm.
    bool IsMissShot();
    /// All shots and their tests draw the same random numbers, so that the test foretells the shot.
    static void ForceRandomSeed(bool force, int seed);
    TRANSIENT bool aff = true;          ///< it can hurt the player's own side
    TRANSIENT int weaponMissShots = -1; ///< every so many shots of an enemy one hits; -1 until the stats are known
    TRANSIENT bool useBlastRagdollMultiplier = false;

    // ---- Firing. With stats only

    virtual void StartFiring();
    /// With the other one of a pair, if it's that one's turn.
    virtual void StopFiring(bool useAlt);
    /// These four return false if it can't fire. Without a target they fire at the last one.
    bool FireSingle();
    /// An animation lets the shot go.
    bool FireAsAnim();
    bool FireBurst(int amount, Vector3 target);
    bool FireAutomatic();
    /// A single shot. True if more are to follow.
    virtual bool FireNow(const WeaponStats& stats, Transform* targetTransform, HitTestType test);
    /// Only looks as if.
    void FireFake();
    /// Whoever carries it calls FireNow himself.
    virtual void SetManualFiring(bool manual) { manualFiring = manual; }
    TRANSIENT std::shared_ptr<Shell> lastFiredShell; ///< may be null
    int GetFramesSinceLastFire() const;

    /// Who wants to know of each shot, before and after it. The number is always 1.
    using OnFireHandler = Event<void(int shotsFired, WeaponController& weapon)>;
    TRANSIENT OnFireHandler onPreFireEvent;
    TRANSIENT OnFireHandler onPostFireEvent;

    /// What would be hit? False for nothing.
    virtual bool TestFire(Vector3 source, Vector3 direction, RCHit& anyHit);
    /// Would the shot complete the mission? Also tells what it would hit and kill, and what the mission would count.
    virtual bool TestFireMissionCriteria(Vector3 source, Vector3 target, RCHit& anyHit, RCHit& killShotHit, MissionCriteriaUpdate& update,
                                         std::vector<MissionCriteriaEntry>& entries);
    // What developers see of it, in the next picture. The angle is in degrees, distances are in metres.

    static void ShowDebugAimCone(Vector3 source, Vector3 target, float coneAngle, float distance);
    /// The way of the next shot. If several bullets fly at once: the cone in which they fly, and where each of them would go.
    void TestFireDebugDisplay(Vector3 source, Vector3 target, float distance, bool showBlastCone, bool showBlastlets);

    // ---- How it looks and sounds

    /// The bullet that one sees, or null. If all are out, the function may make room: see ProjectileManager.
    SceneObject* CreateProjectileObject(const ProjectileInfo& projectile, bool killshot, Vector3 position, Quaternion rotation,
                                        const std::function<bool(const SceneObject& prefab)>& makeRoom);
    void OnTakeKillShot(bool checkDeferMuzzleFlash);
    TRANSIENT bool isTakingKillShot = false; ///< such a shot of it is on its way
    TRANSIENT bool forceNoMuzzleFlash = false;
    TRANSIENT bool deferKillShotMuzzleFlash = false; ///< until the camera shows it
    /// Where the far end of the flash is to be, if it is a beam.
    void SetMuzzleFlashTarget(Vector3 target, bool force);
    /// In seconds: how long that stays where the last shot went.
    float GetMuzzleFlashTargetHoldTime() const;
    void StopAudio();
    /// Also its lamps, as far as the mission allows torches.
    void SetRender(bool show);
    bool TorchEnabled();
    /// How fast it is, compared with the game.
    virtual void SetTimeScalar(float scalar);
    /// That of its carrier for this weapon. Empty if there is none.
    std::string GetAnimSetName(WeaponOwner owner, std::string_view prefix) const;
    /// It falls to the ground, and goes when the player can't miss it any more.
    void Drop(Vector3 impulse);

    // ---- How its parts move: see looks/WeaponAnims.h. Each movement that begins to show is at its beginning

    /// In place of another one of that type. Those that the weapon has from the beginning it finds by itself.
    void AddWeaponAnim(WeaponAnimTypeID type, WeaponAnimRoot* root);
    /// Null if it has none.
    WeaponAnimRoot* GetWeaponAnimByID(WeaponAnimTypeID type) const;
    /// Beside those that show already.
    void SetWeaponAnim(WeaponAnimTypeID type);
    /// These and no others.
    void SetWeaponAnims(std::span<const WeaponAnimTypeID> shown);
    void ClearWeaponAnims() { SetWeaponAnims({}); }
    /// They move with the hands of that animator.
    void SynchroniseWeaponAnims(const Animator& animator, const AnimatorStateInfo& state);
    /// In seconds.
    void SynchroniseWeaponAnims(float time);
    void StartWeaponObjectReloadAnims();
    void StopWeaponObjectReloadAnims();

    // ---- What lies over the screen while the player aims. Nothing happens if it has none, or, unless that is forced, if nothing changes

    /// Makes what the stats name, as far as it is loaded. Nothing shows yet.
    void InstantiateOverlays();
    void ShowScopeOverlay(bool scoped, bool force);
    bool IsScopeOverlayVisible() const { return scopeVisible; }
    void ShowCrosshairsOverlay(bool enable, bool force);
    /// From 0, at the hip, to 1, down the sights.
    void SetCrosshairsOverlayADSBlend(float adsBlend);

    // ---- Where it is held, seen from the eye

    AnimBoneID GetParentBoneID() const;
    IKMode GetIKMode() const;
    Vector3 GetIKNormalOffset(float aspectRatio) const;
    /// Down the sights.
    Vector3 GetIKADSOffset(float aspectRatio) const;
    /// In degrees.
    float GetIKADSPitch() const;

    void WhenCreated() override;
    void WhenDestroyed() override;
    void EachFrame() override;
    void PoolObject_Start() override;
    void PoolObject_OnDestroy() override;

protected:
    /// As new, with a full clip.
    virtual void Initialise();
    /// It has a request to fire, and nobody calls FireNow for it.
    bool FiresByItself() const { return IsFiring() && !manualFiring; }
    /// The other one of a pair does it. What this one fires by itself is one burst of both, at its own target.
    bool FireNowByOther(WeaponController& other, const WeaponStats& stats, Transform* missileTarget, HitTestType test);

private:
    /// Until the next shot, in seconds. The first of a pair has it for both.
    float GetFireTimeout() const { return masterWeapon ? masterWeapon->GetFireTimeout() : fireTimeout; }
    void AddFireTimeout(float seconds);
    /// Whether it can fire after so many seconds.
    bool CanFireAfter(float seconds) const;
    bool Begin(int rounds, bool asAnim);
    void SetMode(WeaponMode mode);
    void CoolDown(float seconds);
    void UpdateIdle();
    void UpdateFire();
    void EndFire(int nextMode);
    void BeginDrop(int prevMode);
    void UpdateDrop();
    /// See ForceRandomSeed.
    static void SeedShot();
    void LaunchShell(const WeaponStats& stats, Transform* missileTarget, Transform& launch, HitTestType test);
    void StartAudio();
    void FindMovingParts();
    static void ShowWeaponAnim(WeaponAnimRoot& root, bool show);
    void DestroyOverlays();
    /// Makes it, if it isn't there yet: each weapon keeps its own. Null if it has none.
    MuzzleFlashControllerBase* GetMuzzleFlash();
    void DoMuzzleFlash();
    void StopMuzzleFlash();

    std::shared_ptr<const WeaponStats> weaponStats;
    std::shared_ptr<const WeaponStats> weaponStatsOriginal; ///< those from before the supercharge. Null at other times
    Ref<AIBrain> ownerBrain;                                ///< null until somebody asks

    bool boltActionRequired = false;
    float fireTimeout = 0; ///< below 0 by what the last interval was too long
    int fireRounds = 0;    ///< that are still to be fired
    float heat = 0;        ///< at 1 it must cool down
    float freezeTimer = 0;
    float timeScalar = 1;
    int lastFiredFrame = 0;

    Vector3 fireTarget;
    bool overrideFireSource = false;
    Vector3 fireSource;
    Ref<CharController> targetChar;
    bool targetCharOnly = false;
    Ref<Transform> targetTransform;
    Ref<Transform> remoteTransform;
    int projectileFlags = 0;
    ObjectiveInfo objectiveInfo;
    NextShotBuffs nextShot;
    int currMissShots = 0;

    bool manualFiring = false;
    bool animFiring = false;
    bool audioStarted = false;
    Ref<SceneObject> laserSight;
    std::optional<bool> torchEnabled; ///< nothing until somebody asks
    std::map<WeaponAnimTypeID, Ref<WeaponAnimRoot>> weaponAnimRoots;
    // Any of these may be null.
    Ref<WeaponAnimator> weaponAnimator;
    Ref<WeaponAnimator> scopeAnimator;
    Ref<WeaponBarrelSpinner> barrelSpinner;
    Ref<SceneObject> muzzleFlashInstance;
    Ref<MuzzleFlashControllerBase> muzzleFlashController;
    bool scopeVisible = false;
    Ref<SceneObject> scopeOverlayInstance;
    Ref<SceneObject> crosshairsOverlayInstance;
    Ref<TimelineController> crosshairsOverlayTimeline;
    float dropTimer = 0;
    Vector3 dropPos;
    TRANSIENT VFXTimeControlContainer vfxContainer;
};
