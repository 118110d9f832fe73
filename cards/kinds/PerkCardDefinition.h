// PerkCardDefinition.h: perks, which change the numbers of a mission by their buffs.
#pragma once

#include "cards/StatDisplay.h"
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

    /// For any step of a chain, like the next two.
    std::string GetName() const;
    DisplayType GetStatType() const;
    /// What kind of number its first value is, in words.
    std::string GetStatTypeDesc() const;
    /// With its values, of which a boost of so many per cent changes the first.
    std::string GetDescription(float boost) const;
    /// Empty if neither this step nor the one before has any.
    std::vector<float> GetBuffValues(float boost) const;
    /// The key of a text that tells in which missions it works.
    std::string GetModeKey() const;

private:
    /// Itself without one.
    const PerkCardDefinition& GetBase() const;
};
