// AIAction_AimAndFire.h: shoots in bursts, whatever else the figure does.
#pragma once

#include "ai/combat/AIAction_Attack.h"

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
    bool doAimingAdjust = true;        ///< its upper body follows the target
    bool aimBeforeAlert = false;       ///< doesn't wait until it is alert
    float overrideAimWeight = -1;      ///< if not below 0, in place of what its clips say; from 0 to 1
    bool instantReload = false;        ///< without a clip
    bool handleReload = true;          ///< with one
    bool reloadInterrupt = false;      ///< walking on completes a reload at once
    bool moveCoverOnReload = false;    ///< goes to other cover then
    bool enemyPreFireRaycheck = false; ///< sees whether its first burst can hit
    bool fireFromAnim = false;         ///< its clips tell when it fires
    int retargetShotMin = -1;          ///< after so many shots it chooses anew; never if below 0
    int retargetShotMax = -1;
    bool moveCoverOnRetarget = false;

    /// In each frame of the clip in which it notices the player.
    void DoAwakeAiming();
};
