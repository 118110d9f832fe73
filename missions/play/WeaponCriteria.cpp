/*
 * Compares the player's equipped weapon with what a mission asks for and makes rows for a panel of
 * it. BuildCriteriaPanelData lists only the stats that fail, BuildCriteriaPanelData2 also those
 * that are met. Both look up the weapon by type, test it against the recommended spec and then the
 * required one, and keep one row for each pair of weapon type and stat. That order lets a
 * requirement take the place of a recommendation.
 */
#include "missions/play/WeaponCriteria.h"

#include <algorithm>

#include "cards/MissionWords.h"
#include "cards/WeaponStatValues.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "flow/sessions/MissionCriteria.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "world/weapons/WeaponSpecTests.h"

using State = CriteriaPanelData::State;

namespace
{

std::string_view OrStory(std::string_view missionType)
{
    return missionType.empty() ? MissionWords::storyMissionType : missionType;
}

/// The player's weapon of the type that is asked for. Empty if he has none.
std::string FindWeapon(const MissionWeaponSpec& spec, std::string_view missionType)
{
    const Map<std::string, std::string> weapons = GetEquippedWeaponsForMissionType(missionType);
    const std::string* weapon = weapons.TryGet(spec.type);
    return weapon ? *weapon : "";
}

/// Whether rows can tell of weapons of that type.
bool IsShown(const MissionWeaponSpec& spec)
{
    // A type outside the list gets no stat rows, though the row for a missing weapon is still
    // made.
    return std::ranges::count(MissionCriteria::criteriaValidWeaponList, spec.type) > 0;
}

// Sets the value asked for beside the weapon's own, with buffs, and tells how many upgrades are
// needed to close the gap.
CriteriaPanelData MakeRow(const MissionWeaponSpec& spec, WeaponStatID stat, State state, std::string_view weapon,
                          std::string_view missionType)
{
    const StatUpgrades upgrades = GetStatUpgrades(weapon, spec, stat, missionType);
    return {.weaponType = spec.type,
            .statID = stat,
            .statValue = spec.GetStat(stat),
            .ownValue = GetBuffedStat(weapon, stat, GetWeaponStat(weapon, stat, missionType)),
            .state = state,
            .currentLevel = upgrades.currentLevel,
            .numUpgrades = upgrades.needed};
}

/// Without a weapon.
CriteriaPanelData MakeRow(const MissionWeaponSpec& spec, WeaponStatID stat, State state)
{
    // There is no weapon to measure or upgrade, so ownValue and currentLevel keep their defaults
    // and cannotUpgrade stands in for a number of upgrades.
    return {.weaponType = spec.type, .statID = stat, .statValue = spec.GetStat(stat), .state = state, .numUpgrades = cannotUpgrade};
}

// Weapon type and stat are the key of a row; state and values don't count. Gives the end of rows
// if there is none.
auto FindSame(const CriteriaPanelData& data, CriteriaRows& rows)
{
    return std::ranges::find_if(
        rows, [&](const CriteriaPanelData& row) { return row.weaponType == data.weaponType && row.statID == data.statID; });
}

} // namespace

// ---- Only what isn't good enough

CriteriaRows BuildCriteriaPanelData(const MissionInstance* missionInstance, std::string_view missionType)
{
    CriteriaRows rows;
    if (missionInstance) {
        const MetaMissionData& mission = *missionInstance->GetMissionData();
        BuildCriteriaPanelData(mission.resolvedRecommendedSpec.get(), State::Suggested, rows, missionType);
        BuildCriteriaPanelData(mission.resolvedMinSpec.get(), State::Required, rows, missionType);
    }
    return rows;
}

void BuildCriteriaPanelData(const MissionWeaponSpec* spec, State state, CriteriaRows& rows, std::string_view missionType)
{
    if (!spec || spec->type.empty())
        return;
    missionType = OrStory(missionType);
    const std::string weapon = FindWeapon(*spec, missionType);
    // A single damage row stands for the whole missing weapon, as there are no stats to test.
    if (weapon.empty())
        AddUniqueCriteriaPanelData(MakeRow(*spec, WeaponStatID::Damage, state), rows);
    else if (IsShown(*spec))
        for (const WeaponStatID stat : TestWeaponSpec(weapon, *spec, missionType).fails)
            AddUniqueCriteriaPanelData(MakeRow(*spec, stat, State::Required, weapon, missionType), rows);
}

// The newer row wins and goes to the end, so a replaced row also changes its place.
void AddUniqueCriteriaPanelData(CriteriaPanelData data, CriteriaRows& rows)
{
    if (const auto same = FindSame(data, rows); same != rows.end())
        rows.erase(same);
    rows.push_back(std::move(data));
}

// ---- All that is asked for

CriteriaRows BuildCriteriaPanelData2(const MissionInstance* missionInstance, std::string_view missionType)
{
    if (!missionInstance)
        return {};
    const MetaMissionData& mission = *missionInstance->GetMissionData();
    return BuildCriteriaPanelData2(mission.resolvedMinSpec.get(), mission.resolvedRecommendedSpec.get(), missionType);
}

CriteriaRows BuildCriteriaPanelData2(const MissionWeaponSpec* specRequired, const MissionWeaponSpec* specSuggested,
                                     std::string_view missionType)
{
    CriteriaRows rows;
    BuildCriteriaPanelData2(specSuggested, false, rows, missionType);
    BuildCriteriaPanelData2(specRequired, true, rows, missionType);
    // Replacing has mixed up the order, so rows are sorted by stat. Being stable, the sort keeps
    // rows of different weapon types with the same stat in the order they were added.
    std::ranges::stable_sort(rows, {}, &CriteriaPanelData::statID);
    return rows;
}

// Adds the rows of one spec. A stat that fails is marked as required or suggested after
// isRequired, one that passes as met. A spec without a weapon type asks for nothing.
void BuildCriteriaPanelData2(const MissionWeaponSpec* spec, bool isRequired, CriteriaRows& rows, std::string_view missionType)
{
    if (!spec || spec->type.empty())
        return;
    missionType = OrStory(missionType);
    const State unmet = isRequired ? State::Required : State::Suggested;
    const std::string weapon = FindWeapon(*spec, missionType);
    if (weapon.empty())
        AddUniqueCriteriaPanelData2(MakeRow(*spec, WeaponStatID::Damage, unmet), rows);
    else if (IsShown(*spec))
        for (const auto& [stat, passed] : TestWeaponSpec2(weapon, *spec, missionType))
            if (spec->GetStat(stat) > 0 || stat == WeaponStatID::Zone)
                AddUniqueCriteriaPanelData2(MakeRow(*spec, stat, passed ? State::Met : unmet, weapon, missionType), rows);
}

// A met row is added only if its place is free, while an unmet one replaces what is there. If 500
// damage is suggested and 300 required, a weapon with 400 keeps the unmet suggestion, since the
// met requirement doesn't displace it; with 200 the requirement takes its place.
void AddUniqueCriteriaPanelData2(CriteriaPanelData data, CriteriaRows& rows)
{
    if (data.state != State::Met || FindSame(data, rows) == rows.end())
        AddUniqueCriteriaPanelData(std::move(data), rows);
}
