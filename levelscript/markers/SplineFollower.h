// SplineFollower.h: moves vehicles and flying figures along the curve of a path.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "timeline/Curve.h"

class SplinePath;
class WayPointPath;

/// Who drives it calls DoSplineFollowerUpdate in each frame. Speeds are in metres a second, distances in metres along the curve.
class SplineFollower final : public Component
{
    REFLECTED_OBJECT(SplineFollower)

public:
    /// Where the same vehicle is in the other player's game.
    struct replicaData {
        int seqID = 0; ///< later ones are higher
        int id = 0;
        float lookAheadDist = 0;
        float distanceTravelled = 0;
    };

    // ---- Its path. The next step tells the waypoint where it begins, too.

    /// From its start. Nothing if the path has no marker, and none to ride on if that has no curve.
    void InitialisePath(std::shared_ptr<WayPointPath> path, bool isLooping);
    /// From that part of its length, from 0 to 1. Without a waypoint path, all its points count as waypoints.
    void SetSplinePath(SplinePath& path, bool isLooping, float normalisedProgress);
    /// A curve of its own through these points, which are in the space of the path's object. From its start.
    void ReInitialisePathPoints(std::vector<Vector3> splinePoints);
    SplinePath* GetSplinePath() const { return splinePath; }

    // ---- Moving

    /// It begins with startSpeed, or with newSpeed if that is below 0.
    void InitialiseSplineFollower(float newSpeed, float driftAngle, float startSpeed);
    /// In seconds, the frame's own time if it's below 0. Returns the waypoints that were passed, in their order and each once.
    std::vector<int> DoSplineFollowerUpdate(float timeStep);
    /// The first step of a ride.
    std::vector<int> DoSplineFollowerInitialUpdate() { return DoSplineFollowerUpdate(0.1f); }
    /// Back or ahead to a waypoint. Those behind it will be told again, but not itself.
    void JumpToWaypointIndex(int index);
    /// So far behind the last waypoint.
    void UpdateToWayPointDistance(float currentPlus);
    /// Somebody else moves it, such as a film: the speed follows from that.
    void SetSplinePathDistance(float distance);
    void SetSplinePathDistanceNormalised(float part);
    void Stop();
    /// Speeds up or slows down so that it has that speed after the distance.
    void CalculateAcceleration_Distance(float newTargetSpeed, float distance);
    /// Speeds up or slows down so that it has that part of vehicleSpeed after the distance.
    void CalculateAcceleration_Distance_SpeedNorm(float targetSpeedNormalised, float distance);

    // ---- Where it is

    float DistanceTravelled() const { return distanceTravelled; }
    /// Below 0 once it's passed. -1 if there is none.
    float DistanceToWaypoint(int index) const;
    /// The last one that it has passed.
    int AtWaypoint() const { return std::max(atWaypoint, 0); }
    bool NearTargetSpeed() const { return std::abs(speed - targetSpeed) < 0.05f; }
    /// As a part of vehicleSpeed, from 0 to 1.
    float NormalisedSpeed() const { return vehicleSpeed == 0 ? 0 : std::clamp(speed / vehicleSpeed, 0.f, 1.f); }

    struct NearestPoint {
        Vector3 position;
        float progress = 0; ///< as a part of the whole length
        float squaredDistance = 0;
    };
    /// Nothing without a path.
    std::optional<NearestPoint> GetNearestPointOnSpline(Vector3 place) const;

    /// In degrees.
    void SetPitchAndTilt(float pitch, float tilt);

    // ---- Matches: one game sends where it is in each step, the other one follows

    void RegisterPreUpdateEvent(Callback<void(int id, float lookAheadDist, float distance, float)> event);
    /// It is told the number of the last state that was used, and returns a later one if there is any.
    void RegisterPostUpdateEvent(Callback<std::optional<replicaData>(int processedSeq)> event);

    float vehicleSpeed = 3;        ///< its top speed
    float heightOffset = 0;        ///< above the curve
    bool maintainXZSpeed = false;  ///< slopes don't change the speed over ground
    Ref<SceneObject> driftObject;  ///< what drifts, such as the body of a car; may be null
    float maxDriftAt = 1;          ///< so many degrees in 1/60 s make it drift fully
    float driftDegrees = 45;       ///< only kept so far
    float lookAheadTime = 1;       ///< in seconds
    bool doPathRotation = false;   ///< the path also turns what drifts
    bool applypathRotation = true; ///< if not, that is only worked out
    bool splineFollowerActive = true;

    TRANSIENT float speed = 0;
    TRANSIENT float targetSpeed = 0;
    TRANSIENT float acceleration = 0;      ///< towards that speed, in metres a second squared
    TRANSIENT Ref<Transform> ObjTransform; ///< what moves, if it isn't this object

    // As of the last step.
    TRANSIENT Vector3 LookAheadPosition; ///< where it will be after lookAheadTime
    TRANSIENT Vector3 vDirAhead;         ///< the curve's direction there, of any length
    TRANSIENT float normalisedDrift = 0; ///< from -1 to 1, to the right

private:
    Transform& GetMoved() const;
    const Curve& GetCurve() const;
    bool IsOnPath() const;
    float LimitDistance(float distance) const;
    Curve::Place FindPlace(float distance) const;
    /// In metres, of which it may go through several rounds.
    void Advance(float distance);
    void SetDistance(float distance);
    /// The last one that it has reached there.
    int FindWaypoint(float distance) const;
    std::vector<int> TakePassedWaypoints();
    /// So that it goes as far over ground.
    float LengthenOnSlope(float distance) const;
    void Place(float lookAheadDist);
    void Turn(Vector3 direction);
    /// Between those of the waypoints around it.
    Quaternion GetPathRotation() const;

    Ref<SplinePath> splinePath;
    std::shared_ptr<WayPointPath> sourceWayPointPath;
    std::vector<float> waypointTimes; ///< the distance of each waypoint
    float distanceTravelled = 0;      ///< within the curve's length
    int atWaypoint = -1;              ///< the last one that was told
    float sinceWaypoint = 0;          ///< the distance from there
    float previousYaw = 0;            ///< in degrees
    int processedSeq = -1;
    Callback<void(int, float, float, float)> preUpdateDelegate;
    Callback<std::optional<replicaData>(int)> postUpdateDelegate;
};
