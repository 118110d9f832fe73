#include "analytics/AnalyticsDataManager.h"

void AnalyticsDataManager::UpdateNotifyFlags(std::int32_t /*flags*/, const std::string& /*pushId*/) {}
void AnalyticsDataManager::UpdateSocialProperties(const std::string& /*userId*/, std::string_view /*provider*/) {}
void AnalyticsDataManager::UpdateAdjustProperties(const Attribution& /*attribution*/) {}
void AnalyticsDataManager::AtlasCountUpdate() {}
void AnalyticsDataManager::MemWarnsUpdate(std::int32_t /*size*/) {}
void AnalyticsDataManager::SetLastMission(const std::string& /*mission*/) {}
void AnalyticsDataManager::SetLastTutorial(const std::string& /*step*/) {}
void AnalyticsDataManager::UpdateMsgKeyRemaps(const std::vector<std::string>& /*keys*/, const std::vector<std::string>& /*values*/) {}
