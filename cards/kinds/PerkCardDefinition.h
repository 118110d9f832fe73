// PerkCardDefinition.h: perks, which change the numbers of a mission by their buffs.
#pragma once

#include "cards/kinds/EquippableBaseCardDefinition.h"

struct PerkCardDefinition : EquippableBaseCardDefinition {
    REFLECTED_OBJECT(PerkCardDefinition)

    std::int32_t perkPoints = 0;
    std::string statType;                    ///< how its first value is shown: "Percentage", which is also meant if empty, "Seconds" ...
    bool decreaseStat = false;               ///< a boost lowers that value
    std::vector<float> buffValues;           ///< empty for those of the level before
    std::vector<std::string> buffs;          ///< their ids
    std::vector<std::string> buffDescs;      ///< the keys of their texts
    std::vector<std::string> missionTypes;   ///< in which it works
    std::vector<std::string> playerAffinity; ///< shown by the text "TX_LOADOUT_Affinity_" of the first
};
