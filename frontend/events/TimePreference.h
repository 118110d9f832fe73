// TimePreference.h: when something last happened to this player, kept on the device as the number of ticks since the year 1, of which a
// second has ten millions.
#pragma once

#include <string_view>

#include "core/UnixTime.h"

/// The year 1 if it never has, and the year 2000 for what is no such number.
DateTime ReadTimePreference(std::string_view key);
void WriteTimePreference(std::string_view key, DateTime time);
