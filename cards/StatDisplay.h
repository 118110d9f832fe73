// StatDisplay.h: how screens show the numbers that cards change.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/Reflect.h"

KNOWN_AS("PerkManager+UpgradeStatItem+DisplayType")
enum class DisplayType : std::int32_t {
    Integer = 0,
    Percent_0DP = 1,
    Percent_1DP_Trim = 2, ///< with one decimal, unless that is 0, like the two that follow
    Seconds = 3,
    Distance = 4 ///< in metres
};

/// Of a word in data, such as "Seconds". Others, and none, stand for per cent.
DisplayType GetDisplayType(std::string_view statType);
std::string FormatValue(float value, DisplayType type);
