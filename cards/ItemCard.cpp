#include "cards/ItemCard.h"

#include "engine/NumberText.h"

namespace
{

std::string FindFirst(const std::string& src, const std::regex& rx)
{
    std::smatch match;
    return std::regex_search(src, match, rx) ? match.str() : "";
}

} // namespace

float ItemCard::ExtractFloat(const std::string& src, const std::regex& rx)
{
    return FromText<float>(ExtractString(src, rx)).value_or(0);
}

std::int32_t ItemCard::ExtractInt(const std::string& src, const std::regex& rx)
{
    return FromText<std::int32_t>(ExtractString(src, rx)).value_or(0);
}

std::string ItemCard::ExtractString(const std::string& src, const std::regex& rx)
{
    const std::string match = FindFirst(src, rx);
    const std::size_t colon = match.find(':');
    return colon == match.npos ? "" : match.substr(colon + 1, match.find(':', colon + 1) - colon - 1);
}

std::string ItemCard::ExtractStringsRaw(const std::string& src, const std::regex& rx)
{
    const std::string match = FindFirst(src, rx);
    const std::size_t first = std::min(match.find_first_not_of('|'), match.size());
    return match.substr(first, match.find_last_not_of('|') + 1 - first);
}
