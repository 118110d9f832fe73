/*
 * Works out level, bonus and price of a boost that stands between two steps of its chain, by
 * blending the figures of both according to the levels gained.
 */
#include "cards/kinds/BoostCardDefinition.h"

#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/MetaCard.h"
#include "ui/text/NumberFormats.h"

float BoostCardDefinition::GetPartOfStep(std::int64_t levels) const
{
    // Needs a next step; GetBonus and GetPerkBoostLevelUpCost check for one first.
    const std::int32_t needed = GetNextStep()->level - level;
    return needed > 0 ? std::min(static_cast<float>(levels) / static_cast<float>(needed), 1.f) : 1;
}

float BoostCardDefinition::GetBonus(std::int64_t levels) const
{
    // With 10 per cent at level 1, 20 at level 5 and 2 levels gained, the part is 2 / 4 and the
    // bonus 15.
    return GetNext() ? std::lerp(bonus, GetNextStep()->bonus, GetPartOfStep(levels)) : bonus;
}

std::int32_t BoostCardDefinition::GetPerkBoostLevel(const MetaCard& card) const
{
    return ToInteger(static_cast<double>(card.value) + level);
}

float BoostCardDefinition::GetPerkBoost(const MetaCard& card) const
{
    return GetBonus(card.value);
}

float BoostCardDefinition::GetNextPerkBoost(const MetaCard& card) const
{
    return GetBonus(card.value + 1);
}

std::string BoostCardDefinition::GetPerkBoostLevelUpCost(const MetaCard& card) const
{
    if (!GetNext() || levelUpCost.empty())
        return "";
    const std::vector<std::string>& nextCosts = GetNext()->levelUpCost;
    // A next step without a price leaves nothing to blend with, so this step's price holds
    // unchanged.
    if (nextCosts.empty() || nextCosts.front().empty())
        return levelUpCost.front();
    const std::optional<CardAmount> cost = CardAmount::ReadFirst(levelUpCost);
    const std::optional<CardAmount> nextCost = CardAmount::ReadFirst(nextCosts);
    // Amounts of different goods can't be blended.
    if (!cost || !nextCost || cost->friendlyID != nextCost->friendlyID)
        return "";
    const float count = std::lerp(static_cast<float>(cost->count), static_cast<float>(nextCost->count), GetPartOfStep(card.value));
    return CardAmount{cost->friendlyID, ServerRoundToInt(count)}.ToText();
}

#include "cards/kinds/BoostCardDefinition.described.h"
