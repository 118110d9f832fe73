/*
 * Finds the foot of the perpendicular from a point to a ray's line, measures the distance to it,
 * and reads a transform's pose.
 */
#include "core/Geometry.h"

#include "engine/Transform.h"

Vector3 ClosestPointOnRay(const Ray& ray, Vector3 point)
{
    return ray.origin + Project(point - ray.origin, ray.direction);
}

float DistanceToRay(const Ray& ray, Vector3 point)
{
    return Distance(point, ClosestPointOnRay(ray, point));
}

TransPosRot TransPosRot::Of(const Transform& transform)
{
    return {transform.GetPosition(), transform.GetRotation()};
}

#include "core/Geometry.described.h"
