// EquippableBaseCardDefinition.h: what perks, gear and squad members have in common: they rise in levels, and by these in ranks.
#pragma once

#include "cards/CardDefinition.h"

/// One step of such a card's chain, which begins with its base. A rank has at least two: its first level, with what it can do, and its
/// last, with the cost of the next rank. The card's value counts the levels that it has gained since its step.
struct EquippableBaseCardDefinition : CardDefinition {
    REFLECTED_OBJECT(EquippableBaseCardDefinition)

    std::string baseID; ///< all steps of a chain name its first, which names itself
    std::int32_t rank = 0;
    std::int32_t level = 0;      ///< within the rank, whose first is 1 or lower
    std::string rarity;          ///< "epic"; empty for that of the base
    std::int32_t minRegion = 0;  ///< in the base: from which the card can be had
    std::string cardIcon;        ///< empty for that of the base
    std::string cardModel;       ///< which rewards show
    std::string purchaseID;      ///< in the base: the PurchaseItem that sells it
    std::string gachaID;         ///< in the base: not empty if packs and events can bring it
    std::int32_t unlockRank = 0; ///< in the base: from which the player can use it
    std::string prestigeID;      ///< there is no prestige yet
    std::string prestigeCost;
    std::vector<std::string> prestigeReward;

    /// Null without one.
    const EquippableBaseCardDefinition* GetBaseDef() const { return base; }
    const EquippableBaseCardDefinition* GetNext() const
    {
        return static_cast<const EquippableBaseCardDefinition*>(CardDefinition::GetNext());
    }

private:
    friend class CardCatalogue;

    const EquippableBaseCardDefinition* base = nullptr;
};
