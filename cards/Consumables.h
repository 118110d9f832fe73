// Consumables.h: what the player can use up, and what it then does.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/DataTable.h"

struct ConsumableDefinition {
    REFLECTED(ConsumableDefinition)

    std::string friendlyID;
    std::string commodityID; ///< what is used up
    std::string miscCardID;  ///< the card that goes on as long as its effect; empty for none
    std::string txtID;       ///< the keys of its name and its description
    std::string txtDescription;
    std::vector<std::string> action; ///< the commands that it runs

    /// With what is left of the time, while the player has such a card.
    std::string GetResolvedDescription() const;
};

class ConsumableManager
{
public:
    static const DataTable<ConsumableDefinition> consumableDefs; ///< by their commodities
    /// The first of that commodity, or null.
    static const ConsumableDefinition* GetDefFromCommodity(std::string_view commodityID) { return consumableDefs.Find(commodityID); }
};
