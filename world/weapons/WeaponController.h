// WeaponController.h: a weapon that somebody carries.
//
//     weapon.SetTargetPosition(target);
//     if (weapon.CanFire())
//         weapon.FireBurst(3, target);
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "core/ObjectPool.h"
#include "flow/logic/LogicController.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/MissionOrder.h"
#include "world/weapons/WeaponOwner.h"

class AIBrain;
class Animator;
class CharController;
class MissionCriteriaUpdate;
class Shell;
enum class HitTestType : std::int32_t;
enum class IKMode : std::int32_t;
enum class WeaponAnimTypeID : std::int32_t;
struct AnimatorStateInfo;
struct ProjectileInfo;
struct RCHit;
struct WeaponStats;

/// Of two that are carried as a pair, all others talk to the first, which lets them fire in turn.
class WeaponController : public LogicController, public IPoolRecycleable
{
    REFLECTED_OBJECT(WeaponController)

public:
    static constexpr int frameOrder = MissionOrder::weapons;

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
    /// Null if nobody has it.
    AIBrain* GetOwnerBrain();

    // ---- What it is

    std::string weaponType; ///< that of its card
    void SetWeaponStats(std::shared_ptr<const WeaponStats> stats);
    /// Those of the next shot. Null without stats.
    std::shared_ptr<const ProjectileInfo> GetProjectileInfo() const;
    /// The friendly id of its card, or empty.
    std::string GetBaseID() const;
    float GetDamagePerBlast() const;
    bool IsGun() const;
    bool IsGadget() const;
    bool IsDualWield() const;
    bool HasScopeOverlay() const;
    bool IsSupercharged() const;
    /// The other one of a pair, or null.
    virtual WeaponController* GetAltWeapon() const;
    /// It's the other one's turn.
    virtual bool GetAltFire() const;

    // ---- Whether it can fire

    bool CanFire() const;
    /// It is neither too soon nor too hot.
    virtual bool CanFireNow() const;
    /// The same for the next frame.
    virtual bool CanFireAfterTimestep() const;
    virtual bool IsBulletInChamber() const;
    bool GetBoltActionRequired() const;
    void SetBoltActionRequired(bool required);
    TRANSIENT int currentClipAmmo = 0;
    /// Fills it for a number below 0.
    virtual void Reload(int forceClipAmount);
    void FreezeWeapon(float seconds);

    // ---- The next shot

    virtual void SetTargetPosition(Vector3 target);
    /// From where it flies, if not from the weapon's tip.
    virtual void SetSourcePosition(bool overrideSource, Vector3 source);
    /// Null for nobody. The shot may pass everybody else.
    void SetTargetChar(CharController* character, bool targetCharOnly);
    /// What a missile follows, or null.
    void SetTargetTransform(Transform* target);
    /// See ProjectileCore.
    virtual void SetProjectileFlags(int flags);
    virtual void SetObjectiveInfo(bool killShot, bool objectiveCompletionShot, bool showCamera, const RCHit& killShotHit);
    /// Lets the buffs decide what is special about it.
    void ProcessBuffs();
    /// All shots and their tests draw the same random numbers, so that the test foretells the shot.
    static void ForceRandomSeed(bool force, int seed);
    TRANSIENT bool aff = true;          ///< it can hurt the player's own side
    TRANSIENT int weaponMissShots = -1; ///< how many of an enemy's first shots miss; -1 until the stats are known
    TRANSIENT bool useBlastRagdollMultiplier = false;

    // ---- Firing

    virtual void StartFiring();
    /// With the other one of a pair, if it's that one's turn.
    virtual void StopFiring(bool useAlt);
    /// An animation lets the shot go. False if it can't fire; so are the next one's.
    bool FireAsAnim(Vector3 target);
    bool FireBurst(int amount, Vector3 target);
    /// A single shot. True if more are to follow.
    virtual bool FireNow(const WeaponStats& stats, Transform* targetTransform, HitTestType test);
    /// Whoever carries it calls FireNow himself.
    virtual void SetManualFiring(bool manual);
    TRANSIENT std::shared_ptr<Shell> lastFiredShell; ///< may be null

    /// What would be hit? False for nothing.
    virtual bool TestFire(Vector3 source, Vector3 direction, RCHit& anyHit);
    /// Would the shot complete the mission? Also tells what it would hit and kill, and what the mission would count.
    virtual bool TestFireMissionCriteria(Vector3 source, Vector3 target, RCHit& anyHit, RCHit& killShotHit, MissionCriteriaUpdate& update,
                                         std::vector<MissionCriteria::Entry>& entries);

    // ---- How it looks and sounds

    void OnTakeKillShot(bool checkDeferMuzzleFlash);
    TRANSIENT bool isTakingKillShot = false; ///< such a shot of it is on its way
    TRANSIENT bool forceNoMuzzleFlash = false;
    TRANSIENT bool deferKillShotMuzzleFlash = false; ///< until the camera shows it
    void StopAudio();
    void SetRender(bool show);
    /// How fast it is, compared with the game.
    virtual void SetTimeScalar(float scalar);
    /// Those parts of the model show, and no others that move.
    void SetWeaponAnims(std::span<const WeaponAnimTypeID> shown);
    /// Its parts move with the hands of that animator.
    void SynchroniseWeaponAnims(Animator& animator, const AnimatorStateInfo& state);
    /// That of its carrier for this weapon. Empty if there is none.
    std::string GetAnimSetName(WeaponOwner owner, std::string_view prefix) const;
    /// It falls to the ground.
    void Drop(Vector3 impulse);

    // ---- Where it is held, seen from the eye

    IKMode GetIKMode() const;
    Vector3 GetIKNormalOffset(float aspectRatio) const;
    /// Down the sights.
    Vector3 GetIKADSOffset(float aspectRatio) const;
    /// In degrees.
    float GetIKADSPitch() const;

private:
    std::shared_ptr<const WeaponStats> weaponStats; ///< null until somebody carries it
};
