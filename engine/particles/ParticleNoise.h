// ParticleNoise.h: numbers that change smoothly from place to place.
#pragma once

#include "engine/particles/ParticleRandom.h"

/// Three at once, each from -1 to 1. They change over about a metre.
inline Vector3 GetNoise(Vector3 place)
{
    const Vector3 corner{std::floor(place.x), std::floor(place.y), std::floor(place.z)};
    // The slope is 0 at both ends, so no kinks show at the borders of cells. A quarter of the way
    // in, the far corner weighs about 0.16.
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const std::array<float, 2> x{1 - ease(place.x - corner.x), ease(place.x - corner.x)};
    const std::array<float, 2> y{1 - ease(place.y - corner.y), ease(place.y - corner.y)};
    const std::array<float, 2> z{1 - ease(place.z - corner.z), ease(place.z - corner.z)};
    // The clamp keeps the conversion within the range of int32, and going through a signed number
    // lets negative cells wrap.
    const auto toCell = [](float coordinate) { return std::uint32_t(std::int32_t(std::clamp(coordinate, -1e9f, 1e9f))); };
    Vector3 sum;
    for (std::uint32_t i = 0; i < 8; ++i) {
        const std::uint32_t dx = i & 1, dy = i >> 1 & 1, dz = i >> 2;
        const std::uint32_t number = ParticleRandom::Mix((toCell(corner.x) + dx) * 73856093 ^ (toCell(corner.y) + dy) * 19349663 ^
                                                         (toCell(corner.z) + dz) * 83492791);
        // Ten separate bits for each axis, from 0 to 1023.
        const Vector3 value{float(number & 1023), float(number >> 10 & 1023), float(number >> 20 & 1023)};
        sum += value * (x[dx] * y[dy] * z[dz]);
    }
    // The eight weights add up to 1, so the sum stays within 0 to 1023, and 1023 / 511.5 - 1 gives
    // 1.
    return sum / 511.5f - Vector3::one;
}
