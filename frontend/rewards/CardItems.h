// CardItems.h: the cards that the player turns over in each pack of rewards, with what he had before and has now.
#pragma once

#include <cstdint>
#include <vector>

#include "cards/CardDefinition.h"
#include "player/CardStore.h"
#include "ui/shell/RewardLists.h"

struct CardItem {
    SharedCard card; ///< the player's own; of commodities one with the amount
    CardRarity rarity = CardRarity::Common;
    std::int64_t oldCount = 0; ///< the amount of a commodity, the level of a perk or squad member. -1 if it has none.
    std::int64_t newCount = 0;
    bool turned = false;

    std::int64_t GetAmount() const { return std::max<std::int64_t>(newCount - oldCount, 1); }
};

struct CardItemGroups {
    std::vector<std::vector<CardItem>> packs; ///< none of them empty
    SharedCards newCards;                     ///< that deserve more: the first of their kind, and further copies of weapons
};

/// The player has the rewards already, and CardUIStateManager::PrepareForCardRewards was called before he got them. What he isn't to see,
/// and what the game doesn't know, is left out. With mergeDuplicates each pack has one card of a kind.
CardItemGroups BuildCardItems(const RewardTable& packs, bool mergeDuplicates);
