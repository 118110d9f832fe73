/*
 * Gives the texts of squad members, the boosted values of their skills and the assets that they
 * wear. Skills and conditions are parallel lists of text that are parsed at each call. The list of
 * assets is made from the map of slots, so both follow the same rule about first-person parts.
 */
#include "cards/kinds/SquadCardDefinition.h"

#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "ui/text/TextManager.h"

namespace
{

/// "50" of "HP<%50". Empty if there aren't two parts.
std::string_view GetComparedWith(std::string_view condition)
{
    std::vector<std::string_view> parts;
    for (std::size_t start = 0; start < condition.size();) {
        std::size_t end = condition.size();
        // A sign that isn't found gives npos, the largest value, so the nearest sign or the end of
        // the text wins. In "HP<%50" the first part ends at 2, the next starts at 4, and the parts
        // are "HP" and "50".
        for (const std::string_view sign : {"$=", "<%", ">%", "<#", ">#", "=="})
            end = std::min(end, condition.find(sign, start));
        if (end > start)
            parts.push_back(condition.substr(start, end - start));
        start = end + 2;
    }
    return parts.size() == 2 ? parts[1] : std::string_view();
}

} // namespace

std::string SquadCardDefinition::GetName() const
{
    return TextManager::Msg(fmt::format("TX_Squad_{}_Name", GetChainName()));
}

std::string SquadCardDefinition::GetDescription() const
{
    return TextManager::Msg(fmt::format("TX_Squad_{}_Desc", GetChainName()));
}

SquadCardDefinition::SkillValues SquadCardDefinition::GetBuffValues(float boost) const
{
    SkillValues found;
    for (std::size_t i = 0; i < skills.size(); ++i) {
        // With a boost of 50, "buffDamage:10" gives 15. An entry that can't be split adds nothing,
        // so the values can be fewer than the skills, while a number that can't be read adds 0.
        if (const auto parts = SplitAmount(skills[i]))
            found.values.push_back(FromText<float>(parts->second).value_or(0) * (1 + boost / 100));
        // Conditions may be fewer than skills. One without two parts leaves the condition found
        // earlier in place.
        if (const std::string_view with = i < skillConditions.size() ? GetComparedWith(skillConditions[i]) : ""; !with.empty())
            found.condition = with;
    }
    return found;
}

Map<std::string, std::string> SquadCardDefinition::ResolvedSkinPartsMap(bool fp) const
{
    std::vector<std::string> parts = skinParts;
    // Others don't see entries with "BodyFP" anywhere in their text. For himself nothing is left
    // out.
    if (!fp)
        std::erase_if(parts, [](const std::string& part) { return part.find("BodyFP") != part.npos; });
    return StringPairsToMap(parts);
}

std::vector<std::string> SquadCardDefinition::ResolvedSkinPartsList(bool fp) const
{
    std::vector<std::string> assets;
    for (const auto& [slot, asset] : ResolvedSkinPartsMap(fp))
        assets.push_back(asset);
    return assets;
}

#include "cards/kinds/SquadCardDefinition.described.h"
