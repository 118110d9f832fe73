/*
 * Compares the equipped weapon with what a mission asks, one criterion to a row, and counts what
 * falls short. ShowAll hands out the rows in order: the weapon type first, then the entries of
 * BuildCriteriaPanelData2 from last to first. Each ShowFor method either fills its row through
 * Show and returns true, or collapses it and returns false, and then the same row goes to the next
 * criterion.
 */
#include "frontend/map/XUIPanelWeaponCriteria.h"

#include <ranges>

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EnumHelper.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/data/MissionWeaponSpec.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

XUIPanelWeaponCriteria::Counts XUIPanelWeaponCriteria::ShowAll(const std::vector<Ref<XUIPanelWeaponCriteria>>& rows,
                                                               const Criteria& criteria)
{
    Counts counts;
    auto row = rows.begin();
    const bool isCash = criteria.missionType == MissionWords::cashMissionType;
    const std::string weaponType = criteria.required ? criteria.required->type : "";
    // Null if no definition is found for the weapon that is equipped for this mission type and
    // weapon type.
    const auto* weapon =
        CardDefinitionManager::CardDefinition<WeaponCardDefinition>(GetEquippedLocalWeaponByType(criteria.missionType, weaponType));
    // An empty weapon type returns false, so the first row stays free for the criteria below.
    if (row != rows.end() && (*row)->ShowForWeaponType(weaponType, weapon && weapon->minRegion > 0)) {
        counts.required += !weapon;
        ++row;
    }
    const bool isMissing = !weapon && !weaponType.empty(); // Then nothing else matters.
    // With the weapon missing, the list is empty: the type's row is the only one shown, and the
    // rest collapse.
    const CriteriaRows data =
        isMissing ? CriteriaRows() : BuildCriteriaPanelData2(criteria.required, criteria.recommended, criteria.missionType);
    // From the back, so if there are too few rows, the first entries of the list are the ones left
    // out. They aren't counted either, because the loop ends before the counts.
    for (const CriteriaPanelData& each : std::views::reverse(data)) {
        if (row == rows.end())
            break;
        const bool isZone = each.statID == WeaponStatID::Zone;
        // Cash missions with a required spec take the region from it. Otherwise it is the selected
        // region's number, raised by one because rows count from 1: number 2 shows as 3.
        const int region = !isZone                       ? 0
                           : isCash && criteria.required ? criteria.required->region
                                                         : MissionManager::Instance()->RegionIDToNum(*MissionSelection::regionID) + 1;
        if (!(isZone ? (*row)->ShowForZone(region, each.state == State::Met) : (*row)->ShowForWeaponStat(each)))
            continue;
        // A Suggested zone counts as suggested only in cash missions, and as required in others.
        // Other criteria count by their own state. Each condition adds 0 or 1, and one that is met
        // adds to neither.
        counts.suggested += each.state == State::Suggested && (!isZone || isCash);
        counts.required += each.state == State::Required || (each.state == State::Suggested && isZone && !isCash);
        ++row;
    }
    // Rows left over may still show an earlier mission's criteria, so they are collapsed.
    for (; row != rows.end(); ++row)
        (*row)->Collapse();
    return counts;
}

bool XUIPanelWeaponCriteria::ShowForWeaponStat(const CriteriaPanelData& criteria)
{
    // These two have no row of their own. False lets ShowAll use the row for the next entry.
    if (criteria.statID == WeaponStatID::Thermal || criteria.statID == WeaponStatID::None) {
        Collapse();
        return false;
    }
    std::string value = FormatStatValue(criteria.statID, criteria.statValue, true, true);
    // The weapon's own value goes in front only if it falls short and is above 0. Otherwise the
    // wanted value stands alone.
    if (criteria.state != State::Met && criteria.ownValue > 0)
        value = fmt::format("{} / {}", FormatStatValue(criteria.statID, criteria.ownValue, true, false), value);
    Show(GetWeaponPartSprite(GetStatIDAsPartType(criteria.statID)), value,
         TextManager::Msg(fmt::format("TX_WeaponStat_{}", EnumHelper::EnumName(criteria.statID))), criteria.state);
    return true;
}

bool XUIPanelWeaponCriteria::ShowForZone(int region, bool criteriaMet)
{
    // Regions count from 1 here, so anything lower means that there is none to name.
    if (region < 1) {
        Collapse();
        return false;
    }
    Show("Pennant", FormatNumber(region), TextManager::Msg("TX_MISSION_Region_Prompt"), criteriaMet ? State::Met : State::Required);
    return true;
}

bool XUIPanelWeaponCriteria::ShowForWeaponType(const std::string& weaponType, bool criteriaMet)
{
    if (weaponType.empty()) {
        Collapse();
        return false;
    }
    // A weapon type has no number, so the value stays empty and the icon and label tell it all.
    Show(std::string(GetWeaponTypeSprite(weaponType)), "", TextManager::Msg("TX_WeaponType_" + weaponType),
         criteriaMet ? State::Met : State::Required);
    return true;
}

void XUIPanelWeaponCriteria::Collapse()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
}

void XUIPanelWeaponCriteria::Show(const std::string& sprite, const std::string& value, const std::string& label, State state)
{
    // Red for what is required and yellow for what is only suggested. What is met is shown in the
    // palette's cW.
    constexpr Color required = detail::Rgb(0xF45555), suggested = detail::Rgb(0xFFFF54);

    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
    uiImageStat->SetAtlasSprite(sprite);
    uiTextBlockLabel->SetText(label);
    const bool isMet = state == State::Met;
    const Color colour = isMet ? UIPalette::cW : state == State::Required ? required : suggested;
    uiTextBlockValue->SetText(value);
    uiTextBlockValue->SetFontColour(colour);
    uiImageAlert->SetVertexColour(colour);
    // The alert and the tick take turns: exactly one of them is visible. Both are set each time,
    // because a row is used again for other criteria.
    uiImageAlert->SetVisibility(isMet ? Collapsed : Visible);
    uiElementTick->SetVisibility(isMet ? Visible : Collapsed);
}

#include "frontend/map/XUIPanelWeaponCriteria.described.h"
