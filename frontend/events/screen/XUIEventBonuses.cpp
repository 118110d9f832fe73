/*
 * Fills the widget that splits an event's possible points into a base and the bonuses on top, and
 * reports taps on the buttons lying over the numbers. WhenBound ties the buttons that the template
 * has to onClick, and Show writes one set of values into the texts. Nothing is kept between calls,
 * so Show needs the full set each time. Whether there is a weapon bonus decides between the
 * weapon's element and the damage button.
 */
#include "frontend/events/screen/XUIEventBonuses.h"

#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

void ShowBonus(UITextBlock& block, std::int64_t bonus)
{
    // Only a gain gets its sign here: 250 becomes "+250", while 0 stays bare and takes the third
    // colour.
    block.SetText(fmt::format("{}{}", bonus > 0 ? "+" : "", FormatNumber(bonus)));
    block.SetFontColour(bonus > 0 ? UIPalette::cGain : bonus < 0 ? UIPalette::cLoss : UIPalette::cGyL);
}

} // namespace

void XUIEventBonuses::WhenBound()
{
    for (const auto& [button, number] : {std::pair(buttonDamage.Get(), Number::Damage), std::pair(buttonLimit.Get(), Number::Limit),
                                         std::pair(buttonWeapon.Get(), Number::Weapon), std::pair(buttonSquad.Get(), Number::Squad),
                                         std::pair(buttonPerks.Get(), Number::Perks)})
        if (button)
            button->WhenClicked(Bind(this, [number, source = Ref(button)](XUIEventBonuses& self) {
                // Looked up at the tap, so onClick may be set or changed after binding.
                if (self.onClick)
                    self.onClick(number, *source);
            }));
}

void XUIEventBonuses::Show(const Bonuses& bonuses)
{
    uiTextBlockTitle->SetText(bonuses.title);
    uiTextBlockTotal->SetText(FormatNumber(bonuses.total));
    SafeUI::SetSprite(uiImageBase, bonuses.baseSprite);
    uiTextBlockBasePrompt->SetText(bonuses.base);
    uiTextBlockBase->SetText(FormatNumber(bonuses.baseValue));
    uiElementWeapon->SetVisibility(bonuses.weapon ? Visible : Collapsed);
    if (buttonDamage)
        buttonDamage->SetVisibility(bonuses.weapon ? Collapsed : Visible);
    for (XUIButtonHelper* button : {buttonLimit.Get(), buttonWeapon.Get(), buttonSquad.Get(), buttonPerks.Get()})
        if (button)
            button->SetVisibility(Collapsed);
    ShowBonus(*uiTextBlockWeapon, bonuses.weapon.value_or(0));
    ShowBonus(*uiTextBlockSquad, bonuses.squad);
    ShowBonus(*uiTextBlockPerks, bonuses.perks);
    uiElementEnergy->SetVisibility(bonuses.energy ? Visible : Collapsed);
    ShowBonus(*uiTextBlockEnergy, bonuses.energy.value_or(0));
    ShowBonus(*uiTextBlockOverkill, bonuses.overkill.value_or(0));
    // Has to follow ShowBonus, which would otherwise write a 0 over this text. The colour for 0
    // stays.
    if (!bonuses.overkill)
        uiTextBlockOverkill->SetText(TextManager::Msg("TX_EVENTMISSION_Overkill_FrenzyState_Off"));
}

#include "frontend/events/screen/XUIEventBonuses.described.h"
