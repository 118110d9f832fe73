/*
 * Builds the hint that follows an error about an unknown name, as text to append to a message.
 * Enumerators and serialized fields are first reduced to plain names, and a short list is then
 * shown whole. A longer one goes through SuggestNames, which keeps the names with the fewest
 * slips, or gives an empty string if none is close.
 */
#include "engine/NearNames.h"

#include <numeric>

#include <fmt/ranges.h>

namespace
{

constexpr std::size_t few = 12, most = 3;

char ToLower(char letter)
{
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

/// How many letters must be added, left out or changed, or change places with the next one, until both read the same.
std::size_t CountSlips(std::string_view a, std::string_view b)
{
    // Three rows of the table are enough: a swap looks back two rows, everything else one.
    std::vector<std::size_t> beforeLast, last(b.size() + 1), row(b.size() + 1);
    std::iota(last.begin(), last.end(), 0);
    for (std::size_t i = 1; i <= a.size(); ++i) {
        row[0] = i;
        for (std::size_t j = 1; j <= b.size(); ++j) {
            const auto isSame = [&](std::size_t ofA, std::size_t ofB) { return ToLower(a[ofA - 1]) == ToLower(b[ofB - 1]); };
            row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + (isSame(i, j) ? 0 : 1)});
            // Two neighbours that changed places cost one slip instead of two: "form" and "from"
            // differ by 1.
            if (i > 1 && j > 1 && isSame(i, j - 1) && isSame(i - 1, j))
                row[j] = std::min(row[j], beforeLast[j - 2] + 1);
        }
        beforeLast = std::exchange(last, row);
    }
    return last.back();
}

} // namespace

std::string SuggestNames(std::string_view wrong, std::vector<std::string> names)
{
    std::vector<std::pair<std::size_t, std::string>> near;
    // Longer names may have more slips: up to 7 letters allow 1, 12 allow 3.
    for (std::string& name : names)
        if (const std::size_t slips = CountSlips(wrong, name); slips <= std::max<std::size_t>(1, wrong.size() / 4))
            near.emplace_back(slips, std::move(name));
    // Sorts by slips, then by name, so the closest come first and ties are alphabetical.
    std::ranges::sort(near);
    std::vector<std::string> best;
    for (auto& [slips, name] : near)
        if (slips == near.front().first && best.size() < most)
            best.push_back(std::move(name));
    return best.empty() ? "" : fmt::format(" (did you mean {}?)", fmt::join(best, ", "));
}

std::string ListNearNames(std::string_view wrong, std::vector<std::string> names)
{
    if (names.empty() || names.size() > few)
        return SuggestNames(wrong, std::move(names));
    return fmt::format(" (there {} {})", names.size() == 1 ? "is" : "are", fmt::join(names, ", "));
}

std::string ListNearNames(std::string_view wrong, std::initializer_list<reflect::Enumerator> enumerators)
{
    std::vector<std::string> names;
    for (const reflect::Enumerator& each : enumerators)
        names.emplace_back(each.name);
    return ListNearNames(wrong, std::move(names));
}

std::string ListNearFields(std::string_view wrong, const reflect::Type& type)
{
    std::vector<std::string> names;
    // A field's key, where it has one, replaces its name.
    for (const reflect::Field* field : type.AllFields())
        if (field->serialized)
            names.emplace_back(field->key.empty() ? field->name : field->key);
    return ListNearNames(wrong, std::move(names));
}
