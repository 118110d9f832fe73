#include "levelscript/markers/WayPointPath.h"

#include "levelscript/markers/SMk_Interact.h"

bool SMk_Waypoint::IsFlagSet(int /*flags*/) const
{
    return false;
}

bool SMk_Waypoint::BlendToPosition() const
{
    return false;
}

bool SMk_Waypoint::BlendToFacing(bool /*isAlert*/) const
{
    return false;
}

bool SMk_Waypoint::StopAtNode() const
{
    return false;
}

float SMk_Waypoint::GetRadius() const
{
    return 0;
}

void SMk_Waypoint::UpdateTargetFacing(Vector3 /*target*/) {}

int WayPointPath::GetWaypointIndex(const MarkUp& /*waypoint*/) const
{
    return 0;
}

int WayPointPath::SetInitialPathNodeIndex()
{
    return 0;
}

int WayPointPath::GetNextPathNodeIndex(int /*nodeIndex*/)
{
    return 0;
}

bool WayPointPath::AtPathEnd() const
{
    return false;
}

void WayPointPath::SetWebPathRandomDelays(float /*minimum*/, float /*maximum*/) {}

void WayPointPath::SetRandomWeb(int /*minIndex*/, int /*maxIndex*/) {}

void WayPointPath::SetupSplinePath(bool /*isLooping*/) {}

#include "levelscript/markers/WayPointPath.described.h"
