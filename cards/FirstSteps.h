// FirstSteps.h: how cards of a chain are shown that the player lacks.
#pragma once

#include <vector>

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "engine/Map.h"

/// The lowest step of each chain; the chains come in the order of their file. Its base may be that step itself, or only hold what all its
/// steps have in common: then that is no card that anybody can have.
template<class Definition>
std::vector<const Definition*> GetFirstSteps(const CardCatalogue& catalogue = CardDefinitionManager::GetCatalogue())
{
    Map<const EquippableBaseCardDefinition*, const Definition*> lowest; // By the base.
    for (const Definition& step : catalogue.GetAll<Definition>()) {
        const EquippableBaseCardDefinition* base = step.GetBaseDef();
        const bool canBeFirst = base && (base == &step || base->GetBaseDef() != base);
        if (!canBeFirst)
            continue;
        const Definition*& first = lowest.try_emplace(base, &step).first->second;
        if (std::pair(step.rank, step.level) < std::pair(first->rank, first->level))
            first = &step;
    }
    std::vector<const Definition*> steps;
    for (const auto& [base, step] : lowest)
        steps.push_back(step);
    return steps;
}
