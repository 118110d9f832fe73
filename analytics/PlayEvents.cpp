#include "analytics/AnalyticsDataManager.h"

void AnalyticsDataManager::LogMissionStart(const std::optional<EventTable>& /*start*/) {}
void AnalyticsDataManager::LogMissionCompleteSingle() {}
void AnalyticsDataManager::LogMissionCompletePvp() {}
void AnalyticsDataManager::LogMissionCompleteArena() {}
void AnalyticsDataManager::LogMissionCompleteEvent() {}
void AnalyticsDataManager::LogModeChange(const std::string& /*oldMode*/, const std::string& /*newMode*/) {}
void AnalyticsDataManager::LogGameFlow(const FlowEvent& /*event*/) {}
void AnalyticsDataManager::LogTutorialComplete(const std::string& /*stepName*/) {}
void AnalyticsDataManager::LogTutorialStarted(const std::string& /*stepName*/) {}
void AnalyticsDataManager::LogOnboarding(const std::string& /*type*/, const std::string& /*action*/, const std::string& /*stage*/) {}
void AnalyticsDataManager::LogPVPMatchMaking(const std::string& /*type*/, const std::string& /*info*/, std::int32_t /*secondsTaken*/) {}
void AnalyticsDataManager::TrackTaunt(std::string_view /*tauntId*/) {}
void AnalyticsDataManager::ResetPvpTaunts() {}
void AnalyticsDataManager::LogPVPTaunts() {}
void AnalyticsDataManager::LogChallengeRewardMet(const ChallengeReward& /*met*/) {}
void AnalyticsDataManager::LogChallengeComplete(const CompletedChallenge& /*completed*/) {}
void AnalyticsDataManager::LogShowRegionDownloadUI(const std::string& /*regionId*/) {}
void AnalyticsDataManager::LogShowNewRegionUnlocked(const std::string& /*regionId*/) {}
void AnalyticsDataManager::LogRegionDownloadFailed(const std::string& /*regionId*/, const std::string& /*failure*/) {}
void AnalyticsDataManager::LogRegionDownloadSuccess(const std::string& /*regionId*/) {}
void AnalyticsDataManager::LogPinTouchAfterRegionDownload(const std::string& /*regionId*/, const std::string& /*missionType*/) {}
void AnalyticsDataManager::LogDlcEvent(const DlcEvent& /*event*/) {}
void AnalyticsDataManager::LogFirstLaunch(bool /*isFirstLaunch*/)
{
    firstLaunchReached = true;
}

void AnalyticsDataManager::LogPlatformSignUp(const std::string& /*context*/) {}
void AnalyticsDataManager::LogDeviceLinked(const std::string& /*context*/) {}
void AnalyticsDataManager::LogPreDeviceLinked() {}
void AnalyticsDataManager::LogBlockedDevice() {}
void AnalyticsDataManager::LogBlockedProfile(const std::string& /*profileId*/) {}
