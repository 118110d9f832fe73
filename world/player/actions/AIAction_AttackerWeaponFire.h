// AIAction_AttackerWeaponFire.h: the player fires.
#pragma once

#include "world/player/actions/AIAction_AttackerWeapon.h"
#include "world/weapons/RCHit.h"

struct WeaponStats;

class AIAction_AttackerWeaponFire : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerWeaponFire)

public:
    /// The data of a user event are an AttackerWeaponPreFireEvent, before each shot, and an AttackerWeaponFireEvent after it.
    static constexpr std::string_view eventID_attackerWeaponPreFire = "evt_atkWepPreFire";
    static constexpr std::string_view eventID_attackerWeaponFire = "evt_atkWepFire";

    bool allowMoveFire = true; ///< false if he never fires
    bool alertOnFire = true;   ///< his shots alert the level

    int EvaluateWeight() override;
    ControlTrigger CanTrigger(bool pressed, bool held) override;
    void PostCharacterSetup() override;
    void ActivateAction() override;
    void DeactivateAction() override;
    void BrainAwakeLateUpdate() override;
    void BrainActiveLateUpdate() override;

private:
    struct KillShotTest {
        bool hasKillShot = false;
        bool hasCompletionShot = false;
        RCHit anyHit;
        RCHit killShotHit;
    };

    bool IsBoltMoving(WeaponController& weapon);
    /// Whether the player asks for a shot.
    bool IsRequested(const WeaponController& weapon, bool pressed, bool held) const;
    void PointMuzzleFlash();
    void FireShot(PlayerController& player, WeaponController& weapon);
    static KillShotTest DoKillShotTestFire(WeaponController& weapon, Vector3 source, Vector3 target);
    /// As its carrier's hands move.
    void MoveWeaponParts(WeaponController& weapon) const;
    void SynchroniseWeaponAnims(WeaponController& weapon, int layer, std::int32_t trigger) const;
    void WeaponPreFireCallback(int shots, WeaponController& weapon);
    void WeaponPostFireCallback(int shots, WeaponController& weapon);

    // ---- What he aims at in this frame

    TRANSIENT RCHit aimAnyHit;
    TRANSIENT Vector3 aimSource;
    TRANSIENT Vector3 aimTarget;
    TRANSIENT bool targetTooClose = false; ///< an enemy stands between his eye and the weapon's tip

    // ---- Where the muzzle flash points after a shot

    TRANSIENT Vector3 lastShotTarget;
    TRANSIENT float lastShotTargetTimer = 0; ///< so long, in seconds. Then it follows his aim again
};
