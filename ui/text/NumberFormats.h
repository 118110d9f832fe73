// NumberFormats.h: numbers as the player's language writes them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/GlobalState.h"

/// Whose rules hold, as in "tr-TR". A culture that is unknown counts as American.
inline Global<std::string> numberCulture("en-US");

/// "1,234"
std::string FormatNumber(std::int64_t number);
/// "1,234.5", a half away from zero. A zero after the point can be left out together with that.
std::string FormatFPNumber1DP(float number, bool trimTrailingZeros);

/// "45%". The number is the percentage itself.
std::string FormatNumberAsPercentage(std::int64_t value);
std::string FormatAsPercentage(std::string_view value);
