/*
 * Looks attributes up straight in the text of a card, with no parsing beforehand. FindValue gives
 * the rest of the text from the value on, GetValue cuts it at the next colon or bar, and the
 * public methods convert that. All in between are views into src; only the results are copies.
 */
#include "cards/ItemCard.h"

#include <algorithm>

#include "engine/NumberText.h"

namespace
{

bool BeginsWithValue(std::string_view text)
{
    return !text.empty() && text.front() != '|';
}

/// From the value of the first attribute on. Keys without a value don't count.
std::string_view FindValue(std::string_view src, std::string_view key)
{
    // The search goes on behind a key without a value: in "|H:|H:5" the key "|H:" finds the 5.
    for (std::size_t at; (at = src.find(key)) != src.npos;) {
        src.remove_prefix(at + key.size());
        if (BeginsWithValue(src))
            return src;
    }
    return {};
}

std::string_view GetValue(std::string_view found)
{
    return found.substr(0, found.find_first_of(":|"));
}

} // namespace

float ItemCard::ExtractFloat(std::string_view src, std::string_view key)
{
    return FromText<float>(GetValue(FindValue(src, key))).value_or(0);
}

std::int32_t ItemCard::ExtractInt(std::string_view src, std::string_view key)
{
    return FromText<std::int32_t>(GetValue(FindValue(src, key))).value_or(0);
}

std::string ItemCard::ExtractString(std::string_view src, std::string_view key)
{
    return std::string(GetValue(FindValue(src, key)));
}

std::vector<std::string> ItemCard::ExtractStrings(std::string_view src, std::string_view key)
{
    std::vector<std::string> values;
    for (std::string_view rest = FindValue(src, key); BeginsWithValue(rest);) {
        values.emplace_back(GetValue(rest));
        // Without another bar find gives npos, and the minimum then cuts off everything. Otherwise
        // the bar stays, because the key starts with it. "|WEP:a|WEP:b|H:1|WEP:c" gives a and b,
        // as another attribute ends the row; so does an empty value.
        rest.remove_prefix(std::min(rest.find('|'), rest.size()));
        if (!rest.starts_with(key))
            break;
        rest.remove_prefix(key.size());
    }
    return values;
}
