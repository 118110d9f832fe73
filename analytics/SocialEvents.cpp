#include "analytics/AnalyticsDataManager.h"

void AnalyticsDataManager::LogAdEvent(const std::string& /*zoneId*/) {}
void AnalyticsDataManager::LogAdWatchedEvent(bool /*didStart*/, const std::string& /*context*/) {}
void AnalyticsDataManager::LogAdReturnedEvent(const std::string& /*outcome*/) {}
void AnalyticsDataManager::LogAdRequested(std::string_view /*network*/) {}
void AnalyticsDataManager::LogAdStarted(std::string_view /*network*/) {}
void AnalyticsDataManager::LogAdSeen(std::string_view /*network*/) {}
void AnalyticsDataManager::LogAdClicked(std::string_view /*network*/) {}
void AnalyticsDataManager::LogAdUnfilled(std::string_view /*network*/) {}
void AnalyticsDataManager::LogAdSeenWhy(std::string_view /*zone*/) {}
void AnalyticsDataManager::LogXpromoMap(const std::vector<std::string>& /*shown*/) {}
void AnalyticsDataManager::LogXpromoPopup(const std::vector<std::string>& /*shown*/) {}
void AnalyticsDataManager::LogXpromoFollowed(const std::string& /*followed*/) {}
void AnalyticsDataManager::LogNewsFeed_Opened(bool /*automatic*/) {}
void AnalyticsDataManager::LogNewsFeed_Clicked(std::string_view /*articleId*/) {}
void AnalyticsDataManager::LogNewsFeed_Followed(std::string_view /*articleId*/) {}
void AnalyticsDataManager::LogInbox_Clicked(std::string_view /*actionId*/) {}
void AnalyticsDataManager::LogTicker_Clicked(std::string_view /*tickerId*/) {}
void AnalyticsDataManager::LogSocialEvent(const SocialEvent& /*event*/) {}
void AnalyticsDataManager::LogClanChange(const ClanChange& /*change*/) {}
void AnalyticsDataManager::LogGdprPopupShown() {}
void AnalyticsDataManager::LogGdprPopupAccepted(std::int32_t /*termsViews*/, double /*seconds*/) {}
void AnalyticsDataManager::LogRateGame(const std::string& /*outcome*/, const std::string& /*context*/) {}
void AnalyticsDataManager::LogFeedbackEvent(const std::string& /*message*/) {}
void AnalyticsDataManager::NotificationOpened(const std::string& /*type*/, const std::string& /*context*/) {}
