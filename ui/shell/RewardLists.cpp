#include "ui/shell/RewardLists.h"

#include "cards/CardDefinitionManager.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

RewardTable GetVeryRawRewardsTable(bool flattenToSingleChest)
{
    const auto& reply = ProfileManager::Instance()->veryRawRewards;
    if (!reply || !flattenToSingleChest)
        return reply ? reply->friendlyIDs2 : RewardTable();
    RewardTable flat;
    if (std::vector<std::string> rewards = GetVeryRawRewardsList(reply->friendlyIDs2); !rewards.empty())
        flat["1"] = std::move(rewards);
    return flat;
}

std::vector<std::string> GetVeryRawRewardsList(const RewardTable& table)
{
    std::vector<std::string> rewards;
    for (const auto& [chest, ids] : table)
        std::ranges::copy_if(ids, std::back_inserter(rewards), [](const std::string& id) { return !id.empty(); });
    return rewards;
}

bool ShouldShowCard(std::string_view friendlyID, const std::vector<std::string>& additionalFilterIn)
{
    const std::string_view id = CardStore::TrimFriendly(friendlyID);
    const std::string_view type = CardDefinitionManager::CardTypeFromFriendlyID(id);
    if (type == CardStore::MiscCardType)
        return friendlyID == "miscSub2" || friendlyID == "miscCrown_GoldPass";
    if (id == "commoditySubsBought" && type == CardStore::CommodityCardType)
        return true;
    constexpr std::array shownTypes{CardStore::CommodityCardType, CardStore::SquadCardType, CardStore::WeaponSkinCardType,
                                    CardStore::WeaponCardType,    CardStore::GearCardType,  CardStore::BulletSkinType,
                                    CardStore::PerkCardType};
    if (std::ranges::find(shownTypes, type) == shownTypes.end())
        return false;

    const auto isIn = [friendlyID](const std::vector<std::string>& beginnings) {
        return std::ranges::any_of(beginnings, [friendlyID](const std::string& each) { return friendlyID.starts_with(each); });
    };
    const auto& consts = *MetaConstsManager::metaConsts;
    if (isIn(consts.filterRewardCards_ForceOut))
        return false;
    return isIn(consts.filterRewardCards_ForceIn) || isIn(additionalFilterIn) || !isIn(consts.filterRewardCards);
}

bool ShouldShowCard(const MetaCard* card, const std::vector<std::string>& additionalFilterIn)
{
    return card && ShouldShowCard(card->fID, additionalFilterIn);
}
