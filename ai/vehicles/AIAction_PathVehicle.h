// AIAction_PathVehicle.h: drives a car, a helicopter or a tank along a path of the level.
#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "ai/brain/AIAction.h"

class AIAction_PathVehiclePause;
class AIAction_Tank;
class SMk_Waypoint;
class SplineFollower;
class WayPointPath;
class WheelControl;

/// It steps the SplineFollower below its figure. Speeds are in metres a second.
class AIAction_PathVehicle final : public AIAction
{
    REFLECTED_OBJECT(AIAction_PathVehicle)

public:
    enum class AudioState : std::int32_t { Unset, Start, Paused, Continue };

    std::string pathName;
    float startSpeed = -1; ///< below 0: it starts at its speed
    float speed = 5;
    float driftAngle = 45; ///< in degrees
    float drift = 1;
    float heightOffset = 0; ///< above the curve
    float heightAdjust = 0; ///< added to that
    bool autorespawn = false;
    bool player = false; ///< carries the player
    bool hidePassengersOnDeath = false;
    std::vector<std::string> showItems; ///< objects with these in their names are shown
    std::string audioStart;
    std::string audioPause;
    std::string audioContinue;
    std::string floorMarkerName = "abseilFloorMarker";
    float cutsceneDriveDistance = -1; ///< above 0: it drives so far while the film plays

    // ---- Who rides in it

    /// Dies with it, unless that one's actions forbid it.
    void AddPassenger(AIBrain& passenger);
    void AddDriver(AIBrain& newDriver) { driver = &newDriver; }
    /// He is no longer one. With reparent he no longer hangs on it, either.
    void DecampPassenger(AIBrain& passenger, bool reparent);
    bool PassengersDecamped() const { return passengers.empty(); }
    AIBrain* GetDriver() const { return driver; }
    const std::vector<Ref<AIBrain>>& GetPassengers() const { return passengers; }
    /// Below the last place where passengers were to leave it by rope, in the world. Nothing if it hasn't been measured.
    std::optional<float> GetAbseilFloorHeight() const;
    /// What killed it also kills all who ride in it.
    void DeathByPilotKilled(HitInfo& hit);

    // ---- Where it drives

    /// From its start, or from where it is now.
    void SwapPath(std::shared_ptr<WayPointPath> newPath, bool forceToStartOfPath);
    /// To the script of a waypoint.
    void SendPathNodeMessage(int index, std::string_view message) const;
    /// A tank turns on the spot there.
    bool IsCurrentPathNodeTankTurn() const;
};
