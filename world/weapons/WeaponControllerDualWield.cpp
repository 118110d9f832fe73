#include "world/weapons/WeaponControllerDualWield.h"

#include "flow/sessions/MissionCriteria.h"

void WeaponControllerDualWield::SetAltWeapon(WeaponController* weapon, bool forceAltFire)
{
    altWeapon = weapon;
    if (weapon && forceAltFire)
        weapon->masterWeapon = this;
}

bool WeaponControllerDualWield::FireNow(const WeaponStats& stats, Transform* targetTransform, HitTestType test)
{
    WeaponController* alt = GetAltInTurn();
    const bool goesOn = alt ? FireNowByOther(*alt, stats, targetTransform, test) : WeaponController::FireNow(stats, targetTransform, test);
    altFire = !altFire;
    if (altWeapon && (altFire ? altWeapon->currentClipAmmo : currentClipAmmo) == 0 && ACLoadInfo().clip > 0)
        altFire = !altFire; // Only one of them still has shots.
    return goesOn;
}

void WeaponControllerDualWield::Reload(int forceClipAmount)
{
    WeaponController::Reload(forceClipAmount);
    if (altWeapon)
        altWeapon->Reload(forceClipAmount);
    altFire = false;
}

void WeaponControllerDualWield::SetTimeScalar(float scalar)
{
    WeaponController::SetTimeScalar(scalar);
    if (altWeapon)
        altWeapon->SetTimeScalar(scalar);
}

void WeaponControllerDualWield::StopFiring(bool useAlt)
{
    WeaponController* alt = useAlt && !FiresByItself() ? GetAltInTurn() : nullptr;
    alt ? alt->StopFiring(true) : WeaponController::StopFiring(useAlt);
}

void WeaponControllerDualWield::Initialise()
{
    WeaponController::Initialise();
    altFire = false;
}

WeaponController::AmmoInfo WeaponControllerDualWield::ACLoadInfo() const
{
    const AmmoInfo own = WeaponController::ACLoadInfo();
    const AmmoInfo other = altWeapon ? altWeapon->ACLoadInfo() : AmmoInfo();
    return {own.clip + other.clip, own.capacity + other.capacity};
}

// ---- What only the one does whose turn it is

bool WeaponControllerDualWield::CanFireNow() const
{
    const WeaponController* alt = GetAltInTurn();
    return alt ? alt->CanFireNow() : WeaponController::CanFireNow();
}

bool WeaponControllerDualWield::CanFireAfterTimestep() const
{
    const WeaponController* alt = GetAltInTurn();
    return alt ? alt->CanFireAfterTimestep() : WeaponController::CanFireAfterTimestep();
}

bool WeaponControllerDualWield::IsBulletInChamber() const
{
    const WeaponController* alt = GetAltInTurn();
    return alt ? alt->IsBulletInChamber() : WeaponController::IsBulletInChamber();
}

void WeaponControllerDualWield::SetTargetPosition(Vector3 target)
{
    WeaponController* alt = GetAltInTurn();
    alt ? alt->SetTargetPosition(target) : WeaponController::SetTargetPosition(target);
}

void WeaponControllerDualWield::SetSourcePosition(bool overrideSource, Vector3 source)
{
    WeaponController* alt = GetAltInTurn();
    alt ? alt->SetSourcePosition(overrideSource, source) : WeaponController::SetSourcePosition(overrideSource, source);
}

int WeaponControllerDualWield::GetProjectileFlags() const
{
    const WeaponController* alt = GetAltInTurn();
    return alt ? alt->GetProjectileFlags() : WeaponController::GetProjectileFlags();
}

Transform* WeaponControllerDualWield::GetBulletLaunchTransform() const
{
    const WeaponController* alt = GetAltInTurn();
    return alt ? alt->GetBulletLaunchTransform() : WeaponController::GetBulletLaunchTransform();
}

void WeaponControllerDualWield::SetProjectileFlags(int flags)
{
    WeaponController* alt = GetAltInTurn();
    alt ? alt->SetProjectileFlags(flags) : WeaponController::SetProjectileFlags(flags);
}

void WeaponControllerDualWield::SetObjectiveInfo(bool killShot, bool objectiveCompletionShot, bool showCamera, const RCHit& killShotHit)
{
    WeaponController* alt = GetAltInTurn();
    alt ? alt->SetObjectiveInfo(killShot, objectiveCompletionShot, showCamera, killShotHit)
        : WeaponController::SetObjectiveInfo(killShot, objectiveCompletionShot, showCamera, killShotHit);
}

void WeaponControllerDualWield::StartFiring()
{
    WeaponController* alt = GetAltInTurn();
    alt ? alt->StartFiring() : WeaponController::StartFiring();
}

void WeaponControllerDualWield::SetManualFiring(bool manual)
{
    WeaponController* alt = GetAltInTurn();
    alt ? alt->SetManualFiring(manual) : WeaponController::SetManualFiring(manual);
}

bool WeaponControllerDualWield::TestFire(Vector3 source, Vector3 direction, RCHit& anyHit)
{
    WeaponController* alt = GetAltInTurn();
    return alt ? alt->TestFire(source, direction, anyHit) : WeaponController::TestFire(source, direction, anyHit);
}

bool WeaponControllerDualWield::TestFireMissionCriteria(Vector3 source, Vector3 target, RCHit& anyHit, RCHit& killShotHit,
                                                        MissionCriteriaUpdate& update, std::vector<MissionCriteria::Entry>& entries)
{
    WeaponController* alt = GetAltInTurn();
    return alt ? alt->TestFireMissionCriteria(source, target, anyHit, killShotHit, update, entries)
               : WeaponController::TestFireMissionCriteria(source, target, anyHit, killShotHit, update, entries);
}

#include "world/weapons/WeaponControllerDualWield.described.h"
