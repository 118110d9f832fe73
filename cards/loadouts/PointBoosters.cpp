/*
 * Computes how many per cent an equipped booster adds to event points, from tuning lists by rarity
 * and from the rank of the player's card. A booster is named by its chain: FindBooster finds the
 * player's card, GetEquippedRank checks that it is equipped for the mission type, and GetRarity
 * finds the rarity. Both bonus functions by name end in the one that takes rarity and rank.
 */
#include "cards/loadouts/PointBoosters.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

/// The last value also holds for all rarities above.
std::int32_t GetValue(const std::vector<std::int32_t>& byRarity, std::int32_t rarity)
{
    // Rarity 1 is index 0, and anything lower is treated as 1. With three values, rarity 5 gets
    // the third.
    const auto index = static_cast<std::size_t>(std::max(rarity - 1, 0));
    return byRarity.empty() ? 0 : byRarity[std::min(index, byRarity.size() - 1)];
}

// Finds any step of the chain that knows its base and returns that base, so the order of the steps
// in the catalogue doesn't matter.
template<class Definition>
const EquippableBaseCardDefinition* FindBase(const CardCatalogue& catalogue, std::string_view chainName)
{
    const auto& steps = catalogue.GetAll<Definition>(); // The base itself may name none.
    const auto step =
        std::ranges::find_if(steps, [&](const Definition& each) { return each.GetChainName() == chainName && each.GetBaseDef(); });
    return step == steps.end() ? nullptr : step->GetBaseDef();
}

/// That of its chain, unless a card has its very name.
std::int32_t GetRarity(std::string_view booster)
{
    const EquippableBaseCardDefinition* base = FindPointBoosterBase(CardDefinitionManager::GetCatalogue(), booster);
    const CardRarity ofChain = base ? ReadRarity(base->GetRarityName(), CardRarity::Common) : CardRarity::Common;
    return static_cast<std::int32_t>(CardDefinitionManager::GetRarity(booster, ofChain));
}

/// The player's first booster of that kind of card. Null if he has none.
SharedCard FindBooster(std::string_view booster, std::string_view cardType)
{
    for (const SharedCard& card : ProfileManager::Instance()->Cards(cardType))
        if (card->fID.starts_with(booster) && card->fID.substr(booster.size()).starts_with('_'))
            return card;
    return nullptr;
}

/// The rank of the booster, or nothing if it isn't equipped.
std::optional<std::int32_t> GetEquippedRank(const SharedCard& card, std::string_view missionType)
{
    const auto* definition = card ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID) : nullptr;
    if (!definition)
        return std::nullopt;
    // The card's own definition tells which kind of equipped cards to search, so perks and squad
    // members share this function.
    const SharedCards equipped = GetMissionPerks(missionType, definition->cardType, false);
    return std::ranges::find(equipped, card) == equipped.end() ? std::nullopt : std::optional(definition->rank);
}

} // namespace

const EquippableBaseCardDefinition* FindPointBoosterBase(const CardCatalogue& catalogue, std::string_view booster)
{
    const EquippableBaseCardDefinition* perk = FindBase<PerkCardDefinition>(catalogue, booster);
    return perk ? perk : FindBase<SquadCardDefinition>(catalogue, booster);
}

std::int32_t GetEventPointBoosterBonus(std::int32_t rarity, std::int32_t rank)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // With base 20, increment 5 and maximum 50, rank 3 gives 20 + 5 * 2 = 30, while rank 10 would
    // give 65 and is held at 50. The sum is made in 64 bits so that it can't overflow before the
    // maximum applies. An empty list of maximums counts as 0.
    const std::int64_t bonus = GetValue(consts.leaderboardsEvent_PointBooster_Base, rarity) +
                               std::int64_t(GetValue(consts.leaderboardsEvent_PointBooster_Increment, rarity)) * std::max(rank - 1, 0);
    return static_cast<std::int32_t>(std::min<std::int64_t>(bonus, GetValue(consts.leaderboardsEvent_PointBooster_Max, rarity)));
}

std::int32_t GetEventPointBoosterBonus(std::string_view booster, std::string_view missionType)
{
    if (booster.empty() || missionType.empty())
        return 0;
    for (const std::string_view cardType : {ProfileManager::SquadCardType, ProfileManager::PerkCardType})
        if (const auto rank = GetEquippedRank(FindBooster(booster, cardType), missionType))
            return GetEventPointBoosterBonus(GetRarity(booster), *rank);
    return 0;
}

PointBoosterBonuses GetEventPointsBoosterBonuses(std::string_view booster, std::string_view missionType)
{
    constexpr std::int32_t maxRanks = 49;

    PointBoosterBonuses bonuses;
    for (std::int32_t rank = 1; rank <= maxRanks; ++rank) {
        const std::int32_t bonus = GetEventPointBoosterBonus(GetRarity(booster), rank);
        // A repeated bonus means that the maximum is reached. With base 20, increment 5 and
        // maximum 30 the list is 20, 25, 30, as rank 4 would bring 30 again.
        if (!bonuses.byRank.empty() && bonuses.byRank.back() == bonus)
            break;
        bonuses.byRank.push_back(bonus);
    }
    const SharedCard perk = FindBooster(booster, ProfileManager::PerkCardType);
    if (const auto rank = GetEquippedRank(perk ? perk : FindBooster(booster, ProfileManager::SquadCardType), missionType))
        bonuses.activeIndex = std::max(*rank - 1, 0);
    return bonuses;
}
