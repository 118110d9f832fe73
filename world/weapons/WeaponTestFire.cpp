// What a weapon would hit, found out by shots that leave no trace.
#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"

bool WeaponController::TestFire(Vector3 source, Vector3 direction, RCHit& anyHit)
{
    constexpr float farAway = 1000; // in metres
    InitBuffFlags();
    bool hasHit = false;
    anyHit = {};
    const Quaternion rotation = Quaternion::LookRotation(direction);
    ShellManager::Instance()
        ->CreateShell(this, HitTestType::RangingTest, false)
        ->TestFire({.position = source, .rotation = rotation, .direction = direction, .target = source + direction * farAway},
                   [&](const RCHit& hit, bool) {
                       if (!std::exchange(hasHit, true))
                           anyHit = hit;
                   });
    return hasHit;
}

bool WeaponController::TestFireMissionCriteria(Vector3 source, Vector3 target, RCHit& anyHit, RCHit& killShotHit,
                                               MissionCriteriaUpdate& update, std::vector<MissionCriteria::Entry>& entries)
{
    update.Initialise(this);
    anyHit = killShotHit = {};
    ProcessBuffs();                // The real shot has these, too,
    const BuffRehearsal rehearsal; // but whom it hits must find the buffs as they are now.
    SeedShot();
    const Vector3 direction = Normalize(target - source);
    const auto shell = ShellManager::Instance()->CreateShell(this, HitTestType::KillShotTest, false);
    bool hasHit = false, hasKilled = false;
    shell->TestFire({.position = source, .rotation = Quaternion::LookRotation(direction), .direction = direction, .target = target},
                    [&](const RCHit& hit, bool kill) {
                        if (!std::exchange(hasHit, true) || (hit.drcHit && !anyHit.drcHit))
                            anyHit = hit;
                        if (kill && hit.aiBrain) {
                            killShotHit = hit;
                            hasKilled = true;
                        }
                    });
    const MissionCriteriaUpdate& shot = shell->GetCriteriaUpdate();
    shot.SetMultiKillHitCount(shot.GetMultiKillHitCount());
    for (const MissionCriteriaUpdate::Kill& kill : shot.brainsKilled)
        if (kill.brain && kill.hit && kill.brain->hasHitAction)
            kill.brain->ResolveItemHitCriteria(*kill.hit, entries);
    update.AddFromCriteriaUpdate(shot, true);
    return hasKilled;
}
