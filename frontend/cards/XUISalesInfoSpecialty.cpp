/*
 * Turns the message for a weapon's statistic into an icon, a big text and a plain text.
 * ExtractValues takes tokens out of the message to find the first two, and PopulateSpecialty
 * collapses whichever of the three parts it can do without.
 */
#include "frontend/cards/XUISalesInfoSpecialty.h"

#include "cards/ThemeManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

// Any code that isn't listed, an empty one too, gives Zombie.
ThemeManager::Theme GetTheme(std::string_view code)
{
    using enum ThemeManager::Theme;
    return code == ":A" ? Alien : code == ":M" ? Dobo : code == ":P" ? Polar : code == ":R" ? Robot : Zombie;
}

} // namespace

XUISalesInfoSpecialty::Values XUISalesInfoSpecialty::ExtractValues(std::string_view name, const WeaponCardDefinition* weapon)
{
    Values values{.text = TextManager::Msg(fmt::format("TX_WEAPON_Statistic_{}", name))};
    // The token's name is passed without its colon, so the code keeps it, as GetTheme expects.
    // "M:" below includes it.
    if (std::string code; ExtractToken("I", values.text, code))
        values.sprite = ThemeManager::GetAtlasSprite_Medal(GetTheme(code));
    // A big text in the message goes before the weapon's factor. The extraction stands first in
    // the condition, so it also runs without a weapon, when the factor is 0.
    if (const float factor = weapon ? weapon->GetDamageBonusOrFull(name) : 0;
        !ExtractToken("M:", values.text, values.textBig) && factor > 0)
        values.textBig = "×" + FormatFPNumber1DP(factor, true);
    return values;
}

void XUISalesInfoSpecialty::PopulateSpecialty(std::string_view name, const WeaponCardDefinition* weapon, bool showBackground,
                                              Color textColourDefault, Color textColourOnBackground) const
{
    const Values values = ExtractValues(name, weapon);
    if (!values.sprite.empty()) {
        uiImageSpecialtyIcon->SetAtlas(UIAtlas::FindWithSprite(values.sprite));
        uiImageSpecialtyIcon->SetAtlasSprite(values.sprite);
    }
    uiImageSpecialtyIcon->SetVisibility(values.sprite.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
    uiTextBlockSpecialtyBig->SetText(values.textBig);
    uiTextBlockSpecialtyBig->SetVisibility(values.textBig.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
    uiTextBlockSpecialty->SetText(values.text);
    // Only the red, green and blue are replaced; the text keeps its own alpha.
    uiTextBlockSpecialty->SetFontColour(
        SetRGB(uiTextBlockSpecialty->GetFontColour(), showBackground ? textColourOnBackground : textColourDefault));
    for (const Ref<UIElement>& element : uiBackgroundElements)
        element->SetVisibility(showBackground ? VisibilityType::Visible : VisibilityType::Hidden);
}

#include "frontend/cards/XUISalesInfoSpecialty.described.h"
