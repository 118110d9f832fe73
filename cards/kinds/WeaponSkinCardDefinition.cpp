/*
 * Tells which model shows a skin, whether its material is missing here, and whether it can be had.
 */
#include "cards/kinds/WeaponSkinCardDefinition.h"

#include "content/AssetManager.h"

std::string WeaponSkinCardDefinition::GetFullScreenCardModelAssetPath()
{
    return "Assets/Content/WEP_Weapon/Skins/Prefabs/PF_Skin_CardMesh.prefab";
}

bool WeaponSkinCardDefinition::GetNeedsDownload() const
{
    return !AssetManager::AssetExists(skinImage + ".json");
}

bool WeaponSkinCardDefinition::GetCanBeObtained(bool byPurchase) const
{
    // Anything but a purchase gives false, and so does a purchase for which no item is found.
    return byPurchase && MetaPurchaseManager::GetPurchaseItem(purchaseID);
}

#include "cards/kinds/WeaponSkinCardDefinition.described.h"
