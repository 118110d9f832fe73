/*
 * Starts the attribution client once and passes a player's milestones to it as tokens from the
 * settings. Init sets canUse, without which LogEvent drops its event. Calls to the client go
 * through ConsentGate, and its answer comes back through TakeAttribution to AnalyticsDataManager.
 */
#include "analytics/ZubAdjustManager.h"

#include "analytics/AnalyticsDataManager.h"
#include "analytics/ConsentGate.h"
#include "analytics/ZubRemoteLog.h"
#include "core/EnumHelper.h"
#include "data/Settings.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr std::string_view DebugHdr = "ZubAdjMgr";

void LogInfo(std::string_view line)
{
    ZubRemoteLog::Log(LogLevel::Info, line, DebugHdr);
}

/// Empty if there is none.
std::string FindToken(ZubAdjustManager::EventInds event)
{
    // JoinClan is looked up as "attributionJoinClan".
    const std::string setting = fmt::format("attribution{}", EnumHelper::EnumName(event));
    return Settings::Has(setting) ? Settings::Get(setting) : "";
}

void TakeAttribution(const Attribution& attribution)
{
    if (!attribution.clickLabel.empty())
        LogInfo("clickLabel " + attribution.clickLabel);
    AnalyticsDataManager::UpdateAdjustProperties(attribution);
}

} // namespace

void ZubAdjustManager::Init()
{
    const std::string token = FindToken(EventInds::AppToken);
    // The exchange comes first, so even a call that finds no token or client uses up the only
    // attempt. The client must be set before.
    if (std::exchange(*initialised, true) || token.empty() || !*client)
        return;
    LogInfo("init");
    canUse = true;
    ConsentGate::Send([receiver = *client, token] {
        receiver->Start(token, Bind(&TakeAttribution),
                        Bind([](const std::string& link) { LogInfo("deeplink " + (link.empty() ? "-" : link)); }));
    });
}

bool ZubAdjustManager::CanLog(EventInds event)
{
    const std::vector<std::string>& skips = MetaConstsManager::metaConsts->adjustSkips;
    // The bounds keep out AppToken and Count, which aren't events. Any test value but 0 silences
    // the player, and adjustSkips names single events to leave out.
    return canUse && event > EventInds::AppToken && event < EventInds::Count && AnalyticsDataManager::TestUserVal() == 0 &&
           std::ranges::count(skips, EnumHelper::EnumName(event)) == 0;
}

void ZubAdjustManager::LogEvent(EventInds event)
{
    if (!CanLog(event))
        return;
    LogInfo(EnumHelper::EnumName(event));
    if (const std::string token = FindToken(event); !token.empty())
        ConsentGate::Send([receiver = *client, token] { receiver->LogEvent(token); });
}
