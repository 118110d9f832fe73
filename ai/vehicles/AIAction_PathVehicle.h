// AIAction_PathVehicle.h: drives a car, a helicopter or a tank along a path of the level.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class AIAction_PathVehiclePause;
class AIAction_Tank;
class SMk_Waypoint;
class SceneObject;
class SplineFollower;
class WayPointPath;

/// It steps the SplineFollower on its figure, or below it, and tells each waypoint's script "ARRIVE@" when it gets there. A waypoint with a
/// radius is approached at value1, and one with a radius2 is left with value2: parts of the follower's vehicleSpeed.
class AIAction_PathVehicle final : public AIAction
{
    REFLECTED_OBJECT(AIAction_PathVehicle)

public:
    enum class AudioState : std::int32_t { Unset, Start, Paused, Continue };

    std::string pathName;
    // In metres a second.
    float startSpeed = -1; ///< below 0: it starts at its speed
    float speed = 5;
    float driftAngle = 45;  ///< in degrees
    float drift = 1;        ///< only kept
    float heightOffset = 0; ///< above the curve, in metres
    float heightAdjust = 0; ///< added to that
    bool autorespawn = false;
    bool player = false; ///< carries the player
    bool hidePassengersOnDeath = false;
    std::vector<std::string> showItems; ///< objects with these in their names are shown
    std::string audioStart;             ///< each of these sounds takes the place of the one before, unless it is empty
    std::string audioPause;
    std::string audioContinue;
    std::string floorMarkerName = "abseilFloorMarker";
    float cutsceneDriveDistance = -1; ///< above 0: it drives so far while the next film plays
    void DriveWithNextFilm(float distance);

    // ---- Who rides in it

    /// Dies with it, unless that one's actions forbid it.
    void AddPassenger(AIBrain& passenger);
    void AddDriver(AIBrain& newDriver);
    /// He is no longer one. With reparent he no longer hangs on it, either.
    void DecampPassenger(AIBrain& passenger, bool reparent);
    /// Also true once those who are left have gone from the level.
    bool PassengersDecamped() const;
    /// Null once he is dead.
    AIBrain* GetDriver() const { return driver; }
    const std::vector<Ref<AIBrain>>& GetPassengers() const { return passengers; }
    /// Below the last place where passengers were to leave it by rope, in the world. Nothing if it hasn't been measured.
    std::optional<float> GetAbseilFloorHeight() const { return floorHeight; }
    /// What killed it also kills all who ride in it.
    void DeathByPilotKilled(HitInfo& hit);

    // ---- Where it drives

    /// From its start, or from where it is now.
    void SwapPath(std::shared_ptr<WayPointPath> newPath, bool forceToStartOfPath);
    /// Nobody drives it any more: it stops after so many metres, whatever its waypoints say. If it stands, it stays.
    void RollOut(float distance);
    /// To the script of a waypoint.
    void SendPathNodeMessage(int index, std::string_view message) const;
    /// A tank turns on the spot there.
    bool IsCurrentPathNodeTankTurn() const;
    /// Null if it has none.
    SplineFollower* GetFollower() const { return splineFollower; }

    void LateInit() override;
    void PostCharacterSetup() override;
    void OnRemove() override;
    int EvaluateWeight() override;
    void ActivateAction() override { isDriving = true; }
    void DeactivateAction() override { isDriving = false; }
    void BrainUpdate() override;
    void BrainAwakeUpdate() override;
    void BrainActiveUpdate() override;
    bool CanActionProcessHit(HitInfo& hit) override;
    bool ActionProcessHit(HitInfo& hit) override;
    std::string ActionStatus() override;

private:
    void SetupPath(std::shared_ptr<WayPointPath> newPath);
    /// Null if the path has no such waypoint.
    SMk_Waypoint* GetWaypoint(int index) const;
    /// Whether it goes on in this frame.
    bool Drive(float seconds);
    void DriveWithFilm();
    /// Those that it has passed. False once one of them has stopped it, or sent it elsewhere.
    bool VisitWaypoints(const std::vector<int>& passed);
    void HandleArriveAtNode();
    void HandleWaypoint(const SMk_Waypoint& waypoint);
    bool IsStoppedByWaypoint() const;
    void UpdateSpeed();
    /// Brings the marker on its rope to the floor, the more the nearer it is.
    void AdjustHeight(float seconds);
    void MeasureFloor(Vector3 from);

    void SetAudioState(AudioState state);
    void KillRiders(HitInfo& hit);
    /// What KillRiders would do, for a shot that is only a test.
    void TestRiders(HitInfo& hit);
    bool IsSeated(const AIBrain* rider) const;

    TRANSIENT Ref<SplineFollower> splineFollower;
    TRANSIENT AIAction_PathVehiclePause* pause = nullptr; ///< these two may be null
    TRANSIENT AIAction_Tank* tank = nullptr;
    TRANSIENT std::shared_ptr<WayPointPath> path;
    TRANSIENT std::vector<Ref<AIBrain>> passengers;
    TRANSIENT Ref<AIBrain> driver;
    TRANSIENT std::vector<Ref<SceneObject>> shownItems; ///< are hidden again when it ends

    TRANSIENT int pathNodeIndex = -1; ///< the last waypoint that it has passed
    TRANSIENT int nextNodeIndex = 0;  ///< behind the last one if there is none
    TRANSIENT int pathCount = 0;      ///< how many paths it has had
    TRANSIENT bool isFirstStep = true;
    TRANSIENT int filmsBefore = 0; ///< that had ended when it was told to drive with the next one
    TRANSIENT bool isDriving = false;
    TRANSIENT bool isRollingOut = false;
    TRANSIENT bool hasLostDriver = false;
    TRANSIENT bool hasLeft = false;                 ///< the level, at a waypoint
    TRANSIENT bool setAccelerationToNode = false;   ///< its speed is still to change before the next waypoint,
    TRANSIENT bool setAccelerationFromNode = false; ///< or behind the last one

    TRANSIENT Ref<Transform> floorMarker;
    TRANSIENT std::optional<float> floorHeight; ///< in the world
    TRANSIENT bool calculatedFloorHeight = false;

    TRANSIENT bool isStatic = false; ///< makes no sound
    TRANSIENT AudioState audioState = AudioState::Unset;
    TRANSIENT std::string audioPlaying;
};
