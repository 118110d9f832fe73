// AIAction_DroneCharge.h: a drone that flies into its target.
#pragma once

#include "ai/bosses/AIAction_SuicideBomber.h"

class AIAction_AimAndFire;
class AIAction_Destructible;

/// Until it charges, other actions fly the drone, and no hit sets off its bomb. Its timeline has the ranges "ChargeAnnounce", "Dead" and
/// "Dead_Boom".
class AIAction_DroneCharge final : public AIAction_SuicideBomber
{
    REFLECTED_OBJECT(AIAction_DroneCharge)

public:
    bool chargeActive = false;
    float chargeSpeed = 20;       ///< at most, in metres per second
    float chargeAcceleration = 5; ///< in metres per second, sixty times a second
    float chargeBuild = 1.5f;     ///< from the announcement to its start, in seconds
    float explodeProximity = 2;   ///< in metres
    int chargeSwitchMin = -1;     ///< it passes so many waypoints before it may charge
    int chargeSwitchMax = -1;     ///< or up to one less than that
    float chargeChance = 0;       ///< at each that follows, from 0 to 1
    std::string sfxChargeLoop = "Veh/AlienDrone_ChargeLoop";
    std::string sfxExplosion = "Explosion/AlienDrone";
    bool energyAlways = false; ///< only kept, like the next one
    bool groundClamped = false;

    void BeginCharge();
    /// At a waypoint. Its chance, if it isn't below 0, replaces the drone's own.
    void ArriveAt(float newChance);

    void LateInit() override;
    void OnDeath() override;
    int EvaluateWeight() override;
    void BrainActiveUpdate() override;
    void ReceiveBeaconMessage(std::string_view message) override;
    void DoSplashDamage(HitInfo& hit, bool forceHit) override;
    std::string ActionName() override { return "AIAction_DroneCharge"; }
    std::string ActionStatus() override;

protected:
    void DoSuicideExplodeEffect() override;
    bool IsArmed() const override { return chargeActive && AIAction_SuicideBomber::IsArmed(); }

private:
    AIAction_AimAndFire* actionAimAndFire = nullptr; ///< has the target; null if it never charges
    AIAction_Destructible* actionDestructible = nullptr;
    int chargeSwitchCount = -1; ///< waypoints that are left
    float chargeBuildTimer = 0;
    Vector3 chargeVelocity;
    bool chargeSFXPlaying = false;
};
