// TimeFormats.h: how long something takes, or is ago, in the player's language.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

#include "core/UnixTime.h"

/// What is left of a time, such as "2 days 3 hours" or "2 days": the two largest units, and the second only if it isn't 0.
std::string FormatTimeLong(std::chrono::milliseconds time);
/// "2d 3h"
std::string FormatTimeShort(std::chrono::milliseconds time);
/// Always two units, the second with two digits, so that the text keeps its width while it counts: "2d 03h"
std::string FormatTimeCountdown(std::chrono::milliseconds time);
/// "02:03:04", without days
std::string FormatTimeDigitalCountdown(std::chrono::milliseconds time);

/// In the largest unit that fits: "3 days ago". From five years on, the text of the key veryOldKey, if there is one.
std::string FormatTimeAgo(std::chrono::milliseconds time, std::string_view veryOldKey = {});

/// The beginning of the day.
constexpr DateTime QuantiseToDay(DateTime time)
{
    return std::chrono::floor<std::chrono::days>(time);
}
