/*
 * Keeps, for each screen that can be shown, the set of those that may stay loaded: the constructor
 * fills in defaults from the enumerators of MenuModes, and Apply replaces single sets.
 */
#include "flow/menus/ModeCompatibility.h"

#include <ranges>

#include <fmt/format.h>

#include "core/EnumHelper.h"
#include "engine/Log.h"

ModeCompatibility::ModeCompatibility(bool isLowMemory)
{
    std::set<MenuModes> all;
    for (const reflect::Enumerator& each : reflect::TypeOf<MenuModes>()->enumerators)
        all.insert(static_cast<MenuModes>(each.value));
    // With little memory the sets are empty, except for noMode and debug, which let all stay.
    for (const MenuModes shown : all)
        staying[shown] = isLowMemory && shown != MenuModes::noMode && shown != MenuModes::debug ? std::set<MenuModes>() : all;
}

void ModeCompatibility::Apply(const std::vector<std::string>& entries)
{
    for (const std::string& entry : entries) {
        const std::size_t bar = entry.find('|');
        const auto shown = EnumHelper::EnumValue<MenuModes>(std::string_view(entry).substr(0, bar));
        bool isValid = shown && bar != std::string::npos;
        std::set<MenuModes> others;
        // "map|armory+loadout" gives map the set of these two. "map|" is valid and lets none stay,
        // and what follows a second bar is ignored. One unknown name spoils the whole entry, and
        // map keeps the set it had.
        const std::string_view list = isValid ? std::string_view(entry).substr(bar + 1) : "";
        for (const auto part : std::views::split(list.substr(0, list.find('|')), '+')) {
            const std::string_view name(part.begin(), part.end());
            if (const auto other = EnumHelper::EnumValue<MenuModes>(name))
                others.insert(*other);
            else
                isValid = isValid && name.empty();
        }
        if (isValid)
            staying[*shown] = std::move(others);
        else
            Log::Error(fmt::format("Which screens stay loaded is told by \"map|armory+loadout\", not by \"{}\".", entry));
    }
}

bool ModeCompatibility::MayStay(MenuModes loaded, MenuModes shown) const
{
    if (loaded == MenuModes::boot)
        return true; // All screens share what it has.
    const auto found = staying.find(shown);
    return found != staying.end() && found->second.contains(loaded);
}
