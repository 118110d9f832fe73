// What a weapon would hit, found out by shots that leave no trace.
#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "engine/graphics/Lines.h"
#include "flow/sessions/MissionCriteria.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/criteria/MissionObjectives.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileInfo.h"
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
            MissionObjectives::ResolveItemHitCriteria(*kill.brain, *kill.hit, entries);
    update.AddFromCriteriaUpdate(shot, true);
    return hasKilled;
}

// ---- Drawn for developers

namespace
{

constexpr Color yellow{1, 0.92f, 0.016f, 1};

/// A line, and rings around it that lie ever nearer to the source.
void DrawCone(Vector3 source, Vector3 target, float degrees, float distance)
{
    constexpr int rings = 5, segments = 12;
    const Quaternion rotation = Quaternion::LookRotation(target - source);
    Lines::Draw(source, source + rotation * Vector3{0, 0, distance}, yellow);
    const float slope = std::tan(degrees / RadiansToDegrees);
    for (int ring = 0; slope > 0 && ring < rings; ++ring, distance /= 3) {
        const auto getCorner = [&](int corner) {
            const float angle = static_cast<float>(corner) * 2 * std::numbers::pi_v<float> / segments;
            return source + rotation * (Vector3{std::cos(angle) * slope, std::sin(angle) * slope, 1} * distance);
        };
        for (int i = 0; i < segments; ++i) {
            Lines::Draw(getCorner(i), getCorner(i + 1), yellow);
            if (ring == 0)
                Lines::Draw(source, getCorner(i), yellow);
        }
    }
}

} // namespace

void WeaponController::ShowDebugAimCone(Vector3 source, Vector3 target, float coneAngle, float distance)
{
    DrawCone(source, target, coneAngle, distance);
}

void WeaponController::TestFireDebugDisplay(Vector3 source, Vector3 target, float distance, bool showBlastCone, bool showBlastlets)
{
    constexpr float blastLength = 50; // in metres
    const auto projectile = GetProjectileInfo();
    const bool isBlast = projectile && projectile->blastCount > 1;
    DrawCone(source, target, isBlast && showBlastCone ? projectile->blastAngle : 0, distance);
    if (!isBlast || !showBlastlets)
        return;
    const Rand::RandClass draws = Rand::GetRandState(); // The next shot flies as it would have flown.
    const auto shell = ShellManager::Instance()->CreateShell(this, HitTestType::Normal, false);
    for (int i = 0; i < projectile->blastCount; ++i) {
        const Quaternion rotation = shell->ApplyBlastRotation(i, Quaternion::LookRotation(target - source));
        Lines::Draw(source, source + rotation * Vector3{0, 0, blastLength}, yellow);
    }
    shell->DummyRelease();
    Rand::SetRandomState(draws);
}
