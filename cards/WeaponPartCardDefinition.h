// WeaponPartCardDefinition.h: the parts of weapons, which players upgrade one by one.
#pragma once

#include "cards/CardDefinition.h"

/// One rank of a part. The card's value counts the levels that it has gained in this rank.
struct WeaponPartCardDefinition : CardDefinition {
    REFLECTED_OBJECT(WeaponPartCardDefinition)

    std::int32_t level = 0; ///< at which the rank begins
};
