/*
 * Writes numbers as text and reads them back through std::to_chars, std::from_chars and fmt, so
 * the locale has no say. Reading a number first takes off what the parsers refuse, such as white
 * space around it, and then the rest must be used up to its end: "12abc" gives nothing rather than
 * 12. Failure is an empty optional, not an exception, and nothing is remembered between calls.
 */
#include "engine/NumberText.h"

#include <charconv>
#include <limits>

namespace
{

std::string Format(double value, int digits)
{
    // std::to_chars would write "nan" and "inf", which ParseReal refuses. The words here are those
    // that it reads back.
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value < 0 ? "-Infinity" : "Infinity";
    if (value == 0)
        return "0"; // Also for -0.
    // The longest text has a sign, 17 digits, a point and an exponent such as e-308: 24
    // characters. So the room can't run out, and the error code needs no look.
    char buffer[32];
    char* end = std::to_chars(buffer, std::end(buffer), value, std::chars_format::general, std::clamp(digits, 1, 17)).ptr;
    std::replace(buffer, end, 'e', 'E');
    return {buffer, end};
}

constexpr bool IsSpace(char character)
{
    return character == ' ' || (character >= '\t' && character <= '\r');
}

std::string_view Trim(std::string_view text)
{
    while (!text.empty() && IsSpace(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && IsSpace(text.back()))
        text.remove_suffix(1);
    return text;
}

/// std::from_chars knows no plus.
std::string_view WithoutPlus(std::string_view text)
{
    // "+-5" keeps its plus so that std::from_chars refuses it; without the second test it would
    // read as -5.
    return text.starts_with('+') && !text.starts_with("+-") ? text.substr(1) : text;
}

/// Takes out the commas that group the digits before the point. Any other comma stays, and the text is then no number.
std::string WithoutGrouping(std::string_view text)
{
    // In "1,234.5" the point is at 5, so the comma at 1 goes and "1234.5" is left. The size of the
    // groups isn't checked: "1,2" reads as 12.
    const std::size_t end = std::min(text.find_first_of(".eE"), text.size());
    std::string plain;
    bool afterDigit = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == ',' && afterDigit && i < end)
            continue;
        afterDigit = afterDigit || (text[i] >= '0' && text[i] <= '9');
        plain += text[i];
    }
    return plain;
}

std::optional<double> ParseReal(std::string_view text)
{
    text = Trim(text);
    if (text == "NaN")
        return std::numeric_limits<double>::quiet_NaN();
    if (text == "Infinity" || text == "-Infinity")
        return text.front() == '-' ? -HUGE_VAL : HUGE_VAL;
    text = WithoutPlus(text);
    if (text.find_first_not_of("0123456789.,eE+-") != text.npos) // std::from_chars has more spellings of infinity.
        return {};
    const std::string plain = WithoutGrouping(text);
    double value = 0;
    const auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
    // Too large and too small a number give the same error. A minus behind the first character
    // belongs to the exponent, so "1E-400" is too small and passes with the 0 that value still
    // holds, while "1E400" fails.
    const bool isTiny = error == std::errc::result_out_of_range && plain.find('-', 1) != plain.npos;
    return end == plain.data() + plain.size() && (error == std::errc() || isTiny) ? std::optional(value) : std::nullopt;
}

template<std::integral T>
std::optional<T> ParseInteger(std::string_view text, int base = 10)
{
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
    return end == text.data() + text.size() && error == std::errc() ? std::optional(value) : std::nullopt;
}

} // namespace

std::string ToText(float value, int digits)
{
    // Halves are rounded up in size. A double is fine enough to push them over without touching any other float's digits.
    const double exact = value;
    // With two digits 0.125 would become 0.12, as an exact half goes to the even digit; the next
    // double above it gives 0.13. Doubling keeps the sign, so negative numbers move away from 0
    // too.
    return Format(std::nextafter(exact, exact * 2), digits);
}

std::string ToText(double value, int digits)
{
    return Format(value, digits);
}

void AppendFloat(std::string& text, float value, int digitPlaces, int decimalPlaces)
{
    if (digitPlaces > 14)
        return;
    const int decimals = std::clamp(decimalPlaces, 0, 9);
    // Written this way round, the test also catches NaN. Below 1e9 and with at most 9 decimals the
    // scaled number stays near 1e18, which 64 bits can hold.
    if (!(std::abs(value) < 1e9f)) {
        text += std::isfinite(value) ? fmt::format("{:.{}f}", value, decimals) : ToText(value);
        return;
    }
    const auto scale = static_cast<float>(std::pow(10.0, decimals));
    const auto number = ToInteger<std::int64_t>(0.5f + scale * value);
    // 3.14159 with two digits and two decimals: 0.5 + 314.159 is cut to 314, padded to "0314" and
    // split into "03" and "14". The width is at least decimals, so whole can't fall below 0.
    const std::string digits = fmt::format("{:0{}}", std::abs(number), std::max(digitPlaces, 0) + decimals);
    const std::size_t whole = digits.size() - decimals;
    text += number < 0 ? "-" : "";
    text += digits.substr(0, whole);
    text += decimals > 0 ? "." : "";
    text += digits.substr(whole);
}

template<class T>
std::optional<T> FromText(std::string_view text)
{
    return ParseInteger<T>(WithoutPlus(Trim(text)));
}
// The header only declares the template, so another integer type needs a line here before other
// files can link with it.
template std::optional<std::int32_t> FromText(std::string_view);
template std::optional<std::uint32_t> FromText(std::string_view);
template std::optional<std::int64_t> FromText(std::string_view);
template std::optional<std::uint64_t> FromText(std::string_view);

template<>
std::optional<double> FromText(std::string_view text)
{
    return ParseReal(text);
}

template<>
std::optional<float> FromText(std::string_view text)
{
    const std::optional<double> value = ParseReal(text);
    // "1E39" fits a double but becomes infinite as a float, and fails. Only a text that spells
    // infinity may give it.
    if (!value || (std::isinf(static_cast<float>(*value)) && !std::isinf(*value)))
        return {};
    return static_cast<float>(*value);
}

template<>
std::optional<bool> FromText(std::string_view text)
{
    text = Trim(text);
    const auto is = [text](std::string_view word) {
        return std::ranges::equal(text, word, [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; });
    };
    return is("true") ? std::optional(true) : is("false") ? std::optional(false) : std::nullopt;
}

std::optional<std::uint32_t> FromHexText(std::string_view text)
{
    return ParseInteger<std::uint32_t>(Trim(text), 16);
}

template<std::integral T>
T ToInteger(double value)
{
    // As a double, the largest 64-bit number is one too large; all smaller limits are exact.
    constexpr double lowest = std::numeric_limits<T>::min();
    // Halving first keeps the sum within T. For 32 signed bits: 1073741823 + 1, doubled as a
    // double, is 2147483648, the first number that no longer fits.
    constexpr double end = static_cast<double>(std::numeric_limits<T>::max() / 2 + 1) * 2;
    if (std::isnan(value))
        return 0;
    return value <= lowest ? std::numeric_limits<T>::min() : value >= end ? std::numeric_limits<T>::max() : static_cast<T>(value);
}
template std::int8_t ToInteger(double);
template std::uint8_t ToInteger(double);
template std::int16_t ToInteger(double);
template std::uint16_t ToInteger(double);
template std::int32_t ToInteger(double);
template std::uint32_t ToInteger(double);
template std::int64_t ToInteger(double);
template std::uint64_t ToInteger(double);

double RoundHalfToEven(double value, int decimals)
{
    const double factor = std::pow(10.0, decimals);
    // std::nearbyint follows the rounding mode, which by default takes halves to even: 0.25 with
    // one decimal becomes 2.5, then 2, then 0.2.
    return std::nearbyint(value * factor) / factor;
}
