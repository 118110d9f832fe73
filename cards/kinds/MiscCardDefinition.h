// MiscCardDefinition.h: cards that are single things, such as chests, crowns and subscriptions, and those by which loadouts are kept.
#pragma once

#include "cards/CardDefinition.h"

struct MiscCardDefinition : CardDefinition {
    REFLECTED_OBJECT(MiscCardDefinition)

    std::int32_t levelUpTime = 0; ///< how long a chest takes to open, in seconds
    std::string purchaseID;
    std::string projectileID;
    std::string rarity;
    std::string cardIcon;
    std::string cardModel;      ///< which rewards show
    std::int32_t sortIndex = 0; ///< of a crown among the player's; 0 for one that isn't listed
};

/// A card to which the player's choice is attached: the weapon, perks or squad of a loadout.
struct MiscEquipCardDefinition : CardDefinition {
    REFLECTED_OBJECT(MiscEquipCardDefinition)
};
