/*
 * Converts between the experience within a level and the total, by walking the chain of hero cards
 * from level to level. GetCost steers each walk: it gives the price of the next level, or nothing
 * where the walk must end. GetProgress spends experience on its way up, and SumUpTo adds the
 * prices from the first level on. Nothing is kept between calls, so answers follow the profile and
 * the card definitions of the moment.
 */
#include "cards/HeroExperience.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"

namespace
{

constexpr std::string_view firstLevel = "heroHero_1_1";

/// The experience that leads from this level to the next. Nothing at the end.
std::optional<std::int64_t> GetCost(const HeroCardDefinition& definition)
{
    // Prices in other things than commodityXP are passed over. A price at the last level doesn't
    // count, as nothing comes after it.
    for (const std::string& text : definition.levelUpCost)
        if (const auto cost = CardAmount::Read(text); cost && cost->friendlyID == "commodityXP" && definition.GetNext())
            return cost->count;
    return std::nullopt;
}

// Only to be called after GetCost has given a price for the same definition, which proves that
// there is a next one.
const HeroCardDefinition& GetNext(const HeroCardDefinition& definition)
{
    return static_cast<const HeroCardDefinition&>(*definition.GetNext());
}

/// Null is no level at all.
XPProgress GetProgress(const HeroCardDefinition* definition, std::int64_t xp)
{
    if (!definition)
        return {};
    XPProgress progress;
    // With prices of 100 and 200, an experience of 250 pays for the first step and leaves 150 of
    // the 200 for the second. Exactly 100 is enough for the first step.
    while (const std::optional<std::int64_t> cost = GetCost(*definition)) {
        progress.requiredXPForNextLevel = *cost;
        if (xp < *cost)
            break;
        xp -= *cost;
        definition = &GetNext(*definition);
    }
    progress.level = definition->level;
    progress.progressToNextLevel = xp;
    progress.colour = definition->GetColour();
    return progress;
}

/// What the levels cost before the one that the condition names.
template<class Condition>
std::int64_t SumUpTo(Condition isThere, const CardCatalogue& catalogue = CardDefinitionManager::GetCatalogue())
{
    std::int64_t sum = 0;
    const auto* definition = catalogue.Find<HeroCardDefinition>(firstLevel);
    // The price of the level that is found isn't added: with prices of 100 and 200, level 1 gives
    // 0 and level 3 gives 300. If no level fits, the sum is that of the whole chain.
    while (definition && !isThere(*definition)) {
        const std::optional<std::int64_t> cost = GetCost(*definition);
        sum += cost.value_or(0);
        definition = cost ? &GetNext(*definition) : nullptr;
    }
    return sum;
}

} // namespace

float XPProgress::GetNormalised() const
{
    // Nothing is required of a player whose card is already at the end of the chain; this also
    // keeps the division from 0.
    return requiredXPForNextLevel == 0 ? 1 : static_cast<float>(progressToNextLevel) / static_cast<float>(requiredXPForNextLevel);
}

SharedCard GetHeroCard()
{
    const SharedCards& cards = ProfileManager::Instance()->HeroCardCards();
    return cards.empty() ? nullptr : cards.front();
}

const HeroCardDefinition* GetHeroCardDefinition()
{
    const SharedCard card = GetHeroCard();
    return card ? CardDefinitionManager::CardDefinition<HeroCardDefinition>(card->fID) : nullptr;
}

XPProgress GetHeroXPProgress()
{
    // The profile's experience counts from the player's own card, so the walk starts there. For a
    // total, as in GetXPProgress, it has to start at the first level.
    return GetProgress(GetHeroCardDefinition(), ProfileManager::Instance()->XP());
}

XPProgress GetXPProgress(std::int64_t totalXP)
{
    return GetProgress(CardDefinitionManager::CardDefinition<HeroCardDefinition>(firstLevel), totalXP);
}

Color GetXPProgressColour(std::int32_t level)
{
    const auto* definition = CardDefinitionManager::CardDefinition<HeroCardDefinition>(fmt::format("heroHero_1_{}", level));
    return definition ? definition->GetColour() : XPProgress().colour;
}

std::int64_t GetHeroXP()
{
    // The shared card that GetHeroCard returns lives until the end of this statement, so the bare
    // pointer holds during the call.
    return GetHeroXP(GetHeroCard().get(), ProfileManager::Instance()->XP());
}

std::int64_t GetHeroXP(const MetaCard* heroCard, std::int64_t xpInLevel)
{
    return heroCard ? xpInLevel + SumUpTo([&](const HeroCardDefinition& each) { return each.friendlyID == heroCard->fID; }) : xpInLevel;
}

std::int64_t GetTotalXP(std::int32_t level, std::int64_t xpInLevel)
{
    return GetTotalXP(level, xpInLevel, CardDefinitionManager::GetCatalogue());
}

std::int64_t GetTotalXP(std::int32_t level, std::int64_t xpInLevel, const CardCatalogue& catalogue)
{
    // With ">=" a level of 0 or less stops at the first card and adds nothing, and a number
    // missing from the chain stops at the next higher one.
    return xpInLevel + SumUpTo([&](const HeroCardDefinition& each) { return each.level >= level; }, catalogue);
}

std::optional<LevelUpInfo> GetLevelUpInfo()
{
    const HeroCardDefinition* definition = GetHeroCardDefinition();
    if (!definition)
        return std::nullopt;
    LevelUpInfo info{.heroCard = GetHeroCard(), .currentLevel = definition->level, .workingXP = ProfileManager::Instance()->XP()};
    // Only workingXP and the count change; currentLevel stays that of the card. With prices of 100
    // and 200, an experience of 350 gives 2 levels and leaves 50.
    for (auto cost = GetCost(*definition); cost && info.workingXP >= *cost; cost = GetCost(*definition)) {
        info.workingXP -= *cost;
        ++info.levelsToUpgrade;
        definition = &GetNext(*definition);
    }
    return info;
}
