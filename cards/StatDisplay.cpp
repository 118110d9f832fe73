/*
 * Picks a display type for a word from data and formats a number by it, either as a whole number
 * rounded down or with one decimal.
 */
#include "cards/StatDisplay.h"

#include "engine/NumberText.h"
#include "ui/text/NumberFormats.h"

DisplayType GetDisplayType(std::string_view statType)
{
    return statType == "Units"      ? DisplayType::Integer
           : statType == "Seconds"  ? DisplayType::Seconds
           : statType == "Distance" ? DisplayType::Distance
                                    : DisplayType::Percent_1DP_Trim;
}

std::string FormatValue(float value, DisplayType type)
{
    // With the small addition 62.9995 becomes 63, while 62.99 still gives 62. Only the two
    // whole-number types use this; the others format the value itself.
    const auto whole = ToInteger<std::int64_t>(std::floor(value + 0.001f)); // A boosted 60 can be a little less than 63, which isn't 62.
    switch (type) {
    case DisplayType::Integer:
        return FormatNumber(whole);
    case DisplayType::Percent_0DP:
        return FormatNumberAsPercentage(whole);
    case DisplayType::Percent_1DP_Trim:
        return FormatAsPercentage(FormatFPNumber1DP(value, true));
    case DisplayType::Seconds:
        return FormatAsSeconds(FormatFPNumber1DP(value, true));
    case DisplayType::Distance:
        return FormatAsDistance(FormatFPNumber1DP(value, true));
    }
    // Reached only by a number outside the enumeration, such as one cast from data.
    return "";
}
