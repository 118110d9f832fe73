#include "analytics/AnalyticsDataManager.h"

#include "server/ServerClock.h"

namespace
{

constexpr std::string_view DebugHdr = "AnalyticsDataManager";

} // namespace

Task<> AnalyticsDataManager::OnBootStart(int /*bootCount*/)
{
    co_return;
}

Task<> AnalyticsDataManager::OnProfileReady(int /*bootCount*/)
{
    co_return;
}

void AnalyticsDataManager::OnScheduleRestart(const RestartReason& /*reason*/) {}

void AnalyticsDataManager::OnProfileChanging() {}

void AnalyticsDataManager::ForceSessionSave() {}

bool AnalyticsDataManager::SafeToLog()
{
    return false;
}

double AnalyticsDataManager::TotalSessionTime() const
{
    return SafeToLog() ? sessionData->user.sessionTime : 0;
}

DateTime AnalyticsDataManager::GetServerTime()
{
    return ServerClock::GetServerTime();
}

std::int32_t AnalyticsDataManager::TestUserVal()
{
    return 0;
}

void AnalyticsDataManager::LogInfo(std::string_view line)
{
    Log::Info(line);
}

void AnalyticsDataManager::LogWarning(std::string_view line)
{
    Log::Warning(line);
}

void AnalyticsDataManager::LogError(std::string_view line)
{
    Log::Error(line);
}

void AnalyticsDataManager::LogException()
{
    Log::Exception(DebugHdr);
}

#include "analytics/AnalyticsDataManager.described.h"
