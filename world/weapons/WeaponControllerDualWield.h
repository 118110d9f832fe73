// WeaponControllerDualWield.h: the first weapon of a pair.
#pragma once

#include "world/weapons/WeaponController.h"

/// It and the other one take turns: what concerns the next shot goes to the one that fires it.
class WeaponControllerDualWield final : public WeaponController
{
    REFLECTED_OBJECT(WeaponControllerDualWield)

public:
    /// Null for none. With forceAltFire, the two share the time between shots.
    void SetAltWeapon(WeaponController* weapon, bool forceAltFire);
    void SetAltFire(bool alt) { altFire = alt; }

    WeaponController* GetAltWeapon() const override { return altWeapon; }
    bool GetAltFire() const override { return altFire; }
    bool CanFireNow() const override;
    bool CanFireAfterTimestep() const override;
    bool IsBulletInChamber() const override;
    void Reload(int forceClipAmount) override;
    void SetTargetPosition(Vector3 target) override;
    void SetSourcePosition(bool overrideSource, Vector3 source) override;
    void SetProjectileFlags(int flags) override;
    int GetProjectileFlags() const override;
    Transform* GetBulletLaunchTransform() const override;
    AmmoInfo ACLoadInfo() const override;
    void SetObjectiveInfo(bool killShot, bool objectiveCompletionShot, bool showCamera, const RCHit& killShotHit) override;
    void StartFiring() override;
    void StopFiring(bool useAlt) override;
    /// Then it's the other one's turn, be it that a shot left or not, unless that one is empty.
    bool FireNow(const WeaponStats& stats, Transform* targetTransform, HitTestType test) override;
    void SetManualFiring(bool manual) override;
    bool TestFire(Vector3 source, Vector3 direction, RCHit& anyHit) override;
    bool TestFireMissionCriteria(Vector3 source, Vector3 target, RCHit& anyHit, RCHit& killShotHit, MissionCriteriaUpdate& update,
                                 std::vector<MissionCriteriaEntry>& entries) override;
    void SetTimeScalar(float scalar) override;

protected:
    void Initialise() override;

private:
    /// The other one if it's that one's turn, or null.
    WeaponController* GetAltInTurn() const { return altFire ? altWeapon.Get() : nullptr; }

    Ref<WeaponController> altWeapon;
    bool altFire = false;
};
