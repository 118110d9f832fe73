/*
 * Turns the texts of reward packs into cards with a count before and after. ReadPack makes one
 * Reward of each id in a pack, and ReadReward drops what isn't to be shown. As the player has got
 * everything already, BuildCardItems works in two passes: the first takes all amounts off what he
 * has now, the second walks the packs in the same order while AddItems counts up again. Both share
 * the map of counts, with keys from GetCounter.
 */
#include "frontend/rewards/CardItems.h"

#include <numeric>

#include "cards/CardDefinitionManager.h"
#include "cards/CardUIStateManager.h"
#include "cards/WeaponParts.h"
#include "cards/loadouts/LoadoutCards.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"

namespace
{

struct Reward {
    std::string id;
    // Not null, as ReadReward drops an id without a definition; the functions below use it
    // unchecked.
    const CardDefinition* definition;
    std::vector<std::int64_t> amounts; ///< one for each card
};

bool IsEquippable(std::string_view kind)
{
    return kind == CardStore::PerkCardType || kind == CardStore::SquadCardType;
}

bool IsSkin(std::string_view kind)
{
    return kind == CardStore::WeaponSkinCardType || kind == CardStore::BulletSkinType;
}

/// All steps of a perk or squad member count as one: "perkCalm_" of "perkCalm_1_0".
std::string GetCounter(const Reward& reward)
{
    // Without an underscore the whole id is the counter, and FindOwned then looks for exactly that
    // id.
    const std::size_t end = IsEquippable(reward.definition->cardType) ? reward.id.find('_') : std::string::npos;
    return end == std::string::npos ? reward.id : reward.id.substr(0, end + 1);
}

std::optional<Reward> ReadReward(const std::string& text)
{
    const std::string id(CardStore::TrimFriendly(text));
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(id);
    if (!definition)
        return std::nullopt;
    const bool isCounted = id.size() < text.size();
    // The one character after the id is skipped. A number that can't be read gives no value.
    const auto number = isCounted ? FromText<std::int64_t>(std::string_view(text).substr(id.size() + 1)) : std::nullopt;
    std::int64_t amount = 1;
    // A commodity with an unreadable number gets 0 and is dropped below, while one without a
    // number counts as 1. A perk, squad member or weapon with the number 2 gives 1 + 2 = 3. Other
    // kinds stay at 1.
    if (definition->cardType == CardStore::CommodityCardType)
        amount = isCounted ? number.value_or(0) : 1;
    else if (IsEquippable(definition->cardType) || definition->cardType == CardStore::WeaponCardType)
        amount += number.value_or(0); // The number counts those beyond the first.
    const bool isShown = IsEquippable(definition->cardType) || definition->cardType == CardStore::WeaponCardType || ShouldShowCard(text);
    return isShown && amount > 0 ? std::optional(Reward{id, definition, {amount}}) : std::nullopt;
}

// Each id stands where its first text stood. Amounts 50 and 20 of one id become {70} if merged,
// else {50, 20}, which makes two cards side by side.
std::vector<Reward> ReadPack(const std::vector<std::string>& texts, bool mergeDuplicates)
{
    std::vector<Reward> rewards;
    for (const std::string& text : texts) {
        const std::optional<Reward> reward = ReadReward(text);
        if (!reward)
            continue;
        const auto same = std::ranges::find(rewards, reward->id, &Reward::id);
        if (same == rewards.end())
            rewards.push_back(*reward);
        else if (mergeDuplicates)
            same->amounts.front() += reward->amounts.front();
        else
            same->amounts.push_back(reward->amounts.front());
    }
    return rewards;
}

SharedCard FindOwned(const Reward& reward)
{
    const SharedCards& cards = ProfileManager::Instance()->Cards(reward.definition->cardType);
    const std::string counter = GetCounter(reward);
    const bool isChain = counter.ends_with('_');
    // The player's card may be of another step than the reward, so "perkCalm_" also finds
    // "perkCalm_2_0".
    const auto found = std::ranges::find_if(
        cards, [&](const SharedCard& card) { return isChain ? card->fID.starts_with(counter) : card->fID == reward.id; });
    return found == cards.end() ? nullptr : *found;
}

// Energy is rounded down, so 7.9 counts as 7. What is no commodity counts by the level of the
// owned card, or 0 without one.
std::int64_t GetCountNow(const Reward& reward)
{
    if (reward.definition->cardType == CardStore::CommodityCardType) {
        const ProfileManager& player = *ProfileManager::Instance();
        return MetaCard::IsEnergy(reward.id) ? ToInteger<std::int64_t>(std::floor(player.CommodityProduction(reward.id)))
                                             : player.Commodity(reward.id);
    }
    const SharedCard card = FindOwned(reward);
    return card ? GetLevel(*card) : 0;
}

void AddNewCard(SharedCards& newCards, const SharedCard& card)
{
    const bool isFurtherWeapon = card->fID.starts_with(CardStore::WeaponCardType) && GetShowWeaponLevel(*card);
    // A card can be in several packs, but it enters the list once.
    if ((isFurtherWeapon || CardUIStateManager::GetIsNewlyRewardedCard(*card)) && std::ranges::find(newCards, card) == newCards.end())
        newCards.push_back(card);
}

/// The card of that amount, or null if there is nothing to show.
SharedCard FindShownCard(const Reward& reward, std::int64_t amount)
{
    const std::string& kind = reward.definition->cardType;
    if (IsEquippable(kind) || IsSkin(kind) || kind == CardStore::WeaponCardType)
        return FindOwned(reward);
    // The other kinds aren't looked up among the player's cards. A dummy is built from the id, for
    // a commodity with just this amount in it.
    const bool isCommodity = kind == CardStore::CommodityCardType;
    const auto card = CardDefinitionManager::DummyCardFromFriendlyID(isCommodity ? fmt::format("{}:{}", reward.id, amount) : reward.id);
    return card ? std::make_shared<const MetaCard>(*card) : nullptr;
}

void AddItems(std::vector<CardItem>& items, const Reward& reward, std::int64_t& count)
{
    const std::string& kind = reward.definition->cardType;
    const bool isCounted = kind == CardStore::CommodityCardType || IsEquippable(kind);
    const bool isMisc = kind == CardStore::MiscCardType;
    for (const std::int64_t amount : reward.amounts) {
        // The caller's count moves on with each amount: from 100, the amounts 50 and 20 give 100
        // to 150, then 150 to 170. It moves even if no card is found, so that later items still
        // fit. Weapons and skins start from 0.
        const std::int64_t before = isMisc ? -1 : isCounted ? std::exchange(count, count + amount) : 0;
        if (const SharedCard card = FindShownCard(reward, amount))
            items.push_back({.card = card,
                             .rarity = CardDefinitionManager::GetRarity(card->fID, CardRarity::Common),
                             .oldCount = before,
                             .newCount = isMisc ? -1 : before + amount});
        // Without a count, one card stands for all copies in the pack.
        if (isMisc)
            return;
    }
}

} // namespace

CardItemGroups BuildCardItems(const RewardTable& packs, bool mergeDuplicates)
{
    std::vector<std::vector<Reward>> rewards;
    for (const auto& [name, texts] : packs)
        rewards.push_back(ReadPack(texts, mergeDuplicates));

    // What he had before all packs.
    Map<std::string, std::int64_t> counts;
    for (const Reward& reward : rewards | std::views::join) {
        const std::string counter = GetCounter(reward);
        // Read once for each counter, however many rewards share it. At level 3 now, with one step
        // each from "perkCalm_1_0" and "perkCalm_2_0", he had 3 - 1 - 1 = 1 before.
        if (!counts.contains(counter))
            counts[counter] = GetCountNow(reward);
        counts[counter] -= std::accumulate(reward.amounts.begin(), reward.amounts.end(), std::int64_t(0));
    }

    CardItemGroups groups;
    for (const std::vector<Reward>& pack : rewards) {
        std::vector<CardItem> items;
        for (const Reward& reward : pack) {
            const std::string& kind = reward.definition->cardType;
            if (kind == CardStore::WeaponCardType || IsSkin(kind)) {
                if (const SharedCard card = FindOwned(reward))
                    AddNewCard(groups.newCards, card);
            }
            // The count is passed by reference into the map, so the next reward with this counter,
            // also in a later pack, goes on from there.
            if (kind == CardStore::WeaponCardType || kind == CardStore::CommodityCardType || kind == CardStore::MiscCardType ||
                IsEquippable(kind) || IsSkin(kind))
                AddItems(items, reward, counts[GetCounter(reward)]);
        }
        // Commodities come first; stable, so that the others keep the order of the pack.
        std::ranges::stable_partition(items, [](const CardItem& item) { return item.card->IsCommodityCard(); });
        // As empty packs are left out, an index here need not be the one in the given table.
        if (!items.empty())
            groups.packs.push_back(std::move(items));
    }
    return groups;
}
