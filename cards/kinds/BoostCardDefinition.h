// BoostCardDefinition.h: boosts, each of which strengthens the perk in one slot.
#pragma once

#include "cards/CardDefinition.h"

struct BoostCardDefinition : CardDefinition {
    REFLECTED_OBJECT(BoostCardDefinition)

    std::string baseID;
    std::int32_t slotNumber = 0;
    std::int32_t level = 0;
    float bonus = 0; ///< in per cent
};
