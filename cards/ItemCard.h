// ItemCard.h: cards that are one text with attributes, such as "enemy:grunt|H:150|WEP:pistol|WEP:rifle".
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// An attribute is found by its key with all that stands around it: "|H:". If it comes several times, the first one counts.
class ItemCard
{
public:
    float frequency = 0;

    /// Up to the next colon or bar. 0 or empty if there is no such attribute, or no number.
    static float ExtractFloat(std::string_view src, std::string_view key);
    static std::int32_t ExtractInt(std::string_view src, std::string_view key);
    static std::string ExtractString(std::string_view src, std::string_view key);
    /// Also of those with the same key that follow the first one at once.
    static std::vector<std::string> ExtractStrings(std::string_view src, std::string_view key);
};
