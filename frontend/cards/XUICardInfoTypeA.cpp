/*
 * Fills the caption of a reward and shows the one element that suits its kind, while the others
 * collapse. Populate sorts the card into commodity, unknown, weapon or other card, in that order,
 * and then makes the caption itself visible. Weapons have two layouts: the panel if there is one,
 * else the single text blocks. Texts in collapsed elements stay as they were, since each fill
 * writes only to the element it shows.
 */
#include "frontend/cards/XUICardInfoTypeA.h"

#include "cards/FriendlyIDData.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/armory/XUIPanelWeaponInfo.h"
#include "frontend/cards/CardLook.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/UIPalette.h"

using VisibilityType = UIElement::VisibilityType;

void XUICardInfoTypeA::Populate(const std::string& cardID) const
{
    Populate(FriendlyIDData(cardID));
}

void XUICardInfoTypeA::Populate(const FriendlyIDData& cardData, const std::string& alternativeCardCount) const
{
    if (const auto amount = cardData.GetCommodityValue()) {
        uiTextBlockCommodity->SetText(FormatNumber(amount->value));
        ShowOnly(uiElementCommodity);
    } else if (const CardLook look = CardLook::Of(cardData); !look.definition) {
        // Null collapses all the elements, yet Show below still makes the caption visible, so it
        // keeps its place but is empty.
        ShowOnly(nullptr);
    } else if (look.kind == CardLook::Kind::Weapon) {
        // The cast isn't checked at run time. It relies on the kind Weapon being given only to
        // looks whose definition is a WeaponCardDefinition.
        ShowWeapon(static_cast<const WeaponCardDefinition&>(*look.definition));
    } else {
        ShowCard(look, alternativeCardCount);
    }
    Show();
}

// Uses the weapon's layout for any two texts. Unlike Populate it doesn't call Show, so a hidden
// caption stays hidden.
void XUICardInfoTypeA::PopulateAsText(const std::string& textMain, const std::string& textSub) const
{
    ShowOnly(GetWeaponElement());
    if (weaponInfo) {
        weaponInfo->Populate(textMain, textSub);
    } else if (uiElementWeapon) {
        uiTextBlockWeaponName->SetText(textMain);
        uiTextBlockWeaponType->SetText(textSub);
        uiTextBlockWeaponRegion->SetText("");
        uiBorderWeaponRegion->SetVisibility(VisibilityType::Collapsed);
    }
}

void XUICardInfoTypeA::ShowWeapon(const WeaponCardDefinition& weapon) const
{
    ShowOnly(GetWeaponElement());
    if (weaponInfo) {
        weaponInfo->Populate(weapon);
    } else if (uiElementWeapon) {
        const bool isPremium = weapon.GetIsPremiumWeapon();
        uiTextBlockWeaponName->SetText(GetResolvedWeaponNameText(weapon.friendlyID));
        uiTextBlockWeaponType->SetText(GetResolvedWeaponTypeTextWithPremium(weapon.friendlyID));
        uiTextBlockWeaponRegion->SetText(GetResolvedWeaponRegionText(weapon.friendlyID));
        uiTextBlockWeaponRegion->SetFontColour(isPremium ? UIPalette::cBk : UIPalette::cW);
        uiBorderWeaponRegion->SetAtlasSprite(isPremium ? "Block_Yellow" : "Block_Grey");
        // PopulateAsText may have collapsed it.
        uiBorderWeaponRegion->SetVisibility(VisibilityType::Visible);
    }
}

UIElement* XUICardInfoTypeA::GetWeaponElement() const
{
    return weaponInfo ? weaponInfo->GetSceneObject().GetComponent<UIElement>() : uiElementWeapon.Get();
}

void XUICardInfoTypeA::ShowOnly(const UIElement* shown) const
{
    // With a panel, uiElementWeapon differs from the weapon element and collapses. Without one,
    // the same element is in the list twice and gets the same visibility both times.
    for (UIElement* each : {uiElementCard.Get(), uiElementCommodity.Get(), uiElementWeapon.Get(), GetWeaponElement()})
        SafeUI::SetVisibility(each, each == shown ? VisibilityType::Visible : VisibilityType::Collapsed);
}

void XUICardInfoTypeA::ShowCard(const CardLook& look, const std::string& count) const
{
    using enum CardLook::Kind;

    ShowOnly(uiElementCard);
    // Other kinds get an empty text, which also clears the name of the card shown before.
    const bool hasName = look.HasProgress() || look.kind == BulletSkin || look.kind == WeaponSkin;
    uiTextBlockCardName->SetText(hasName ? look.name : "");
    // A given text wins. Otherwise a count of 3 reads "X3", and a negative count means that the
    // look brings its own text in countAsString.
    if (!count.empty())
        uiTextBlockCardCount->SetText(count);
    else
        uiTextBlockCardCount->SetText(look.count < 0 ? look.countAsString : "X" + FormatNumber(look.count));
    SafeUI::SetVisibility(uiImageCardCount, count.empty() ? VisibilityType::Visible : VisibilityType::Collapsed);
}

#include "frontend/cards/XUICardInfoTypeA.described.h"
