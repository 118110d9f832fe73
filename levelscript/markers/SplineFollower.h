// SplineFollower.h: moves vehicles and flying figures along the curve of a path.
#pragma once

#include <memory>
#include <vector>

#include "engine/Component.h"

class WayPointPath;

/// Who drives it calls DoSplineFollowerUpdate in each frame. Speeds are in metres a second.
class SplineFollower final : public Component
{
    REFLECTED_OBJECT(SplineFollower)

public:
    void InitialisePath(std::shared_ptr<WayPointPath> path, bool isLooping);
    /// It begins with startSpeed, or with newSpeed if that is below 0. In curves it drifts by up to that angle, in degrees.
    void InitialiseSplineFollower(float newSpeed, float driftAngle, float startSpeed);
    /// In seconds, the frame's own time if it's below 0. Returns the waypoints that were passed, in their order.
    std::vector<int> DoSplineFollowerUpdate(float timeStep);
    void JumpToWaypointIndex(int index);
    /// Along the curve, in metres: below 0 once it's passed. -1 if there is none.
    float DistanceToWaypoint(int index);

    float vehicleSpeed = 3;       ///< its top speed
    float heightOffset = 0;       ///< above the curve
    bool maintainXZSpeed = false; ///< slopes don't change the speed over ground
    Ref<SceneObject> driftObject; ///< what drifts, such as the body of a car; may be null
    bool splineFollowerActive = true;

    TRANSIENT float targetSpeed = 0;
    TRANSIENT float acceleration = 0; ///< towards that speed, in metres a second squared
};
