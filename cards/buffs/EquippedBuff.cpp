/*
 * Turns the texts of a buff definition into effects that can be applied quickly, and applies them
 * to the numbers that the game asks about. The constructor puts the values into conditions and
 * effects and parses them once; Modify in the header then sorts out foreign stats by a bit mask
 * and leaves the rest to ModifyByEffects. A question can change the buff, since an effect that
 * applies may start its cooldown.
 */
#include "cards/buffs/EquippedBuff.h"

#include <fmt/ranges.h>

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "core/EnumHelper.h"
#include "core/Hashes.h"
#include "engine/NumberText.h"
#include "ui/text/TextTokens.h"

namespace
{

/// A plus sign before the place of a value gives way to the sign of a negative one.
void Substitute(std::string& text, const std::vector<float>& values)
{
    for (std::size_t i = 0; i < values.size() && text.find('[') != text.npos; ++i) {
        const std::string place = fmt::format("[{}]", i);
        const std::string value = ToText(values[i]);
        // Has to come before the plain replacement, which would make "+-20%" of "+[0]%" and -20,
        // instead of "-20%".
        if (values[i] < 0)
            ReplaceAll(text, "+" + place, value);
        ReplaceAll(text, place, value);
    }
}

std::string At(const std::vector<std::string>& texts, std::size_t index)
{
    // Empty beyond the end, so that lists of different lengths can be walked together.
    return index < texts.size() ? texts[index] : "";
}

} // namespace

// The default values are read from the definition before def takes it over by move. Members are
// initialised in the order of their declaration, so variables must stay declared ahead of def.
EquippedBuff::EquippedBuff(std::shared_ptr<const BuffDefinition> definition, const std::vector<float>& values,
                           std::string_view extraCondition, SourceType sourceType, DisplayType statType, std::string sourceID)
    : variables(values.empty() ? definition->defaultValues : values), sourceType(sourceType), statType(statType),
      sourceID(std::move(sourceID)), def(std::move(definition))
{
    for (std::size_t i = 0; i < std::max(def->conditions.size(), def->effects.size()) && !def->modifyStats.empty(); ++i) {
        std::string condition = At(def->conditions, i);
        if (!extraCondition.empty())
            condition.append(condition.empty() ? "" : "&&").append(extraCondition);
        std::string effect = At(def->effects, i);
        // Asked before the values go in, so only the definition's own text decides whether the
        // effect sets.
        const bool sets = effect.starts_with('#');
        Substitute(condition, variables);
        Substitute(effect, variables);
        // Without a stat or a text there is no effect, but both texts are still kept below, so
        // their indices match those of the definition while those of effects may not.
        if (i < def->modifyStats.size() && !effect.empty()) {
            effects.push_back(Read(effect, sets));
            effects.back().stat = StringHelper::GetHashCode(def->modifyStats[i]);
            effects.back().condition = BuffCondition(condition);
            statBits |= GetBit(effects.back().stat);
        }
        conditionsSub.push_back(std::move(condition));
        effectsSub.push_back(std::move(effect));
    }
}

EquippedBuff::Effect EquippedBuff::Read(std::string_view text, bool sets)
{
    // "20%" and "%20" give a factor of 1.2, "-20%" one of 0.8, "#5" sets 5 and "5" adds 5.
    const bool scales = !sets && (text.ends_with('%') || text.starts_with('%'));
    if (scales && text.ends_with('%'))
        text.remove_suffix(1);
    else if (scales || sets)
        text.remove_prefix(1);
    const std::optional<float> number = FromText<float>(text);
    if (!number)
        return {};
    return sets     ? Effect{.operation = Operation::Set, .number = *number}
           : scales ? Effect{.operation = Operation::Scale, .number = (*number + 100) / 100}
                    : Effect{.operation = Operation::Add, .number = *number};
}

float EquippedBuff::ModifyByEffects(float value, std::int32_t stat, std::string_view weaponType, RandomType randomType)
{
    // The order of effects matters: "20%" and then "5" make 125 of 100, the other way round 126.
    // Once an effect has started the cooldown, later ones of this buff are held back within the
    // same call, too.
    for (const Effect& effect : effects) {
        // A condition draws its random numbers also while the buff rests.
        if (effect.stat != stat || !effect.condition.Check(weaponType, randomType) || cooldownTimer >= 0)
            continue;
        value = effect.operation == Operation::Set     ? effect.number
                : effect.operation == Operation::Scale ? value * effect.number
                : effect.operation == Operation::Add   ? value + effect.number
                                                       : value;
        if (def->cooldownTime > 0)
            cooldownTimer = def->cooldownTime;
    }
    return std::max(value, 0.f);
}

std::string EquippedBuff::SourceDesc() const
{
    if (sourceID.empty())
        return "";
    if (sourceType == weapon || sourceType == weaponLevel)
        return GetResolvedWeaponNameText(sourceID);
    if (const auto* perkDefinition = CardDefinitionManager::CardDefinition<PerkCardDefinition>(sourceID);
        perkDefinition && sourceType == perk)
        return perkDefinition->GetName();
    if (const auto* member = CardDefinitionManager::CardDefinition<SquadCardDefinition>(sourceID); member && sourceType == squad)
        return member->GetName();
    return "";
}

std::string EquippedBuff::ToString() const
{
    return fmt::format("{} : {} : {} : {} : {}", def->friendlyID, EnumHelper::EnumName(sourceType), fmt::join(conditionsSub, " : "),
                       fmt::join(effectsSub, " : "), fmt::join(variables, " : "));
}
