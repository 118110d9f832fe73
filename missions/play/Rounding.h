// Rounding.h: how missions make whole points and cash of what buffs and factors bring.
#pragma once

#include <cmath>

#include "engine/NumberText.h"

inline int RoundUp(float value)
{
    return ToInteger(std::ceil(value));
}

/// A half goes to the even neighbour.
inline int RoundToNearest(float value)
{
    return ToInteger(RoundHalfToEven(value));
}
