/*
 * Starts loading the taunt templates and makes icons from them by key.
 */
#include "pvp/taunts/PVPUIAssets.h"

#include "content/GameAssetManager.h"
#include "pvp/taunts/XUITauntIcon.h"

void PVPUIAssets::LoadAsync()
{
    GameAssetManager::Instance()->LoadSingletonAsset<PVPUIAssets>("Assets/Interface/BuildPrefabs/PF_PVP_TauntAssets.prefab", false);
}

XUITauntIcon& PVPUIAssets::InstantiateTauntIcon(std::string_view iconID, Transform& parent) const
{
    // The first pass looks for the key itself, the second for the fallback. Going backwards lets
    // later entries win, and one without a template is passed over.
    for (const std::string_view key : {iconID, std::string_view("tauntPicture")})
        for (const AssetKeyValuePair& icon : tauntIcons | std::views::reverse)
            if (icon.key == key && icon.value)
                return Widget::Make<XUITauntIcon>(*icon.value, parent);
    throw std::out_of_range(fmt::format("There is no template for the taunt {}.", iconID));
}

#include "pvp/taunts/PVPUIAssets.described.h"
