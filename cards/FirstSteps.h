// FirstSteps.h: how cards of a chain are shown that the player lacks.
#pragma once

#include <vector>

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "engine/Map.h"

/// The first step of each chain, in the order of their file. Its base may be that step itself, or only hold what all its steps have in
/// common: then that is no card that anybody can have.
template<class Definition>
std::vector<const Definition*> GetFirstSteps(const CardCatalogue& catalogue = CardDefinitionManager::GetCatalogue())
{
    std::vector<const Definition*> steps;
    Set<const EquippableBaseCardDefinition*> found;
    for (const Definition& step : catalogue.GetAll<Definition>()) {
        const EquippableBaseCardDefinition* base = step.GetBaseDef();
        const bool canBeFirst = base && (base == &step || base->GetBaseDef() != base);
        if (canBeFirst && found.insert(base).second)
            steps.push_back(&step);
    }
    return steps;
}
