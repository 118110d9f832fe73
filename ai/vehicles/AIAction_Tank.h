// AIAction_Tank.h: a tank, which dies piece by piece: its driver, its gunner, its eye.
#pragma once

#include "ai/vehicles/AIAction_Turret.h"

class AIAction_Tank final : public AIAction_Turret
{
    REFLECTED_OBJECT(AIAction_Tank)

public:
    bool autoActivateOnTurretDisable = true; ///< the gunner comes out when the eye is destroyed
    bool startGunnerActive = false;          ///< he is out from the start
    bool eyeActive = true;                   ///< the eye must be destroyed, too
    float splashDamageRadius = 0;            ///< of its death, in metres

    /// The gunner comes out.
    void ActivateGunner();
    void SetGunnerProperties(bool autoActivate, float appearDelay);
    /// Of the parts that may be hidden, only these show.
    void SetActiveComponents(const std::vector<std::string>& names);
    /// The vehicle has come to a waypoint.
    void HandleArriveAtNode(bool isTankTurnNode);
    void EyeDestroyed(HitInfo& hit);
};
