#include "frontend/armory/Shortfall.h"

#include "analytics/AnalyticsDataManager.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"

void ReportShortfall(const std::string& id, std::string_view price)
{
    const auto cost = CardAmount::Read(price);
    AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance();
    if (!hub || !cost || cost->friendlyID != ProfileManager::commodityCashS)
        return;
    const std::int64_t missing = cost->count - ProfileManager::Instance()->Commodity(cost->friendlyID);
    if (missing <= 0)
        return;
    hub->LogCantAffordUpgrade(id, missing);
    hub->LogCantAffordOutcome("shop"); // It opens then.
}
