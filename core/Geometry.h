// Geometry.h: points and rays, and poses.
#pragma once

#include "engine/Math.h"

class Transform;

/// On the endless line through the ray, also behind its origin.
Vector3 ClosestPointOnRay(const Ray& ray, Vector3 point);
float DistanceToRay(const Ray& ray, Vector3 point);

/// A position and a rotation. A new one is all zeros, which stands for no pose.
struct TransPosRot {
    REFLECTED(TransPosRot)

    Vector3 pos;
    Quaternion rot{0, 0, 0, 0};

    /// Where the transform is in the world.
    static TransPosRot Of(const Transform& transform);
    bool operator==(const TransPosRot&) const = default;
};
/// To bring a point from the world into the pose, first add the position of its inverse, then turn by the rotation.
constexpr TransPosRot Inverse(const TransPosRot& pose)
{
    return {-pose.pos, Inverse(pose.rot)};
}
