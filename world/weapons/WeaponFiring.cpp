// How weapons fire: shot after shot, as fast as they can and as long as they aren't too hot.
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/looks/WeaponBarrelSpinner.h"

namespace
{

Global<std::optional<std::uint64_t>> forcedSeed; ///< nothing if shots draw as they like

} // namespace

// ---- Whether it can fire

void WeaponController::AddFireTimeout(float seconds)
{
    if (masterWeapon)
        masterWeapon->AddFireTimeout(seconds);
    else
        fireTimeout += seconds;
}

bool WeaponController::CanFire() const
{
    return IsBulletInChamber() && CanFireNow() && Modes().CurrentMode() == static_cast<int>(WeaponMode::Idle);
}

bool WeaponController::CanFireNow() const
{
    return CanFireAfter(0);
}

bool WeaponController::CanFireAfterTimestep() const
{
    return CanFireAfter(Time::delta * timeScalar);
}

bool WeaponController::CanFireAfter(float seconds) const
{
    if (GetFireTimeout() > seconds)
        return false;
    float then = heat;
    if (weaponStats)
        weaponStats->UpdateHeat(then, seconds);
    return !weaponStats || !weaponStats->canOverheat || then < 1;
}

bool WeaponController::IsBulletInChamber() const
{
    return currentClipAmmo > 0 && !(IsBoltAction() && boltActionRequired);
}

bool WeaponController::IsFiring() const
{
    return Modes().CurrentMode() == static_cast<int>(WeaponMode::Fire);
}

int WeaponController::GetFramesSinceLastFire() const
{
    return Time::frameCount - lastFiredFrame;
}

void WeaponController::Reload(int forceClipAmount)
{
    const int full = weaponStats ? weaponStats->clipCapacity : 0;
    currentClipAmmo = forceClipAmount < 0 ? full : forceClipAmount;
    if (IsBoltAction())
        boltActionRequired = false;
    if (MissionInstance* mission = MissionManager::Current())
        mission->OnReload(ownerType);
}

// ---- The next shot

void WeaponController::SetSourcePosition(bool overrideSource, Vector3 source)
{
    overrideFireSource = overrideSource;
    fireSource = source;
}

void WeaponController::SetTargetChar(CharController* character, bool only)
{
    targetChar = character;
    targetCharOnly = only;
}

void WeaponController::SetObjectiveInfo(bool killShot, bool objectiveCompletionShot, bool showCamera, const RCHit& killShotHit)
{
    objectiveInfo = {killShot, objectiveCompletionShot, showCamera, killShotHit};
}

void WeaponController::ProcessBuffs()
{
    InitBuffFlags();
    const MissionInstance* mission = MissionManager::Current();
    if (mission && mission->IsPVP())
        return;
    BuffManager& buffs = *BuffManager::Instance();
    nextShot = {.critical = buffs.ModifyStat(0, BuffManager::CriticalHitHash) > 0,
                .noFriendlyFire = buffs.ModifyStat(0, BuffManager::NoFriendlyFireHash) > 0,
                .magicBulletMult = buffs.ModifyStat(0, BuffManager::EventMagicBulletHash),
                .explosiveRound = buffs.ModifyStat(0, BuffManager::EventExplosiveRoundHash) > 0,
                .armourPiercing = buffs.ModifyStat(0, BuffManager::ArmourPiercingHash) > 0,
                .armourDamageScale = buffs.ModifyStat(0, BuffManager::ArmourDamagePercentHash) / 100};
    if (!mission || !mission->IsEvent())
        return;
    const auto tell = [](std::initializer_list<const char*> buffIDs) {
        for (const char* buff : buffIDs)
            GameHUDManager::Instance()->AddBuffPanelIfEquipped(buff, DisplayType::Percent_1DP_Trim);
    };
    if (nextShot.magicBulletMult > 0)
        tell({"buffAlienPerk3", "buffDoboPerk3", "buffZombiePerk3"});
    if (nextShot.explosiveRound)
        tell({"buffAlienPerk4", "buffDoboPerk4", "buffRobotPerk4", "buffZombiePerk4"});
}

bool WeaponController::IsMissShot()
{
    if (weaponMissShots <= 0)
        return false;
    MissionInstance* mission = MissionManager::Current();
    const bool misses = ++currMissShots < weaponMissShots;
    if (!misses)
        currMissShots = 0;
    if (mission)
        ++(misses ? mission->nmeMissShots : mission->nmeHitShots);
    return misses;
}

void WeaponController::ForceRandomSeed(bool force, int seed)
{
    *forcedSeed = force ? std::optional(static_cast<std::uint64_t>(seed)) : std::nullopt;
}

void WeaponController::SeedShot()
{
    if (*forcedSeed)
        Rand::SetRandomSeed(**forcedSeed);
}

// ---- Firing

void WeaponController::StartFiring()
{
    if (!IsFiring())
        fireRounds = ACLoadInfo().clip;
    SetMode(WeaponMode::Fire);
}

void WeaponController::StopFiring(bool /*useAlt*/)
{
    if (IsFiring())
        SetMode(WeaponMode::Idle);
}

bool WeaponController::Begin(int rounds, bool asAnim)
{
    if (!CanFire())
        return false;
    fireRounds = rounds;
    animFiring = asAnim;
    SetMode(WeaponMode::Fire);
    return true;
}

bool WeaponController::FireSingle()
{
    return Begin(1, false);
}

bool WeaponController::FireAsAnim()
{
    return Begin(1, true);
}

bool WeaponController::FireBurst(int amount, Vector3 target)
{
    if (!Begin(std::min(amount, ACLoadInfo().clip), false))
        return false;
    fireTarget = target;
    return true;
}

bool WeaponController::FireAutomatic()
{
    return Begin(ACLoadInfo().clip, false);
}

void WeaponController::CoolDown(float seconds)
{
    if (weaponStats)
        weaponStats->UpdateHeat(heat, seconds);
}

void WeaponController::UpdateIdle()
{
    const float dt = Time::delta * timeScalar;
    if (!masterWeapon)
        fireTimeout = std::max(0.f, fireTimeout - dt);
    CoolDown(dt);
}

/// One shot in a frame at most. What a frame was too long shortens the next interval, so that the weapon keeps its rate.
void WeaponController::UpdateFire()
{
    constexpr int framesToShowLast = 2;
    const bool isEmpty = ACLoadInfo().clip == 0;
    if (!weaponStats || (isEmpty && GetFramesSinceLastFire() >= framesToShowLast)) {
        SetMode(WeaponMode::Idle);
        return;
    }
    const float dt = Time::delta * timeScalar;
    if (!masterWeapon && fireTimeout > 0)
        fireTimeout -= dt;
    CoolDown(dt);
    if (!CanFireAfter(0) || manualFiring || isEmpty)
        return;
    overrideFireSource = false;
    const std::shared_ptr<const WeaponStats> stats = weaponStats; // Who hears of the shot may change them.
    if (!FireNow(*stats, targetTransform, HitTestType::Normal))
        SetMode(WeaponMode::Idle);
}

void WeaponController::EndFire(int /*nextMode*/)
{
    StopAudio();
    StopMuzzleFlash();
}

bool WeaponController::FireNow(const WeaponStats& stats, Transform* missileTarget, HitTestType test)
{
    if (freezeTimer > 0)
        return false;
    onPreFireEvent(1, *this);
    Transform* launch = GetBulletLaunchTransform();
    if (!launch)
        return false;
    SeedShot();
    if (!animFiring)
        LaunchShell(stats, missileTarget, *launch, test);

    currentClipAmmo = currentClipAmmo < endlessClip ? std::max(0, std::min(stats.clipCapacity, currentClipAmmo) - 1) : stats.clipCapacity;
    const float interval = stats.rateOfFire == 0 ? 1 : 1 / stats.rateOfFire;
    AddFireTimeout(interval);
    if (barrelSpinner)
        barrelSpinner->DoShot(interval);
    stats.UpdateHeatOnFire(heat, 1);
    fireRounds = std::max(0, fireRounds - 1);
    if (IsBoltAction())
        boltActionRequired = true;
    onPostFireEvent(1, *this);
    return fireRounds > 0;
}

bool WeaponController::FireNowByOther(WeaponController& other, const WeaponStats& stats, Transform* missileTarget, HitTestType test)
{
    if (!FiresByItself())
        return other.FireNow(stats, missileTarget, test);
    other.fireTarget = fireTarget;
    other.overrideFireSource = false;
    other.targetChar = targetChar;
    other.targetCharOnly = targetCharOnly;
    other.weaponMissShots = weaponMissShots; // Whoever changes the rhythm only knows this one.
    other.FireNow(stats, missileTarget, test);
    fireRounds = std::max(0, fireRounds - 1);
    return fireRounds > 0;
}

Transform* WeaponController::GetBulletLaunchTransform() const
{
    return remoteTransform ? remoteTransform.Get() : weaponTipLocator.Get();
}

/// It counts as a shot, also if all shells are out.
void WeaponController::LaunchShell(const WeaponStats& stats, Transform* missileTarget, Transform& launch, HitTestType test)
{
    const auto projectile = GetProjectileInfo();
    lastFiredShell = ShellManager::Instance()->CreateShell(this, test, false);
    if (lastFiredShell) {
        const Vector3 from = overrideFireSource ? fireSource : launch.GetPosition();
        const Vector3 way = fireTarget - from;
        const Vector3 direction = SquaredLength(way) > 0 ? Normalize(way) : launch.GetForward();
        const bool isHoming = stats.weaponType == WeaponStats::WeaponType::Homing;
        lastFiredShell->Fire({.position = from,
                              .rotation = Quaternion::LookRotation(direction),
                              .direction = direction,
                              .target = fireTarget,
                              .targetChar = targetChar,
                              .targetCharOnly = targetCharOnly,
                              .targetTransform = isHoming ? missileTarget : nullptr});
        if (!(projectile && projectile->fireLooping && objectiveInfo.objectiveCompletionShot))
            StartAudio();
    }
    lastFiredFrame = Time::frameCount;
    if (MissionInstance* mission = MissionManager::Current(); mission && projectile)
        mission->OnShotFired(ownerType, projectile->blastCount);
    if (!objectiveInfo.showCamera || !deferKillShotMuzzleFlash)
        DoMuzzleFlash();
}

void WeaponController::FireFake()
{
    DoMuzzleFlash();
}

void WeaponController::OnTakeKillShot(bool checkDeferMuzzleFlash)
{
    if (!checkDeferMuzzleFlash || deferKillShotMuzzleFlash)
        DoMuzzleFlash();
    isTakingKillShot = true;
}

SceneObject* WeaponController::CreateProjectileObject(const ProjectileInfo& projectile, bool killshot, Vector3 position,
                                                      Quaternion rotation, const std::function<bool(const SceneObject& prefab)>& makeRoom)
{
    isTakingKillShot |= killshot;
    return ProjectileManager::Instantiate(killshot ? projectile.bulletKillShot : projectile.bullet, position, rotation, makeRoom);
}

// ---- Its sound

void WeaponController::StartAudio()
{
    const auto projectile = GetProjectileInfo();
    if (projectile && projectile->fireLooping && audioStarted)
        return;
    if (projectile && !projectile->fireSound.empty())
        Sound::Play(projectile->fireSound, &GetSceneObject());
    audioStarted = true;
}

void WeaponController::StopAudio()
{
    const auto projectile = GetProjectileInfo();
    if (std::exchange(audioStarted, false) && projectile && projectile->fireLooping && !projectile->fireSound.empty()) {
        Sound::Stop(projectile->fireSound, &GetSceneObject());
        Sound::Play(projectile->fireSound + "_Release", &GetSceneObject());
    }
}
