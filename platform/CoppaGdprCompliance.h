// CoppaGdprCompliance.h: which countries protect what players tell of themselves, and from what age on they may decide about it alone.
#pragma once

#include <string_view>

/// Countries are two capital letters.
class CoppaGdprCompliance
{
public:
    static bool IsGdprCountry(std::string_view country);
    /// Where no age is known, also without a country, the highest one counts.
    static bool IsMinor(int age, std::string_view country);
};
