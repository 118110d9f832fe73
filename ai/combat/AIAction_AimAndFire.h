// AIAction_AimAndFire.h: shoots in bursts, whatever else the figure does.
#pragma once

#include "ai/combat/AIAction_Attack.h"

class AIAction_PatrolPause;
class AIAction_SeekCover;
class WeaponController;

/// Its figure begins with an empty clip, and so reloads first.
class AIAction_AimAndFire : public AIAction_Attack
{
    REFLECTED_OBJECT(AIAction_AimAndFire)

public:
    int missOverride = -1;             ///< if not below 0: of so many shots, only the last is to hit
    bool allowFiring = true;           ///< or it only aims
    bool targetCharOnly = false;       ///< its shots hurt nobody else
    float forceFaceSpeed = 180;        ///< turns towards its target, in degrees a second
    float aimTime = 0.5f;              ///< before the first burst, in seconds
    bool forceCrouch = false;          ///< stays down
    bool applyAimClamp = true;         ///< aims only as far to the side as its body can turn
    bool doAimingAdjust = true;        ///< its upper body follows the target; otherwise it never fires
    bool aimBeforeAlert = false;       ///< doesn't wait until it is alert
    float overrideAimWeight = -1;      ///< if not below 0, in place of what its clips say; from 0 to 1
    bool instantReload = false;        ///< without a clip
    bool handleReload = true;          ///< with one
    bool reloadInterrupt = false;      ///< walking on completes a reload at once
    bool moveCoverOnReload = false;    ///< goes to other cover then
    bool enemyPreFireRaycheck = false; ///< sees whether its first burst can hit
    bool fireFromAnim = false;         ///< its clips tell when it fires
    int retargetShotMin = -1;          ///< after so many shots it chooses anew; never if below 0
    int retargetShotMax = -1;          ///< or after up to one less than that
    bool moveCoverOnRetarget = false;

    /// In each frame of the clip in which it notices the player.
    void DoAwakeAiming();
    /// If it reloads, it is done.
    void InterruptReload();

    void InitialiseAction() override;
    void LateInit() override;
    void PostWeaponAdd() override;
    void PostCharacterSetup() override;
    void PostAnimSetup() override;
    void OnRemove() override;
    void OnPoolObjectDestroy() override;
    int EvaluateWeight() override;
    void BrainUpdate() override;
    void BrainAwakeUpdate() override;
    std::string ActionName() override { return "AIAction_AimAndFire2"; }
    std::string ActionStatus() override;

protected:
    void Retargetted() override;
    bool TargetInRange(Vector3 point) override;
    void DoAttack() override;
    bool CheckAnimOkForAttack() override;
    /// In each frame in which its weapon points at the target, or would if it could.
    virtual void DoWeaponAttackUpdate();
    /// In place of a burst, with fireFromAnim.
    virtual void AnimFire() {}
    /// While it reloads.
    virtual void DoReload();
    virtual void HandleReloaded();
    /// How far its clips let it aim, from 0 to 1.
    float GetAnimAimWeight() const;
    bool IsReloading() const { return reloading; }
    /// By a clip.
    void BeginReload();
    void StopReloading() { reloading = false; }
    /// In shots, as its card says.
    static int DrawBurstSize(const WeaponController& weapon);

    TRANSIENT AIAction_PatrolPause* actionPatrolPause = nullptr; ///< null if it has none

    TRANSIENT float aimWeight = 0;    ///< in this frame, from 0 to 1
    TRANSIENT bool aimResult = false; ///< in this frame, it has the target in its sights
    TRANSIENT float burstDelay = 0;   ///< until its next burst, in seconds

private:
    void SetMissShots(WeaponController& weapon) const;
    std::string SetMissOverride(std::string_view shots);
    void Fire(WeaponController& weapon);
    void TurnToTarget();
    void DrawRetargetCount();
    void AutoWeaponRetarget(int shotsFired, WeaponController& weapon);
    void StopListening();
    void ForceNewRandomCover();

    Ref<WeaponController> watchedWeapon; ///< tells of its shots. Null if nobody counts them
    float aimTimer = 0;                  ///< until it may fire for the first time, in seconds
    bool reloading = false;
    float reloadTimer = 0; ///< since its clip was to begin, in seconds
    bool hasAimed = false; ///< it has turned to whatever woke it
    bool doInitialRayCheck = true;
    int spreadRCIndex = -1;     ///< see ScenarioManager::rcSpreadIndex
    int retargetShotCount = -1; ///< that are left before it chooses anew
};
