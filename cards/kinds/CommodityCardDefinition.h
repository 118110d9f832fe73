// CommodityCardDefinition.h: what players have in numbers, such as money and energy.
#pragma once

#include "cards/CardDefinition.h"

/// Its icon is the sprite "MET_" with its name, such as "MET_commodityCash".
struct CommodityCardDefinition : CardDefinition {
    REFLECTED_OBJECT(CommodityCardDefinition)

    std::int32_t viewCap = 0;  ///< adverts that reward it: how many the player can watch,
    std::int32_t coolDown = 0; ///< and how long he has to wait for the next
    std::int32_t coolDownB = 0;
    std::int32_t coolDownC = 0;
    std::int32_t coolDownD = 0;
    std::vector<std::int32_t> colour; ///< red, green and blue from 0 to 255
    std::string colourAccent;
    std::string cardIcon; ///< may have tokens: see MetaConstsManager::TokenizePath
    std::string cardShopIcon;
    std::string cardModel; ///< which rewards show

    /// Without tokens.
    std::string ResolvedCardIcon() const;
};
