// ItemCard.h: cards that are one text with attributes, such as "grunt|H:150|WEP:pistol".
#pragma once

#include <regex>
#include <string>

/// An attribute is found by a regular expression that matches it with its name: "\|H:[0-9]+"
class ItemCard
{
public:
    float frequency = 0;

    /// What follows the colon. 0 or empty if there is no such attribute, or no number.
    static float ExtractFloat(const std::string& src, const std::regex& rx);
    static std::int32_t ExtractInt(const std::string& src, const std::regex& rx);
    static std::string ExtractString(const std::string& src, const std::regex& rx);
    /// All of it, without the bars at its ends.
    static std::string ExtractStringsRaw(const std::string& src, const std::regex& rx);
};
