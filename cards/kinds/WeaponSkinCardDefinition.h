// WeaponSkinCardDefinition.h: how the player's weapons look.
#pragma once

#include "cards/CardDefinition.h"

struct WeaponSkinCardDefinition : CardDefinition {
    REFLECTED_OBJECT(WeaponSkinCardDefinition)

    std::int32_t weaponPoints = 0;
    std::string purchaseID; ///< empty if it isn't for sale
    std::string rarity;
    std::string skinImage;         ///< the path of its material, without ".mat"
    std::string uiHintSoldOutDate; ///< "2024-03-01": until then it isn't shown as sold out
};
