/*
 * Works out how much cash the player lacks for a price and reports the gap to analytics if there
 * is one.
 */
#include "frontend/armory/Shortfall.h"

#include "analytics/AnalyticsDataManager.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"

std::int64_t GetMissingCash(std::string_view price)
{
    const auto cost = CardAmount::Read(price);
    // Unreadable prices and other currencies count as nothing missing. A price of 500 with 320 in
    // hand gives 180.
    if (!cost || cost->friendlyID != ProfileManager::commodityCashS)
        return 0;
    return std::max<std::int64_t>(cost->count - ProfileManager::Instance()->Commodity(cost->friendlyID), 0);
}

void ReportShortfall(const std::string& id, std::string_view price)
{
    AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance();
    const std::int64_t missing = GetMissingCash(price);
    if (!hub || missing == 0)
        return;
    hub->LogCantAffordUpgrade(id, missing);
    hub->LogCantAffordOutcome("shop"); // It opens then.
}
