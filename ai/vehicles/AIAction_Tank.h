// AIAction_Tank.h: a tank, which dies piece by piece: its driver, its gunner, its eye.
#pragma once

#include "ai/vehicles/AIAction_Turret.h"

class AIAction_PathVehicle;
class AIAction_PathVehiclePause;
class TankMove;

/// An AIAction_PathVehicle drives it, and a TankMove turns it on the spot. Its shot kills whom a script has named, and nobody else. The
/// script hears "PREPPINGFIRE", "FIRECOMPLETE", "TANKDISABLED" and "CANNONDISABLED". The figure needs "hit" before "tank" in its text.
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
    /// The delay changes nothing.
    void SetGunnerProperties(bool autoActivate, float appearDelay);
    /// Of the parts that may be hidden, only these show.
    void SetActiveComponents(const std::vector<std::string>& names);
    /// The vehicle has come to a waypoint, on which its follower stands if the tank is to turn there.
    void HandleArriveAtNode(bool isTankTurnNode);
    void EyeDestroyed(HitInfo& hit);

    void InitialiseAction() override;
    void PostWeaponAdd() override;
    void OnPoolObjectDestroy() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    bool ActionProcessHit(HitInfo& hit) override;
    std::string ActionName() override { return "AIAction_Tank"; }

protected:
    void SetPreppingFireMessage() override;
    void Fire() override;

private:
    /// Who must die before the tank does.
    struct Crewman {
        Ref<AIBrain> brain; ///< null before he has come, and once his body is gone
        bool isDead = false;

        bool Exists() const { return brain || isDead; }
        /// True once.
        bool HasJustDied();
    };

    void CountDownToComplete();
    void CheckDriver();
    void CheckGunner();
    void LetGunnerOut(std::int32_t trigger, bool atOnce);
    /// Once all of its parts are gone, it goes, too.
    void CheckParts();
    void Destroy();
    /// What follows from it, once.
    void ProcessDeath();

    TRANSIENT Ref<TankMove> tankMove; ///< these three may be null
    TRANSIENT AIAction_PathVehicle* pathVehicle = nullptr;
    TRANSIENT AIAction_PathVehiclePause* pathVehiclePause = nullptr;
    TRANSIENT float fireCompleteTimer = -1; ///< in seconds. Below 0 nobody waits for it
    TRANSIENT Crewman driver;
    TRANSIENT Crewman gunner;
    TRANSIENT bool gunnerActive = false; ///< he has come out
    TRANSIENT bool eyeAlive = true;
    TRANSIENT std::shared_ptr<HitInfo> vehicleDeathHitInfo; ///< the last hit, or null
    TRANSIENT bool processedDeath = false;
};
