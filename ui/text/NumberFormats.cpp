#include "ui/text/NumberFormats.h"

#include <unicode/numberformatter.h>

#include "engine/NumberText.h"
#include "ui/text/TextManager.h"

using icu::number::LocalizedNumberFormatter;
using icu::number::Precision;

namespace
{

struct Formatters {
    std::string culture;
    LocalizedNumberFormatter whole;
    LocalizedNumberFormatter oneDecimal;
};

LocalizedNumberFormatter MakeFormatter(const icu::Locale& locale, int decimals)
{
    return icu::number::NumberFormatter::withLocale(locale)
        .precision(Precision::fixedFraction(decimals))
        .roundingMode(UNUM_ROUND_HALFUP)
        .grouping(UNUM_GROUPING_ON_ALIGNED)
        .sign(UNUM_SIGN_NEGATIVE); // None for -0.
}

/// Those of the current culture, which are made when it changes.
const Formatters& GetFormatters()
{
    static std::optional<Formatters> formatters;
    if (!formatters || formatters->culture != *numberCulture) {
        UErrorCode error = U_ZERO_ERROR;
        icu::Locale::setDefault(icu::Locale::getUS(), error); // Not the device's.
        icu::Locale locale = icu::Locale::forLanguageTag(*numberCulture, error);
        locale.setKeywordValue("numbers", "latn", error); // The fonts' digits, also in Arabic.
        formatters = {*numberCulture, MakeFormatter(locale, 0), MakeFormatter(locale, 1)};
    }
    return *formatters;
}

/// The number in decimal digits, which are what is rounded.
std::string Format(const LocalizedNumberFormatter& formatter, const std::string& number)
{
    UErrorCode error = U_ZERO_ERROR;
    std::string text;
    formatter.formatDecimal(number, error).toString(error).toUTF8String(text);
    return text;
}

} // namespace

std::string FormatNumber(std::int64_t number)
{
    return Format(GetFormatters().whole, ToText(number));
}

std::string FormatFPNumber1DP(float number, bool trimTrailingZeros)
{
    std::string text = Format(GetFormatters().oneDecimal, ToText(number));
    if (trimTrailingZeros && text.ends_with('0')) {
        text.pop_back();
        while (!text.empty() && !std::isdigit(static_cast<unsigned char>(text.back())))
            text.pop_back(); // The point, which some cultures write with several bytes.
    }
    return text;
}

std::string FormatNumberAsPercentage(std::int64_t value)
{
    return FormatAsPercentage(FormatNumber(value));
}

std::string FormatAsPercentage(std::string_view value)
{
    return TextManager::Msg("TX_UNITSVALUE_Percent", {{"<VALUE>", value}});
}
