#include "frontend/cards/XUICardInfoTypeA.h"

#include "cards/FriendlyIDData.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/cards/CardLook.h"
#include "ui/render/UIAtlas.h"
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
        ShowOnly(nullptr);
    } else if (look.kind == CardLook::Kind::Weapon) {
        ShowWeapon(look);
    } else {
        ShowCard(look, alternativeCardCount);
    }
    Show();
}

void XUICardInfoTypeA::PopulateAsText(const std::string& textMain, const std::string& textSub) const
{
    ShowOnly(uiElementWeapon);
    if (!uiElementWeapon)
        return;
    uiBorderWeaponRegion->SetVisibility(VisibilityType::Collapsed);
    uiTextBlockWeaponRegion->SetText("");
    uiTextBlockWeaponName->SetText(textMain);
    uiTextBlockWeaponType->SetText(textSub);
}

void XUICardInfoTypeA::ShowOnly(const UIElement* shown) const
{
    for (UIElement* each : {uiElementCard.Get(), uiElementCommodity.Get(), uiElementWeapon.Get()})
        SafeUI::SetVisibility(each, each == shown ? VisibilityType::Visible : VisibilityType::Collapsed);
}

void XUICardInfoTypeA::ShowWeapon(const CardLook& look) const
{
    ShowOnly(uiElementWeapon);
    if (!uiElementWeapon)
        return;
    const bool isPremium = static_cast<const WeaponCardDefinition&>(*look.definition).GetIsPremiumWeapon();
    const char* sprite = isPremium ? "Block_Yellow" : "Block_Grey";
    uiBorderWeaponRegion->SetAtlas(UIAtlas::FindWithSprite(sprite));
    uiBorderWeaponRegion->SetAtlasSprite(sprite);
    uiBorderWeaponRegion->SetVisibility(VisibilityType::Visible);
    const std::string& id = look.definition->friendlyID;
    uiTextBlockWeaponRegion->SetFontColour(isPremium ? UIPalette::cBk : UIPalette::cW);
    uiTextBlockWeaponRegion->SetText(GetResolvedWeaponRegionText(id));
    uiTextBlockWeaponName->SetText(GetResolvedWeaponNameText(id));
    uiTextBlockWeaponType->SetText(GetResolvedWeaponTypeTextWithPremium(id));
}

void XUICardInfoTypeA::ShowCard(const CardLook& look, const std::string& count) const
{
    using enum CardLook::Kind;

    ShowOnly(uiElementCard);
    const bool hasName = look.HasProgress() || look.kind == BulletSkin || look.kind == WeaponSkin;
    uiTextBlockCardName->SetText(hasName ? look.name : "");
    if (!count.empty())
        uiTextBlockCardCount->SetText(count);
    else
        uiTextBlockCardCount->SetText(look.count < 0 ? look.countAsString : "X" + FormatNumber(look.count));
    SafeUI::SetVisibility(uiImageCardCount, count.empty() ? VisibilityType::Visible : VisibilityType::Collapsed);
}

#include "frontend/cards/XUICardInfoTypeA.described.h"
