// BulletSkinCardDefinition.h: other bullets for the player's weapons.
#pragma once

#include "cards/CardDefinition.h"
#include "cards/PurchaseItem.h"

struct BulletSkinCardDefinition : CardDefinition {
    REFLECTED_OBJECT(BulletSkinCardDefinition)

    std::int32_t weaponPoints = 0;
    std::string purchaseID;
    std::string projectileID;
    std::string rarity;
    std::string cardIcon;
    std::string uiHintSoldOutDate; ///< "2024-03-01": until then it isn't shown as sold out

    /// Whether it counts as sold out while it isn't for sale.
    bool GetShowNoPurchaseAsSoldOut() const { return CountsAsSoldOut(uiHintSoldOutDate); }
};
