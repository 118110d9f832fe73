/*
 * Looks up the catalogue's parts for a weapon by a pass over all part cards, and a weapon's name
 * by a text key.
 */
#include "world/weapons/models/MetaWeaponManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "ui/text/TextManager.h"

std::vector<std::string> MetaWeaponManager::EnumerateWeaponPartFriendlyIDs(std::string_view weaponID, std::string_view weaponPartType)
{
    std::vector<std::string> ids;
    for (const auto& part : CardDefinitionManager::CardDefinitions<WeaponPartCardDefinition>())
        if (part.baseWeaponID == weaponID && part.wpart == weaponPartType)
            ids.push_back(part.friendlyID);
    return ids;
}

std::string MetaWeaponManager::CraftWeaponName(std::string_view weaponType)
{
    // The type goes into the key as it is: "rifle" asks for "WEAP_Name_rifle".
    return TextManager::Msg(fmt::format("WEAP_Name_{}", weaponType));
}
