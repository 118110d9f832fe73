/*
 * Resolves the tokens in a commodity's icon path each time it is asked.
 */
#include "cards/kinds/CommodityCardDefinition.h"

#include "tuning/MetaConsts.h"

std::string CommodityCardDefinition::ResolvedCardIcon() const
{
    return MetaConstsManager::TokenizePath(cardIcon);
}

#include "cards/kinds/CommodityCardDefinition.described.h"
