/*
 * Runs a weapon's life from creation through pooling to the ground, and answers questions about
 * its stats. Three logic modes, Idle, Fire and Drop, carry the behaviour, and Initialise() returns
 * the weapon to Idle with a full clip. Nearly everything is read from the shared, constant
 * weaponStats, which may be null, so the getters have an answer for that case. A supercharge swaps
 * in a stronger copy and keeps the former stats in weaponStatsOriginal until it ends.
 */
#include "world/weapons/WeaponController.h"

#include "ai/brain/AIBrain.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/physics/Rigidbody.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "sceneio/links/PrefabRoot.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "world/characters/AnimBoneID.h"
#include "world/characters/CharController.h"
#include "world/characters/IKMode.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/looks/MuzzleFlash.h"
#include "world/weapons/looks/WeaponAnims.h"
#include "world/weapons/looks/WeaponBarrelSpinner.h"

namespace
{

// Null without stats, or if the stats have no settings. The pointer is borrowed from the stats, so
// it must not outlive them.
const WeaponTypeSettings* GetSettings(const WeaponStats* stats)
{
    return stats ? stats->weaponTypeSettings.get() : nullptr;
}

/// The settings have two shapes of screens; others are between them, or like the nearer one.
Vector3 Blend(Vector3 at4To3, Vector3 at16To9, float aspectRatio)
{
    // 4:3 gives 0 and 16:9 gives 1. A 16:10 screen has 1.6, which gives (1.6 - 1.333) / 0.444 =
    // 0.6. Anything wider than 16:9 stays at 1.
    const float share = std::clamp((aspectRatio - 4 / 3.f) / (16 / 9.f - 4 / 3.f), 0.f, 1.f);
    return at4To3 + (at16To9 - at4To3) * share;
}

// Takes the first prefab root whose name contains the word, with exactly this capital letter.
SceneObject* FindLaserSight(const SceneObject& weapon)
{
    for (const auto* root : weapon.GetComponentsInChildren<PrefabRoot>())
        if (root->GetName().find("Laser") != std::string::npos)
            return &root->GetSceneObject();
    return nullptr;
}

} // namespace

// ---- Its life

void WeaponController::WhenCreated()
{
    // The modes have to be registered before Initialise() at the end, which already switches to
    // Idle.
    Modes().RegisterLogicMode(static_cast<int>(WeaponMode::Idle), {.update = Bind<&WeaponController::UpdateIdle>(this)});
    Modes().RegisterLogicMode(static_cast<int>(WeaponMode::Fire),
                              {.update = Bind<&WeaponController::UpdateFire>(this), .end = Bind<&WeaponController::EndFire>(this)});
    Modes().RegisterLogicMode(static_cast<int>(WeaponMode::Drop),
                              {.begin = Bind<&WeaponController::BeginDrop>(this), .update = Bind<&WeaponController::UpdateDrop>(this)});
    vfxContainer.Clear();
    vfxContainer.AddChildComponents(&GetSceneObject());
    FindMovingParts();
    Initialise();
}

void WeaponController::WhenDestroyed()
{
    // Overlays go only here. A weapon that merely returns to the pool keeps them for its next use.
    PoolObject_OnDestroy();
    DestroyOverlays();
}

void WeaponController::PoolObject_Start()
{
    // These belong to the former carrier. Initialise() doesn't touch them, because it also runs
    // when the stats change, and then the weapon stays in the same hands.
    masterWeapon = nullptr;
    ownerBrain = nullptr;
    manualFiring = isTakingKillShot = deferKillShotMuzzleFlash = false;
    Initialise();
}

void WeaponController::PoolObject_OnDestroy()
{
    StopFiring(true);
    StopAudio();
    if (!GetSceneObject().IsBeingDestroyed()) // Else the flash ends with the weapon.
        ObjectPoolManager::Destroy(std::exchange(muzzleFlashInstance, nullptr));
    // Without this, those who listened to the former carrier's shots would also hear of the next
    // one's.
    onPreFireEvent = {};
    onPostFireEvent = {};
    lastFiredShell = nullptr;
    lastFiredFrame = 0;
    ownerBrain = nullptr;
    // Brings the normal stats back, so that the next user of the pooled weapon doesn't get the
    // stronger ones.
    StopWeaponSupercharge();
}

void WeaponController::Initialise()
{
    SetMode(WeaponMode::Idle);
    currentClipAmmo = weaponStats ? weaponStats->clipCapacity : 0;
    boltActionRequired = audioStarted = targetCharOnly = false;
    projectileFlags = 0;
    timeScalar = 1;
    freezeTimer = heat = 0;
    targetChar = nullptr;
    targetTransform = remoteTransform = nullptr;
    InitBuffFlags();
    ShowScopeOverlay(false, false);
    useBlastRagdollMultiplier = GetName().find("DR2") != std::string::npos;
    // Searched for only until it is found, then kept. It starts switched off each time.
    if (!laserSight)
        laserSight = FindLaserSight(GetSceneObject());
    if (laserSight)
        laserSight->SetActive(false);
    // -1 means that nobody has set it. A number that is there already stays, even when other stats
    // come later.
    if (weaponStats && weaponMissShots == -1)
        weaponMissShots = weaponStats->numMissShots;
    vfxContainer.Initialise();
}

void WeaponController::EachFrame()
{
    // Runs down by the frame time alone, without timeScalar, so a slowed weapon isn't frozen any
    // longer than others.
    freezeTimer = std::max(0.f, freezeTimer - Time::delta);
    LogicController::EachFrame();
    vfxContainer.Update(ownerType == WeaponOwner::Player);
}

void WeaponController::SetMode(WeaponMode mode)
{
    Modes().SetLogicMode(static_cast<int>(mode));
}

AIBrain* WeaponController::GetOwnerBrain()
{
    // The search through the parents is done once and its result kept. While it finds nobody, each
    // call searches again.
    if (!ownerBrain)
        ownerBrain = GetSceneObject().GetComponentInParent<AIBrain>(true);
    return ownerBrain;
}

// ---- What it is

void WeaponController::SetWeaponStats(std::shared_ptr<const WeaponStats> stats)
{
    weaponStats = std::move(stats);
    // What a supercharge had put aside belongs to the former stats. If it stayed,
    // StopWeaponSupercharge() would bring those back in place of the new ones.
    weaponStatsOriginal = nullptr;
    // Looks up the card by the base ID of the new stats, so they must be set by now. Without a
    // card the type is empty.
    const auto* card = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(GetBaseID());
    weaponType = card ? card->weaponType : "";
    Initialise();
}

std::shared_ptr<const ProjectileInfo> WeaponController::GetProjectileInfo() const
{
    if (!weaponStats)
        return nullptr;
    // An explosive round without a projectile of its own in the stats flies as the ordinary one.
    return nextShot.explosiveRound && weaponStats->projectileInfoER ? weaponStats->projectileInfoER : weaponStats->projectileInfo;
}

std::string WeaponController::GetBaseID() const
{
    return weaponStats ? weaponStats->baseID : std::string();
}

float WeaponController::GetDamagePerBlast() const
{
    const auto projectile = GetProjectileInfo();
    const float damage = weaponStats ? weaponStats->shotDamage : 0;
    // Only a projectile with more than one blast damage count splits the damage, and each share is
    // rounded up: 100 with a factor of 0.125 gives 12.5, so 13. Otherwise the full shot damage
    // counts.
    return projectile && projectile->blastDamageCount > 1 ? std::ceil(projectile->ooBlastDamageCount * damage) : damage;
}

bool WeaponController::IsGun() const
{
    using enum WeaponStats::WeaponType;
    constexpr std::array guns{Rifle, Assault, Pistol, Shotgun, Automatic};
    return weaponStats && std::ranges::find(guns, weaponStats->weaponType) != guns.end();
}

bool WeaponController::IsGadget() const
{
    return weaponStats && weaponStats->weaponType == WeaponStats::WeaponType::Gadget;
}

bool WeaponController::IsDualWield() const
{
    return weaponStats && !weaponStats->dualWieldID.empty();
}

bool WeaponController::HasScopeOverlay() const
{
    // Without stats the answer is yes, here and for the crosshairs, whereas the questions about
    // the weapon's type say no.
    return !weaponStats || weaponStats->hasScopeOverlay;
}

bool WeaponController::HasCrosshairsOverlay() const
{
    return !weaponStats || !weaponStats->crosshairsOverlayPrefab.empty();
}

bool WeaponController::IsBoltAction() const
{
    return weaponStats && weaponStats->firingMode == WeaponStats::FiringMode::Bolt;
}

void WeaponController::StartWeaponSupercharge()
{
    // A second start would put the stronger stats aside as the normal ones and multiply them
    // again, and the true ones would be lost.
    if (!weaponStats || weaponStatsOriginal)
        return;
    constexpr float highestRate = 60;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The stats are shared and constant, so the changes go into a copy of this weapon's own.
    const auto stronger = std::make_shared<WeaponStats>(*weaponStats);
    // With a rate of 40 and an increase of 2 the product is 80, which the limit brings down to 60.
    stronger->rateOfFire = std::min(stronger->rateOfFire * consts.powerUpSuperchargeROFIncrease, highestRate);
    stronger->clipCapacity = endlessClip;
    stronger->shotDamage *= consts.powerUpSuperchargeDamageIncrease;
    stronger->hasRecoil = false;
    stronger->firingMode = WeaponStats::FiringMode::Auto;
    // From here on IsSupercharged() is true, as it only asks whether these are set.
    weaponStatsOriginal = std::exchange(weaponStats, stronger);
    currentClipAmmo = weaponStats->clipCapacity;
    for (WeaponAnimator* each : {weaponAnimator.Get(), scopeAnimator.Get()})
        if (each)
            each->StartSuperCharge();
}

void WeaponController::StopWeaponSupercharge()
{
    if (!weaponStatsOriginal)
        return;
    weaponStats = std::exchange(weaponStatsOriginal, nullptr);
    // The clip is full again, however many shots were left before the supercharge.
    currentClipAmmo = weaponStats->clipCapacity;
    for (WeaponAnimator* each : {weaponAnimator.Get(), scopeAnimator.Get()})
        if (each)
            each->StopSuperCharge();
}

WeaponController::AmmoInfo WeaponController::ACLoadInfo() const
{
    return {currentClipAmmo, weaponStats ? weaponStats->clipCapacity : 0};
}

float WeaponController::AHLoadInfo() const
{
    return std::clamp(heat, 0.f, 1.f);
}

WeaponController::RateInfo WeaponController::ARLoadInfo() const
{
    const float current = weaponStats ? weaponStats->rateOfFire : 0;
    // The second number is the rate from before the supercharge. At other times both are the same.
    return {current, weaponStatsOriginal ? weaponStatsOriginal->rateOfFire : current};
}

// ---- How it looks

std::string WeaponController::GetAnimSetName(WeaponOwner owner, std::string_view prefix) const
{
    if (!weaponStats)
        return {};
    if (owner == WeaponOwner::Player)
        return WeaponStats::GetAnimSetName("ARMS", weaponStats->asSuffixPlayer, false);
    // The prefix counts only here: the player's name is built with a fixed one. Any owner other
    // than the player or an enemy gets the suffix for the UI.
    return WeaponStats::GetAnimSetName(prefix, owner == WeaponOwner::Enemy ? weaponStats->asSuffixEnemy : weaponStats->asSuffixUI, true);
}

AnimBoneID WeaponController::GetParentBoneID() const
{
    const WeaponTypeSettings* settings = GetSettings(weaponStats.get());
    // A bone that can't be turned into an enum value is treated like missing settings: the weapon
    // goes to RightProp.
    return settings ? EnumHelper::EnumValue<AnimBoneID>(settings->parentBoneID).value_or(AnimBoneID::RightProp) : AnimBoneID::RightProp;
}

IKMode WeaponController::GetIKMode() const
{
    const WeaponTypeSettings* settings = GetSettings(weaponStats.get());
    return settings ? EnumHelper::EnumValue<IKMode>(settings->ikMode).value_or(IKMode::WeaponAiming) : IKMode::WeaponAiming;
}

Vector3 WeaponController::GetIKNormalOffset(float aspectRatio) const
{
    const WeaponTypeSettings* settings = GetSettings(weaponStats.get());
    return settings ? Blend(settings->GetIKNormalOffset_4_3(), settings->GetIKNormalOffset_16_9(), aspectRatio) : Vector3();
}

Vector3 WeaponController::GetIKADSOffset(float aspectRatio) const
{
    const WeaponTypeSettings* settings = GetSettings(weaponStats.get());
    return settings ? Blend(settings->GetIKADSOffset_4_3(), settings->GetIKADSOffset_16_9(), aspectRatio) : Vector3();
}

float WeaponController::GetIKADSPitch() const
{
    const WeaponTypeSettings* settings = GetSettings(weaponStats.get());
    return settings ? settings->ikADSPitch : 0;
}

// ---- On the ground

void WeaponController::Drop(Vector3 impulse)
{
    constexpr float mass = 0.05f, impulseShare = 0.35f, reach = 0.25f;
    SceneObject& object = GetSceneObject();
    // The search goes up through the parents, so it is made now, before the weapon is put among
    // the spawned objects, and the result is kept.
    GetOwnerBrain(); // It stays his.
    Zub::SceneManager::AddToPartition(object, PartitionID::Spawned);
    Helper::SetLayer(object, Layers::WeaponCollision, true);
    // A weapon from the pool may still have its body from an earlier drop.
    auto& body = Helper::GetOrAddComponent<Rigidbody>(object);
    body.SetMass(mass);
    // The push hits a random point up to 0.25 away from the centre of mass along each of two axes,
    // so the weapon also spins instead of only sliding off.
    const Vector3 aside = GetTransform().GetForward() * Rand::RandomFastFloat(-reach, reach) +
                          GetTransform().GetRight() * Rand::RandomFastFloat(-reach, reach);
    // An impulse is divided by the mass, which is why that is set first. With an impulse of 1,
    // 0.35 arrives, and at a mass of 0.05 this changes the speed by 7.
    body.AddForceAtPosition(impulse * impulseShare, body.GetWorldCenterOfMass() + aside, ForceMode::Impulse);
    SetMode(WeaponMode::Drop);
}

void WeaponController::BeginDrop(int /*prevMode*/)
{
    StopMuzzleFlash();
    StopAudio();
    dropTimer = 0;
    // UpdateDrop() measures from here how far the weapon has moved.
    dropPos = GetTransform().GetPosition();
}

void WeaponController::UpdateDrop()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const Vector3 position = GetTransform().GetPosition();
    const MissionInstance* mission = MissionManager::Current();
    // The time runs only in arenas and events. In other missions the lifetime never ends, and a
    // weapon goes only by distance or by the check for a broken position.
    if (mission && (mission->IsArena() || mission->IsEvent()))
        dropTimer += Time::delta;
    // A limit of 0 or less turns the check of the distance off.
    const bool isFar = consts.physicsWeaponDropDistCheck > 0 && Distance(position, dropPos) > consts.physicsWeaponDropDistCheck;
    // A position that is not a number makes every comparison of the distance false, so isFar can't
    // catch it and it needs a test of its own.
    if (dropTimer > consts.physicsWeaponDropLifetime || isFar || (consts.physicsNaNCheck && std::isnan(position.x)))
        ObjectPoolManager::Destroy(&GetSceneObject());
}

#include "world/weapons/WeaponController.described.h"
