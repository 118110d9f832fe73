/*
 * Converts the points from the object's space to the world and lays the curve through them, at the
 * start and on each Refresh.
 */
#include "levelscript/markers/SplinePath.h"

#include "engine/Transform.h"

void SplinePath::WhenStarted()
{
    Refresh();
}

void SplinePath::Refresh()
{
    if (points.empty())
        return;
    std::vector<Vector3> worldPoints;
    worldPoints.reserve(points.size());
    for (const Vector3 point : points)
        worldPoints.push_back(GetTransform().TransformPoint(point));
    spline.SetControlPoints(std::move(worldPoints));
}

#include "levelscript/markers/SplinePath.described.h"
