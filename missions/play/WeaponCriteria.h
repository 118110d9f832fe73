// WeaponCriteria.h: where the player's weapons fall short of a mission, row by row, as its screens show it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "cards/kinds/WeaponPartCardDefinition.h"

class MissionInstance;
struct MissionWeaponSpec;

/// A stat of one of the weapons that the player has equipped, compared with what is asked of it.
struct CriteriaPanelData {
    enum class State : std::int32_t { Met, Required, Suggested, Unknown };

    std::string weaponType;
    WeaponStatID statID = WeaponStatID::None;
    float statValue = 0;     ///< that is asked for
    float ownValue = 0;      ///< that the weapon has; 0 without one
    float statValueNext = 0; ///< after the next upgrade, for screens that offer it; else 0
    State state = State::Unknown;
    std::int32_t currentLevel = 0; ///< of the part that changes the stat
    std::int32_t numUpgrades = 0;  ///< how many levels it lacks; `cannotUpgrade` if upgrades don't help
};
using CriteriaRows = std::vector<CriteriaPanelData>;

// An empty mission type is that of the story. A mission or requirement that is null has no rows. If the player has no weapon of the type
// that is asked for, the only row is its damage.

// ---- Only what isn't good enough

/// What is suggested, then what is required, which replaces the same row.
CriteriaRows BuildCriteriaPanelData(const MissionInstance* missionInstance, std::string_view missionType);
/// The state is that of a missing weapon. Stats that aren't good enough are always required.
void BuildCriteriaPanelData(const MissionWeaponSpec* spec, CriteriaPanelData::State state, CriteriaRows& rows,
                            std::string_view missionType);
/// In place of the row for the same stat of the same type.
void AddUniqueCriteriaPanelData(CriteriaPanelData data, CriteriaRows& rows);

// ---- All that is asked for, by its stats

CriteriaRows BuildCriteriaPanelData2(const MissionInstance* missionInstance, std::string_view missionType);
CriteriaRows BuildCriteriaPanelData2(const MissionWeaponSpec* specRequired, const MissionWeaponSpec* specSuggested,
                                     std::string_view missionType);
/// Doesn't sort them.
void BuildCriteriaPanelData2(const MissionWeaponSpec* spec, bool isRequired, CriteriaRows& rows, std::string_view missionType);
/// The same as above, but what is met replaces nothing.
void AddUniqueCriteriaPanelData2(CriteriaPanelData data, CriteriaRows& rows);
