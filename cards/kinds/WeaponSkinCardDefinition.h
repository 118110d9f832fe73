// WeaponSkinCardDefinition.h: how the player's weapons look.
#pragma once

#include "cards/CardDefinition.h"
#include "cards/PurchaseItem.h"

struct WeaponSkinCardDefinition : CardDefinition {
    REFLECTED_OBJECT(WeaponSkinCardDefinition)

    std::int32_t weaponPoints = 0;
    std::string purchaseID; ///< empty if it isn't for sale
    std::string rarity;
    std::string skinImage;         ///< the path of its material, without the ending
    std::string uiHintSoldOutDate; ///< "2024-03-01": until then it isn't shown as sold out

    /// The model on which cards show a skin.
    static std::string GetFullScreenCardModelAssetPath();
    /// Whether its material must still be loaded from the server.
    bool GetNeedsDownload() const;
    bool GetCanBeObtained(bool byPurchase) const;
    /// Whether it counts as sold out while it isn't for sale.
    bool GetShowNoPurchaseAsSoldOut() const { return CountsAsSoldOut(uiHintSoldOutDate); }
};
