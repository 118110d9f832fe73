// BeaconManager.h: alerts all brains of a level.
#pragma once

#include "core/Singletons.h"

class AIBrain;

class BeaconManager final : public MonoSingletonAuto<BeaconManager>
{
    REFLECTED_OBJECT(BeaconManager)

public:
    void RegisterAIBrain(AIBrain& brain);
    void DeRegisterAIBrain(AIBrain& brain);

    /// The player has fired. They are alerted after that many seconds.
    void CreateBeacon_ShotFired(float delay);
    /// The mission's time to remain unnoticed is over.
    void CreateBeacon_AlertTimer();
    /// Tells it to all.
    void CreateBeacon_Message(std::string_view message);

    /// The level's script decides whether they count as alerted. If not, the mission's time to remain unnoticed no longer ends.
    void SetGlobalAlertStatus(bool alert);
    bool AllBrainsAlerted();
};
