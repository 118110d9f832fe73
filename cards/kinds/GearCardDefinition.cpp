#include "cards/kinds/GearCardDefinition.h"

#include "ui/text/TextManager.h"

std::string GearCardDefinition::GetName() const
{
    return TextManager::Msg(fmt::format("TX_Gear_{}_Name", GetChainID()));
}

std::string GearCardDefinition::GetDescription() const
{
    return TextManager::Msg(fmt::format("TX_Gear_{}_Desc", GetChainID()));
}

#include "cards/kinds/GearCardDefinition.described.h"
