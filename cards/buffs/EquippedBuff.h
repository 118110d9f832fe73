// EquippedBuff.h: a buff in force.
#pragma once

#include <memory>

#include "cards/StatDisplay.h"
#include "cards/buffs/BuffCondition.h"
#include "cards/buffs/BuffDefinition.h"

class EquippedBuff
{
public:
    /// What equipped a buff. The values can be added up, to ask for several.
    enum SourceType : std::int32_t {
        none = 0,
        perk = 1,
        perkStar = 2,
        weapon = 8,
        arenaPickup = 16,
        weaponLevel = 32,
        squad = 64,
        test = 512,
        all = 65535
    };

    /// Without values it takes those of its definition. It changes nothing unless the extra condition holds, too.
    EquippedBuff(std::shared_ptr<const BuffDefinition> definition, const std::vector<float>& values, std::string_view extraCondition,
                 SourceType sourceType, DisplayType statType, std::string sourceID);

    const BuffDefinition& GetDefinition() const { return *def; }
    /// What it makes of a number, which is never below 0.
    float Modify(float value, std::int32_t stat, std::string_view weaponType, RandomType randomType)
    {
        return statBits & GetBit(stat) ? ModifyByEffects(value, stat, weaponType, randomType) : std::max(value, 0.f);
    }

    /// The name of the perk, squad member or weapon that brought it. Empty for others.
    std::string SourceDesc() const;
    /// For the log.
    std::string ToString() const;

    std::vector<float> variables;
    std::vector<std::string> conditionsSub; ///< for each stat, with the values in them
    std::vector<std::string> effectsSub;
    SourceType sourceType;
    DisplayType statType;     ///< how its value is shown
    std::string sourceID;     ///< the base id of the perk or squad member, or the weapon; may be empty
    float remainingTime = -1; ///< in seconds, like the next; -1 for no end
    float cooldownTimer = -1; ///< how long it still rests; below 0 it is ready

private:
    enum class Operation : std::uint8_t { Nothing, Set, Scale, Add };

    /// What the texts say for one stat.
    struct Effect {
        std::int32_t stat = 0;
        Operation operation = Operation::Nothing;
        float number = 0;
        BuffCondition condition;
    };

    static Effect Read(std::string_view text, bool sets);
    static std::uint64_t GetBit(std::int32_t stat) { return std::uint64_t(1) << (stat & 63); }
    float ModifyByEffects(float value, std::int32_t stat, std::string_view weaponType, RandomType randomType);

    std::shared_ptr<const BuffDefinition> def;
    std::vector<Effect> effects;
    std::uint64_t statBits = 0; ///< those of its stats: most questions concern only few buffs
};
