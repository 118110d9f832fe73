#include "core/Geometry.h"

Vector3 ClosestPointOnRay(const Ray& ray, Vector3 point)
{
    return ray.origin + Project(point - ray.origin, ray.direction);
}

float DistanceToRay(const Ray& ray, Vector3 point)
{
    return Distance(point, ClosestPointOnRay(ray, point));
}

#include "Geometry.described.h"
