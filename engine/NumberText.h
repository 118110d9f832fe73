// NumberText.h: numbers to text and back, and real numbers to integers: the same on every device and in every locale.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// At most that many significant digits, without trailing zeros: "0.5", "1000". From 10^digits and below 0.0001 with an exponent:
/// "1E+07", "1.5E-05". Nine digits read back as the same float.
std::string ToText(float value, int digits = 7);
/// At most that many significant digits, as for a float. 17 digits read back as the same double.
std::string ToText(double value, int digits = 15);
/// "True" or "False", or the decimal digits of a whole number.
template<std::integral T>
std::string ToText(T value)
{
    if constexpr (std::same_as<T, bool>)
        return value ? "True" : "False";
    else
        return std::to_string(value);
}

/// Appends at least that many digits, exactly that many decimals and no exponent: "03.14". Half a unit is added before the rest is
/// cut off, also below 0, so that -1.26 with one decimal gives "-1.2". More than 14 digits append nothing.
void AppendFloat(std::string& text, float value, int digitPlaces, int decimalPlaces);

/// The number that the text spells, or nothing. White space around it is allowed, and so is a sign.
/// float, double: "1.5", ".5", "1,000", "2E-3", "NaN", "-Infinity"; too large a number fails.
/// Integers: digits alone; a number outside the type's range fails.
/// bool: "true" or "false" in any case.
template<class T>
std::optional<T> FromText(std::string_view text);

/// Hexadecimal digits alone, in any case. Eight of them may stand for a negative number: cast it.
std::optional<std::uint32_t> FromHexText(std::string_view text);

/// Cuts off the fraction. A number out of range becomes the nearest that fits, NaN becomes 0.
template<std::integral T = std::int32_t>
T ToInteger(double value);

/// To that many decimals; a half goes to the even neighbour.
double RoundHalfToEven(double value, int decimals = 0);
