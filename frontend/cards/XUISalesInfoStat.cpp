/*
 * Turns a weapon's stat, or a named statistic with its finished value, into a name, a value and
 * perhaps a sprite, and lays these out in one grid row. Both PopulateStat overloads end in Show,
 * which sets the icon, the texts and the column width anew, so a row can be filled again with
 * other content.
 */
#include "frontend/cards/XUISalesInfoStat.h"

#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/EnumHelper.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

// Empty for a statistic without an icon, which makes Show collapse the picture. The names are
// compared exactly, case included.
std::string GetSprite(std::string_view statistic)
{
    if (statistic == "ArenaWinStreaks" || statistic == "PvPWinStreaks" || statistic == "WinStreaks")
        return "MET_Icon_WinningStreak";
    if (statistic == "PvPTrophies")
        return "MET_commodityTrophy";
    if (statistic == "ArenaKillStreak")
        return "MET_Icon_KillingStreak";
    return statistic == "ClanPoints" ? "Icon_Points_CLan" : "";
}

} // namespace

void XUISalesInfoStat::PopulateStat(const WeaponCardDefinition& def, WeaponStatID statID, CardPreview::UpgradeState upgradeState) const
{
    const std::string& id = def.friendlyID;
    // The current value and both ends of a range pass through GetBuffedStat before they are
    // formatted, so they can be compared with each other.
    const auto format = [&](float stat, bool withUnits) {
        return FormatStatValue(statID, GetBuffedStat(id, statID, stat), true, withUnits);
    };
    // The lower end is formatted without units, so a range names them once, after its upper end.
    const std::string value =
        upgradeState == CardPreview::UpgradeState::Current
            ? format(GetWeaponStat(id, statID), true)
            : fmt::format("{}-{}", format(GetMinWeaponStat(id, statID), false), format(GetMaxWeaponStat(id, statID), true));
    // The text key contains the enumerator's name, so renaming an enumerator changes which text is
    // looked up.
    Show(TextManager::Msg(fmt::format("TX_WeaponStat_{}", EnumHelper::EnumName(statID))), value, "");
}

void XUISalesInfoStat::PopulateStat(const std::string& name, const std::string& value) const
{
    // Only the text is taken from there. The sprite comes from GetSprite, and the large text isn't
    // shown in this row.
    Show(XUISalesInfoSpecialty::ExtractValues(name).text, UIPalette::Expand(value), GetSprite(name));
}

void XUISalesInfoStat::Show(const std::string& name, const std::string& value, const std::string& sprite) const
{
    // A layout may lack the picture. The row is then arranged as without an icon, even if there is
    // a sprite.
    const bool hasIcon = uiImageStatIcon && !sprite.empty();
    if (hasIcon) {
        uiImageStatIcon->SetAtlas(UIAtlas::FindWithSprite(sprite));
        uiImageStatIcon->SetAtlasSprite(sprite);
    }
    SafeUI::SetVisibility(uiImageStatIcon, hasIcon ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    uiTextBlockStatName->SetText(name);

    // Without an icon, the value takes its place, too.
    uiTextBlockStatValue->SetText(value);
    uiTextBlockStatValue->SetColumn(hasIcon ? 2 : 1);
    uiTextBlockStatValue->SetColumnSpan(hasIcon ? 1 : 2);
    uiTextBlockStatValue->SetMaxWidth(hasIcon ? 64 : 200);
    uiTextBlockStatValue->SetTextHorizontalAlignment(hasIcon ? UITextBlock::TextHorizontalAlignmentType::Center
                                                             : UITextBlock::TextHorizontalAlignmentType::Left);
    // The definitions are copied, changed and set again as a whole, so the other columns keep
    // their widths. With fewer than two columns, at(1) throws.
    auto& grid = GetSceneObject().RequireComponent<UIGrid>();
    std::vector<UIGridColumn> columns = grid.GetColumnDefinitions();
    columns.at(1).width = hasIcon ? UIGridLength{.unit = UIGridUnitType::Auto} : UIGridLength{.unit = UIGridUnitType::Pixel, .value = 28};
    grid.SetColumnDefinitions(columns);
}

#include "frontend/cards/XUISalesInfoStat.described.h"
