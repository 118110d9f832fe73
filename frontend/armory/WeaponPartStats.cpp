/*
 * Gathers what the armoury tells of one part into a single record. Find takes weapon, mission and
 * demand from the screen and the levels and values from the card functions, then puts current,
 * next and highest value on the same footing of mission bonus and buffs. GetCriteria and
 * GetCopiesBonus derive further output from a filled record and need its weapon to be set.
 */
#include "frontend/armory/WeaponPartStats.h"

#include "cards/ThemeManager.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/EnumHelper.h"
#include "engine/NumberText.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "missions/data/MissionWeaponSpec.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

WeaponPartStats WeaponPartStats::Find(const MenuMode_Armory& screen, std::string_view partType)
{
    using enum CriteriaPanelData::State;

    WeaponPartStats stats{
        .weapon = screen.GetView().weapon, .stat = GetStatIDFromPartType(partType), .missionType = screen.GetMissionType()};
    const std::string& weaponID = stats.weapon->friendlyID;
    stats.part = GetPartDefFromType(weaponID, partType);
    // Only weapon, stat and mission type are filled by now, so callers must test part before they
    // use the rest.
    if (!stats.part)
        return stats;
    const WeaponStatProgress progress = GetLevelAndStats(weaponID, stats.stat);
    stats.level = progress.level;
    stats.maxLevel = progress.maxLevel;
    const float value = GetWeaponStat(weaponID, stats.stat, stats.missionType);
    // The mission's bonus as a factor, to apply to the other levels as well. If the plain value is
    // 100 and the mission makes it 120, the factor is 1.2 and a maximum of 200 becomes 240 before
    // buffs. A plain value of 0 gives 1 instead of a division by zero.
    const float bonus = progress.value > 0 ? value / progress.value : 1;
    stats.value = GetBuffedStat(weaponID, stats.stat, value);
    stats.buff = stats.value - value;
    stats.maxValue = GetBuffedStat(weaponID, stats.stat, progress.maxValue * bonus);
    // At the last level nextValue stays 0, which readers take as "no upgrade left".
    if (stats.level < stats.maxLevel)
        stats.nextValue = GetBuffedStat(weaponID, stats.stat, GetPartLevelUpNextStat(*stats.part, stats.level) * bonus);

    const ThemeManager::Theme theme = ThemeManager::GetThemeFromMissionType(stats.missionType);
    // The event's own text replaces the stat's name only for damage, in a mission with a known
    // theme, and if this weapon gains from it.
    const bool isOfEvent = stats.stat == WeaponStatID::Damage && theme != ThemeManager::Theme::Unknown &&
                           stats.weapon->GetDamageBonusOrFull(ThemeManager::GetDamageBuff(theme)) > 0;
    stats.title = isOfEvent ? XUISalesInfoSpecialty::ExtractValues(ThemeManager::GetDamageBuff(theme)).text
                            : TextManager::Msg(fmt::format("TX_WeaponStat_{}", EnumHelper::EnumName(stats.stat)));

    const auto required = screen.GetRequiredStats();
    stats.region = required ? std::max(required->region, 0) : 0;
    stats.state = screen.GetDemand(partType);
    // For a demand that is met there is no spec, so neededLevel stays -1 and neededValue 0.
    const auto spec = stats.state == Required ? required : stats.state == Suggested ? screen.GetRecommendedStats() : nullptr;
    if (spec) {
        stats.neededValue = spec->GetStat(stats.stat);
        stats.neededLevel = spec->GetStatLevel(stats.stat, *stats.part, stats.missionType, weaponID).level;
    }
    return stats;
}

CriteriaPanelData WeaponPartStats::GetCriteria() const
{
    // At level 3 with level 5 needed, numUpgrades is 2. The -1 of a met demand would give a
    // negative number, hence the lower bound of 0.
    return {.weaponType = weapon->weaponType,
            .statID = stat,
            .statValue = value,
            .statValueNext = nextValue,
            .state = state,
            .currentLevel = level,
            .numUpgrades = std::max(neededLevel - level, 0)};
}

std::string WeaponPartStats::GetCopiesBonus() const
{
    if (stat != WeaponStatID::Thermal)
        return "";
    const float bonus = BuffManager::Instance()->GetWeaponBuffValue(weapon->friendlyID, BuffManager::ThermalTimeHash);
    return bonus > 0 ? UIPalette::Expand(" <C:G>+" + ToText(bonus)) : "";
}
