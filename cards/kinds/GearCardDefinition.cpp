/*
 * Builds text keys from the chain name, so that the steps of a chain share one name and one
 * description.
 */
#include "cards/kinds/GearCardDefinition.h"

#include "ui/text/TextManager.h"

std::string GearCardDefinition::GetName() const
{
    return TextManager::Msg(fmt::format("TX_Gear_{}_Name", GetChainName()));
}

std::string GearCardDefinition::GetDescription() const
{
    return TextManager::Msg(fmt::format("TX_Gear_{}_Desc", GetChainName()));
}

#include "cards/kinds/GearCardDefinition.described.h"
