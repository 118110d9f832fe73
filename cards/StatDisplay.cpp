#include "cards/StatDisplay.h"

#include "engine/NumberText.h"
#include "ui/text/NumberFormats.h"

using enum DisplayType;

DisplayType GetDisplayType(std::string_view statType)
{
    return statType == "Units" ? Integer : statType == "Seconds" ? Seconds : statType == "Distance" ? Distance : Percent_1DP_Trim;
}

std::string FormatValue(float value, DisplayType type)
{
    const auto whole = ToInteger<std::int64_t>(std::floor(value + 0.001f)); // A boosted 60 can be a little less than 63, which isn't 62.
    switch (type) {
    case Integer:
        return FormatNumber(whole);
    case Percent_0DP:
        return FormatNumberAsPercentage(whole);
    case Percent_1DP_Trim:
        return FormatAsPercentage(FormatFPNumber1DP(value, true));
    case Seconds:
        return FormatAsSeconds(FormatFPNumber1DP(value, true));
    case Distance:
        return FormatAsDistance(FormatFPNumber1DP(value, true));
    }
    return "";
}
