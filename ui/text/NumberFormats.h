// NumberFormats.h: numbers as the player's language writes them.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "ui/text/GameCulture.h"

/// "1,234"
std::string FormatNumber(std::int64_t number, std::string_view culture = *gameCulture);
/// With zeros in front up to that many digits, and no groups: "0042"
std::string FormatNumberPadded(std::int64_t number, int paddedLength, std::string_view culture = *gameCulture);
/// Of large numbers only the beginning, with the sign of thousands or millions: "1.9K" for 1999
std::string FormatNumberToMinimal(std::int64_t number);

/// The pattern has a "0" for each digit that is always there, a "#" for each that may be, and a comma if the digits are grouped: "1,234.5"
/// by
/// "##,0.##". Of the seven digits that a float shows, a half is rounded away from zero.
std::string FormatFPNumber(float number, std::string_view pattern = "##,0.##", std::string_view culture = *gameCulture);
/// With exactly one or two decimals, or without the zeros at their end.
std::string FormatFPNumber1DP(float number, bool trimTrailingZeros);
std::string FormatFPNumber2DP(float number, bool trimTrailingZeros);

/// "45%" for 0.45, with the sign where the culture has it.
std::string FormatFPNumberPercentForGameCulture(float number);

// ---- With units, whose place the language's texts decide. The number is 45 for "45%".

std::string FormatAsPercentage(std::string_view value);
std::string FormatAsDistance(std::string_view value);
std::string FormatAsSeconds(std::string_view value);
std::string FormatAsPerSecond(std::string_view value);
std::string FormatNumberAsPercentage(std::int64_t value);
std::string FormatFPNumberAsPercentage(float value);

// ---- Numbers themselves

/// As the server rounds: a half goes up, also below zero.
std::int32_t ServerRoundToInt(float value);
/// How many bits the largest of the numbers takes.
int CountBitWidth(std::span<const std::uint32_t> layout);
