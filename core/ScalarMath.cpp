/*
 * Wraps, rounds and snaps numbers by scaling or taking remainders, and compares a matrix with the
 * identity after rounding its elements.
 */
#include "core/ScalarMath.h"

namespace Zub::Math
{

std::int32_t Wrap(std::int32_t x, std::int32_t min, std::int32_t max)
{
    if (max <= min)
        return min;
    // In 64 bits, since the differences can exceed 32. The remainder has the sign of x - min:
    // Wrap(-1, 0, 5) gets -1 here and returns 5 - 1 = 4.
    const std::int64_t rest = (std::int64_t{x} - min) % (std::int64_t{max} - min);
    return static_cast<std::int32_t>(rest + (rest < 0 ? max : min));
}

float Wrap(float x, float min, float max)
{
    if (min >= max)
        return min;
    const float rest = std::fmod(x - min, max - min);
    return (rest < 0 ? rest + (max - min) : rest) + min;
}

float Round(float value, int decimals)
{
    float scale = 1;
    for (int i = 0; i < decimals; ++i)
        scale *= 10;
    // Truncation after adding a half rounds away from zero: -2.5 with 0 decimals becomes -3.
    const float scaled = scale * value + (value > 0 ? 0.5f : -0.5f);
    return std::abs(scaled) < 0x1p31f ? std::trunc(scaled) / scale : value; // Larger floats have no decimals to lose.
}

float Snap(float value, float interval)
{
    return interval > 0 ? std::nearbyint(value / interval) * interval : value;
}

float Truncate(float value, int decimals)
{
    const double scale = std::pow(10.0, decimals);
    return static_cast<float>(std::trunc(scale * value) / scale);
}

bool IsApproximatelyIdentity(const Matrix4x4& matrix)
{
    return std::ranges::equal(matrix.elements, Matrix4x4{}.elements,
                              [](float element, float expected) { return Round(element, 5) == expected; });
}

} // namespace Zub::Math
