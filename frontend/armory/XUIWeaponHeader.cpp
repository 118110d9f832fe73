/*
 * Fills the header for a weapon, a weapon skin or a bullet skin. Each public Show turns its
 * definition into a Face, and the private Show puts that on the widgets. What a kind of card
 * doesn't set stays empty there, and emptiness is what hides a widget, so the header can pass from
 * one kind to another without being cleared.
 */
#include "frontend/armory/XUIWeaponHeader.h"

#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "player/ProfileManager.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

namespace
{

// A text that stays the same is left alone, so that showing the same card again doesn't start its
// typing anew.
void Type(UITextBlock& textBlock, const std::string& text)
{
    if (textBlock.GetText() == text)
        return;
    textBlock.SetText(text);
    UITextTyper::RestartTyperText(textBlock);
}

} // namespace

void XUIWeaponHeader::Show(const WeaponCardDefinition& weapon) const
{
    const SharedCard card = ProfileManager::Instance()->FindCard(weapon.friendlyID);
    // The level needs a card in the profile and the consent of GetShowWeaponLevel: a value of 3
    // gives "+3". Without either it stays empty, and its widgets collapse.
    Show(Face{.title = GetResolvedWeaponNameText(weapon.friendlyID),
              .type = GetResolvedWeaponTypeTextWithPremium(weapon.friendlyID),
              .zone = GetResolvedWeaponRegionText(weapon.friendlyID),
              .level = card && GetShowWeaponLevel(*card) ? "+" + FormatNumber(card->value) : "",
              .isPremium = weapon.GetIsPremiumWeapon()});
}

void XUIWeaponHeader::Show(const WeaponSkinCardDefinition& skin) const
{
    const bool isPremium = GetIsPremiumWeaponSkin(skin);
    Show(Face{.title = TextManager::Msg("TX_WeaponSkinName_" + skin.friendlyID),
              .type = TextManager::Msg(isPremium ? "TX_WeaponSkinTypePremium" : "TX_WeaponSkinType"),
              .isPremium = isPremium});
}

void XUIWeaponHeader::Show(const BulletSkinCardDefinition& skin) const
{
    const bool isPremium = GetIsPremiumBulletSkin(skin);
    // No zone is given here: the sprite takes its place and alone keeps the border visible.
    Show(Face{.title = TextManager::Msg("TX_BulletSkinName_" + skin.friendlyID),
              .type = TextManager::Msg(isPremium ? "TX_BulletSkinTypePremium" : "TX_BulletSkinType"),
              .sprite = "MET_Bullets",
              .isPremium = isPremium});
}

void XUIWeaponHeader::Show(const Face& face) const
{
    Type(*uiTextBlockTitle, face.title);
    Type(*uiTextBlockType, face.type);
    uiTextBlockZone->SetText(face.zone);
    uiTextBlockZone->SetFontColour(face.isPremium ? UIPalette::cBk : UIPalette::cW);
    uiBorderZone->SetAtlasSprite(face.isPremium ? "Block_Yellow" : "Block_Grey");
    // The border serves the regions and the sprite alike, so it goes only if both are empty, as
    // for a weapon skin.
    uiBorderZone->SetVisibility(face.zone.empty() && face.sprite.empty() ? Hidden : Visible);
    uiImageZone->SetVisibility(face.sprite.empty() ? Hidden : Visible);
    if (!face.sprite.empty()) {
        uiImageZone->SetAtlas(UIAtlas::FindWithSprite(face.sprite));
        uiImageZone->SetAtlasSprite(face.sprite);
    }
    SafeUI::SetText(uiTextBlockLevel, face.level);
    SafeUI::SetVisibility(uiTextBlockLevel, face.level.empty() ? Collapsed : Visible);
    SafeUI::SetVisibility(uiBorderLevel, face.level.empty() ? Collapsed : Visible);
}

#include "frontend/armory/XUIWeaponHeader.described.h"
