/*
 * Looks up a country in a fixed table by its exact code. Being listed is what makes it a GDPR
 * country, so a new entry changes both answers.
 */
#include "platform/CoppaGdprCompliance.h"

namespace
{

struct Country {
    std::string_view code;
    int age; ///< from which on players decide for themselves
};

constexpr Country countries[] = {
    {"BE", 13}, {"BG", 14}, {"HR", 16}, {"CY", 14}, {"DK", 13}, {"DE", 16}, {"FI", 13}, {"FR", 15}, {"GR", 15}, {"GB", 13}, {"HU", 16},
    {"IE", 16}, {"IT", 14}, {"LV", 13}, {"LT", 14}, {"LU", 16}, {"MT", 13}, {"NL", 16}, {"AT", 14}, {"PL", 13}, {"PT", 13}, {"RO", 16},
    {"SI", 15}, {"SK", 16}, {"ES", 14}, {"CZ", 15}, {"SE", 13}, {"EE", 13}, {"IS", 13}, {"LI", 16}, {"NO", 13}, {"CH", 13},
};
constexpr int usualAge = 16;

const Country* Find(std::string_view code)
{
    const auto* found = std::ranges::find(countries, code, &Country::code);
    return found == std::end(countries) ? nullptr : found;
}

} // namespace

bool CoppaGdprCompliance::IsGdprCountry(std::string_view country)
{
    return Find(country);
}

bool CoppaGdprCompliance::IsMinor(int age, std::string_view country)
{
    const Country* found = Find(country);
    // Whoever has reached the age is no minor: for "FR" 14 gives true and 15 false, while an
    // unlisted code needs 16.
    return age < (found ? found->age : usualAge);
}
