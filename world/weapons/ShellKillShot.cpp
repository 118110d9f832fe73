// How a shot in mid-air is found to decide the mission, so that the kill camera follows it.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/BeaconManager.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/killcamera/KillShotCameraCreator.h"

bool Shell::MayBecomeKillShot() const
{
    // Tests aren't Normal, so they don't start tests of their own, and a shot that is the kill
    // shot already isn't tried again.
    if (!ownerWeapon || !info || hitTestType != HitTestType::Normal || killshot)
        return false;
    // A player's instant shot is left out, whereas a Gatbot's counts whichever way its weapon
    // fires.
    const bool isSeenFlying = ownerType == WeaponOwner::Gatbot || (ownerType == WeaponOwner::Player && !info->instantHit);
    return isSeenFlying && !KillShotCameraCreator::Instance()->HasKillCamBeenTriggered();
}

bool Shell::SeesNothing(float seconds)
{
    ShellManager& manager = *ShellManager::Instance();
    for (const auto& core : cores) {
        std::vector<RCHit>* hits = manager.GetRaycastHits(*this, core->blastIndex);
        // Ends at the first bullet that sees something. The others may not have looked yet, so
        // none is told to use its last rays.
        if (core->state.active && hits && !core->SeesNothing(seconds, *hits))
            return false;
    }
    // All shots share this list, and with the flag set UpdateMultiBlast takes it as it stands.
    // Hits left there by another shot would be dealt with as if they were this one's.
    manager.GetHitLists(*this).merged.clear();
    SetProjectileFlag(ProjectileCore::UseLastRaycast);
    return true;
}

bool Shell::DoKillShotTestFire(float seconds)
{
    // The cheap way out for most of a flight: a step that hits nothing needs no test.
    if (SeesNothing(seconds))
        return false;
    ShellManager& manager = *ShellManager::Instance();
    // Made with the same shape, so it has as many cores, and they can be paired by index.
    const std::shared_ptr<Shell> test = manager.CreateShell(ownerWeapon, HitTestType::KillShotTest, false, shape);
    for (std::size_t i = 0; i < cores.size(); ++i)
        test->cores[i]->InitialiseFromExisting(*test, *cores[i]);
    test->carriers = carriers; // Whoever has had his share of the pellets is hurt by no more of them.
    // Lives until the function returns, so it also covers the release of the test below.
    const BuffRehearsal rehearsal;
    const Rand::RandClass draws = Rand::GetRandState(); // The real step makes the same ones.
    std::optional<RCHit> killingHit, stoppingHit;       // Those who die by its splash aren't among its hits.
    // The last hit that kills somebody wins. Among the others, a later one takes the place of an
    // earlier one until one blocks: with a pane at 3, a wall at 7 and something behind it at 9,
    // the wall is kept.
    test->UpdateBlast(seconds, [&](const RCHit& hit, bool kill) {
        if (kill && hit.aiBrain)
            killingHit = hit;
        else if (!stoppingHit || !stoppingHit->blockingHit)
            stoppingHit = hit;
    });
    const bool isKillShot = CompletesMission(*test);
    // Put back whatever the result, so that the test leaves no trace in the order of draws.
    Rand::SetRandomState(draws);
    // If there was no hit at all, as with a blast in mid-air, the camera gets the place where the
    // first bullet of the test has ended.
    if (isKillShot)
        BecomeKillShot(*test, killingHit.value_or(stoppingHit.value_or(RCHit{.point = test->cores.front()->state.pos})));
    else
        for (std::size_t i = 0; i < cores.size(); ++i)
            if (cores[i]->state.active)
                cores[i]->TakeRaysOf(*test->cores[i]);
    // As it is a test, this tells the mission nothing.
    test->ReleaseCores();
    test->Release(); // It would wait for the pellets that had landed before it began.
    return isKillShot;
}

bool Shell::CompletesMission(const Shell& test) const
{
    MissionInstance* mission = MissionManager::Current();
    // Without a kill, before or in this step, there is nothing to ask the objectives.
    if (!mission || (criteria->brainsKilled.empty() && test.criteria->brainsKilled.empty()))
        return false;
    // One kill earlier in the flight and two in the test make a multikill of 3. Both updates get
    // the sum, so that each kill is judged as a part of the whole.
    const int killedAtOnce = criteria->GetMultiKillHitCount() + test.criteria->GetMultiKillHitCount();
    std::vector<MissionCriteria::Entry> entries;
    for (const MissionCriteriaUpdate* update : {criteria.get(), test.criteria.get()}) {
        update->SetMultiKillHitCount(killedAtOnce);
        for (const MissionCriteriaUpdate::Kill& kill : update->brainsKilled)
            if (kill.brain && kill.hit && kill.brain->hasHitAction)
                MissionObjectives::ResolveItemHitCriteria(*kill.brain, *kill.hit, entries);
    }
    // Only a look ahead: the real kills are reported when the shot has landed.
    return !entries.empty() && mission->objectives.TestCriteriaLookAhead(entries);
}

/// It flies again from where it was fired, this time before the camera.
void Shell::BecomeKillShot(const Shell& test, const RCHit& hit)
{
    const auto self = shared_from_this();
    ShellManager& manager = *ShellManager::Instance();
    // Done before the bullets are set back. On a straight flight, a hit 2 into a step that began
    // 30 from the muzzle now counts as 32.
    manager.CountFromLaunch(cores);
    for (std::size_t i = 0; i < cores.size(); ++i) {
        ProjectileCore& core = *cores[i];
        if (!core.state.active)
            continue;
        core.BeginKillShot(hit.point);
        // Both are needed: the flag for projectiles yet to be created, the call for the one that
        // is there.
        core.ClearFlag(ProjectileCore::ForceHideProjectile);
        if (Projectile* projectile = GetProjectile(static_cast<int>(i)))
            projectile->SetVisibility(true);
    }
    // From here on GetHitLists gives this shell the stashed lists, which are filled below, before
    // its next step.
    killshot = usingCachedHits = true;
    killshotBlastIndex = hit.blastIndex;

    MissionCriteriaUpdate expected;
    expected.Initialise(ownerWeapon);
    // Kills from earlier in the flight count too, since the shot's own criteria still hold them
    // when FinishStep compares the numbers.
    expected.AddFromCriteriaUpdate(*criteria, true);
    expected.AddFromCriteriaUpdate(*test.criteria, true);
    killshotExpectedKillCount = static_cast<int>(expected.brainsKilled.size());
    if (MissionInstance* mission = MissionManager::Current())
        mission->lastShot.SetCriteriaFailsafe(expected);
    manager.StashKillShotRaycastHits();

    // The camera is to see another bullet, so only the visible objects are changed. This has to
    // come after killshot is set, which CreateProjectile passes to the weapon.
    if (info->bulletKillShot != info->bullet) {
        ForceDestroyProjectiles();
        for (int i = 0; i < static_cast<int>(cores.size()); ++i)
            CreateProjectile(i);
    }
    AnnounceKillShot(hit, true);
    ownerWeapon->deferKillShotMuzzleFlash = true;
    // The others land now, and this one is spared.
    manager.StopAllShells(this);
}

/// A beam ends at the bullet that the camera follows. In a match, the player sees his own weapon in place of its double.
void Shell::AimMuzzleFlash() const
{
    const auto core = GetProjectileCore(killshotBlastIndex);
    WeaponController* weapon = ownerWeapon;
    // Nothing to aim at before the kill shot has begun, or once its bullet has landed.
    if (!killshot || killshotComplete || !weapon || !core || !core->state.active)
        return;
    const MissionInstance* mission = MissionManager::Current();
    if (const AIBrain* owner = mission && mission->IsPVP() ? weapon->GetOwnerBrain() : nullptr)
        for (const AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
            // Looks for the brain whose replica key leads to the owner, and stops at the first. If
            // that one has no figure or no weapon, the owner's weapon is kept.
            if (!brain || brain == owner || MatchServices::replicaBrain(brain->replicaKey) != owner)
                continue;
            if (const CharController* figure = brain->OwnerChar(); figure && figure->GetWeapon())
                weapon = figure->GetWeapon();
            break;
        }
    weapon->SetMuzzleFlashTarget(core->state.pos, true);
}

void Shell::AnnounceKillShot(const RCHit& hit, bool completionShot)
{
    const auto core = GetProjectileCore(killshotBlastIndex);
    // Without such a bullet, the camera looks straight against the surface that was hit.
    const Vector3 direction = core ? core->state.dir : -hit.normal;
    KillShotCameraCreator::Instance()->StartupPreCriteriaEval(GetKillProjectile(), hit, direction, completionShot, false);
    BeaconManager::Instance()->CreateBeacon_Message("KILLSHOTMADE");
}
