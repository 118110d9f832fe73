// BuffDefinition.h: what the server's data files say of buffs.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/Reflect.h"

/// Changes numbers of the game. The three lists belong together: what changes, when, and how. Who equips a buff gives it values, which
/// stand in the conditions and effects as "[0]", "[1]" and so on.
struct BuffDefinition {
    REFLECTED(BuffDefinition)

    std::string friendlyID;
    std::vector<std::string> modifyStats; ///< the names of BuffStats
    std::vector<float> defaultValues;     ///< as many as the buff takes
    std::vector<std::string> conditions;  ///< see BuffCondition; empty for always
    std::vector<std::string> effects;     ///< "#[0]" sets the number, "[0]%" adds per cent of it, "+[0]" adds to it
    float cooldownTime = 0;               ///< how long it rests after it has changed something, in seconds
    std::string showUsed;                 ///< when the HUD shows it: "start" or "reward"
    std::string desc;                     ///< the key of its text there
    std::string buffIcon;                 ///< a sprite, or the file of a material, which ends in "mat"
};

/// A buff that grows with the copies that the player has of a weapon.
struct WeaponLevelBuff {
    REFLECTED(WeaponLevelBuff)

    std::string weaponBuffID;               ///< by which weapons name it
    std::string buffType;                   ///< the buff
    std::vector<std::int32_t> weaponLevels; ///< from which each of the values holds, in ascending order
    std::vector<float> buffValues;
    bool buffShowAsPercentage = false;
    std::string buffIcon;
    std::string buffIconColour; ///< "FF8000"
    std::string buffCardIcon;
    std::int32_t buffValuesPerSBPage = 0; ///< how many of them the bar of stars shows at once

    /// Nothing below the first level.
    std::optional<float> GetValue(std::int64_t level) const;
    /// Whether another value comes above that level.
    bool HasMore(std::int64_t level) const;
};
