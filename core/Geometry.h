// Geometry.h: points and rays, rectangles and boxes, and poses.
#pragma once

#include <span>

#include "engine/Math.h"

class Transform;

/// On the endless line through the ray, also behind its origin.
Vector3 ClosestPointOnRay(const Ray& ray, Vector3 point);
float DistanceToRay(const Ray& ray, Vector3 point);

/// Moves the edges inwards on both sides, or outwards by negative amounts.
constexpr Rect ShrinkRect(const Rect& rect, float x, float y)
{
    return {rect.x + x, rect.y + y, rect.width - 2 * x, rect.height - 2 * y};
}
constexpr Rect ShrinkRect(const Rect& rect, float xy)
{
    return ShrinkRect(rect, xy, xy);
}
constexpr Rect OffsetRect(const Rect& rect, float x, float y)
{
    return {rect.x + x, rect.y + y, rect.width, rect.height};
}
/// Scales about the centre.
constexpr Rect InflateRect(const Rect& rect, float scaleX, float scaleY)
{
    return ShrinkRect(rect, rect.width * (1 - scaleX) / 2, rect.height * (1 - scaleY) / 2);
}
constexpr Rect InflateRect(const Rect& rect, float scale)
{
    return InflateRect(rect, scale, scale);
}
/// Whether the other box lies in the first. The faces belong to it.
inline bool ContainsBounds(const Bounds& bounds, const Bounds& target)
{
    return bounds.Contains(target.GetMinimum()) && bounds.Contains(target.GetMaximum());
}
/// The same points in the same order, give or take what computing costs.
inline bool ArraysEqual(std::span<const Vector2> a, std::span<const Vector2> b)
{
    return std::ranges::equal(a, b, [](Vector2 left, Vector2 right) { return IsNear(left, right); });
}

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
