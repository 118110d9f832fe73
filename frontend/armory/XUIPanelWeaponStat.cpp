/*
 * Shows one stat of a weapon as a button with sprite and value, a name, an upgrade sign and a row
 * of bars. Show keeps a copy of the criteria, and ColourBars works out every bar from that copy,
 * so the bars can be redrawn later without the caller. While an upgrade is under way, EachFrame
 * redraws them to make the next bar blink.
 */
#include "frontend/armory/XUIPanelWeaponStat.h"

#include "cards/ThemeManager.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Time.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr Color colourProgressDefault = detail::Rgb(0xFFFFFF, 51);
constexpr Color colourProgressSet = UIPalette::cW;
constexpr Color colourProgressRequired = UIPalette::cRequired;
constexpr Color colourProgressSuggested = UIPalette::cRecommended;

// The event's name for damage needs all of it: the Damage stat, a weapon, a mission type with a
// known theme, and a bonus above 0 against that theme. Otherwise the name is that of the part.
std::string GetStatName(WeaponStatID stat, std::string_view missionType, const WeaponCardDefinition* weapon)
{
    const ThemeManager::Theme theme = ThemeManager::GetThemeFromMissionType(missionType);
    const bool isOfEvent = stat == WeaponStatID::Damage && weapon && theme != ThemeManager::Theme::Unknown &&
                           weapon->GetDamageBonusOrFull(ThemeManager::GetDamageBuff(theme)) > 0;
    return isOfEvent ? XUISalesInfoSpecialty::ExtractValues(ThemeManager::GetDamageBuff(theme)).text
                     : TextManager::Msg(fmt::format("TX_WeaponPart_{}", GetStatIDAsPartType(stat)));
}

} // namespace

void XUIPanelWeaponStat::WhenBound()
{
    button->SetEventHandler(Bind(this, [](XUIPanelWeaponStat& self, UIControl&) {
        if (const auto onClick = self.onClickDel)
            onClick(self);
    }));
}

void XUIPanelWeaponStat::InstallEventHandlers()
{
    button->InstallEventHandlers();
}

void XUIPanelWeaponStat::RemoveEventHandlers()
{
    button->RemoveEventHandlers();
}

void XUIPanelWeaponStat::Show(const CriteriaPanelData& data, int newRegion, std::string_view missionType,
                              const WeaponCardDefinition* weapon)
{
    // Has to come first: ColourBars and GetIsRequired read the copy and not the argument.
    criteria = data;
    region = newRegion;
    const WeaponStatID stat = criteria.statID;
    const std::string sprite = GetWeaponPartSprite(GetStatIDAsPartType(stat));
    button->SetImageAtlasSprite(sprite, UIAtlas::FindWithSprite(sprite));
    std::string value = FormatStatValue(stat, criteria.statValue, true, true);
    // A next value of 0 or less means there is none to show; otherwise both stand in one text,
    // parted by ">".
    if (criteria.statValueNext > 0)
        value += ">" + FormatStatValue(stat, criteria.statValueNext, false, true);
    button->SetText(value);
    SafeUI::SetText(uiTextBlockStatName, GetStatName(stat, missionType, weapon));
    ColourBars();
    const bool isEnough = criteria.state != State::Required && criteria.state != State::Suggested;
    uiImageUpgrade->SetVisibility(isEnough ? Collapsed : Visible);
    uiImageUpgrade->SetVertexColour(GetIsRequired() ? colourProgressRequired : colourProgressSuggested);
    GetUI().SetVisibility(Visible);
}

void XUIPanelWeaponStat::SetIsUpgrading(bool value)
{
    // Redraws only on a change. That matters when it ends, too: EachFrame stops then, and a bar
    // that was just lit would stay so.
    if (std::exchange(isUpgrading, value) != value)
        ColourBars();
}

void XUIPanelWeaponStat::EachFrame()
{
    if (isUpgrading)
        ColourBars();
}

void XUIPanelWeaponStat::ColourBars() const
{
    // Lit while the whole part of the time is odd: at 3.7 it's on, at 4.2 off.
    const bool isLit = isUpgrading && std::int64_t(Time::time) % 2 != 0;
    for (std::int32_t i = 0; i < std::int32_t(uiBorderProgressBars.size()); ++i) {
        // With level 2, two wanted upgrades and five bars, bars 0 and 1 are set, 2 and 3 wanted,
        // and 4 has the default colour. During an upgrade bar 2 changes between set and wanted.
        const bool isSet = i < criteria.currentLevel || (isLit && i == criteria.currentLevel);
        // Also true for bars below the level, so isSet has to be asked first when the colour is
        // chosen.
        const bool isWanted = i - criteria.currentLevel < criteria.numUpgrades;
        const Color wanted = GetIsRequired() ? colourProgressRequired : colourProgressSuggested;
        uiBorderProgressBars[std::size_t(i)]->SetVertexColour(isSet ? colourProgressSet : isWanted ? wanted : colourProgressDefault);
    }
}

#include "frontend/armory/XUIPanelWeaponStat.described.h"
