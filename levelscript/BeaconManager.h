// BeaconManager.h: alerts all brains of a level.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"

class BeaconManager final : public MonoSingletonAuto<BeaconManager>, public IGameSession
{
    REFLECTED_OBJECT(BeaconManager)

public:
    /// The player has fired. They are alerted after that many seconds, unless they are already.
    void CreateBeacon_ShotFired(float delay);
    /// The mission's time to remain unnoticed is over.
    void CreateBeacon_AlertTimer();
    /// Tells it to all.
    void CreateBeacon_Message(std::string_view message);

    /// The level's script decides whether they count as alerted. If not, the mission's time to remain unnoticed no longer ends.
    void SetGlobalAlertStatus(bool alert);
    bool AllBrainsAlerted();

    /// The mission may raise the alarm at its start, after this has forgotten the last one.
    int SortWeight(std::string_view key) const override { return key == "IGameSession" ? 1 : 0; }
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;

private:
    void SendToLevel(std::string_view message);
    Task<> AlertBrains(float delay);

    bool allBrainsAlerted = false;
    bool playerShotMade = false; ///< the level's script knows of it
};
