// RandomDirection.h: a direction by chance.
#pragma once

#include "core/Rand.h"
#include "engine/Math.h"

/// Of length 1. Each is as likely as any other.
inline Vector3 RandomFastDirection()
{
    const float height = Rand::RandomFastFloat(-1, 1);
    const float angle = Rand::RandomFastFloat(2 * std::numbers::pi_v<float>);
    const float reach = std::sqrt(1 - height * height);
    return {reach * std::cos(angle), height, reach * std::sin(angle)};
}
