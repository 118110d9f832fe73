// Spline.h: pieces of smooth curves, each made from four points in a row.
#pragma once

#include <span>

#include "engine/Math.h"

/// t goes from 0 to 1; beyond them the piece goes on.
struct CurvePiece {
    Vector3 constant, linear, square, cube; ///< of the polynomial in t

    constexpr Vector3 GetPosition(float t) const { return constant + (linear + (square + cube * t) * t) * t; }
    constexpr Vector3 GetVelocity(float t) const { return linear + (square * 2 + cube * (3 * t)) * t; }
    constexpr Vector3 GetAcceleration(float t) const { return square * 2 + cube * (6 * t); }
};

namespace Spline
{

/// From b to c.
constexpr CurvePiece CatmullRom(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
{
    return {b, (c - a) / 2, a - b * 2.5f + c * 2 - d / 2, (b - c) * 1.5f + (d - a) / 2};
}
/// From a to d.
constexpr CurvePiece Bezier(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
{
    return {a, (b - a) * 3, (a - b * 2 + c) * 3, (b - c) * 3 + d - a};
}
/// From b to d.
constexpr CurvePiece QuadraticBezier(Vector3 b, Vector3 c, Vector3 d)
{
    return {b, (c - b) * 2, b - c * 2 + d, {}};
}
/// From near b to near c.
constexpr CurvePiece BSpline(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
{
    return {(a + b * 4 + c) / 6, (c - a) / 2, (a + c) / 2 - b, (d - a) / 6 + (b - c) / 2};
}
/// From the middle of a and b to that of b and c.
constexpr CurvePiece QuadraticBSpline(Vector3 a, Vector3 b, Vector3 c)
{
    return {(a + b) / 2, b - a, (a + c) / 2 - b, {}};
}
/// Straight from b to c, slow at both ends.
constexpr CurvePiece SmoothStep(Vector3 b, Vector3 c)
{
    return {b, {}, (c - b) * 3, (b - c) * 2};
}
/// From b to c. With 0 for all three numbers this is CatmullRom; a tension of 1 makes it SmoothStep.
constexpr CurvePiece KochanekBartels(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float tension, float continuity, float bias)
{
    const float same = (1 - tension) * (1 + continuity) / 2, other = (1 - tension) * (1 - continuity) / 2;
    const Vector3 leaving = (b - a) * (same * (1 + bias)) + (c - b) * (other * (1 - bias));
    const Vector3 arriving = (c - b) * (other * (1 + bias)) + (d - c) * (same * (1 - bias));
    return {b, leaving, (c - b) * 3 - leaving * 2 - arriving, (b - c) * 2 + leaving + arriving};
}

/// The Catmull-Rom piece behind one of at least four points; at both ends the last point counts twice. Zero if there are fewer.
constexpr Vector3 GetPosition(std::span<const Vector3> points, int after, float t)
{
    if (points.size() < 4)
        return {};
    const int last = static_cast<int>(points.size()) - 1;
    const int i = std::clamp(after, 0, last);
    return CatmullRom(points[std::max(i - 1, 0)], points[i], points[std::min(i + 1, last)], points[std::min(i + 2, last)]).GetPosition(t);
}

} // namespace Spline
