/*
 * Keeps a place on a path as the index of a segment and the part of it already covered. SetPath
 * starts at the first corner, and MoveToCircle only moves the place forward. The position and the
 * remaining distance are worked out from these two.
 */
#include "engine/navigation/PathInterpolator.h"

void PathInterpolator::SetPath(const std::vector<Vector3>& newCorners)
{
    corners = newCorners;
    segment = 0;
    part = 0;
}

Vector3 PathInterpolator::GetPosition() const
{
    // Adding to segment, not subtracting from the size, keeps this right for an empty path, where
    // size() - 1 would wrap around.
    if (segment + 1 >= corners.size())
        return GetEnd();
    return Lerp(corners[segment], corners[segment + 1], part);
}

float PathInterpolator::GetRemainingDistance() const
{
    if (segment + 1 >= corners.size())
        return 0;
    float distance = ::Distance(GetPosition(), corners[segment + 1]);
    for (std::size_t i = segment + 1; i + 1 < corners.size(); ++i)
        distance += ::Distance(corners[i], corners[i + 1]);
    return distance;
}

void PathInterpolator::MoveToCircle(Vector3 center, float radius)
{
    const auto flatten = [](Vector3 place) { return Vector2{place.x, place.z}; };
    // If the last corner lies within the circle too, the loop runs out and the place is the end of
    // the path until SetPath is called.
    for (; segment + 1 < corners.size(); ++segment, part = 0) {
        // |start + way * t - center| = radius, for the later t.
        const Vector2 start = flatten(corners[segment]) - flatten(center);
        const Vector2 way = flatten(corners[segment + 1]) - flatten(corners[segment]);
        const float a = SquaredLength(way), b = Dot(start, way), c = SquaredLength(start) - radius * radius;
        // A segment without length on the ground is passed over as well, as a is the divisor
        // below.
        if (a == 0 || SquaredLength(start + way) <= radius * radius)
            continue; // It ends within the circle.
        // For a segment from 0 to 10, a center at 3 and a radius of 2: a = 100, b = -30, c = 5,
        // the root is 400 and t = (30 + 20) / 100 = 0.5, which is 5. A negative root means that
        // the circle misses the line, and the place stays.
        const float root = b * b - a * c;
        if (root >= 0)
            part = std::clamp((-b + std::sqrt(root)) / a, part, 1.f);
        return;
    }
}
