// WeaponStatValues.h: the stats of weapons, as the player's parts make them.
//
//     const float damage = GetWeaponStat("weaponRifle", WeaponStatID::Damage, missionType);
//
// Of each stat the weapon's first part that changes it decides. Where a mission's type is taken, a weapon for its event does more damage.
// All are 0 for a weapon or part that there isn't.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct WeaponCardDefinition;
struct WeaponPartCardDefinition;
enum class WeaponStatID : std::int32_t;

/// As the player has it, be it his or not: at its best, and as it is delivered.
float GetWeaponStat(std::string_view baseID, WeaponStatID statID, std::string_view missionType = {});
/// What squad, perks and copies of that weapon make of such a stat: the number that the player sees wherever the weapon is, and that
/// missions ask for. Damage becomes a whole one. No buff rests afterwards.
float GetBuffedStat(std::string_view baseID, WeaponStatID statID, float value);
float GetMaxWeaponStat(std::string_view baseID, WeaponStatID statID, std::string_view missionType = {});
float GetMinWeaponStat(std::string_view baseID, WeaponStatID statID);

/// What a part gives its weapon at a level of its rank or a later one.
float GetPartStat(std::string_view partFID, WeaponStatID stat, std::int32_t level, std::string_view missionType = {});
float GetPartStat(const WeaponPartCardDefinition& part, WeaponStatID stat, std::int32_t level, std::string_view missionType = {});
float GetPartMaxStat(std::string_view partFID, WeaponStatID stat);

struct WeaponStatProgress {
    std::int32_t level = 0; ///< of the part
    std::int32_t maxLevel = 0;
    float value = 0;
    float maxValue = 0;
};
WeaponStatProgress GetLevelAndStats(std::string_view weaponID, WeaponStatID statID);

/// In seconds, with the buffs in force: of an empty weapon, and of one with a shot left.
float GetReloadTime(std::string_view baseID);
float GetReloadTacTime(std::string_view baseID);

/// The sound that one of the player's parts gives the weapon in place of its own, or empty.
std::string GetWeaponPartShotSoundOverride(const WeaponCardDefinition& baseDef);

/// "45.6" for a stability of 0.456 with the scale, "313m" for a range with units. Empty for what is no number that is shown.
std::string FormatStatValue(WeaponStatID statID, float value, bool applyScale, bool applyUnits);
