/*
 * Carries a shot from launch to landing by driving a set of bullet cores, one for each blast,
 * through lists of ray hits that all shots share. The weapon gives the shape, Initialise clears
 * away the last shot, and Fire or TestFire sets the cores going. An instant shot takes its step
 * there and then, while others get visible projectiles and move on with each Update. A step moves
 * the cores, deals with their hits and lets FinishStep release those whose life has run out.
 * Landed bullets are counted in OnProjectileRelease, where the last one reports to the mission and
 * frees the shell for reuse.
 */
#include "world/weapons/Shell.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "core/Rand.h"
#include "engine/sound/Sound.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCoreHoming.h"
#include "world/weapons/ProjectileCoreLobbed.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

/// A list for the length of a step. What is hit may fire or test shots, which then have a list of their own.
class HitLoan
{
public:
    // Swapping keeps the vector's capacity and leaves the home list empty for the length of the
    // loan. A nested shot that borrows the same list fills that empty one, so the hits being
    // walked here don't move.
    explicit HitLoan(std::vector<RCHit>* home) : home(home)
    {
        if (home)
            hits.swap(*home);
    }
    ~HitLoan()
    {
        // The outer loan ends last, so its hits are the ones that stay at home. What a nested loan
        // had put there ends with this object.
        if (home)
            home->swap(hits);
    }
    HitLoan(const HitLoan&) = delete;

    // Null when there is no home list, which keeps a blast that can't hit apart from one that has
    // hit nothing.
    std::vector<RCHit>* Get() { return home ? &hits : nullptr; }

private:
    std::vector<RCHit>* home;
    std::vector<RCHit> hits;
};

// The type of a core is settled here for good, which is why CanServe asks for the same kind.
// Without a kind the stats aren't read, so they may be null.
std::shared_ptr<ProjectileCore> MakeCore(const WeaponStats* stats, bool hasKind)
{
    if (hasKind && stats->weaponType == WeaponStats::WeaponType::Homing)
        return std::make_shared<ProjectileCoreHoming>();
    if (hasKind && stats->weaponType == WeaponStats::WeaponType::Lobbed)
        return std::make_shared<ProjectileCoreLobbed>();
    return std::make_shared<ProjectileCore>();
}

/// Of the bullet that the kill camera follows.
void EndFlightSounds()
{
    Sound::AddPreset("KillCam_End");
    for (const char* sound : {"Music/KillCamStart", "Hud/Killshot_Slowmo", "Explosion/Breach"})
        Sound::Stop(sound);
    Sound::Play("Music/KillCamEnd");
    Sound::Play("Hud/Killshot_Slowmo_Kill");
}

} // namespace

Shell::Shell() : criteria(std::make_unique<MissionCriteriaUpdate>()) {}

Shell::~Shell() = default;

// ---- What it needs of the weapon

Shell::Shape Shell::GetShape(const WeaponController* weapon, HitTestType type, bool isManual)
{
    if (!weapon || !weapon->GetWeaponStats())
        return {};
    Shape shape{.stats = weapon->GetWeaponStats(), .info = weapon->GetProjectileInfo()};
    // A shell under manual control gets a single plain core, even for a homing weapon or one with
    // many pellets.
    if (isManual || !shape.info)
        return shape;
    using enum WeaponStats::WeaponType;
    if (shape.stats->weaponType == Homing || shape.stats->weaponType == Lobbed)
        shape.kind = static_cast<int>(shape.stats->weaponType);
    // A ranging test keeps the default of one blast without a limit.
    if (type != HitTestType::RangingTest) {
        // At least one, because UpdateSingleBlast takes the front core without asking whether
        // there is one.
        shape.blastCount = std::max(1, shape.info->blastCount);
        shape.blastDamageCount = shape.info->blastDamageCount;
        // With 8 pellets of which 3 may hurt the same target the limit is on; with 8 of 8 it is
        // off and CountHit refuses nobody.
        shape.blastDamageLimit = shape.info->blastCount != shape.blastDamageCount;
    }
    return shape;
}

/// Whether it has such bullets, and nobody keeps anything of its last shot.
bool Shell::CanServe(const Shape& wanted)
{
    // The blast count must match exactly, as Initialise adds cores but takes none away. A use
    // count of 1 is the manager's own list, and more means that somebody still holds the shell.
    if (shape.kind != wanted.kind || shape.blastCount != wanted.blastCount || weak_from_this().use_count() > 1)
        return false;
    // So this must come before the cores are counted. It also happens when the answer turns out to
    // be no.
    criteria->brainsKilled.clear(); // Its hits hold the bullets that have made them.
    return std::ranges::all_of(cores, [](const auto& core) { return core.use_count() == 1; });
}

// Expects a new shell or one that CanServe has accepted. The cores are kept and only made up to
// the blast count; their flight is set up later, by Launch, DummyInit or the test of a kill shot.
void Shell::Initialise(int newID, WeaponController* weapon, HitTestType type, bool isManual, Shape newShape)
{
    shape = std::move(newShape);
    stats = shape.stats;
    info = shape.info;
    id = newID;
    active = true;
    manualControl = isManual;
    hitTestType = type;
    ownerWeapon = weapon;
    ownerType = weapon ? weapon->ownerType : WeaponOwner::Unknown;
    blastCount = 0;
    killshot = killshotComplete = usingCachedHits = false;
    while (static_cast<int>(cores.size()) < shape.blastCount)
        cores.push_back(MakeCore(stats.get(), shape.kind != 0));
    // Runs parallel to the cores, index by index, and stays null for a bullet that nobody sees.
    projectiles.assign(cores.size(), nullptr);
    criteria->Initialise(weapon);
    carriers.clear();
}

// ---- Firing

void Shell::Fire(const ShellLaunch& launch)
{
    WeaponController* weapon = ownerWeapon;
    // It can't fly without these. Releasing the cores ends the shell, which would otherwise stay
    // active.
    if (!weapon || !stats || !info) {
        ReleaseCores();
        return;
    }
    const WeaponController::ObjectiveInfo objective = weapon->GetObjectiveInfo();
    // The shot is played for the camera, with the hits found earlier. It expects as many kills as
    // the failsafe of the last shot holds; without one that is 0, and FinishStep then doesn't end
    // it early.
    if (objective.showCamera) {
        const MissionInstance* mission = MissionManager::Current();
        const auto expected = mission ? mission->lastShot.GetCriteriaFailsafe() : nullptr;
        killshot = usingCachedHits = true;
        killshotBlastIndex = objective.killShotHit.blastIndex;
        killshotExpectedKillCount = expected ? static_cast<int>(expected->brainsKilled.size()) : 0;
    }
    // Before the camera even an instant weapon fires a bullet that flies, for else there would be
    // nothing to follow.
    const bool isInstant = info->instantHit && !objective.showCamera;
    int flags = weapon->GetProjectileFlags();
    if (isInstant)
        flags |= ProjectileCore::InstantHit;
    if (ownerType == WeaponOwner::Enemy && weapon->IsMissShot())
        flags |= ProjectileCore::MissShot;

    const RCHit& aimedAt = objective.killShotHit;
    // A hit with neither collider nor brain stands for no hit, so its point is passed over for the
    // target of the launch.
    const Vector3 hitPoint = aimedAt.collider || aimedAt.aiBrain ? aimedAt.point : launch.target;
    Launch(launch, flags, objective.showCamera ? std::optional(hitPoint) : std::nullopt);
    if (isInstant) {
        // Forced, so that it also lands while the game is paused, with a step of 0 seconds.
        Update(true, {});
        return;
    }
    // Only after Launch, as the projectiles take their place, rotation and visibility from the
    // cores.
    for (int i = 0; i < static_cast<int>(cores.size()); ++i)
        CreateProjectile(i);
    // The camera is handed the kill projectile, so that must have been created by now.
    if (objective.showCamera)
        AnnounceKillShot(aimedAt, objective.objectiveCompletionShot);
}

void Shell::TestFire(const ShellLaunch& launch, const HitDelegate& handler)
{
    WeaponController* weapon = ownerWeapon;
    if (!weapon || !stats || !info) {
        ReleaseCores();
        return;
    }
    Launch(launch, weapon->GetProjectileFlags() | ProjectileCore::InstantHit, {});
    // The kills stay in the criteria after the release below, which is how the caller learns of
    // them.
    Update(true, handler);
    ReleaseCores(); // Also what wouldn't land by itself, such as a grenade.
}

void Shell::Launch(const ShellLaunch& launch, int flags, std::optional<Vector3> killShotPoint)
{
    for (int i = 0; i < static_cast<int>(cores.size()); ++i) {
        // Asked for in the order of the index, because ApplyBlastRotation draws the angle of the
        // rings at index 0 and uses it for the rest. The direction in the launch isn't read: each
        // bullet goes forward along its own rotation.
        const Quaternion rotation = ApplyBlastRotation(i, launch.rotation);
        ProjectileCore& core = *cores[i];
        core.Initialise(*this, {.pos = launch.position,
                                .rot = rotation,
                                .dir = rotation * Vector3::forward,
                                .blastIndex = i,
                                .flags = flags,
                                .killShotPoint = killShotPoint});
        core.targetPos = launch.target;
        core.targetChar = launch.targetChar;
        core.targetCharOnly = launch.targetCharOnly;
        core.targetTransform = launch.targetTransform;
    }
}

Quaternion Shell::ApplyBlastRotation(int blastIndex, Quaternion rotation)
{
    // A single bullet flies straight and draws no random numbers.
    if (shape.blastCount == 1 || !info)
        return rotation;
    constexpr float fullTurn = 2 * std::numbers::pi_v<float>, jitter = 0.26138052f;
    // Turns the shot by some degrees about an axis that lies across its direction. The angle, in
    // radians, says which way round: at 0 the axis is the shot's own x axis.
    const auto tilt = [&](float angle, float degrees) {
        return Quaternion::AngleAxis(degrees, rotation * Vector3{std::cos(angle), std::sin(angle), 0}) * rotation;
    };
    switch (info->blastSpreadMode) {
    case 1: { // A cone.
        // Drawn in a statement of its own, so that it comes before the tilt. Two draws within one
        // call could come in either order, and a repeated shot must draw the same.
        const float angle = Rand::RandomFloat(fullTurn);
        return tilt(angle, Rand::RandomFloat(info->blastAngle));
    }
    case 2: { // Two rings, and one in the middle if the number is odd.
        // With 9 pellets, middle is 1 and onRing is 4: index 0 flies straight, 1 to 4 make the
        // outer ring and 5 to 8 the inner one. With 8 there is no middle one, and 0 to 3 are
        // outside.
        const int middle = shape.blastCount % 2, onRing = (shape.blastCount - middle) / 2;
        // Once for the whole shot, and before the middle pellet returns, since that one has index
        // 0 too.
        if (blastIndex == 0)
            spreadCircleAngle = Rand::RandomFloat(fullTurn);
        if (blastIndex < middle)
            return rotation;
        const bool isInner = blastIndex - middle >= onRing;
        const int place = blastIndex - middle - (isInner ? onRing : 0);
        // With 4 on a ring they stand 90 degrees apart, and the eighth of a turn sets the inner
        // ones in the gaps of the outer ring. The jitter moves each by up to about 15 degrees.
        const float angle = spreadCircleAngle + (isInner ? fullTurn / 8 : 0) +
                            static_cast<float>(place) / static_cast<float>(onRing) * fullTurn + Rand::RandomFloat(-jitter, jitter);
        // With a blastAngle of 6, the outer ring is tilted by about 6 degrees and the inner one by
        // about 3.
        return tilt(angle, Rand::RandomFloat(-jitter, jitter) + info->blastAngle * (isInner ? 0.5f : 1));
    }
    default: { // Half of them are near the middle.
        const float angle = Rand::RandomFloat(fullTurn);
        // With 8 pellets, 0 to 3 are tilted by up to half of blastAngle and 4 to 7 by up to all of
        // it. With 5, only 0 and 1 are among the near ones.
        return tilt(angle, Rand::RandomFloat(blastIndex < shape.blastCount / 2 ? info->blastAngle * 0.5f : info->blastAngle));
    }
    }
}

void Shell::SetProjectileFlag(int flag)
{
    for (const auto& core : cores)
        core->SetFlag(flag);
}

void Shell::ForceInstantComplete()
{
    // The flag must be there before the step that is to use it. That step is forced, so a pause
    // doesn't hold it up.
    SetProjectileFlag(ProjectileCore::InstantHit);
    Update(true, {});
}

// ---- Its bullets, as one sees them

std::shared_ptr<ProjectileCore> Shell::GetProjectileCore(int index) const
{
    return index >= 0 && index < static_cast<int>(cores.size()) ? cores[index] : nullptr;
}

Projectile* Shell::GetProjectile(int index) const
{
    if (index < 0 || index >= static_cast<int>(projectiles.size()))
        return nullptr;
    // It may have gone back to its pool, and show another shot now.
    Projectile* projectile = projectiles[index];
    // It is still ours only while it shows the core of the same index. Both lists have the same
    // length, so the one check of the index serves for both.
    return projectile && projectile->GetProjectileCore() == cores[index] ? projectile : nullptr;
}

// If there is no weapon, or it gives no object, the place in the list stays null and the bullet
// flies on unseen.
void Shell::CreateProjectile(int blastIndex)
{
    const ProjectileCore& core = *cores[blastIndex];
    SceneObject* object =
        !ownerWeapon ? nullptr
                     : ownerWeapon->CreateProjectileObject(*info, killshot, core.state.pos, core.state.rot, [](const SceneObject& prefab) {
                           // Room is made in the pool of that very prefab. Without a pool, or
                           // without a projectile to take from it, the answer is no.
                           const auto pool = ObjectPoolManager::TryGetPool(prefab);
                           return pool && ShellManager::Instance()->KillOldestProjectile(*pool);
                       });
    if (!object)
        return;
    // An object that has been used before may already have the component.
    auto& projectile = Helper::GetOrAddComponent<Projectile>(*object);
    projectile.SetProjectileCore(cores[blastIndex]);
    projectile.SetVisibility(!core.GetFlag(ProjectileCore::ForceHideProjectile));
    projectiles[blastIndex] = &projectile;
}

void Shell::ForceDestroyProjectiles()
{
    for (int i = 0; i < static_cast<int>(projectiles.size()); ++i)
        if (Projectile* projectile = GetProjectile(i)) {
            // Taken off its core first, so that it doesn't go back while still showing this shot.
            // The core itself flies on, and may be given another projectile.
            projectile->SetProjectileCore(nullptr);
            ObjectPoolManager::Destroy(&projectile->GetSceneObject());
        }
    projectiles.assign(cores.size(), nullptr);
}

void Shell::StopProjectileAfterlife()
{
    for (int i = 0; i < static_cast<int>(projectiles.size()); ++i)
        if (Projectile* projectile = GetProjectile(i))
            projectile->SetAfterlifeTimer(0);
}

// ---- A step

std::optional<float> Shell::GetDeltaTime() const
{
    // Nothing rather than 0, so that Update can tell a pause from a step without time.
    if (PauseManager::GamePaused())
        return {};
    GameTimeManager& time = *GameTimeManager::Instance();
    if (ownerType == WeaponOwner::Enemy)
        return time.DeltaTime(GameTimeManager::slowMoPowerTimeContextID);
    // A kill shot keeps to the time of projectiles until the bullet that the camera follows has
    // landed, and then goes over to the global one.
    return time.DeltaTime(killshot && killshotComplete ? GameTimeManager::globalTimeContextID : GameTimeManager::projectileTimeContextID);
}

void Shell::Update(bool forced, const HitDelegate& handler)
{
    const auto self = shared_from_this(); // Nobody fires it anew before this is over.
    const std::optional<float> seconds = GetDeltaTime();
    if (!seconds && !forced)
        return;
    // A shot that has just become the kill shot skips this step, since it is to fly again from
    // where it was fired.
    if (MayBecomeKillShot() && DoKillShotTestFire(seconds.value_or(0)))
        return;
    UpdateBlast(seconds.value_or(0), handler);
    AimMuzzleFlash();
}

void Shell::UpdateBlast(float seconds, const HitDelegate& handler)
{
    if (cores.size() > 1)
        UpdateMultiBlast(seconds, handler);
    else
        UpdateSingleBlast(seconds, handler);
}

void Shell::UpdateSingleBlast(float seconds, const HitDelegate& handler)
{
    ProjectileCore& core = *cores.front();
    if (!core.state.active)
        return;
    {
        // The braces end the loan before FinishStep, so the list is back home when a release sets
        // off whatever follows from it.
        HitLoan hits(ShellManager::Instance()->GetRaycastHits(*this, 0));
        core.PreUpdate(seconds);
        core.Process(hits.Get(), handler);
        core.PostUpdate(hits.Get());
    }
    FinishStep(core);
}

/// The hits of all pellets are dealt with together, the nearest first.
void Shell::UpdateMultiBlast(float seconds, const HitDelegate& handler)
{
    ShellManager& manager = *ShellManager::Instance();
    // Old hits are those of a kill shot that flies again, or those of a look ahead that
    // SeesNothing has made. The merged list is then used as it stands, and nothing is gathered or
    // sorted anew.
    const bool hasOldHits = usingCachedHits || std::ranges::any_of(cores, [](const auto& core) {
                                return core->state.active && core->GetFlag(ProjectileCore::UseLastRaycast);
                            });
    {
        HitLoan merged(&manager.GetHitLists(*this).merged);
        std::vector<RCHit>& hits = *merged.Get();
        if (!hasOldHits)
            hits.clear();
        for (const auto& core : cores) {
            if (!core->state.active)
                continue;
            // Also done with old hits, as the bullet moves on all the same.
            core->PreUpdate(seconds);
            std::vector<RCHit>* own = manager.GetRaycastHits(*this, core->blastIndex);
            if (!core->IsValidHit(own) || hasOldHits)
                continue;
            core->GatherRaycastHits(*own, false);
            hits.insert(hits.end(), own->begin(), own->end());
        }
        // Hits at 4 and 9 of one pellet and at 6 of another are dealt with as 4, 6, 9, so the
        // nearest use up a target's share of pellets first. Being stable, it leaves equal
        // distances in the order of the pellets.
        if (!hasOldHits)
            std::ranges::stable_sort(hits, {}, &RCHit::distance);
        for (std::size_t i = 0; i < hits.size(); ++i) {
            // Asked again for each hit, because an earlier one may have stopped this pellet. Its
            // later hits are then passed over.
            ProjectileCore* core = GetProjectileCore(hits[i].blastIndex).get();
            if (core && core->state.active && core->CanProcess())
                core->ProcessRaycastHit(hits[i], static_cast<int>(i), handler);
        }
        // Splash comes after all direct hits, and sees the whole merged list.
        for (const auto& core : cores)
            if (core->state.active) {
                core->ProcessSplashDamage(hits);
                core->PostUpdate(manager.GetRaycastHits(*this, core->blastIndex));
            }
    }
    // Every pellet has finished its step before the first is released, because the last release
    // ends the shell and lets go of its weapon and carriers.
    for (std::size_t i = 0; i < cores.size(); ++i)
        if (cores[i]->state.active)
            FinishStep(*cores[i]);
}

void Shell::FinishStep(ProjectileCore& core)
{
    if (!killshot) {
        // Once somebody with a hit action has been hit, the bullets that are left needn't take
        // their time.
        if (criteria->numHits > 0)
            core.SetFlag(ProjectileCore::InstantHit);
    } else if (core.blastIndex == killshotBlastIndex && killshotExpectedKillCount > 0) {
        // With 2 kills expected, the bullet flies on after the first and ends with the second. It
        // also ends if the mission says that the shot has gone astray. The kills of all pellets
        // count, not just its own.
        const MissionInstance* mission = MissionManager::Current();
        if ((mission && mission->lastShot.GetState() == LastShot::State::Astray) ||
            static_cast<int>(criteria->brainsKilled.size()) >= killshotExpectedKillCount)
            core.state.life = 0;
    }
    if (core.state.life <= 0)
        core.Release();
}

// ---- Its end

void Shell::ReleaseCores()
{
    // Keeps the shell alive, as the release may let go of the last other reference to it.
    const auto self = shared_from_this();
    bool hasFlown = false;
    for (std::size_t i = 0; i < cores.size(); ++i) {
        // Noted before the release. If no core was in flight, no landing ends the shell, and it
        // has to be done below.
        hasFlown |= cores[i]->state.active;
        cores[i]->Release();
    }
    if (!hasFlown && active)
        Release();
}

void Shell::OnProjectileRelease(ProjectileCore& core)
{
    // Whatever comes in after the end is ignored, so the mission is told of a shot no more than
    // once.
    if (!active)
        return;
    const auto self = shared_from_this();
    // Happens once, and needn't wait for the last pellet. The others are made instant, so that
    // they don't keep the ending waiting.
    if (IsKillshotBlast(core) && !killshotComplete) {
        EndFlightSounds();
        CameraManager::Instance()->OnProjectileDestroyed();
        killshotExpectedKillCount = 0;
        killshotComplete = true;
        SetProjectileFlag(ProjectileCore::InstantHit);
    }
    // With 8 pellets, the first 7 landings return here and the eighth goes on to the end.
    if (++blastCount < shape.blastCount)
        return;
    // Tests end without a word to the mission. A kill shot is reported only if the last shot
    // agrees that it counts, an ordinary one without asking.
    if (hitTestType == HitTestType::Normal) {
        MissionInstance* mission = MissionManager::Current();
        if (mission && (!killshot || mission->lastShot.IsToBeCounted(*criteria)))
            mission->ProcessCriteriaUpdate(*criteria, killshot, false);
        if (killshot) {
            if (ownerWeapon)
                ownerWeapon->StopFiring(true);
            CameraManager::Instance()->OnProjectileShellDestroyed();
            // Cleared only now, since the mission has to be told above that it was one.
            killshot = false;
        }
    }
    Release();
}

void Shell::Release()
{
    for (int i = 0; i < static_cast<int>(projectiles.size()); ++i)
        if (Projectile* projectile = GetProjectile(i)) {
            // Brings the visible bullet to where its core has ended, which it can't learn once the
            // core is taken away. The object isn't destroyed here.
            projectile->UpdateTransform();
            projectile->SetProjectileCore(nullptr);
        }
    projectiles.assign(cores.size(), nullptr);
    for (const auto& core : cores)
        core->state.life = 0;
    carriers.clear();
    // The weapon is let go, but the criteria stay, for those who want to know what a test has
    // killed.
    ownerWeapon = nullptr;
    active = false;
}

// ---- What it has done

bool Shell::IsKillshotBlast(const ProjectileCore& core) const
{
    return killshot && core.blastIndex == killshotBlastIndex;
}

void Shell::AddBrainHit(const AIBrain& brain)
{
    // FinishStep reads this number, so a hit on anybody without a hit action doesn't hurry the
    // other bullets.
    if (brain.hasHitAction)
        ++criteria->numHits;
}

bool Shell::HasBrainKilled(const AIBrain& brain) const
{
    return criteria->GetBrainKilledEntry(brain);
}

void Shell::AddBrainKilled(AIBrain& brain, HitInfo& hit)
{
    criteria->AddBrainKilled(brain, hit);
}

// Adds an entry if there is none. The reference holds only until the next one is added, as the
// vector may then move.
Shell::CarrierState& Shell::FindCarrier(const IHealthCarrier& carrier)
{
    const int wanted = carrier.GetID();
    const auto found = std::ranges::find(carriers, wanted, &CarrierState::id);
    return found != carriers.end() ? *found : carriers.emplace_back(CarrierState{.id = wanted});
}

float Shell::GetHealthCarrierHealth(const IHealthCarrier* carrier) const
{
    if (!carrier)
        return 0;
    const auto found = std::ranges::find(carriers, carrier->GetID(), &CarrierState::id);
    // Looks without adding an entry. One that CountHit has made may have no health yet, and then
    // the carrier's own is the answer.
    return found != carriers.end() && found->health ? *found->health : carrier->GetHealth();
}

void Shell::SetHealthCarrierHealth(const IHealthCarrier& carrier, float health)
{
    FindCarrier(carrier).health = health;
}

bool Shell::CountHit(const IHealthCarrier& carrier)
{
    // With a limit of 3, the first three calls find 0, 1 and 2 and return false; the fourth finds
    // 3 and returns true. Without a limit nothing is counted.
    return shape.blastDamageLimit && FindCarrier(carrier).hits++ >= shape.blastDamageCount;
}

// ---- Damage without a bullet

void Shell::DummyInit(std::string_view ownerID)
{
    for (int i = 0; i < static_cast<int>(cores.size()); ++i) {
        cores[i]->Initialise(*this, {.blastIndex = i});
        // With an empty id, the one that Initialise has left in the core stays.
        if (!ownerID.empty())
            cores[i]->ownerID = ownerID;
    }
}

void Shell::HitInfoExecute(DamageType type, float damage, const HitInfo* reference, const std::function<void(HitInfo& hit)>& action)
{
    const auto self = shared_from_this();
    for (std::size_t i = 0; i < cores.size(); ++i) {
        // A reference of its own, so the core outlives whatever the action does.
        const std::shared_ptr<ProjectileCore> core = cores[i];
        core->damageType = type;
        // A new one for each core, with the full damage and not a share of it.
        const auto hit = std::make_shared<HitInfo>();
        hit->attackingProjCore = core;
        hit->attackingWeapon = ownerWeapon;
        hit->damageType = type;
        hit->hitTestType = hitTestType;
        hit->damage = damage;
        if (reference) {
            hit->hitPoint = reference->hitPoint;
            hit->hitNormal = reference->hitNormal;
            hit->hitFromDir = reference->hitFromDir;
        }
        if (type == DamageType::Splash)
            hit->ForceExplosiveHit();
        if (action)
            action(*hit);
    }
}

#include "world/weapons/Shell.described.h"
