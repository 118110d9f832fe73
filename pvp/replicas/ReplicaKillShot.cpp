// How a figure of a match fires the shot that decides a round: for the level it's a shot like any other, so that the kill camera follows
// it.
#include "ai/brain/AIBrain.h"
#include "engine/physics/Collider.h"
#include "flow/sessions/MissionCriteria.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "pvp/replicas/AIAction_PVPReplica.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

/// The server has decided that he falls, whatever stands in the way here.
void AddVictim(MissionCriteriaUpdate& update, AIBrain& victim, WeaponController& weapon, Vector3 source, Vector3 target)
{
    constexpr float deadly = 1'000'000;
    MatchServices::matchLogged->Broadcast("matchLogged",
                                          fmt::format("The last shot misses {} here, who falls all the same", victim.GetName()));
    const auto hit = std::make_shared<HitInfo>();
    hit->attackingWeapon = &weapon;
    hit->hitPoint = target;
    // The normal points from the target back to the source, and the direction of the hit the other
    // way. For a shot from (0, 0, 0) to (0, 0, 10) they are (0, 0, -1) and (0, 0, 1).
    hit->hitNormal = Normalize(source - target);
    hit->hitFromDir = -hit->hitNormal;
    hit->damage = deadly;
    update.AddBrainKilled(victim, *hit);
}

/// The camera needs somebody to look at.
void CompleteHit(RCHit& killing, const RCHit& any, AIBrain* victim, Vector3 target)
{
    // A killing hit without a collider is replaced as a whole, brain included, if the shot has hit
    // something else.
    if (!killing.collider && any.collider)
        killing = any;
    // A brain that is already there stays. Only an empty place is filled with the victim.
    if (killing.aiBrain || !victim)
        return;
    CharController* figure = victim->OwnerChar();
    killing.aiBrain = victim;
    killing.point = target;
    // A collider that was found is kept, even though the point now lies at the target.
    if (!killing.collider)
        killing.collider = figure ? figure->FindNearestCollider(target) : nullptr;
}

} // namespace

bool AIAction_PVPReplica::TakeKillShot(Vector3 target, AIBrain* targetBrain)
{
    const WeaponController* weapon = Weapon();
    const Transform* muzzle = weapon ? weapon->GetBulletLaunchTransform() : nullptr;
    // Without a weapon this is false before the other overload is called.
    return weapon && TakeKillShot(muzzle ? muzzle->GetPosition() : Vector3(), target, targetBrain);
}

// Fires twice: a test finds out whom the shot would kill, then the result is completed and handed
// on, and only then does the weapon fire in earnest. It returns false without a weapon or its
// stats, before anything has been changed.
bool AIAction_PVPReplica::TakeKillShot(Vector3 source, Vector3 target, AIBrain* targetBrain)
{
    WeaponController* weapon = Weapon();
    const std::shared_ptr<const WeaponStats> stats = weapon ? weapon->GetWeaponStats() : nullptr;
    if (!stats)
        return false;
    // Kept to be put back at the end. The added flags have to hold for the test and the real shot
    // alike, so nothing may return in between.
    const int flags = weapon->GetProjectileFlags();
    weapon->SetProjectileFlags(flags | ProjectileCore::SceneryNonBlocking | ProjectileCore::IgnoreArmour);

    RCHit any, killing;
    MissionCriteriaUpdate update;
    std::vector<MissionCriteria::Entry> entries;
    weapon->TestFireMissionCriteria(source, target, any, killing, update, entries);
    // Only if the test has killed nobody. Without a target brain the update stays as the test left
    // it.
    if (targetBrain && update.brainsKilled.empty())
        AddVictim(update, *targetBrain, *weapon, source, target);
    ShellManager::Instance()->StashKillShotRaycastHits();
    if (MissionInstance* mission = MissionManager::Current())
        mission->lastShot.SetCriteriaFailsafe(update);
    // Has to come before SetObjectiveInfo, which is given the completed hit.
    CompleteHit(killing, any, targetBrain, target);

    weapon->SetObjectiveInfo(true, true, true, killing);
    weapon->SetSourcePosition(true, source);
    weapon->SetTargetPosition(target);
    weapon->SetManualFiring(true);
    weapon->StartFiring();
    weapon->FireNow(*stats, nullptr, HitTestType::Normal);
    // Not before FireNow, since the real shot needs the added flags too.
    weapon->SetProjectileFlags(flags);
    return true;
}
