// HeroCardDefinition.h: the player's own levels. He has one card of them, which rises with his experience.
#pragma once

#include "cards/CardDefinition.h"
#include "engine/Math.h"

struct HeroCardDefinition : CardDefinition {
    REFLECTED_OBJECT(HeroCardDefinition)

    std::int32_t rank = 0;
    std::int32_t level = 0;
    std::vector<std::string> levelUpReward2;
    std::string levelColour; ///< "FF8000", or "#FF8000"
    std::string baseID;

    /// Magenta if it can't be read.
    Color GetColour() const;
};
