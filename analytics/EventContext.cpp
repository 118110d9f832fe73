#include "analytics/AnalyticsDataManager.h"

std::string AnalyticsDataManager::BuildContextInformation(const Transform*, std::string_view /*userData*/)
{
    return {};
}
std::string AnalyticsDataManager::BuildUIContextInformation(const UIElement* /*element*/, std::string_view /*userData*/)
{
    return {};
}
std::optional<EventTable> AnalyticsDataManager::BuildRewardTable(const std::vector<std::string>& /*rewards*/)
{
    return {};
}
std::optional<EventTable> AnalyticsDataManager::BuildRewardLevelTable(const std::vector<std::string>& /*rewards*/)
{
    return {};
}
std::string AnalyticsDataManager::RemapFriendlyIdToName(std::string_view /*friendlyId*/)
{
    return {};
}
