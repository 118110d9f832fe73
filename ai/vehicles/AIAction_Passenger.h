// AIAction_Passenger.h: those who ride in a vehicle.
#pragma once

#include "ai/brain/AIAction.h"

class AIAction_PathVehicle;

/// Keeps a figure in its seat until it leaves the vehicle, by rope if it must.
class AIAction_Passenger final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Passenger)

public:
    bool decamp = true;       ///< it rides, or will. Once it has left, it never does again
    bool canShoot = true;     ///< its other actions go on
    bool pathOnDecamp = true; ///< it patrols then

    /// Its seat. The action is that of the vehicle's brain, or null.
    void SetPassengersVehicle(Transform& newSeat, AIAction_PathVehicle* action);
    bool IsPassenger() const { return seat; }
    /// Leaves the vehicle. With reparent it no longer hangs on it.
    void DecampMe(bool reparent);
    /// Down to the floor, as far as its clip says, and then off.
    void BeginAbseil();

    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    std::string ActionStatus() override;

private:
    AIAction_PathVehicle* GetVehicleAction() const;
    void StayOnFloor(bool stay);
    void Abseil();

    TRANSIENT Ref<Transform> seat;
    TRANSIENT Ref<AIBrain> vehicle; ///< null if it isn't driven by actions
    TRANSIENT bool abseiling = false;
    TRANSIENT float abseilBlend = 0; ///< from 0 to 1 on the floor
};
