/*
 * Turns the server's rewards, a table of chests with lists of friendly ids, into what screens
 * need: a flat list, lines of text with sprites, or totals. GetVeryRawRewardsTable takes the table
 * from the reply kept by ProfileManager, and GetVeryRawRewardsList flattens it. BuildForRewards
 * and ExtractRewards go through such a list and ask GachaManager whether an id is a pack, before
 * they read it as a commodity. ShouldShowCard stands apart and decides by type and by lists in the
 * tuning constants.
 */
#include "ui/shell/RewardLists.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

RewardTable GetVeryRawRewardsTable(bool flattenToSingleChest)
{
    const auto& reply = ProfileManager::Instance()->veryRawRewards;
    if (!reply)
        return {};
    return flattenToSingleChest ? InOneChest(reply->friendlyIDs2) : reply->friendlyIDs2;
}

std::vector<std::string> GetVeryRawRewardsList(const RewardTable& table)
{
    std::vector<std::string> rewards;
    // The names of the chests are dropped and empty ids left out, but an id that occurs twice
    // stays twice.
    for (const auto& [chest, ids] : table)
        std::ranges::copy_if(ids, std::back_inserter(rewards), [](const std::string& id) { return !id.empty(); });
    return rewards;
}

RewardTable InOneChest(const RewardTable& table)
{
    std::vector<std::string> rewards = GetVeryRawRewardsList(table);
    // A table whose chests hold nothing but empty ids comes out empty, not as a chest without
    // rewards.
    return rewards.empty() ? RewardTable() : RewardTable{{"1", std::move(rewards)}};
}

bool ShouldShowCard(std::string_view friendlyID, const std::vector<std::string>& additionalFilterIn)
{
    // The trimmed id serves to find the type; the lists further down are compared with the id as
    // it was passed.
    const std::string_view id = CardStore::TrimFriendly(friendlyID);
    const std::string_view type = CardDefinitionManager::CardTypeFromFriendlyID(id);
    // Misc cards are settled here, so neither the constants nor the caller's list can change the
    // result for them.
    if (type == CardStore::MiscCardType)
        return friendlyID == "miscSub2" || friendlyID == "miscCrown_GoldPass";
    if (id == "commoditySubsBought" && type == CardStore::CommodityCardType)
        return true;
    constexpr std::array shownTypes{CardStore::CommodityCardType, CardStore::SquadCardType, CardStore::WeaponSkinCardType,
                                    CardStore::WeaponCardType,    CardStore::GearCardType,  CardStore::BulletSkinType,
                                    CardStore::PerkCardType};
    // Types outside the list stay hidden even if a list would force them in.
    if (std::ranges::find(shownTypes, type) == shownTypes.end())
        return false;

    const auto isIn = [friendlyID](const std::vector<std::string>& beginnings) {
        // Entries are beginnings, not whole ids: "commodityXP" also covers "commodityXPTotal". An
        // empty entry would match every id.
        return std::ranges::any_of(beginnings, [friendlyID](const std::string& each) { return friendlyID.starts_with(each); });
    };
    const auto& consts = *MetaConstsManager::metaConsts;
    if (isIn(consts.filterRewardCards_ForceOut))
        return false;
    // ForceOut has already won by now. ForceIn and the caller's list then outweigh the general
    // filter: if that has "weapon" and the caller passes "weaponA", "weaponA1" is shown and
    // "weaponB1" isn't.
    return isIn(consts.filterRewardCards_ForceIn) || isIn(additionalFilterIn) || !isIn(consts.filterRewardCards);
}

bool ShouldShowCard(const MetaCard* card, const std::vector<std::string>& additionalFilterIn)
{
    return card && ShouldShowCard(card->fID, additionalFilterIn);
}

// ---- What they hold

namespace
{

void AddCommodity(RewardLines& lines, const GachaManager::CommodityItem& item)
{
    const std::string min = FormatNumber(item.min);
    lines.texts.push_back(item.min != item.max ? TextManager::Msg("TX_TOOLTIP_ChestRewards_Commodity_TextPlural",
                                                                  {{"<VALUE>", min}, {"<LIMIT>", FormatNumber(item.max)}})
                                               : TextManager::Msg("TX_TOOLTIP_ChestRewards_Commodity_TextSingle", {{"<VALUE>", min}}));
    // Texts and sprites belong together by position, so each text needs exactly one sprite.
    lines.sprites.push_back("<C:W>" + GetCommodityAtlasSprite(item.type));
}

} // namespace

RewardLines BuildForRewards(const std::vector<std::string>& rewardList)
{
    RewardLines lines;
    for (const std::string& reward : rewardList) {
        const GachaManager::GachaItem* pack = GachaManager::Get(reward);
        // What is no pack gets a line only if it is an amount of a commodity; a single card adds
        // none.
        if (!pack) {
            if (const auto amount = FriendlyIDData(reward).GetCommodityValue())
                AddCommodity(lines, {.type = amount->commodity, .min = amount->value, .max = amount->value});
            continue;
        }
        for (const GachaManager::CommodityItem& item : pack->commodities)
            AddCommodity(lines, item);
        // Counts the cards that the pack gives at least. If that is 0, there is no line for cards.
        if (const std::int32_t count = pack->GetTotalCardsMin(); count > 0) {
            const char* key = count == 1 ? "TX_TOOLTIP_ChestRewards_CardCount_TextSingle" : "TX_TOOLTIP_ChestRewards_CardCount_Text";
            lines.texts.push_back(TextManager::Msg(key, {{"<VALUE>", FormatNumber(count)}}));
            lines.sprites.emplace_back("<C:W>MET_Icon_Cards");
        }
    }
    return lines;
}

ExtractedRewards ExtractRewards(const std::vector<std::string>& rewardList)
{
    ExtractedRewards found;
    // Adds up both ends separately, and a fixed amount counts for both: 100 coins and a pack with
    // 50 to 200 make 150 to 300.
    const auto add = [&](const std::string& type, std::int64_t min, std::int64_t max) {
        auto& range = found.commodities[type];
        range.min += min;
        range.max += max;
    };
    for (const std::string& reward : rewardList) {
        if (const GachaManager::GachaItem* pack = GachaManager::Get(reward)) {
            found.cardPack = pack->cardPack;
            for (const GachaManager::CommodityItem& item : pack->commodities)
                add(item.type, item.min, item.max);
            // A negative count is taken as 0, so that it can't reduce what other rewards add.
            found.cardCount += std::max(pack->GetTotalCardsMin(), 0);
            continue;
        }
        const FriendlyIDData data(reward);
        // The commodity is tried first, so that an amount isn't also counted as cards. An id that
        // is neither a commodity nor a defined card adds nothing.
        if (const auto amount = data.GetCommodityValue())
            add(amount->commodity, amount->value, amount->value);
        else if (CardDefinitionManager::CardDefinition(CardStore::TrimFriendly(data.cardID)))
            found.cardCount += std::max<std::int64_t>(data.cardCount, 0);
    }
    return found;
}
