/*
 * Looks up weapons and skins in the card definitions and derives texts, recommendations and
 * fallbacks from them. Apart from the recommendation, which also asks which weapons the player
 * has, the answers rest on definitions, purchase items and the server's constants. An unknown ID
 * leads to an empty text, not to an error.
 */
#include "cards/WeaponCatalogue.h"

#include "cards/CardDefinitionManager.h"
#include "cards/PurchaseItem.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

const WeaponCardDefinition* FindWeapon(std::string_view id)
{
    return CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id);
}

// Premium is the default: an item without a purchase ID, or with one that leads to no purchase
// item, counts as premium. Only a commodity that begins with "commodityCash:" makes it ordinary.
bool IsPremium(std::string_view purchaseID)
{
    const PurchaseItem* item = purchaseID.empty() ? nullptr : MetaPurchaseManager::GetPurchaseItem(purchaseID);
    return !item || !item->Commodity().starts_with("commodityCash:");
}

void RemoveAll(std::string& text, std::string_view part)
{
    // An empty part would be found at every position without shortening the text, and the loop
    // would not end; hence the start at npos. After an erasure the search goes on at the same
    // position, where the following text has moved up.
    for (std::size_t at = part.empty() ? text.npos : text.find(part); at != text.npos; at = text.find(part, at))
        text.erase(at, part.size());
}

} // namespace

std::string GetResolvedWeaponTypeTextWithPremium(std::string_view id)
{
    const WeaponCardDefinition* weapon = FindWeapon(id);
    if (!weapon)
        return "";
    return TextManager::Msg((weapon->GetIsPremiumWeapon() ? "TX_WeaponTypePremium_" : "TX_WeaponType_") + weapon->weaponType);
}

std::string GetResolvedWeaponRegionText(std::string_view id)
{
    const WeaponCardDefinition* weapon = FindWeapon(id);
    if (!weapon)
        return "";
    return TextManager::Msg(weapon->minRegion == weapon->maxRegion ? "TX_MISSION_Region_ShortSingle" : "TX_MISSION_Region_ShortRange",
                            {{"<MIN>", ToText(weapon->minRegion)}, {"<MAX>", ToText(weapon->maxRegion)}});
}

const WeaponCardDefinition* GetRecommendedWeapon(std::int32_t region, std::string_view weaponType)
{
    const auto& weapons = CardDefinitionManager::CardDefinitions<WeaponCardDefinition>();
    // One owned premium weapon of any type and region is enough to switch the whole recommendation
    // to premium ones.
    const bool hasPremium = std::ranges::any_of(weapons, [](const WeaponCardDefinition& weapon) {
        return weapon.recommended && !weapon.hideInMenu && weapon.GetIsPremiumWeapon() &&
               ProfileManager::Instance()->HasCard(weapon.friendlyID);
    });
    // The first match in the order of the definitions wins. If the player's side, premium or not,
    // has nothing for this type and region, the result is null; the other side isn't tried.
    const auto found = std::ranges::find_if(weapons, [&](const WeaponCardDefinition& weapon) {
        return weapon.recommended && weapon.weaponType == weaponType && weapon.minRegion <= region && region <= weapon.maxRegion &&
               weapon.GetIsPremiumWeapon() == hasPremium;
    });
    return found == weapons.end() ? nullptr : &*found;
}

std::string FallbackWeaponID(std::string_view wepID)
{
    const WeaponCardDefinition* weapon = FindWeapon(wepID);
    std::string fallback;
    if (weapon)
        for (const std::string& entry : MetaConstsManager::metaConsts->weaponFallbacks)
            if (const std::size_t colon = entry.find(':'); colon != entry.npos && entry.substr(0, colon) == weapon->weaponType)
                fallback = entry.substr(colon + 1, entry.find(':', colon + 1) - colon - 1);
    return fallback;
}

std::string StripTypeAndRarity(std::string_view type, std::string_view strip)
{
    std::string text(strip);
    // "rifleCommonEpic" first becomes "rifleEpic", then "Epic". An empty type removes nothing.
    RemoveAll(text, "Common");
    RemoveAll(text, type);
    return text;
}

std::string GetBulletSkinProjectileIDFromFriendlyID(std::string_view bsFriendlyID)
{
    const auto* skin = CardDefinitionManager::CardDefinition<BulletSkinCardDefinition>(bsFriendlyID);
    return skin ? skin->projectileID : "";
}

std::vector<std::string> GetAllBulletSkinCardNames()
{
    std::vector<std::string> names;
    for (const BulletSkinCardDefinition& skin : CardDefinitionManager::CardDefinitions<BulletSkinCardDefinition>())
        if (!skin.projectileID.empty())
            names.push_back(skin.friendlyID);
    return names;
}

bool GetIsPremiumBulletSkin(const BulletSkinCardDefinition& skinDef)
{
    return IsPremium(skinDef.purchaseID);
}

bool GetIsPremiumWeaponSkin(const WeaponSkinCardDefinition& skinDef)
{
    return IsPremium(skinDef.purchaseID);
}
