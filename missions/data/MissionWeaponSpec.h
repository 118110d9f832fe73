// MissionWeaponSpec.h: the weapon that a mission asks for.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"

class CardCatalogue;
struct WeaponPartCardDefinition;
enum class WeaponStatID : std::int32_t;

/// A type of weapon, and values that its stats should reach.
struct MissionWeaponSpec {
    /// All stats are 0.
    MissionWeaponSpec();
    /// From the items of a mission's record, the last of the same name counts: "Type:rifle", "Damage:40", or "Damage:wpartRifleAmmo_1:3",
    /// which asks for what that part gives at that level. What the items don't name stays as in the base, if there is one.
    MissionWeaponSpec(const std::vector<std::string>& items, const MissionWeaponSpec* base, std::string_view missionType,
                      const CardCatalogue& cards);

    /// 0 if it asks for none.
    float GetStat(WeaponStatID stat) const;
    bool CompareType(std::string_view weaponType) const { return type == weaponType; }
    /// Whether a weapon with that value is good enough. True for what it doesn't ask for, and for what can't be compared.
    bool CompareStat(WeaponStatID stat, float value) const;
    /// Keeps the larger values. Type and region stay.
    void MergeWithRequiredSpec(const Map<WeaponStatID, float>& requiredStats);

    struct NeededLevel {
        std::int32_t level = 0; ///< the highest that there is, if even that isn't enough
        bool possible = true;
    };
    /// To which level that part of the player's weapon must rise.
    NeededLevel GetStatLevel(WeaponStatID stat, const WeaponPartCardDefinition& part, std::string_view missionType,
                             std::string_view weaponID) const;

    std::string type; ///< such as "rifle"; empty if any will do
    Map<WeaponStatID, float> stats;
    std::int32_t region = -1; ///< of the campaign, from which on such weapons can be had; -1 for none

private:
    void Read(const std::string& item, std::string_view missionType, const CardCatalogue& cards);
};
