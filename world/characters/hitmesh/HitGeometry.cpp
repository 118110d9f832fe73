/*
 * Works out where rays, balls and boxes meet single triangles or each other, without keeping any
 * state. The ray test goes by the side on which the ray passes each edge, and only then by the
 * triangle's plane. The ball test first brings the ball to that plane and then looks for the
 * nearest point of the triangle, which rests on barycentric weights. The overlap tests look for an
 * axis along which the two shapes are apart, and call them overlapping if there is none.
 */
#include "world/characters/hitmesh/HitGeometry.h"

namespace
{

/// Negative if a turns to b clockwise, seen along the direction. Doubles are exact enough for neighbours to leave no gap between them.
double GetTurn(Vector3 a, Vector3 b, Vector3 direction)
{
    const double ax = a.x, ay = a.y, az = a.z;
    // This is Dot(Cross(a, b), direction). A product of two floats is exact in double, so swapping
    // a and b only flips the sign. Two triangles that share an edge thus agree on which side of it
    // a ray passes.
    return (ay * b.z - az * b.y) * direction.x + (az * b.x - ax * b.z) * direction.y + (ax * b.y - ay * b.x) * direction.z;
}

Vector3 Absolute(Vector3 a)
{
    return {std::abs(a.x), std::abs(a.y), std::abs(a.z)};
}

} // namespace

Vector3 GetNormal(const Triangle& triangle)
{
    const auto [a, b, c] = triangle;
    const Vector3 normal = Cross(b - a, c - a); // Also for small triangles, so not by Normalize.
    const float length = Length(normal);
    // For (0, 0, 0), (0, 1, 0), (1, 0, 0) this is (0, 0, -1), so the front faces a ray that flies
    // along +z.
    return length > 0 ? normal / length : Vector3();
}

Vector3 Barycentric(const Triangle& triangle, Vector3 point)
{
    const auto [a, b, c] = triangle;
    const Vector3 v0 = b - a, v1 = c - a, v2 = point - a;
    const float d00 = Dot(v0, v0), d01 = Dot(v0, v1), d11 = Dot(v1, v1), d20 = Dot(v2, v0), d21 = Dot(v2, v1);
    // The square of twice the area, so it is zero if the corners lie on one line. All the weight
    // then goes to the first corner.
    const float denominator = d00 * d11 - d01 * d01;
    if (denominator == 0)
        return {1, 0, 0};
    const float y = (d11 * d20 - d01 * d21) / denominator, z = (d00 * d21 - d01 * d20) / denominator;
    // The weights add up to 1, and a negative one means that the point is beyond the edge opposite
    // that corner. Height above the plane has no effect: for (0, 0, 0), (4, 0, 0), (0, 4, 0) and
    // the point (1, 1, 5), they are 0.5, 0.25 and 0.25.
    return {1 - y - z, y, z};
}

Vector3 ClosestPointToTriangle(Vector3 point, const Triangle& triangle)
{
    const auto [a, b, c] = Barycentric(triangle, point);
    const bool isAbove = a >= 0 && b >= 0 && c >= 0;
    // If no weight is negative, the point straight below is in the triangle and is the closest.
    // Otherwise any corner will do to start with, as the edges below can only improve on it.
    Vector3 closest = isAbove ? triangle[0] * a + triangle[1] * b + triangle[2] * c : triangle[0];
    for (std::size_t i = 0; i < 3; ++i) {
        const Vector3 begin = triangle[i], edge = triangle[(i + 1) % 3] - begin;
        const float length = SquaredLength(edge);
        // The length is squared, so the quotient is a fraction of the edge. On an edge from x = 0
        // to 4, a point at x = 6 gives 24 / 16 = 1.5, which the clamp brings back to the corner at
        // 4. An edge without length counts as its beginning.
        const Vector3 onEdge = begin + edge * (length > 0 ? std::clamp(Dot(point - begin, edge) / length, 0.f, 1.f) : 0);
        if (SquaredLength(onEdge - point) < SquaredLength(closest - point))
            closest = onEdge;
    }
    return closest;
}

Vector3 ClosestPointToRay(Vector3 point, const Ray& ray)
{
    return ray.origin + Project(point - ray.origin, ray.direction);
}

std::optional<float> RayTriangleIntersect(const Ray& ray, const Triangle& triangle)
{
    const Vector3 a = triangle[0] - ray.origin, b = triangle[1] - ray.origin, c = triangle[2] - ray.origin;
    // A turn of zero means that the ray meets the edge itself, which belongs to the triangle.
    // Written as a negation, the test also turns away results that are not numbers.
    if (!(GetTurn(a, b, ray.direction) <= 0 && GetTurn(b, c, ray.direction) <= 0 && GetTurn(c, a, ray.direction) <= 0))
        return std::nullopt;
    const Vector3 normal = GetNormal(triangle);
    const float height = -Dot(normal, a), fall = -Dot(normal, ray.direction);
    // The turns can't tell ahead from behind, but the height of the origin above the plane can.
    // From 2 in front, straight at the triangle, it is 2 / 1 = 2. A triangle without area has a
    // zero normal and so is never hit.
    return height > 0 && fall > 0 ? std::optional(height / fall) : std::nullopt;
}

bool RaySphereIntersect(const Ray& ray, Vector3 center, float radius, float distance)
{
    const Vector3 toOrigin = ray.origin - center;
    const float squaredRadius = radius * radius;
    if (SquaredLength(toOrigin) <= squaredRadius)
        return true;
    const Vector3 aside = toOrigin - Project(toOrigin, ray.direction);
    // The origin is outside by now, so a ray that flies away from the middle can't get in.
    if (Dot(toOrigin, ray.direction) > 0 || !(SquaredLength(aside) <= squaredRadius))
        return false;
    const float toMiddle = Length(toOrigin - aside);
    return toMiddle - std::sqrt(squaredRadius - SquaredLength(aside)) <= distance;
}

std::optional<Vector3> AABBSweptSphereIntersect(float radius, Vector3 from, Vector3 to, const Bounds& box)
{
    const Ray way{from, Normalize(to - from)};
    // A ball against a box is treated as a point against a box grown by the radius. The grown
    // corners stay square, so a ball that passes a corner closely may count without touching it.
    const auto entry = Bounds{box.center, box.extents + Vector3::one * radius}.Intersect(way);
    return entry && *entry <= Distance(from, to) ? std::optional(way.GetPoint(*entry)) : std::nullopt;
}

float GetTouchDistance(float radius)
{
    constexpr float tolerance = 0.1f;
    // The ball is usually tested with its middle one radius above the plane, so what is added
    // under the root is room to the side. For a radius of 0.4, the root of 0.16 + 0.04 is about
    // 0.447, which reaches 0.2 beyond an edge.
    return std::sqrt(radius * radius + radius * tolerance);
}

std::optional<SphereContact> SweptSphereTriangleIntersect(float radius, Vector3 from, Vector3 to, const Triangle& triangle)
{
    const Vector3 normal = GetNormal(triangle);
    const float heightBefore = Dot(normal, from - triangle[0]), heightAfter = Dot(normal, to - triangle[0]);
    Vector3 center = from; // Where the ball comes to the triangle's plane.
    // A ball that already reaches the plane, from either side, is tested where it begins, which
    // gives a distance of 0.
    if (std::abs(heightBefore) > radius) {
        if (heightBefore < 0 || heightAfter >= radius)
            return std::nullopt;
        // Here the height falls from above the radius to below it, so the divisor is positive.
        // From 5 to -3 with a radius of 1, the ball arrives after (5 - 1) / 8 = half of the way.
        center = LerpUnclamped(from, to, (heightBefore - radius) / (heightBefore - heightAfter));
    }
    const Vector3 point = ClosestPointToTriangle(center, triangle);
    if (!(Distance(point, center) <= GetTouchDistance(radius)))
        return std::nullopt;
    return SphereContact{point, Distance(from, center)};
}

bool OverlapOBBOBB(const OBB& a, const OBB& b)
{
    // They are apart if they are along one of these axes: those of a, those of b, and all that are upright on one of each.
    const Vector3 between = b.c - a.c;
    const auto getReach = [](const OBB& box, Vector3 axis) {
        return std::abs(Dot(box.d[0], axis)) * box.e.x + std::abs(Dot(box.d[1], axis)) * box.e.y + std::abs(Dot(box.d[2], axis)) * box.e.z;
    };
    constexpr float rounding = 1e-5f;
    const auto isApart = [&](Vector3 axis) {
        // Axes that are nearly parallel have a cross product near zero, which makes both sides
        // nearly zero. The fixed margin keeps rounding from then passing for a gap.
        return std::abs(Dot(between, axis)) > (getReach(a, axis) + getReach(b, axis)) * (1 + rounding) + rounding;
    };
    if (std::ranges::any_of(a.d, isApart) || std::ranges::any_of(b.d, isApart))
        return false;
    return std::ranges::none_of(
        a.d, [&](Vector3 ofA) { return std::ranges::any_of(b.d, [&](Vector3 ofB) { return isApart(Cross(ofA, ofB)); }); });
}

bool AABBIntersectTriangle(const Bounds& box, const Triangle& triangle)
{
    const Triangle corners{triangle[0] - box.center, triangle[1] - box.center, triangle[2] - box.center};
    const auto isApart = [&](Vector3 axis) {
        // The corners are relative to the middle of the box, so along any axis the box spans from
        // -reach to reach, and the triangle from low to high.
        const auto [low, high] = std::minmax({Dot(corners[0], axis), Dot(corners[1], axis), Dot(corners[2], axis)});
        const float reach = Dot(Absolute(axis), box.extents);
        return low > reach || high < -reach;
    };
    constexpr std::array axes{Vector3::right, Vector3::up, Vector3::forward};
    const std::array edges{corners[1] - corners[0], corners[2] - corners[1], corners[0] - corners[2]};
    // The cross product of two edges is the triangle's normal. It needn't have length 1, as a
    // longer axis stretches both spans alike.
    if (std::ranges::any_of(axes, isApart) || isApart(Cross(edges[0], edges[1])))
        return false;
    return std::ranges::none_of(
        edges, [&](Vector3 edge) { return std::ranges::any_of(axes, [&](Vector3 axis) { return isApart(Cross(edge, axis)); }); });
}
