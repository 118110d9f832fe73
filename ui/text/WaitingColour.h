// WaitingColour.h: the colour of a text that tells when the player can go on: it swings between grey and white.
#pragma once

#include <cmath>

#include "engine/Math.h"
#include "engine/Time.h"

inline Color GetWaitingColour()
{
    constexpr float period = 2; // In seconds.
    const float part = std::abs(std::fmod(Time::unscaledTime, period) - period / 2);
    return Color{0.5f, 0.5f, 0.5f, 1} + Color{0.5f, 0.5f, 0.5f, 0} * part;
}
