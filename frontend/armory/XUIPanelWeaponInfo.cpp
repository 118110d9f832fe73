/*
 * Fills the same two lines either with a weapon's name and type or with two given texts. As both
 * ways share these elements, each sets the font colours and the visibility of the region anew, or
 * those of the other would remain. The gradients are only switched for weapons.
 */
#include "frontend/armory/XUIPanelWeaponInfo.h"

#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

void XUIPanelWeaponInfo::Populate(const WeaponCardDefinition& weapon) const
{
    // A weapon with one star gets the plain gradient, one with two the premium gradient and
    // another colour for its type.
    const bool isRare = weapon.starRating > 1;
    uiElementPremiumGradient->SetVisibility(isRare ? Visible : Hidden);
    uiElementNonPremiumGradient->SetVisibility(isRare ? Hidden : Visible);
    uiTextBlockName->SetText(GetResolvedWeaponNameText(weapon.friendlyID));
    uiTextBlockName->SetFontColour(UIPalette::cW);
    uiTextBlockType->SetText(GetResolvedWeaponTypeTextWithPremium(weapon.friendlyID));
    uiTextBlockType->SetFontColour(isRare ? detail::Rgb(0xF7CF88) : detail::Rgb(0x718C8C));
    uiTextBlockRegion->SetText(GetResolvedWeaponRegionText(weapon.friendlyID));
    uiElementRegion->SetVisibility(Visible);
}

void XUIPanelWeaponInfo::Populate(const std::string& textMain, const std::string& textSub) const
{
    uiElementRegion->SetVisibility(Collapsed);
    for (const auto& [textBlock, text] : {std::pair(&uiTextBlockName, textMain), std::pair(&uiTextBlockType, textSub)}) {
        (*textBlock)->SetText(text);
        (*textBlock)->SetFontColour(UIPalette::cW);
    }
}

#include "frontend/armory/XUIPanelWeaponInfo.described.h"
