// WeaponSpecTests.h: whether the player's weapons are what a mission asks for.
//
//     const WeaponSpecResult result = TestWeaponSpec("weaponRifle", *mission.MinimumWeaponSpec(), missionType);
//     if (!result.passed && CountUpgrades("weaponRifle", spec, result.fails, missionType) < cannotUpgrade)
//         ... // He can upgrade it until it is.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "cards/kinds/WeaponPartCardDefinition.h"

struct MissionWeaponSpec;

struct WeaponSpecResult {
    bool passed = false;
    /// What isn't good enough. Only `Zone` if the weapon is none for that region, and empty if it's of another type or doesn't exist.
    std::vector<WeaponStatID> fails;
};
/// As the player has it, with what squad and perks add. With a hint only that stat counts.
WeaponSpecResult TestWeaponSpec(std::string_view weaponID, const MissionWeaponSpec& spec, std::string_view missionType = {},
                                WeaponStatID hintStat = WeaponStatID::None);
/// Fully upgraded.
WeaponSpecResult TestMaxWeaponSpec(std::string_view weaponID, const MissionWeaponSpec& spec, std::string_view missionType);

struct WeaponStatResult {
    WeaponStatID stat = WeaponStatID::None;
    bool passed = false;
};
/// Of every stat, after a `Zone` for the region if it asks for one. Empty if the weapon is of another type or doesn't exist.
std::vector<WeaponStatResult> TestWeaponSpec2(std::string_view weaponID, const MissionWeaponSpec& spec, std::string_view missionType);

/// In place of a number of upgrades, if none help.
constexpr std::int32_t cannotUpgrade = 999;

struct StatUpgrades {
    std::int32_t currentLevel = 0; ///< of the part that changes the stat; 0 if there is none
    std::int32_t needed = cannotUpgrade;
};
/// How many levels the weapon's part must gain until the stat is good enough.
StatUpgrades GetStatUpgrades(std::string_view weaponID, const MissionWeaponSpec& spec, WeaponStatID stat, std::string_view missionType);
/// For all these stats together. From `cannotUpgrade` on, upgrades aren't enough.
std::int32_t CountUpgrades(std::string_view weaponID, const MissionWeaponSpec& spec, const std::vector<WeaponStatID>& fails,
                           std::string_view missionType);

/// Whether the player has a rifle that is good enough for matches. If it isn't the one that he has equipped, it is then. The dialogs tell
/// him what he can do: the first if he has none, the second in any case.
bool CheckPVPWeaponStats(bool doUpgradeDialogs, bool doEquipDialogs);
