// SmoothDamp.h: more of SmoothDamp (engine/Math.h): for angles in degrees, and with a highest speed.
#pragma once

#include <limits>

#include "engine/Math.h"

/// Never faster than that, which also holds for 0 seconds.
inline float SmoothDamp(float current, float target, float& velocity, float seconds, float deltaTime, float highestSpeed)
{
    const float reached = MoveTowards(current, SmoothDamp(current, target, velocity, seconds, deltaTime), highestSpeed * deltaTime);
    velocity = std::clamp(velocity, -highestSpeed, highestSpeed);
    return reached;
}

/// The shorter way round. The result may leave the circle, from 0 to 360, by as much as that.
inline float SmoothDampAngle(float current, float target, float& velocity, float seconds, float deltaTime,
                             float highestSpeed = std::numeric_limits<float>::max())
{
    return SmoothDamp(current, current + DeltaAngle(current, target), velocity, seconds, deltaTime, highestSpeed);
}

/// How far the value is on the way from a to b: from 0 to 1, and no further. Equal a and b are a step.
constexpr float InverseLerp(float a, float b, float value)
{
    return a == b ? static_cast<float>(value >= a) : std::clamp((value - a) / (b - a), 0.f, 1.f);
}
