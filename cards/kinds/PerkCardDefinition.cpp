/*
 * Works out the texts and numbers that a perk shows. Names and descriptions are looked up by the
 * chain name, and what kind of number the first value is comes from the base card, so a later step
 * needn't repeat either. The description takes its numbers from GetBuffValues, which falls back to
 * the step before when this one has none, and puts them in place of the tokens in the text.
 */
#include "cards/kinds/PerkCardDefinition.h"

#include "cards/MissionWords.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

std::string PerkCardDefinition::GetName() const
{
    return TextManager::Msg(fmt::format("TX_Perk_{}_Name", GetChainName()));
}

DisplayType PerkCardDefinition::GetStatType() const
{
    const std::string& type = GetBase().statType;
    // A type that isn't one of these is shown as a plain integer and never reaches GetDisplayType.
    return type.empty() || type == "Percentage" || type == "Distance" || type == "Seconds" ? GetDisplayType(type) : DisplayType::Integer;
}

std::string PerkCardDefinition::GetStatTypeDesc() const
{
    const std::string& type = GetBase().statType;
    return TextManager::Msg("TX_PerkStat_" + (type.empty() ? "Percentage" : type));
}

std::string PerkCardDefinition::GetDescription(float boost) const
{
    std::string text = TextManager::Msg(fmt::format("TX_Perk_{}_Desc", GetChainName()));
    const std::vector<float> values = GetBuffValues(boost);
    for (std::size_t i = 0; i < values.size(); ++i) {
        const std::string token = fmt::format("<VALUE{}>", i);
        // The first value alone follows the stat type, as it alone is boosted. The others are
        // shown as numbers with one decimal.
        const std::string value = i == 0 ? FormatValue(values[i], GetStatType()) : FormatFPNumber1DP(values[i], true);
        ReplaceAll(text, token, value);
    }
    return text;
}

std::vector<float> PerkCardDefinition::GetBuffValues(float boost) const
{
    // A step without values looks for its predecessor by walking from the base until the next step
    // is this one. It goes back just one step: if that has no values either, or the walk ends
    // without meeting this card, the result is empty.
    const PerkCardDefinition* step = buffValues.empty() ? static_cast<const PerkCardDefinition*>(GetBaseDef()) : this;
    while (step && step != this && step->GetNext() != this)
        step = static_cast<const PerkCardDefinition*>(step->GetNext());
    if (!step || step->buffValues.empty())
        return {};
    std::vector<float> values = step->buffValues;
    // A boost of 20 turns 10 into 12, or into 8 if the base has decreaseStat. The values are a
    // copy, so the card keeps its own.
    values.front() *= 1 + (GetBase().decreaseStat ? -boost : boost) / 100;
    return values;
}

std::string PerkCardDefinition::GetModeKey() const
{
    constexpr std::array campaignTypes{MissionWords::rifleMissionType, MissionWords::shotgunMissionType, MissionWords::pistolMissionType,
                                       MissionWords::automaticMissionType, MissionWords::bossMissionType};
    const auto works = [&](std::string_view type) { return std::ranges::count(missionTypes, type) > 0; };
    // A perk that works in all five campaign types counts as "campaign" even if it lists more.
    // Otherwise the first type listed names the mode, so their order matters.
    const std::string_view mode = missionTypes.empty()                        ? "all"
                                  : std::ranges::all_of(campaignTypes, works) ? "campaign"
                                                                              : std::string_view(missionTypes.front());
    return fmt::format("TX_LOADOUT_Mode_{}", mode);
}

const PerkCardDefinition& PerkCardDefinition::GetBase() const
{
    return GetBaseDef() ? static_cast<const PerkCardDefinition&>(*GetBaseDef()) : *this;
}

#include "cards/kinds/PerkCardDefinition.described.h"
