/*
 * Holds the server's boot record and picks web pages from its lists by region. A record is
 * replaced as a whole, either by parsed JSON or by defaults.
 */
#include "server/BootTweaks.h"

#include "core/StringHelper.h"
#include "data/ZubJson.h"

namespace
{

std::string FindLink(const std::vector<std::string>& links, std::string_view region)
{
    for (const std::string_view link : links) {
        const std::size_t end = link.find('|');
        if (end != std::string_view::npos && StringHelper::EqualsIgnoreCase(link.substr(0, end), region))
            return std::string(link.substr(end + 1));
    }
    return "";
}

std::string GetUrlFromRegion(std::string_view region, const std::vector<std::string> BootTweak::* links)
{
    const BootTweak* tweak = BootTweaks::BootTweakData();
    if (!tweak)
        return "";
    // An empty region counts as no listed country and so goes straight to the page for all others.
    const auto isRegion = [&](std::string_view country) { return !region.empty() && StringHelper::EqualsIgnoreCase(country, region); };
    if (std::ranges::any_of(tweak->gdprCountries, isRegion))
        for (const std::string_view candidate : {region, std::string_view("GB")})
            if (std::string link = FindLink(tweak->*links, candidate); !link.empty())
                return link;
    // Looks for an entry that begins with the bar. A listed region gets here if neither it nor
    // "GB" has a page.
    return FindLink(tweak->*links, "");
}

} // namespace

void BootTweaks::Deserialize(std::string_view json)
{
    // Parsing comes first: if it throws, the old record and the flag both stay.
    bootTweakData = std::make_shared<const BootTweak>(ZubJson::ToObject<BootTweak>(json, ZubJson::JsonLib::MapperJson));
    hasOnlyDefaults = false;
}

void BootTweaks::UseDefaults()
{
    bootTweakData = std::make_shared<const BootTweak>();
    hasOnlyDefaults = true;
}

std::string BootTweaks::GetPrivacyURLFromRegion(std::string_view region)
{
    return GetUrlFromRegion(region, &BootTweak::gdprPrivacyURLMap);
}

std::string BootTweaks::GetTermsURLFromRegion(std::string_view region)
{
    return GetUrlFromRegion(region, &BootTweak::gdprTermsURLMap);
}

#include "server/BootTweaks.described.h"
