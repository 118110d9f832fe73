#include "levelscript/markers/SplineFollower.h"

#include "engine/SceneObject.h"

// NOLINTNEXTLINE(performance-unnecessary-value-param)
void SplineFollower::InitialisePath(std::shared_ptr<WayPointPath> /*path*/, bool /*isLooping*/) {}

void SplineFollower::InitialiseSplineFollower(float /*newSpeed*/, float /*driftAngle*/, float /*startSpeed*/) {}

std::vector<int> SplineFollower::DoSplineFollowerUpdate(float /*timeStep*/)
{
    return {};
}

void SplineFollower::JumpToWaypointIndex(int /*index*/) {}

float SplineFollower::DistanceToWaypoint(int /*index*/)
{
    return 0;
}

#include "levelscript/markers/SplineFollower.described.h"
