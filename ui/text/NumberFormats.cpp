/*
 * Writes whole numbers, decimals and percentages with a culture's signs and groups, and lets
 * TextManager put units to them. ICU only tells the signs and the sizes of groups, which GetSigns
 * keeps; the digits are laid out here. A float goes through ToDecimal, which takes the digits that
 * its text shows, and Format rounds those and arranges them by a pattern such as "##,0.00". So
 * rounding works on the decimal digits, not on the binary value.
 */
#include "ui/text/NumberFormats.h"

#include <bit>
#include <charconv>

#include <unicode/decimfmt.h>

#include "engine/NumberText.h"
#include "ui/text/TextManager.h"

namespace
{

/// How a culture writes numbers.
struct NumberSigns {
    // As it was asked for, even if the signs are American in its place. Otherwise GetSigns would
    // never recognize an unknown culture and would ask ICU each time.
    std::string culture;
    std::string group;
    std::string point;
    std::string minus;
    std::size_t firstGroup = 3;  ///< digits from the point to the first sign between groups
    std::size_t otherGroups = 3; ///< 2 in India
    std::string beforePercentage;
    std::string behindPercentage;
};

std::string ToUtf8(const icu::UnicodeString& text)
{
    std::string result;
    text.toUTF8String(result);
    return result;
}

NumberSigns ReadSigns(std::string_view culture)
{
    UErrorCode error = U_ZERO_ERROR;
    icu::Locale locale = icu::Locale::forLanguageTag({culture.data(), static_cast<std::int32_t>(culture.size())}, error);
    // A well-formed tag can name a language that ICU doesn't know. That is no error, but its
    // three-letter code is empty. An empty culture has no language either and also becomes
    // American.
    if (U_FAILURE(error) || !*locale.getLanguage() || !*locale.getISO3Language())
        locale = icu::Locale::getUS();
    // ICU's functions do nothing when they are handed an earlier failure, so that of a bad tag has
    // to be cleared.
    error = U_ZERO_ERROR;
    locale.setKeywordValue("numbers", "latn", error); // The fonts' digits, also in Arabic.
    const std::unique_ptr<icu::NumberFormat> number(icu::NumberFormat::createInstance(locale, error));
    const std::unique_ptr<icu::NumberFormat> percentage(icu::NumberFormat::createPercentInstance(locale, error));
    if (U_FAILURE(error))
        throw std::runtime_error(fmt::format("ICU can't tell how numbers are written: {}", u_errorName(error)));
    const auto& plain = dynamic_cast<const icu::DecimalFormat&>(*number);
    const auto& percent = dynamic_cast<const icu::DecimalFormat&>(*percentage);
    const icu::DecimalFormatSymbols& symbols = *plain.getDecimalFormatSymbols();
    const auto find = [&](icu::DecimalFormatSymbols::ENumberFormatSymbol symbol) { return ToUtf8(symbols.getConstSymbol(symbol)); };
    icu::UnicodeString before;
    icu::UnicodeString behind;
    // Where ICU knows no groups, as in "en-US-posix", there are those of most cultures.
    const auto firstGroup = static_cast<std::size_t>(plain.getGroupingSize() > 0 ? plain.getGroupingSize() : 3);
    // Zero where all groups have the same size; firstGroup then takes its place below. That also
    // keeps otherGroups above zero, by which AppendGroups divides.
    const auto otherGroups = static_cast<std::size_t>(plain.getSecondaryGroupingSize());
    return {.culture = std::string(culture),
            .group = find(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol),
            .point = find(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol),
            .minus = find(icu::DecimalFormatSymbols::kMinusSignSymbol),
            .firstGroup = firstGroup,
            .otherGroups = otherGroups ? otherGroups : firstGroup,
            .beforePercentage = ToUtf8(percent.getPositivePrefix(before)),
            .behindPercentage = ToUtf8(percent.getPositiveSuffix(behind))};
}

/// Counters ask in every frame, and ICU takes long to answer. So it is asked once for each culture that is needed after another.
const NumberSigns& GetSigns(std::string_view culture)
{
    static std::optional<NumberSigns> signs;
    if (!signs || signs->culture != culture)
        signs = ReadSigns(culture);
    // The reference holds the signs of this culture only until a call with another one, so it must
    // not be kept.
    return *signs;
}

void AppendGroups(std::string& text, std::string_view digits, const NumberSigns& signs)
{
    std::size_t untilGroup = digits.size();
    if (untilGroup > signs.firstGroup) {
        // The length of the leftmost group, which may be shorter than the others. For 1234567 with
        // groups of 3 it is (7 - 3) % 3 = 1, which gives 1,234,567. In India (7 - 3) % 2 = 0
        // stands for a full group of 2, which gives 12,34,567.
        untilGroup = (untilGroup - signs.firstGroup) % signs.otherGroups;
        if (untilGroup == 0)
            untilGroup = signs.otherGroups;
    }
    while (digits.size() > signs.firstGroup) {
        text += digits.substr(0, untilGroup);
        text += signs.group;
        digits.remove_prefix(untilGroup);
        untilGroup = signs.otherGroups;
    }
    text += digits;
}

/// A positive number: 0.digits × 10^point
struct Decimal {
    // Without zeros at the beginning, as ToDecimal makes them: 123.45 is "12345" with point 3, and
    // 0.05 is "5" with point -1.
    std::string digits;
    int point = 0;

    void RoundTo(int decimals)
    {
        // How many digits stay. At 0 the first digit still decides whether the number rounds up to
        // one unit of the last place: 0.5 without decimals becomes 1. Below 0 that place is
        // already a zero, so 0.04 without decimals becomes 0.
        const int count = std::max(point + decimals, -1);
        if (count >= static_cast<int>(digits.size()))
            return;
        const bool up = count >= 0 && digits[static_cast<std::size_t>(count)] >= '5';
        digits.resize(static_cast<std::size_t>(std::max(count, 0)));
        // Rounding up turns nines at the end into zeros and carries to the digit before them, so
        // they go, and the digit that is then raised is at most 8. Otherwise zeros at the end go,
        // which mean nothing here.
        while (digits.ends_with(up ? '9' : '0'))
            digits.pop_back();
        if (up && !digits.empty()) {
            ++digits.back();
        } else if (digits.empty()) {
            // Every digit was a nine, or none was kept. 9.96 with one decimal keeps "99", loses
            // both and becomes "1" with point 2, which is 10.
            digits = up ? "1" : "";
            point = up ? point + 1 : 0;
        }
    }
    std::string GetWholePart() const
    {
        std::string whole = digits.substr(0, static_cast<std::size_t>(std::max(point, 0)));
        // Fills up to the point: "12" with point 4 is 1200. Below 1 the result is empty, and
        // Format adds the zero.
        whole.resize(static_cast<std::size_t>(std::max(point, 0)), '0');
        return whole;
    }
    std::string GetDecimals() const
    {
        // Zeros between the point and the first digit: "5" with point -2 gives "005". The position
        // behind is limited to the size, since append throws beyond it.
        std::string decimals(static_cast<std::size_t>(std::max(-point, 0)), '0');
        return decimals.append(digits, std::min(digits.size(), static_cast<std::size_t>(std::max(point, 0))));
    }
};

/// The digits that a float shows.
Decimal ToDecimal(float number)
{
    // The number must be finite, which the callers check first, as other texts have no digits to
    // read. "1.5E-05" has the exponent -5 and its point after one digit, so it becomes "15" with
    // point -4.
    const std::string text = ToText(std::abs(number));
    const std::size_t end = std::min(text.find('E'), text.size());
    Decimal decimal;
    decimal.point = end == text.size() ? 0 : FromText<std::int32_t>(text.substr(end + 1)).value();
    const std::size_t point = std::min(text.find('.'), end);
    decimal.point += static_cast<int>(point);
    decimal.digits = text.substr(0, point);
    if (point < end)
        decimal.digits.append(text, point + 1, end - point - 1);
    const std::size_t zeros = std::min(decimal.digits.find_first_not_of('0'), decimal.digits.size());
    decimal.digits.erase(0, zeros);
    decimal.point = decimal.digits.empty() ? 0 : decimal.point - static_cast<int>(zeros);
    return decimal;
}

std::string Format(Decimal number, bool isNegative, std::string_view pattern, const NumberSigns& signs)
{
    const std::size_t point = std::min(pattern.find('.'), pattern.size());
    const std::string_view wholePattern = pattern.substr(0, point);
    const std::string_view decimalPattern = pattern.substr(std::min(point + 1, pattern.size()));
    const auto fewest = [](std::string_view places) { return static_cast<std::size_t>(std::ranges::count(places, '0')); };

    // Has to come before the number is split, because rounding can carry into the whole part. The
    // pattern's places after the point are the most decimals that are shown, and the zeros among
    // them the fewest: 1234.5 becomes 1,234.50 with "##,0.00" but 1234.5 with "0.##".
    number.RoundTo(static_cast<int>(decimalPattern.size()));
    std::string whole = number.GetWholePart();
    whole.insert(0, std::max(whole.size(), fewest(wholePattern)) - whole.size(), '0');
    std::string decimals = number.GetDecimals();
    decimals.resize(std::max(decimals.size(), fewest(decimalPattern)), '0');

    // Asked after rounding, so that -0.001 with two decimals is 0.00 without a minus.
    std::string text = isNegative && !number.digits.empty() ? signs.minus : "";
    // Only whether there is a comma counts, not where; the culture decides the sizes of groups.
    if (wholePattern.find(',') == wholePattern.npos)
        text += whole;
    else
        AppendGroups(text, whole, signs);
    if (!decimals.empty())
        text.append(signs.point).append(decimals);
    return text;
}

std::string TrimZeros(std::string text, bool trim)
{
    if (!trim)
        return text;
    // The text must have decimals, since "100" would shrink to "1". "1.50" becomes "1.5", and
    // "2.00" becomes "2." and then "2".
    while (text.ends_with('0'))
        text.pop_back();
    while (!text.empty() && (text.back() < '0' || text.back() > '9'))
        text.pop_back(); // The point, which some cultures write with several bytes.
    return text;
}

std::string AddUnit(std::string_view key, std::string_view value)
{
    // The value is already formatted. The translated text says where it stands and what surrounds
    // it.
    return TextManager::Msg(key, {{"<VALUE>", value}});
}

/// The absolute value, also of the lowest number.
std::uint64_t GetSize(std::int64_t number)
{
    // Negated as an unsigned number, which wraps around: the lowest number gives 2^63, which
    // doesn't fit into std::int64_t.
    return number < 0 ? -static_cast<std::uint64_t>(number) : static_cast<std::uint64_t>(number);
}

} // namespace

std::string FormatNumber(std::int64_t number, std::string_view culture)
{
    const NumberSigns& signs = GetSigns(culture);
    // Even the highest unsigned 64-bit number has 20 digits, so std::to_chars can't run out of
    // space.
    std::array<char, 20> digits;
    const char* end = std::to_chars(digits.begin(), digits.end(), GetSize(number)).ptr;
    std::string text;
    if (number < 0)
        text = signs.minus;
    AppendGroups(text, {digits.begin(), end}, signs);
    return text;
}

std::string FormatNumberPadded(std::int64_t number, int paddedLength, std::string_view culture)
{
    // The length counts digits without the minus: -5 with length 3 is -005. It is at least 1
    // because fmt throws for a negative width.
    return fmt::format("{}{:0{}}", number < 0 ? GetSigns(culture).minus : "", GetSize(number), std::max(paddedLength, 1));
}

std::string FormatNumberToMinimal(std::int64_t number)
{
    const std::uint64_t size = GetSize(number);
    if (size < 1000)
        return FormatNumber(number);
    const bool isMillions = size >= 1'000'000;
    const std::uint64_t unit = isMillions ? 1'000'000 : 1000;
    const bool hasFraction = size < 100 * unit;
    const std::string key = fmt::format("MINIMALNUMBER_{}{}", isMillions ? "Millions" : "Thousands", hasFraction ? "" : "_NoFraction");
    // The fraction is one digit, cut off rather than rounded: 12345 gives 12 and 345 / 100 = 3,
    // and 1999 gives 1 and 9. From 100 units on, the key is that of a text without a fraction, so
    // 123456 shows just 123.
    const std::string text = TextManager::Msg(key, {{"<WHOLE>", ToText(size / unit)}, {"<FRACTION>", ToText(size % unit / (unit / 10))}});
    return number < 0 ? "-" + text : text;
}

std::string FormatFPNumber(float number, std::string_view pattern, std::string_view culture)
{
    return std::isfinite(number) ? Format(ToDecimal(number), number < 0, pattern, GetSigns(culture)) : ToText(number);
}

std::string FormatFPNumber1DP(float number, bool trimTrailingZeros)
{
    return TrimZeros(FormatFPNumber(number, "##,0.0"), trimTrailingZeros);
}

std::string FormatFPNumber2DP(float number, bool trimTrailingZeros)
{
    return TrimZeros(FormatFPNumber(number, "##,0.00"), trimTrailingZeros);
}

std::string FormatFPNumberPercentForGameCulture(float number)
{
    if (!std::isfinite(number))
        return ToText(number);
    // Turkish has the sign in front, so 0.25 becomes %25. This way uses neither ICU's signs nor
    // groups.
    if (*gameCulture == "tr-TR")
        return "%" + ToText(ToInteger<std::int64_t>(RoundHalfToEven(number * 100)));
    const NumberSigns& signs = GetSigns(*gameCulture);
    Decimal percentage = ToDecimal(number);
    percentage.point += 2;
    const std::string text = Format(std::move(percentage), number < 0, "##,0", signs);
    // What stands around the number can include a space, as in the German "50 %".
    return signs.beforePercentage + text + signs.behindPercentage;
}

std::string FormatAsPercentage(std::string_view value)
{
    return AddUnit("TX_UNITSVALUE_Percent", value);
}

std::string FormatAsDistance(std::string_view value)
{
    return AddUnit("TX_UNITSVALUE_Metres", value);
}

std::string FormatAsSeconds(std::string_view value)
{
    return AddUnit("TX_UNITSVALUE_Seconds", value);
}

std::string FormatAsPerSecond(std::string_view value)
{
    return AddUnit("TX_UNITSVALUE_PerSecond", value);
}

std::string FormatNumberAsPercentage(std::int64_t value)
{
    return FormatAsPercentage(FormatNumber(value));
}

std::string FormatFPNumberAsPercentage(float value)
{
    // The value already counts in percent: 25 means 25%, while FormatFPNumberPercentForGameCulture
    // needs 0.25 for that.
    return FormatAsPercentage(FormatFPNumber(value));
}

std::int32_t ServerRoundToInt(float value)
{
    // Halves go up, also below zero: 2.5 becomes 3 and -2.5 becomes -2, where std::round would
    // give -3. The sum is a double, so that a float just below 0.5 isn't rounded up to 1 by the
    // addition.
    return ToInteger(std::floor(value + 0.5));
}

int CountBitWidth(std::span<const std::uint32_t> layout)
{
    std::uint32_t all = 0;
    for (const std::uint32_t each : layout)
        all |= each;
    // The place of the highest bit that is set in any entry, counted from 1: 0x0F and 0x30
    // together are 0x3F, which gives 6. Gaps below it count too, and an empty layout gives 0.
    return std::bit_width(all);
}
