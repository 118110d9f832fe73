#include "cards/CardCatalogue.h"

#include <unordered_map>

#include <fmt/core.h>

#include "cards/kinds/EquippableBaseCardDefinition.h"

bool CardCatalogue::Enter(CardDefinition& definition)
{
    const auto [entry, isNew] = byFriendlyID.try_emplace(definition.friendlyID, &definition);
    if (isNew)
        return true;
    CardDefinition* last = entry->second;
    while (&last->GetType() != &definition.GetType()) {
        if (!last->namesake) {
            last->namesake = &definition;
            return true;
        }
        last = last->namesake;
    }
    return false;
}

CardDefinition* CardCatalogue::FindOf(const reflect::Type& type, std::string_view friendlyID) const
{
    CardDefinition* const* first = byFriendlyID.TryGet(friendlyID);
    CardDefinition* definition = first ? *first : nullptr;
    while (definition && !definition->GetType().IsA(type))
        definition = definition->namesake;
    return definition;
}

std::vector<std::string> CardCatalogue::Link()
{
    std::vector<std::string> faults;
    const auto find = [&](const CardDefinition& definition, const char* field, std::string& id) {
        CardDefinition* found = id.empty() ? nullptr : FindOf(definition.GetType(), id);
        if (!found && !id.empty()) {
            faults.push_back(fmt::format("{}: {}: there is no {} {}", definition.friendlyID, field, definition.cardType, id));
            id.clear();
        }
        return found;
    };
    for (const auto& [id, first] : byFriendlyID) {
        for (CardDefinition* definition = first; definition; definition = definition->namesake) {
            definition->next = find(*definition, "levelUpID", definition->levelUpID);
            if (definition->GetType().IsA(*reflect::TypeOf<EquippableBaseCardDefinition>())) {
                auto& equippable = static_cast<EquippableBaseCardDefinition&>(*definition);
                equippable.base = static_cast<const EquippableBaseCardDefinition*>(find(equippable, "baseID", equippable.baseID));
            }
        }
    }
    CutCircles(faults);
    return faults;
}

void CardCatalogue::CutCircles(std::vector<std::string>& faults)
{
    std::unordered_map<const CardDefinition*, const CardDefinition*> walks; // By which definition each was first reached.
    for (const auto& [id, first] : byFriendlyID) {
        for (CardDefinition* start = first; start; start = start->namesake) {
            // Chains that were walked before need no second look.
            for (auto* step = start; step && walks.try_emplace(step, start).second;) {
                CardDefinition* next = step->next;
                if (const auto walk = walks.find(next); walk != walks.end() && walk->second == start) {
                    faults.push_back(fmt::format("{}: levelUpID: {} came before", step->friendlyID, next->friendlyID));
                    step->levelUpID.clear();
                    step->next = nullptr;
                    break;
                }
                step = next;
            }
        }
    }
}
