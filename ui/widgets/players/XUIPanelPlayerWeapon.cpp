/*
 * Fills the panel with a weapon's name, region and type, and picks between a premium look and a
 * plain one by its stars.
 */
#include "ui/widgets/players/XUIPanelPlayerWeapon.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

void XUIPanelPlayerWeapon::Populate(const std::string& weaponID)
{
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID);
    // An empty or unknown id finds no definition, and then name and region are emptied.
    uiTextBlockName->SetText(weapon ? GetResolvedWeaponNameText(weaponID) : "");
    uiTextBlockRegion->SetText(weapon ? GetResolvedWeaponRegionText(weaponID) : "");
    if (!weapon)
        return;
    // From two stars on, the premium gradient replaces the other, and the type's text gets another
    // key and colour. The key begins with "TX_WeaponTypePremium_" for two stars and with
    // "TX_WeaponType_" for one.
    const bool isPremium = weapon->starRating > 1;
    using enum UIElement::VisibilityType;
    uiElementPremiumGradient->SetVisibility(isPremium ? Visible : Hidden);
    uiElementNonPremiumGradient->SetVisibility(isPremium ? Hidden : Visible);
    uiTextBlockWeaponType->SetText(TextManager::Msg(fmt::format("TX_WeaponType{}_{}", isPremium ? "Premium" : "", weapon->weaponType)));
    uiTextBlockWeaponType->SetFontColour(detail::Rgb(isPremium ? 0xF7CF88 : 0x718C8C));
}

#include "ui/widgets/players/XUIPanelPlayerWeapon.described.h"
