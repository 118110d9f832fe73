// ScalarMath.h: small numeric functions beyond those of the standard library. Angles are in radians.
#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>

#include "engine/Math.h"

namespace Zub::Math
{

inline constexpr float PI = std::numbers::pi_v<float>;
inline constexpr float TWOPI = 2 * PI;
inline constexpr float HALFPI = PI / 2;
inline constexpr float QUARTERPI = PI / 4;
inline constexpr float EIGHTHPI = PI / 8;

/// From 0 up, below 2π; a negative multiple of 2π gives 2π.
inline float MakeAnglePolar(float x)
{
    return std::fmod(x, TWOPI) + (x < 0 ? TWOPI : 0);
}
/// From -π up, below π.
inline float MakeAngleBiPolar(float x)
{
    const float angle = std::fmod(x, TWOPI);
    return angle >= PI ? angle - TWOPI : angle < -PI ? angle + TWOPI : angle;
}
/// The shortest turn from one angle to the other: from -π up, below π.
inline float AngleDiff(float from, float to)
{
    return MakeAngleBiPolar(MakeAnglePolar(to) - MakeAnglePolar(from));
}
inline float InterpAngle(float from, float to, float t)
{
    return MakeAngleBiPolar(from + AngleDiff(from, to) * t);
}
constexpr float DegToRad(float degrees)
{
    return degrees * (PI / 180);
}
constexpr float RadToDeg(float radians)
{
    return radians * (180 / PI);
}

/// If x is not a number, the result is the other.
template<class T>
constexpr T Min(T x, std::type_identity_t<T> other)
{
    return x < other ? x : other;
}
template<class T>
constexpr T Max(T x, std::type_identity_t<T> other)
{
    return x > other ? x : other;
}
/// Unlike std::clamp, it takes limits in the wrong order.
template<class T>
constexpr T Limit(T x, std::type_identity_t<T> min, std::type_identity_t<T> max)
{
    return x < min ? min : x > max ? max : x;
}

/// Repeats the range [min, max) in both directions. An empty range gives min.
std::int32_t Wrap(std::int32_t x, std::int32_t min, std::int32_t max);
float Wrap(float x, float min, float max);

/// To that many decimals; halves go away from zero.
float Round(float value, int decimals);
/// The nearest multiple; halves go to the even one. An interval of 0 or less changes nothing.
float Snap(float value, float interval);
/// Cuts off what follows that many decimals.
float Truncate(float value, int decimals);

/// Approaches the target by the fraction t in each step, for any number of steps. From 1 on, it is there after any time.
inline float Interp(float from, float to, float t, float steps)
{
    return to + (from - to) * std::pow(Max(1 - t, 0), steps);
}

constexpr Vector3 XZ(Vector3 v)
{
    return {v.x, 0, v.z};
}
constexpr float SqrMagnitudeXY(Vector3 v)
{
    return v.x * v.x + v.y * v.y;
}
constexpr float SqrMagnitudeXZ(Vector3 v)
{
    return v.x * v.x + v.z * v.z;
}
constexpr float SqrMagnitudeYZ(Vector3 v)
{
    return v.y * v.y + v.z * v.z;
}
inline float MagnitudeXY(Vector3 v)
{
    return std::sqrt(SqrMagnitudeXY(v));
}
inline float MagnitudeXZ(Vector3 v)
{
    return std::sqrt(SqrMagnitudeXZ(v));
}
inline float MagnitudeYZ(Vector3 v)
{
    return std::sqrt(SqrMagnitudeYZ(v));
}

/// To five decimals.
bool IsApproximatelyIdentity(const Matrix4x4& matrix);

} // namespace Zub::Math
