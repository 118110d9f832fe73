/*
 * Gives each item the negated rarity of its card as its sort value, so a rarer card gets a lower
 * one.
 */
#include "frontend/cards/RarestFirstGroup.h"

#include "cards/CardDefinitionManager.h"

std::vector<XUIGroupedCardListBase::ItemSortData> RarestFirstGroup::GetSortValues(const Items& items) const
{
    std::vector<ItemSortData> values;
    for (const SharedItem& item : items)
        values.push_back({.rarity = -static_cast<std::int32_t>(CardDefinitionManager::GetRarity(item->metaCard->fID, CardRarity::Common))});
    return values;
}
