#include "analytics/AnalyticsDataManager.h"

PurchasePreCommodities PurchasePreCommodities::PrepareForPurchase()
{
    return {};
}

EventTable PurchasePreCommodities::GetPurchaseDeltas() const
{
    return {};
}

void AnalyticsDataManager::LogCurrencySpent(const CurrencySpent& /*spent*/) {}
void AnalyticsDataManager::LogStoreInteraction(const StoreInteraction& /*interaction*/) {}
void AnalyticsDataManager::LogTopStripTap(const std::string& /*type*/) {}
void AnalyticsDataManager::LogOfferShow(const Offer& /*offer*/) {}
void AnalyticsDataManager::LogOfferPopup(const Offer& /*offer*/) {}
void AnalyticsDataManager::LogOfferDeclined(const std::string& /*offerType*/, const std::string& /*outcome*/) {}
void AnalyticsDataManager::LogReceiveItem(const ReceivedItem& /*item*/) {}
void AnalyticsDataManager::LogReceiveItemDailyReward(const ReceivedItem& /*item*/, std::int64_t /*dayIndex*/,
                                                     std::int64_t /*minutesSinceAvailable*/)
{
}
void AnalyticsDataManager::LogReceiveItemStarBar(const ReceivedItem& /*item*/, std::int64_t /*regionIndex*/, std::int64_t /*starIndex*/) {}
void AnalyticsDataManager::LogReceiveItemRaidBoss(const ReceivedRaidBoss& /*boss*/) {}
void AnalyticsDataManager::LogReceiveItemPvp(const ReceivedItemPvp& /*item*/) {}
void AnalyticsDataManager::LogSupplyDrop(const SupplyDrop& /*drop*/) {}
void AnalyticsDataManager::LogOutOfResource(const MissingResource& /*missing*/) {}
void AnalyticsDataManager::LogOutOfEnergy(const MissingEnergy& /*missing*/) {}
void AnalyticsDataManager::LogCantAffordUpgrade(const std::string& /*upgradeId*/, std::int64_t /*cashShortfall*/) {}
void AnalyticsDataManager::LogCantAffordOutcome(const std::string& /*outcome*/) {}
