// WeaponPartStats.h: all that the armoury tells of a part of the weapon in view, in one record for marker and options.
#pragma once

#include <string>

#include "missions/play/WeaponCriteria.h"

class MenuMode_Armory;
struct WeaponCardDefinition;
struct WeaponPartCardDefinition;

/// As the player has the part. For a mission of an event, its damage has the event's bonus.
struct WeaponPartStats {
    /// Of a type such as "barrel". There is no part if the weapon has none of that type.
    static WeaponPartStats Find(const MenuMode_Armory& screen, std::string_view partType);

    CriteriaPanelData GetCriteria() const;
    /// "+3" in green behind a value, if the player's copies of the weapon raise it. Else empty.
    std::string GetCopiesBonus() const;

    const WeaponCardDefinition* weapon = nullptr;
    const WeaponPartCardDefinition* part = nullptr; ///< the rank that he has
    WeaponStatID stat = WeaponStatID::None;         ///< that the part changes
    std::string title;                              ///< of the stat, in his language
    std::string missionType;
    std::int32_t region = 0; ///< of the mission, or 0

    std::int32_t level = 0;
    std::int32_t maxLevel = 0;
    float value = 0;     ///< like those below, with what squad and perks add to it
    float buff = 0;      ///< what they add
    float nextValue = 0; ///< after the next upgrade, as it's shown: see GetPartLevelUpNextStat. 0 at the last level
    float maxValue = 0;

    CriteriaPanelData::State state = CriteriaPanelData::State::Met; ///< whether it's good enough for the mission
    std::int32_t neededLevel = -1;                                  ///< if it isn't. Else -1
    float neededValue = 0;
};
