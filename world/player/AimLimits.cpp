/*
 * Keeps two limits that Approach moves towards their targets, and holds an angle between them with
 * Clamp.
 */
#include "world/player/AimLimits.h"

#include <algorithm>
#include <cmath>

#include "core/ScalarMath.h"

void AimLimits::Set(float newMinimum, float newMaximum, float newRate)
{
    targetMinimum = newMinimum;
    targetMaximum = newMaximum;
    rate = newRate;
    if (rate <= 0) {
        minimum = targetMinimum;
        maximum = targetMaximum;
    }
}

void AimLimits::Approach(float steps)
{
    const float share = std::clamp(rate, 0.f, 1.f);
    minimum = Zub::Math::Interp(minimum, targetMinimum, share, steps);
    maximum = Zub::Math::Interp(maximum, targetMaximum, share, steps);
}

float AimLimits::Clamp(float angle, float weight, float turn) const
{
    const float middle = GetMiddle() * weight;
    const float reach = std::max((maximum - minimum) / 2 * weight, 0.f);
    // Limits of -30 and 50 give the middle 10 and the reach 40. An angle of 350 is -20 from there;
    // a turn of -30 makes that -50, held at -40, so he stops at -30.
    const float wanted = std::remainder(angle - middle, 360.f) + turn;
    return middle + (reach < 180 ? std::clamp(wanted, -reach, reach) : wanted); // No limit divides a whole turn.
}
