// GearCardDefinition.h: gear, which no loadout has a place for at present.
#pragma once

#include "cards/kinds/EquippableBaseCardDefinition.h"

struct GearCardDefinition : EquippableBaseCardDefinition {
    REFLECTED_OBJECT(GearCardDefinition)

    std::string gearSlot;
    std::int32_t gearSlotIndex = 0;
    std::string skinPart;
    std::int32_t gearPoints = 0;
    bool isArmour = false;
    std::int32_t tauntID = 0;

    /// For any step of a chain.
    std::string GetName() const;
    std::string GetDescription() const;
};
