/*
 * Compares weapons with what a mission asks for and works out how far upgrades could close the
 * gap. Type comes first, then region, then the stats, with buffs added before a stat is compared.
 * The tests of the present and of the fully upgraded weapon share one routine and differ in the
 * function that supplies the stat. The failed stats that come out of it are what CountUpgrades
 * takes. The check for matches at the end leaves the judging to MatchServices and only equips and
 * reports.
 */
#include "world/weapons/WeaponSpecTests.h"

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EnumHelper.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionWeaponSpec.h"

namespace
{

using GetStat = float (*)(std::string_view weaponID, WeaponStatID stat, std::string_view missionType);

/// Null if it's of another type or doesn't exist.
const WeaponCardDefinition* FindOfType(std::string_view weaponID, const MissionWeaponSpec& spec)
{
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID);
    return weapon && spec.CompareType(weapon->weaponType) ? weapon : nullptr;
}

bool FitsRegion(const WeaponCardDefinition& weapon, const MissionWeaponSpec& spec)
{
    // A region of -1 accepts any weapon. Both bounds are included: a weapon of regions 2 to 4 fits
    // 2, 3 and 4.
    return spec.region == -1 || (weapon.minRegion <= spec.region && spec.region <= weapon.maxRegion);
}

// Taken from the reflected enum, so a new stat is tested without a change here. MissShots is left
// out and can never make a weapon fail.
std::vector<WeaponStatID> GetTestedStats()
{
    std::vector<WeaponStatID> stats;
    for (const std::int32_t value : EnumHelper::EnumIntValues(*reflect::TypeOf<WeaponStatID>()))
        if (const auto stat = static_cast<WeaponStatID>(value); stat != WeaponStatID::MissShots)
            stats.push_back(stat);
    return stats;
}

// Has three ways to fail: empty fails for a wrong or unknown weapon, Zone alone for a wrong
// region, or the stats that fell short. Callers must therefore look at passed, as empty fails
// alone don't mean success.
WeaponSpecResult Test(std::string_view weaponID, const MissionWeaponSpec& spec, std::string_view missionType, WeaponStatID hintStat,
                      GetStat getStat)
{
    const WeaponCardDefinition* weapon = FindOfType(weaponID, spec);
    if (!weapon)
        return {};
    // Returns before any stat is read, so Zone never stands beside other fails.
    if (!FitsRegion(*weapon, spec))
        return {.fails = {WeaponStatID::Zone}};
    WeaponSpecResult result;
    for (const WeaponStatID stat : GetTestedStats())
        if ((hintStat == WeaponStatID::None || stat == hintStat) &&
            !spec.CompareStat(stat, GetBuffedStat(weaponID, stat, getStat(weaponID, stat, missionType))))
            result.fails.push_back(stat);
    // The only place that sets passed; the earlier returns leave it false.
    result.passed = result.fails.empty();
    return result;
}

} // namespace

WeaponSpecResult TestWeaponSpec(std::string_view weaponID, const MissionWeaponSpec& spec, std::string_view missionType,
                                WeaponStatID hintStat)
{
    return Test(weaponID, spec, missionType, hintStat, &GetWeaponStat);
}

WeaponSpecResult TestMaxWeaponSpec(std::string_view weaponID, const MissionWeaponSpec& spec, std::string_view missionType)
{
    return Test(weaponID, spec, missionType, WeaponStatID::None, &GetMaxWeaponStat);
}

std::vector<WeaponStatResult> TestWeaponSpec2(std::string_view weaponID, const MissionWeaponSpec& spec, std::string_view missionType)
{
    std::vector<WeaponStatResult> results;
    const WeaponCardDefinition* weapon = FindOfType(weaponID, spec);
    if (!weapon)
        return results;
    // Unlike Test, this goes on after a wrong region, so the caller gets a line for the other
    // stats as well.
    if (spec.region != -1)
        results.push_back({WeaponStatID::Zone, FitsRegion(*weapon, spec)});
    // For a spec of region 3 and a weapon with minRegion 0 this is false, and the stats below fail
    // without being compared.
    const bool isOfRegions = spec.region < 1 || weapon->minRegion > 0; // Stats of other weapons can't be compared with a region's.
    for (const WeaponStatID stat : GetTestedStats())
        results.push_back(
            {stat, isOfRegions && spec.CompareStat(stat, GetBuffedStat(weaponID, stat, GetWeaponStat(weaponID, stat, missionType)))});
    return results;
}

StatUpgrades GetStatUpgrades(std::string_view weaponID, const MissionWeaponSpec& spec, WeaponStatID stat, std::string_view missionType)
{
    const WeaponPartCardDefinition* part = GetPartDefForStat(weaponID, stat);
    if (!part)
        return {};
    StatUpgrades upgrades{.currentLevel = GetPartLevel(*part)};
    // At part level 3 with a target of 5, needed becomes 2. It stays cannotUpgrade if the target
    // can't be reached, and also if the part already has that level.
    const MissionWeaponSpec::NeededLevel target = spec.GetStatLevel(stat, *part, missionType, weaponID);
    if (target.possible && target.level > upgrades.currentLevel)
        upgrades.needed = target.level - upgrades.currentLevel;
    return upgrades;
}

std::int32_t CountUpgrades(std::string_view weaponID, const MissionWeaponSpec& spec, const std::vector<WeaponStatID>& fails,
                           std::string_view missionType)
{
    std::int32_t sum = 0;
    // One Zone or one hopeless stat lifts the sum to the limit: 2 + 3 gives 5, but 2 + 999 gives
    // 1001. So compare with < cannotUpgrade, not with !=.
    for (const WeaponStatID stat : fails)
        sum += stat == WeaponStatID::Zone ? cannotUpgrade : GetStatUpgrades(weaponID, spec, stat, missionType).needed;
    return sum;
}

bool CheckPVPWeaponStats(bool doUpgradeDialogs, bool doEquipDialogs)
{
    const MatchEntryTest test = MatchServices::testMatchEntry();
    // The swap is made and committed before any dialog is asked for.
    if (!test.swapToID.empty()) {
        EquipWeaponLocal(MissionWords::pvpMissionType, "rifle", test.swapToID);
        CommitLocalEquippedWeaponsToProfile();
    }
    // With doEquipDialogs the dialog's answer counts even if the test passed. With both flags
    // false no dialog is asked for and the test alone decides.
    if (doEquipDialogs || (doUpgradeDialogs && !test.passed))
        return MatchServices::checkMatchWeapon(test.requiredStats);
    return test.passed;
}
