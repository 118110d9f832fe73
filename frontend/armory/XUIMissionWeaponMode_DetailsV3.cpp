/*
 * Fills the large card of a weapon and marks it as selected or not. Populate lets the header write
 * its texts first, then changes some of them for weapons of an event, which also go without the
 * premium marks, the offer and the killing spree. An owned weapon shows the mean of its parts'
 * normalized stats as progress, where one that isn't owned may show an offer.
 */
#include "frontend/armory/XUIMissionWeaponMode_DetailsV3.h"

#include "cards/ThemeManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/armory/XUIWeaponHeader.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "player/ProfileManager.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

namespace
{

void ShowAll(const std::vector<Ref<UIElement>>& elements, bool show)
{
    for (const Ref<UIElement>& element : elements)
        element->SetVisibility(show ? Visible : Collapsed);
}

} // namespace

void XUIMissionWeaponMode_DetailsV3::Populate(const WeaponCardDefinition& weapon)
{
    const std::string& weaponID = weapon.friendlyID;
    const bool isOwned = ProfileManager::Instance()->HasCard(weaponID);
    const ThemeManager::Theme theme = ThemeManager::GetWeaponTheme(weapon);
    const bool isThemed = theme != ThemeManager::Theme::Unknown;

    header->Show(weapon);
    // Has to come after header->Show, or the header's plain type would replace this one.
    if (isThemed)
        header->uiTextBlockType->SetText(TextManager::Msg(ThemeManager::GetWeaponTypePremiumPrefix(theme) + weapon.weaponType));
    SafeUI::SetText(uiTextBlockTitleOutline, header->uiTextBlockTitle->GetText());
    SafeUI::SetVisibility(uiTextBlockTitleOutline, isThemed ? Visible : Collapsed);
    // The title gives way only if this layout has an outline. Without that check, an event weapon
    // on a card with no outline would show no name.
    header->uiTextBlockTitle->SetVisibility(isThemed && uiTextBlockTitleOutline ? Collapsed : Visible);

    // With a rating of 3 and five images, 0 to 2 are visible and 3 and 4 collapsed. A rating above
    // the number of images shows them all.
    for (std::size_t i = 0; i < uiImageStars.size(); ++i)
        uiImageStars[i]->SetVisibility(static_cast<std::int32_t>(i) < weapon.starRating ? Visible : Collapsed);
    ShowAll(doboEventElements, theme == ThemeManager::Theme::Dobo);
    ShowAll(premiumElements, weapon.GetIsPremiumWeapon() && !isThemed);

    uiGridProgress->SetVisibility(isOwned ? Visible : Collapsed);
    uiImageProgress->SetFillAmount(isOwned ? TotalWeaponStatNormalized(weapon) : 0);
    // Never true together with the progress bar, which needs the weapon to be owned.
    const bool hasOffer = !isOwned && !isThemed && !weapon.offer.empty();
    uiGridSpecialOfferInfo->SetVisibility(hasOffer ? Visible : Collapsed);
    if (hasOffer)
        uiTextBlockSpecialOfferInfo->SetText(TextManager::Msg("TX_WEAPON_Statistic_" + weapon.offer));

    // Rounded before the test against 0, so that a bonus of 0.4 adds nothing instead of "+0".
    // Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4.
    const auto bonus = RoundHalfToEven(BuffManager::Instance()->GetWeaponBuffValue(weaponID, BuffManager::ArenaMaxKillingSpreeHash));
    statKillingSpree->PopulateStat("ArenaKillStreak",
                                   fmt::format("{}{}", weapon.maxKillingSpree, bonus != 0 ? fmt::format(" <C:G>+{:.0f}", bonus) : ""));
    // A base value of 0 hides the stat even if there is a bonus.
    statKillingSpree->GetUI().SetVisibility(isThemed || weapon.maxKillingSpree == 0 ? Collapsed : Visible);
}

// Tells where the current value lies between the weapon's own limits: with 20, 60 and a current 30
// it is 10 / 40 = 0.25. Equal limits would divide by zero, so they give 0. Nothing is clamped.
float XUIMissionWeaponMode_DetailsV3::WeaponStatNormalized(const WeaponCardDefinition& weapon, WeaponStatID statID)
{
    const float least = GetMinWeaponStat(weapon.friendlyID, statID);
    const float range = GetMaxWeaponStat(weapon.friendlyID, statID) - least;
    return range == 0 ? 0 : (GetWeaponStat(weapon.friendlyID, statID) - least) / range;
}

float XUIMissionWeaponMode_DetailsV3::TotalWeaponStatNormalized(const WeaponCardDefinition& weapon)
{
    float sum = 0;
    int count = 0;
    // partIDList and partWeaponStatIDList run in parallel, so an index must mean the same part in
    // both. Parts the weapon lacks don't count, but one with equal limits counts as 0 and lowers
    // the mean: 0.5, 1 and 0 give 0.5.
    for (std::size_t i = 0; i < partIDList.size(); ++i)
        if (partIDList[i] != "thermal" && GetPartDefFromType(weapon.friendlyID, partIDList[i])) {
            sum += WeaponStatNormalized(weapon, partWeaponStatIDList[i]);
            ++count;
        }
    return count == 0 ? 0 : sum / static_cast<float>(count);
}

void XUIMissionWeaponMode_DetailsV3::SetSelected(bool selected) const
{
    constexpr float selectedScale = 1.05f, selectedShift = 6; // In layout units.

    ShowAll(panelSelectedElements, selected);
    ShowAll(panelUnselectedElements, !selected);
    // Both cases set scale, offset and order in full, so that deselecting undoes what selecting
    // did. The higher index lifts the enlarged card over those that stay at 2.
    auto& element = GetSceneObject().RequireComponent<UIElement>();
    element.SetScale(selected ? Vector2{selectedScale, selectedScale} : Vector2{1, 1});
    element.SetOffset({selected ? selectedShift : 0, 0});
    element.SetZIndex(selected ? 5 : 2);
    const Look& look = selected ? lookSelected : lookDefault;
    header->uiTextBlockTitle->SetFontColour(look.name);
    // Either gradient may be missing from a layout.
    if (uiGradient1)
        uiGradient1->SetGradient1(look.gradient1);
    if (uiGradient2)
        uiGradient2->SetGradient1(look.gradient2);
}

#include "frontend/armory/XUIMissionWeaponMode_DetailsV3.described.h"
