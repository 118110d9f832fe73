// SquadCardDefinition.h: the members of the player's squad, who have skills.
#pragma once

#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "engine/Map.h"

struct SquadCardDefinition : EquippableBaseCardDefinition {
    REFLECTED_OBJECT(SquadCardDefinition)

    std::int32_t squadSlotIndex = 0;    ///< among the profile icons
    std::string uiGroup;                ///< under which screens list him, in any case of letters
    std::vector<std::string> skinParts; ///< "Head:PF_Head_Calm"
    float health = 0;                   ///< 0 for that of the base
    std::string weapon;
    std::vector<std::string> affinity;
    std::vector<std::string> skillConditions; ///< for each skill: see BuffManager
    std::vector<std::string> skills;          ///< buffs with their values: "buffDamage:10"
    std::vector<std::string> skillStatTypes;
    bool allowPVP = false;
    std::int32_t gearPoints = 0;
    std::vector<std::string> skillDescs;
    std::vector<std::string> skillToolTips;
    std::string chatName; ///< the keys of texts that dialogues of missions use: his name, and two words that he is called by
    std::string chatTermA;
    std::string chatTermB;

    /// For any step of a chain.
    std::string GetName() const;
    std::string GetDescription() const;

    struct SkillValues {
        std::vector<float> values;
        std::string condition; ///< what the last condition compares with, or empty
    };
    /// All are raised by a boost of so many per cent.
    SkillValues GetBuffValues(float boost) const;

    /// The assets by their slots, as he sees himself, or as others see him.
    Map<std::string, std::string> ResolvedSkinPartsMap(bool fp) const;
    std::vector<std::string> ResolvedSkinPartsList(bool fp) const;
};
