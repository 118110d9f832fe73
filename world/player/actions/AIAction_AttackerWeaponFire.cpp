/*
 * Decides whether the player may fire, fires, and moves the parts of his weapons along with his
 * arms. While the brain is awake, BrainAwakeLateUpdate finds what he aims at. In his turn,
 * BrainActiveLateUpdate waits for the bolt, then for a request, and calls FireShot, which tests
 * the shot, tells the listeners, lets the weapon fire and reports the result. The weapons call
 * back before and after firing once PostCharacterSetup has subscribed to them, and the first
 * callback sets the animator flag by which other methods know of a shot under way.
 */
#include "world/player/actions/AIAction_AttackerWeaponFire.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "core/Rand.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/BeaconManager.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/actions/WeaponPairs.h"
#include "world/weapons/AttackerWeaponEvents.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"

using namespace AttackerAnimation;

namespace
{

const AIActionRegistration<AIAction_AttackerWeaponFire> fire("attackerweaponfire");

/// While it lives, the test of a shot and the shot itself scatter in the same way.
class CommonSeed
{
public:
    CommonSeed() { WeaponController::ForceRandomSeed(true, Rand::RandomInt()); }
    ~CommonSeed() { WeaponController::ForceRandomSeed(false, 0); }
    // The destructor of a copy would end the forcing while the first one still lives.
    CommonSeed(const CommonSeed&) = delete;
};

} // namespace

// ---- Whether he can

int AIAction_AttackerWeaponFire::EvaluateWeight()
{
    if (!allowMoveFire)
        return Evaluation(ActionWeights::INACTIVE, "allowMoveFire false");
    PlayerController* player = GetPlayerController();
    if (!player)
        return Evaluation(ActionWeights::INACTIVE, "No Player Controller");
    const std::int32_t state = GetUpperbodyState();
    const Animator* animator = GetAnimator();
    // The flag is set before the animator reaches the fire state. When the last round has left the
    // clip at 0 and his arms are still in an interruptible state, it keeps this action from losing
    // its turn before the shot is shown.
    const bool isFireTriggered = animator && animator->GetFlag(animTR_Fire);
    const WeaponController* weapon = GetWeapon();
    const bool isEmpty = !weapon || weapon->ACLoadInfo().clip == 0;
    if (IsUpperbodyInterruptible(state) && !isFireTriggered && isEmpty)
        return Evaluation(ActionWeights::INACTIVE, "No Ammo");
    if (!player->IsControlEnabled(animID_Upperbody_Fire, PlayerController::All))
        return Evaluation(ActionWeights::NEVER, "IsControlEnabled animID_Upperbody_Fire");
    if (!player->CanFullbodyAnimUseWeapon(animID_Upperbody_Fire))
        return Evaluation(ActionWeights::INACTIVE, "CanFullbodyAnimUseWeapon animID_Upperbody_Fire");
    if (IsUpperbodyInterruptible(state) || state == animID_Upperbody_Fire)
        return Evaluation(ActionWeights::FIRE, "In Progress");
    return Evaluation(ActionWeights::INACTIVE, "Not Interruptable");
}

bool AIAction_AttackerWeaponFire::IsRequested(const WeaponController& weapon, bool pressed, bool held) const
{
    // Automatic weapons fire as long as the control is held, others once per press. Without stats
    // a press counts.
    const auto& stats = weapon.GetWeaponStats();
    return stats && stats->firingMode == WeaponStats::FiringMode::Auto ? held : pressed;
}

ControlTrigger AIAction_AttackerWeaponFire::CanTrigger(bool pressed, bool held)
{
    PlayerController* player = GetPlayerController();
    const WeaponController* weapon = GetWeapon();
    if (!player || !weapon)
        return {};
    if (!player->IsMoveFireAvailable() || !weapon->IsBulletInChamber() || !weapon->CanFireAfterTimestep())
        return {.isDisabled = true};
    const int weight = EvaluateWeight();
    // A weight of 0 disables the control. Another weight that isn't positive just doesn't start a
    // shot.
    return {.canStart = weight > 0 && IsRequested(*weapon, pressed, held), .isDisabled = weight == 0};
}

// ---- His turn

void AIAction_AttackerWeaponFire::PostCharacterSetup()
{
    const CharController* figure = GetCharController();
    if (!figure)
        return;
    const auto before = Bind<&AIAction_AttackerWeaponFire::WeaponPreFireCallback>(this);
    const auto after = Bind<&AIAction_AttackerWeaponFire::WeaponPostFireCallback>(this);
    // He may change weapons later, so those that he doesn't hold now are subscribed to as well.
    for (WeaponController* weapon : figure->Weapons())
        if (weapon) { // Never twice.
            weapon->onPreFireEvent.Remove(before);
            weapon->onPreFireEvent.Add(before);
            weapon->onPostFireEvent.Remove(after);
            weapon->onPostFireEvent.Add(after);
        }
}

void AIAction_AttackerWeaponFire::ActivateAction()
{
    Animator* animator = GetAnimator();
    const WeaponController* weapon = GetWeapon();
    if (!animator)
        return;
    const WeaponStats* stats = weapon ? weapon->GetWeaponStats().get() : nullptr;
    const float length = GetClipLength(*animator, layerID_upperbody, animID_Upperbody_Fire);
    // With a rate of 5 and a clip of 0.4 seconds the speed becomes 2, so the clip takes 0.2
    // seconds, just the time between two shots. A length of 0 would make the speed 0, so it falls
    // back to 1.
    const bool followsRate = stats && stats->weaponTypeSettings && stats->weaponTypeSettings->setFireAnimSpeed && length > 0;
    animator->SetNumber(animVAR_FireSpeed, followsRate ? weapon->ARLoadInfo().normal * length : 1);
}

void AIAction_AttackerWeaponFire::DeactivateAction()
{
    lastShotTargetTimer = 0;
    if (Animator* animator = GetAnimator())
        animator->SetFlag(animTR_Fire, false);
    WeaponController* weapon = GetWeapon();
    if (!weapon)
        return;
    if (PlayerController::finalKillShotActive) {
        // For the kill camera the weapons only fall silent. Their animations and the bolt stay as
        // they were at the shot.
        ForBoth(*weapon, [](WeaponController& each) { each.StopAudio(); });
        return;
    }
    // Asked before the loop below clears the need for the bolt.
    if (PlayerController* player = GetPlayerController(); player && weapon->GetBoltActionRequired())
        player->SetWeaponSightsAvailable(true, false); // Nobody works the bolt any more, which would do it.
    ForBoth(*weapon, [&](WeaponController& each) {
        each.StopFiring(true);
        each.SetWeaponAnims(GetIdleAnims(weapon->ACLoadInfo().clip));
        if (weapon->IsBoltAction())
            each.SetBoltActionRequired(false);
    });
}

// Not bound to his turn, so the muzzle flash has a target before he fires. FireShot uses
// aimSource, aimAnyHit, aimTarget and targetTooClose as they were left here.
void AIAction_AttackerWeaponFire::BrainAwakeLateUpdate()
{
    constexpr float arm = 2.5f, afar = 10; // in metres
    PlayerController* player = GetPlayerController();
    if (!player)
        return;
    Vector3 direction;
    player->DoAimRayCast(aimSource, direction, aimAnyHit);
    const auto nearest = AIBrainManager::Instance()->FindNearestEnemy(aimSource, direction, &OwnerBrain(), player, true, true);
    targetTooClose = nearest.brain && nearest.distance < arm;
    // If the ray hits nothing, a point 10 metres along it serves as the target.
    aimTarget = aimAnyHit.collider ? aimAnyHit.point : aimSource + direction * afar;
    PointMuzzleFlash();
}

void AIAction_AttackerWeaponFire::PointMuzzleFlash()
{
    // Read before the time is taken off, so the last frame still counts. With 0.01 seconds left
    // and a frame of 0.016, the flash points to lastShotTarget once more, and to aimTarget from
    // the next frame on.
    const bool isHeld = lastShotTargetTimer > 0;
    if (isHeld)
        lastShotTargetTimer -= Time::delta;
    if (WeaponController* weapon = GetWeapon())
        weapon->SetMuzzleFlashTarget(isHeld ? lastShotTarget : aimTarget, true);
}

// True while the shot and its bolt are still shown, during which BrainActiveLateUpdate fires
// nothing. Once the animation is over it clears the need for the bolt, so it isn't asked again
// before the next shot. The caller has to make sure that there is a player.
bool AIAction_AttackerWeaponFire::IsBoltMoving(WeaponController& weapon)
{
    constexpr float sightsDown = 0.21f; // of the animation

    PlayerController* player = GetPlayerController();
    const Animator* animator = GetAnimator();
    const AnimatorStateInfo state = GetState(animator, layerID_upperbody);
    // The flag covers the frames between the shot and the start of its animation. Otherwise the
    // bolt would count as done before it has moved.
    const bool isFiring = state.name == animID_Upperbody_Fire || (animator && animator->GetFlag(animTR_Fire));
    if (weapon.IsBoltAction() && isFiring) {
        // He keeps his eye at the sights for the first part: in an animation of 1.5 seconds they
        // go down after about 0.32.
        if (state.name == animID_Upperbody_Fire && state.normalizedTime >= sightsDown)
            player->SetWeaponSightsAvailable(false, false);
        return true;
    }
    // With an empty clip the sights aren't given back here, unless he is supercharged.
    if (weapon.IsSupercharged() || weapon.ACLoadInfo().clip >= 1)
        player->SetWeaponSightsAvailable(true, false);
    ForBoth(weapon, [](WeaponController& each) { each.SetBoltActionRequired(false); });
    return false;
}

void AIAction_AttackerWeaponFire::BrainActiveLateUpdate()
{
    PlayerController* player = GetPlayerController();
    // Held as a Ref because it's tested again after FireShot, whose listeners may take away the
    // weapon or the brain.
    const Ref<WeaponController> weapon = GetWeapon();
    if (!player || !weapon || !weapon->GetWeaponStats())
        return;
    if (weapon->GetBoltActionRequired() && IsBoltMoving(*weapon))
        return MoveWeaponParts(*weapon);
    const PlayerController::Requests requests = player->GetRequests();
    const bool isRequested = player->IsControlEnabled(animID_Upperbody_Fire, PlayerController::All) &&
                             IsRequested(*weapon, requests.firePressed, requests.fireHeld);
    if (isRequested) {
        // If he asks but the weapon isn't ready, nothing happens: it neither fires nor is told to
        // stop.
        if (player->IsMoveFireAvailable() && weapon->IsBulletInChamber() && weapon->CanFireNow())
            FireShot(*player, *weapon);
    } else {
        bool wasFiring = false;
        // A weapon that fired in this frame or the last one isn't stopped yet. If one of the pair
        // has to stop, both do.
        ForBoth(*weapon, [&](const WeaponController& each) { wasFiring |= each.IsFiring() && each.GetFramesSinceLastFire() > 1; });
        if (wasFiring)
            ForBoth(*weapon, [](WeaponController& each) { each.StopFiring(false); });
    }
    if (!HasBrain() || !weapon) // Somebody has heard of the shot.
        return;
    MoveWeaponParts(*weapon);
}

void AIAction_AttackerWeaponFire::MoveWeaponParts(WeaponController& weapon) const
{
    SynchroniseWeaponAnims(weapon, layerID_upperbody, animTR_Fire);
    // The other weapon follows the left arm. It's compared with the first so that one weapon isn't
    // moved by two layers.
    if (WeaponController* other = weapon.GetAltWeapon(); other && other != &weapon)
        SynchroniseWeaponAnims(*other, layerID_leftArm, animTR_AltFire);
}

// ---- A shot

void AIAction_AttackerWeaponFire::FireShot(PlayerController& player, WeaponController& weapon)
{
    if (MissionInstance* mission = MissionManager::Current()) {
        // Counted before the test, so the criteria already know of this shot.
        // AIAction_AttackerKillShot notes his pose by this number.
        ++mission->numShots;
        mission->objectives.ProcessCriteria();
    }
    const Vector3 target = player.GetShotTargetPosition(aimAnyHit);
    const Transform* tip = weapon.GetBulletLaunchTransform();
    const Vector3 muzzle = tip ? tip->GetPosition() : Vector3();
    // With an enemy within arm's reach the muzzle may already be beyond him, so the shot starts at
    // the aim source instead.
    const Vector3 source = targetTooClose ? aimSource : muzzle;
    // Zero for a shot from the muzzle. With the aim source at (0, 1.6, 0) and the muzzle at (0,
    // 1.5, 0.8) it's (0, 0.1, -0.8), which the kill shot adds to the props.
    player.firePosOffset = source - muzzle;

    // Has to exist before the test and last until FireNow, or else the test could foretell a hit
    // that the shot doesn't make.
    const CommonSeed seed;
    const KillShotTest test = DoKillShotTestFire(weapon, source, target);
    AttackerWeaponPreFireEvent before;
    before.isKillShot = test.hasKillShot;
    before.isCompletionShot = test.hasCompletionShot;
    before.killShotHit = test.killShotHit;
    before.weaponStats = weapon.GetWeaponStats();
    before.fireSourcePos = source;
    before.fireTargetPos = target;
    // The listeners get the event itself and may change it. What follows therefore reads before,
    // not test, for the kind of shot and the stats.
    OwnerBrain().RelayUserEvent(eventID_attackerWeaponPreFire, &before);

    const std::shared_ptr<const ProjectileInfo> projectile = weapon.GetProjectileInfo();
    const bool isInstant = projectile && projectile->instantHit;
    const Ref<AIBrain> victim = isInstant && !before.isKillShot ? test.anyHit.aiBrain : nullptr;
    // Taken before the weapon fires, to find the loss afterwards.
    const float health = victim ? victim->GetHealth() : 0;
    // Skipped only if a listener has both handled the event and taken the shot upon itself.
    if (!before.eventProcessed || !before.eventReceiverProcessShot) {
        // Both flags are cleared first, so that nothing is left from the shot before. An ordinary
        // instant shot then reuses the ray of the test, while a completion shot gets neither flag.
        int flags = weapon.GetProjectileFlags() & ~(ProjectileCore::UseLastRaycast | ProjectileCore::ForceHideProjectile);
        if (!before.isCompletionShot)
            flags |= (isInstant ? ProjectileCore::UseLastRaycast : 0) | (targetTooClose ? ProjectileCore::ForceHideProjectile : 0);
        else if (!test.killShotHit.aiBrain)
            MatchServices::matchLogged->Broadcast(
                "matchLogged", "KillShotAnomaly AIAction_AttackerWeaponFire.BrainActiveLateUpdate: killShotHit.aiBrain==null");
        weapon.SetObjectiveInfo(before.isKillShot, before.isCompletionShot, before.isCompletionShot, test.killShotHit);
        weapon.SetSourcePosition(true, source);
        weapon.SetTargetPosition(target);
        weapon.SetManualFiring(true);
        weapon.StartFiring();
        weapon.SetProjectileFlags(flags);
        // PointMuzzleFlash keeps to this point until the timer runs out, even if he turns away.
        lastShotTarget = isInstant && test.anyHit.collider ? test.anyHit.point : aimTarget;
        lastShotTargetTimer = weapon.GetMuzzleFlashTargetHoldTime();
        // Comes last, when source, target and flags are set. The stats can't be null unless a
        // listener made them so, as BrainActiveLateUpdate has tested them.
        weapon.FireNow(*before.weaponStats, nullptr, HitTestType::Normal);
    }

    // Sent even if a listener took over the shot. A victim whose health falls from 100 to 63.5 has
    // lost 36.5, which is rounded to the even 36. Without a victim the weapon's damage per blast
    // is told.
    AttackerWeaponFireEvent after;
    after.killShotHit = test.killShotHit;
    after.anyHit = test.anyHit;
    after.isKillShot = before.isKillShot;
    // What the victim has lost, by all buffs and where he was hit. Other bullets are still on their way.
    after.damage = ToInteger(RoundHalfToEven(victim ? health - victim->GetHealth() : weapon.GetDamagePerBlast()));
    after.aimRay = player.GetAimRay().value_or(Ray());
    OwnerBrain().RelayUserEvent(eventID_attackerWeaponFire, &after);
}

AIAction_AttackerWeaponFire::KillShotTest AIAction_AttackerWeaponFire::DoKillShotTestFire(WeaponController& weapon, Vector3 source,
                                                                                          Vector3 target)
{
    KillShotTest test;
    const std::shared_ptr<const ProjectileInfo> projectile = weapon.GetProjectileInfo();
    if (!projectile || !projectile->instantHit) {                                        // Its shell finds out while it flies.
        WeaponController* other = weapon.GetAltFire() ? weapon.GetAltWeapon() : nullptr; // It's that one's turn.
        (other ? *other : weapon).ProcessBuffs();
        return test;
    }
    MissionCriteriaUpdate update;
    std::vector<MissionCriteria::Entry> entries;
    weapon.TestFireMissionCriteria(source, target, test.anyHit, test.killShotHit, update, entries);
    MissionInstance* mission = MissionManager::Current();
    // Without a mission or without entries nothing can be completed.
    test.hasCompletionShot = mission && !entries.empty() && mission->objectives.TestCriteriaLookAhead(entries);
    if (test.hasCompletionShot) {
        ShellManager::Instance()->StashKillShotRaycastHits();
        mission->lastShot.SetCriteriaFailsafe(update);
        // A completing shot that has no kill hit of its own takes whatever it hit, so the test
        // below makes it a kill shot too, provided that it hit something.
        if (!test.killShotHit.collider)
            test.killShotHit = test.anyHit;
    }
    test.hasKillShot = test.killShotHit.collider != nullptr;
    return test;
}

void AIAction_AttackerWeaponFire::WeaponPreFireCallback(int /*shots*/, WeaponController& weapon)
{
    const WeaponController* selected = GetWeapon();
    // The selected weapon tells whose turn it is, and so which arm plays the shot. The parts below
    // belong to the weapon that fires.
    if (Animator* animator = GetAnimator(); animator && selected)
        animator->SetFlag(selected->GetAltFire() ? animTR_AltFire : animTR_Fire);
    weapon.SetWeaponAnims(GetFireAnims(weapon.ACLoadInfo().clip));
}

void AIAction_AttackerWeaponFire::WeaponPostFireCallback(int /*shots*/, WeaponController& weapon)
{
    // The ray of the test was good for this shot alone. The next one must not reuse it.
    weapon.SetProjectileFlags(weapon.GetProjectileFlags() & ~ProjectileCore::UseLastRaycast);
    PlayerController* player = GetPlayerController();
    if (!player)
        return;
    player->ApplyWeaponRecoil();
    player->UpdateHUDClipInfo();
    if (alertOnFire)
        BeaconManager::Instance()->CreateBeacon_ShotFired(1);
}

void AIAction_AttackerWeaponFire::SynchroniseWeaponAnims(WeaponController& weapon, int layer, std::int32_t trigger) const
{
    Animator* animator = GetAnimator();
    // An animator may lack the layer of the left arm, and then that weapon's parts stay as they
    // are.
    if (!animator || layer >= animator->GetLayerCount())
        return;
    const AnimatorStateInfo current = animator->GetCurrentState(layer);
    const AnimatorStateInfo next = animator->GetNextState(layer);
    // The present state goes before the next one, so a shot still running leads the parts, and one
    // just being blended in does so otherwise. The idle parts wait until he aims and no trigger is
    // pending, or they would cut off a shot about to start.
    if (current.name == animID_Upperbody_Fire || next.name == animID_Upperbody_Fire)
        weapon.SynchroniseWeaponAnims(*animator, current.name == animID_Upperbody_Fire ? current : next);
    else if (!animator->GetFlag(trigger) && current.name == animID_Upperbody_Aim)
        weapon.SetWeaponAnims(GetIdleAnims(weapon.ACLoadInfo().clip));
}

#include "world/player/actions/AIAction_AttackerWeaponFire.described.h"
