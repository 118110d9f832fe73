/*
 * Turns the texts of a weapon requirement into one number for each stat, and measures weapons
 * against them. The numbers start at zero, are overwritten by those of a base requirement and then
 * by each item in turn, so a later item for the same stat wins. CompareStat checks one value
 * against the result, and GetStatLevel searches for the level at which a part would reach it.
 */
#include "missions/data/MissionWeaponSpec.h"

#include <cmath>

#include "cards/CardCatalogue.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/EnumHelper.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/NumberText.h"

MissionWeaponSpec::MissionWeaponSpec()
{
    using enum WeaponStatID;
    // Stats that aren't listed get no entry, and CompareStat lets any value pass for those.
    for (const WeaponStatID stat : {None, Stability, Damage, Mag, Range, Thermal, Zoom})
        stats[stat] = 0;
}

MissionWeaponSpec::MissionWeaponSpec(const std::vector<std::string>& items, const MissionWeaponSpec* base, std::string_view missionType,
                                     const CardCatalogue& cards)
    : MissionWeaponSpec()
{
    if (base) {
        for (const auto& [stat, value] : base->stats)
            stats[stat] = value;
        type = base->type;
        // These types take over the numbers and the weapon type, but not the region, which then
        // comes from their own items alone.
        if (missionType != MissionWords::pvpMissionType && missionType != MissionWords::arenaMissionType &&
            !ThemeManager::GetIsThemedMissionType(missionType))
            region = base->region;
    }
    for (const std::string& item : items)
        Read(item, missionType, cards);
}

void MissionWeaponSpec::Read(const std::string& item, std::string_view missionType, const CardCatalogue& cards)
{
    const std::vector<std::string_view> parts = StringHelper::Split(item, ":");
    if (parts.size() < 2 || parts.size() > 3) {
        Log::Error(fmt::format("A weapon requirement must be \"Stat:value\" or \"Stat:part:level\": {}", item));
        return;
    }
    const std::string_view name = parts[0], value = parts[1];
    // Comes before the stats, since its value is a word and would be searched for as a part.
    if (name == "Type") {
        type = value;
        return;
    }
    if (name == "Recoil" || name == "Accuracy") // Older games had these.
        return;
    WeaponStatID stat = WeaponStatID::None;
    // Relies on None standing after all real stats. A name that isn't found leaves None, and its
    // value is stored there.
    for (std::int32_t id = 0; id < static_cast<std::int32_t>(WeaponStatID::None); ++id)
        if (EnumHelper::EnumName(static_cast<WeaponStatID>(id)) == name)
            stat = static_cast<WeaponStatID>(id);
    // A number is tried first: "Damage:120" sets 120 at once, and only a value that isn't a number
    // is looked up as a part.
    if (const std::optional<float> number = FromText<float>(value)) {
        stats[stat] = *number;
        return;
    }
    const auto* part = cards.Find<WeaponPartCardDefinition>(value);
    // A part without a level counts as level 0. A level that isn't a number gives nullopt, and the
    // item is logged and dropped.
    const std::optional<std::int32_t> level = parts.size() == 3 ? FromText<std::int32_t>(parts[2]) : 0;
    if (!part || !level) {
        Log::Error(fmt::format("Weapon stat failed to find weapon part : {}", value));
        return;
    }
    stats[stat] = GetPartStat(*part, stat, *level, missionType);
    // Can only rise: it ends as the highest minRegion among the base and the weapons of the named
    // parts.
    if (const WeaponCardDefinition* weapon = part->GetBaseWeapon())
        region = std::max(region, weapon->minRegion);
}

float MissionWeaponSpec::GetStat(WeaponStatID stat) const
{
    const float* value = stats.TryGet(stat);
    return value ? *value : 0;
}

bool MissionWeaponSpec::CompareStat(WeaponStatID stat, float value) const
{
    const float* required = stats.TryGet(stat);
    if (!required || stat == WeaponStatID::MissShots || stat == WeaponStatID::Zone)
        return true;
    // Both sides are rounded, so 11.5 bullets meet a requirement of 12.4, as both become 12.
    if (stat == WeaponStatID::Mag) // Whole bullets.
        return RoundHalfToEven(value) >= RoundHalfToEven(*required);
    return value >= *required;
}

void MissionWeaponSpec::MergeWithRequiredSpec(const Map<WeaponStatID, float>& requiredStats)
{
    for (const auto& [stat, value] : requiredStats) {
        const float* own = stats.TryGet(stat);
        // The stricter of two numbers stays: an own 80 against 100 becomes 100. A stat without an
        // entry is added.
        stats[stat] = own ? std::max(*own, value) : value;
    }
}

MissionWeaponSpec::NeededLevel MissionWeaponSpec::GetStatLevel(WeaponStatID stat, const WeaponPartCardDefinition& part,
                                                               std::string_view missionType, std::string_view weaponID) const
{
    const float target = GetStat(stat);
    const WeaponPartCardDefinition* owned = stat == WeaponStatID::None ? nullptr : GetPartDefForStat(weaponID, stat);
    const std::int32_t highest = owned ? GetPartMaxLevel(*owned) : 0;
    const float start = part.GetStat(stat, 0);
    // Compares the start with the top rank to learn the direction. If a stat goes from 9 down to
    // 4, a target of 6 is met by values up to 6.
    const bool falls = start > (owned ? owned->GetTopRank().GetStat(stat) : 0); // The better the part, the smaller the number.
    const auto isEnough = [&](float value) {
        const float buffed = GetBuffedStat(weaponID, stat, value);
        return falls ? buffed <= target : buffed >= target;
    };
    if (isEnough(start))
        return {};
    // Counted in 64 bits, so that adding 1 to the highest level can't overflow.
    const auto levels = std::views::iota(std::int64_t(1), std::int64_t(std::max(highest, 0)) + 1);
    // A binary search, which needs each level after the first sufficient one to suffice too. If
    // levels 1 to 4 give 30, 45, 55 and 70, a target of 50 needs level 3; a target of 90 gives
    // level 4, marked as not possible.
    const auto level = std::ranges::partition_point(
        levels, [&](std::int64_t each) { return !isEnough(GetPartStat(part, stat, static_cast<std::int32_t>(each), missionType)); });
    return level == levels.end() ? NeededLevel{.level = std::max(highest, 0), .possible = false}
                                 : NeededLevel{.level = static_cast<std::int32_t>(*level)};
}
