// How a bullet flies from its weapon to where it ends.
#include "world/weapons/ProjectileCore.h"

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/marks/Tracer.h"

namespace
{

constexpr float overlap = 0.001f; ///< in metres: rays find nothing that they end or begin at, so they share a little of their way

/// For how long the victims can't fire. Real shots alone ask that, and between draws that their tests make, too.
float GetFreezeTime()
{
    const Rand::RandClass draws = Rand::GetRandState();
    const float seconds = BuffManager::Instance()->ModifyStat(0, BuffManager::FreezeEnemyWeaponHash);
    Rand::SetRandomState(draws);
    if (seconds > 0)
        GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffPolarPerk3", DisplayType::Percent_1DP_Trim);
    return std::max(0.f, seconds);
}

/// By how much the bullet is faster when the kill camera follows it, so that the player sees it for about as long, however far it flies.
float GetCameraSpeedScale(float distance)
{
    constexpr float near = 30, far = 60, least = 0.1f; // in metres
    // The scale is 1 at 30 metres and falls below that: 10 metres give 10 / (30 + 2 * 20 / 200) =
    // 0.33. The floor of 0.1 metres keeps it above 0, so that the bullet still moves.
    if (distance < near)
        return std::max(distance, least) / (near + 2 * (near - distance) / 200);
    // From 30 to 60 metres the speed stays as it is. Beyond that it grows: 160 metres give 160 /
    // (60 + 2 * 100 / 50) = 2.5.
    return distance > far ? distance / (far + 2 * (distance - far) / 50) : 1;
}

} // namespace

// ---- From its launch to its end

void ProjectileCore::Clear()
{
    // The assignment leaves the weak pointer behind shared_from_this() alone, as the standard lays
    // down. It doesn't reach the fields of a derived class either, which has to reset its own in
    // WhenLaunched.
    const ProjectileCore fresh;
    *this = fresh; // Copied, so that the lists keep their memory.
}

void ProjectileCore::ForgetHits()
{
    brainsHit.clear();
    brainsDRCTested.clear();
    brainsDRCHit.clear();
    insideColliderHits.clear();
}

void ProjectileCore::Initialise(Shell& firedBy, const Launch& launch)
{
    // Comes first, since a field that isn't set below has to fall back to its default: the core
    // may have flown before.
    Clear();
    shell = firedBy.weak_from_this();
    ownerWeapon = firedBy.ownerWeapon;
    ownerType = firedBy.ownerType;
    hitTestType = firedBy.hitTestType;
    info = firedBy.info;
    flags = launch.flags;
    blastIndex = launch.blastIndex;
    state = {.active = true, .pos = launch.pos, .rot = launch.rot, .dir = launch.dir};
    if (WeaponController* weapon = ownerWeapon) {
        ownerID = weapon->ownerID;
        state.damage = weapon->GetDamagePerBlast();
        const WeaponController::NextShotBuffs& buffs = weapon->GetNextShotBuffs();
        hitModifier = {.criticalHit = buffs.critical,
                       .noFriendlyFire = buffs.noFriendlyFire,
                       .armourPiercing = buffs.armourPiercing,
                       .explosiveRound = buffs.explosiveRound,
                       .magicBulletMult = buffs.magicBulletMult,
                       .armourDamageScale = buffs.armourDamageScale};
        if (ownerType == WeaponOwner::Player && hitTestType == HitTestType::Normal)
            hitModifier.freezeWeaponTime = GetFreezeTime();
    }
    if (firedBy.stats)
        range = firedBy.stats->shotRange;
    if (info) {
        lifetime = info->bulletLifetime;
        speed = info->bulletSpeed;
        raycastRadius = hitTestType == HitTestType::RangingTest ? 0 : info->raycastRadius;
        splashRadius = info->splashRadius;
        splashDamage = info->splashDamage;
        forceImpactEffect = splashRadius > 0 && splashDamage > 0;
    }
    state.life = lifetime;
    // Taken once damage and life are filled in, since ResetToInitialState goes back to it.
    // AdjustSpeedForKillShot measures from its position, so that has to come after this.
    initialState = state;
    initialFrameNo = Time::frameCount;
    if (launch.killShotPoint)
        AdjustSpeedForKillShot(*launch.killShotPoint);
    WhenLaunched();
}

void ProjectileCore::InitialiseFromExisting(Shell& testedBy, const ProjectileCore& other)
{
    *this = other;
    // The copy brings the hits, flags and remaining damage of the other one along. With a shell
    // and a test type of its own, a test then takes health from the books of that shell.
    shell = testedBy.weak_from_this();
    hitTestType = testedBy.hitTestType;
}

void ProjectileCore::TakeRaysOf(const ProjectileCore& test)
{
    SetFlag(UseLastRaycast);
    brainsDRCHit = test.brainsDRCHit;
    insideColliderHits = test.insideColliderHits;
}

void ProjectileCore::BeginKillShot(Vector3 hitPoint)
{
    ResetToInitialState(true, true);
    // With InstantHit the whole flight would pass in one step, and the camera would have nothing
    // to follow.
    ClearFlag(InstantHit);
    AdjustSpeedForKillShot(hitPoint);
}

void ProjectileCore::ResetToInitialState(bool keepDamage, bool keepBrainsHit)
{
    const float damage = state.damage;
    state = initialState;
    if (keepDamage)
        state.damage = damage;
    // Moved out first, because ForgetHits empties this list along with the others.
    auto kept = keepBrainsHit ? std::move(brainsHit) : std::vector<std::int32_t>();
    ForgetHits();
    brainsHit = std::move(kept);
}

void ProjectileCore::AdjustSpeedForKillShot(Vector3 hitPoint)
{
    constexpr float leastSpeed = 300;
    // The minimum applies before the scale. A bullet of 200 metres per second with 160 metres to
    // go gets 300 * 2.5 = 750 and takes about 0.21 seconds; with 10 metres to go it gets 99 and
    // takes 0.1.
    speed = std::max(speed, leastSpeed) * GetCameraSpeedScale(Distance(initialState.pos, hitPoint));
}

void ProjectileCore::Release()
{
    // Cleared before the shell is told, so that a second call, even from within
    // OnProjectileRelease, does nothing. The weapon and the targets go after that call, which can
    // still read them.
    if (!std::exchange(state.active, false))
        return;
    const auto self = weak_from_this().lock(); // The shell may let go of it.
    if (const auto owner = shell.lock())
        owner->OnProjectileRelease(*this);
    targetChar = nullptr;
    targetTransform = nullptr;
    ownerWeapon = nullptr;
    ForgetHits();
}

// ---- A step

float ProjectileCore::GetRayLength(float seconds) const
{
    return speed * (GetFlag(InstantHit) ? lifetime : seconds) + overlap;
}

void ProjectileCore::PreUpdate(float seconds)
{
    updateValidHit = updateBlocked = false;
    updateTimestep = GetFlag(InstantHit) ? lifetime : seconds;
    updateLastHitIndex = -1;
    // Kept before the move: HitFigure works out from it where the bullet stops, and PostUpdate how
    // far it has flown.
    prevState = state;
    updateRayDist = GetRayLength(seconds);
    state.pos += state.dir * (speed * updateTimestep);
}

void ProjectileCore::Process(std::vector<RCHit>* hits, const HitDelegate& handler)
{
    if (!IsValidHit(hits))
        return;
    GatherRaycastHits(*hits, true);
    // The hits are sorted, so one that blocks spares what lies behind it. The splash comes last,
    // as it goes by the index of the last hit dealt with.
    for (std::size_t i = 0; i < hits->size() && !updateBlocked; ++i)
        ProcessRaycastHit((*hits)[i], static_cast<int>(i), handler);
    ProcessSplashDamage(*hits);
}

void ProjectileCore::PostUpdate(const std::vector<RCHit>* hits)
{
    // Process may have pulled the position back to a hit, so this counts the way really flown and
    // not the full step.
    state.distance += Distance(prevState.pos, state.pos);
    state.life = std::max(0.f, state.life - updateTimestep);
    ClearFlag(UseLastRaycast);
    // The exchange stands last, so a test or a step without a valid hit leaves the tracer for a
    // later step.
    if (hitTestType == HitTestType::Normal && updateValidHit && !std::exchange(tracerSpawned, true))
        SpawnTracer(hits);
}

void ProjectileCore::SpawnTracer(const std::vector<RCHit>* hits) const
{
    if (!info)
        return;
    const std::string& name = ownerType == WeaponOwner::Player ? info->tracerPlayer : info->tracerEnemy;
    const SceneObject* object = ProjectileManager::Instantiate(name, initialState.pos);
    Tracer* tracer = object ? object->GetComponent<Tracer>() : nullptr;
    if (!tracer)
        return;
    constexpr float usualDistance = 100;
    float distance = usualDistance;
    if (hits && !hits->empty())
        distance = Distance(initialState.pos, std::ranges::min(*hits, {}, &RCHit::distance).point);
    tracer->SetPosSpeed(initialState.pos, initialState.dir, speed, distance);
}

// ---- Whom it has hit

bool ProjectileCore::HasBrainHit(const AIBrain& brain) const
{
    return std::ranges::count(brainsHit, brain.GetInstanceId()) > 0;
}

void ProjectileCore::AddBrainHit(AIBrain& brain)
{
    if (HasBrainHit(brain))
        return;
    brainsHit.push_back(brain.GetInstanceId());
    if (const auto owner = shell.lock())
        owner->AddBrainHit(brain);
}

bool ProjectileCore::HasBrainKilled(const AIBrain& brain) const
{
    const auto owner = shell.lock();
    return owner && owner->HasBrainKilled(brain);
}

void ProjectileCore::AddIgnoreBrain(HitInfo& hit, AIBrain& brain)
{
    AddBrainHit(brain);
    if (const auto owner = shell.lock())
        owner->AddBrainKilled(brain, hit);
}

void ProjectileCore::ResetIgnoreBrains()
{
    // The kills are kept by the shell, so its other pellets forget them, too.
    brainsHit.clear();
    if (const auto owner = shell.lock())
        owner->GetCriteriaUpdate().brainsKilled.clear();
}
