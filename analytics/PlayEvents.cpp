/*
 * Turns what happens in play into named events, most of which go to SendEvent with a function that
 * fills in their fields. Some depend on state from earlier calls: a mission's start is remembered
 * so that its end can report differences, taunts are counted until they are told, and game flow
 * events wait in a buffer until logging is possible. Mode changes aren't sent here but counted in
 * the session data.
 */
#include "analytics/AnalyticsDataManager.h"
#include "analytics/ZubAnalyticsManager.h"
#include "core/FlowAnalytics.h"
#include "engine/NumberText.h"
#include "engine/platform/Device.h"
#include "server/ServerDataManager.h"

namespace
{

// Entries with an empty key are skipped, and a key that the event already has gets the new value.
void AddTable(EventTable& event, const EventTable& table)
{
    for (const auto& [key, value] : table) {
        if (!key.empty())
            event[key] = value;
    }
}

double ToSeconds(DateTime::duration time)
{
    return std::chrono::duration<double>(time).count();
}

} // namespace

// ---- Missions

void AnalyticsDataManager::LogMissionStart(const std::optional<EventTable>& start)
{
    ZubAnalyticsManager::ResetFPSStats();
    // This is remembered even if no start event is sent, because LogMissionComplete measures
    // against it. The counters run on over missions, so their present values serve as the zero
    // point.
    missionStart = {.clocks = ServerDataManager::Instance()->GetClocks(),
                    .uptime = Device::GetUptime(),
                    .backgroundCount = *backgroundCount,
                    .backgroundSeconds = *backgroundSeconds};
    // Whatever was gathered before this start would otherwise be told with the new mission.
    missionCompleteDic->clear();
    if (start)
        SendEvent(EventIndexes::MissionStartSingle, "mission_start_single", [&](EventTable& event) { AddTable(event, *start); });
}

void AnalyticsDataManager::LogMissionComplete(EventIndexes kind, std::string_view name)
{
    // Taken out before sending, so that the next completion begins with an empty table whatever
    // SendEvent does.
    const EventTable told = std::exchange(*missionCompleteDic, {});
    SendEvent(kind, name, [&](EventTable& event) {
        // These come first, so that the measured fields below win if a key occurs in both.
        AddTable(event, told);
        const ProbedClocks& start = missionStart.clocks;
        const ProbedClocks& now = ServerDataManager::Instance()->GetClocks();
        event["time_st_l"] = UnixTime(start.local);
        event["time_st_s"] = UnixTime(start.server);
        event["time_en_l"] = UnixTime(now.local);
        event["time_en_s"] = UnixTime(now.server);
        // How far the device's clock moved against the server's during the mission. If it was 5 s
        // ahead at the start and 8.25 s at the end, this is 3.25; if both ran alike, it is 0
        // however wrong the device's time is.
        event["time_d"] = RoundHalfToEven(ToSeconds((now.local - now.server) - (start.local - start.server)), 2);
        event["time_du"] = Device::GetUptime() - missionStart.uptime;
        // The difference of two running totals: 7 at the start and 9 now give 2 for this mission.
        event["bg_c"] = *backgroundCount - missionStart.backgroundCount;
        event["bg_t"] = RoundHalfToEven(*backgroundSeconds - missionStart.backgroundSeconds);
    });
}

// The four kinds of completion differ only in index and name; a field added in LogMissionComplete
// reaches all of them.
void AnalyticsDataManager::LogMissionCompleteSingle()
{
    LogMissionComplete(EventIndexes::MissionCompleteSingle, "mission_complete_single");
}

void AnalyticsDataManager::LogMissionCompletePvp()
{
    LogMissionComplete(EventIndexes::MissionCompletePvp, "mission_complete_pvp");
}

void AnalyticsDataManager::LogMissionCompleteArena()
{
    LogMissionComplete(EventIndexes::MissionCompleteArena, "mission_complete_arena");
}

void AnalyticsDataManager::LogMissionCompleteEvent()
{
    LogMissionComplete(EventIndexes::MissionCompleteEvent, "mission_complete_event");
}

// ---- The way into the game and through it

void AnalyticsDataManager::LogModeChange(const std::string& oldMode, const std::string& newMode)
{
    if (!SafeToLog())
        return;
    const std::string key = oldMode + "_" + newMode;
    Map<std::string, std::int32_t>& changes = sessionData->modeChanges;
    // The limit is on different pairs of modes. Once it is reached, new pairs are ignored, while
    // known ones are still counted.
    if (changes.contains(key) || std::ssize(changes) < maxModeChanges)
        ++changes[key];
}

void AnalyticsDataManager::LogGameFlow(const FlowEvent& event)
{
    // The table is made before the check, as it is also what waits in the buffer. It has the
    // event's own time, so a late sending doesn't falsify it.
    EventTable table{{"event_type", event.type}, {"event_data", event.data}, {"event_time", event.time}};
    if (event.filter)
        table["event_filter"] = *event.filter;
    if (event.period)
        table["event_period"] = *event.period;
    constexpr std::size_t mostWaiting = 1000; // A player may wait for long where there is no server.
    if (!SafeToLog()) {
        // When the buffer is full the newest are dropped, which keeps the beginning of the flow.
        if (gameFlowBuf.size() < mostWaiting)
            gameFlowBuf.push_back(std::move(table));
        return;
    }
    const auto send = [&](const EventTable& told, bool hasProfile) {
        SendEvent(EventIndexes::GameFlow, "zub_game_flow", [&](EventTable& sent) {
            AddTable(sent, told);
            // Set after the table was added, so that it can't be overwritten by it. False marks
            // events that came before logging was possible.
            sent["got_profile"] = hasProfile;
        });
    };
    // The buffer is emptied before the first is sent, so none goes out twice. Those that waited go
    // first, which keeps the order in which they happened.
    for (const EventTable& earlier : std::exchange(gameFlowBuf, {}))
        send(earlier, false);
    send(table, true);
}

void AnalyticsDataManager::LogTutorialComplete(const std::string& stepName)
{
    SendEvent(EventIndexes::TutorialComplete, "tutorial_complete", [&](EventTable& event) { event["step_name"] = stepName; });
}

// Goes out as "tutorial_complete" too. The name is passed on unchanged, so the caller's step name
// must already have the prefix.
void AnalyticsDataManager::LogTutorialStarted(const std::string& stepName)
{
    LogTutorialComplete(stepName); // Our reports tell a start by its name, "start_" and the step.
}

void AnalyticsDataManager::LogOnboarding(const std::string& type, const std::string& action, const std::string& stage)
{
    if (!SafeToLog())
        return;
    SendEvent(EventIndexes::Onboarding, "onboarding", [&](EventTable& event) {
        event["type"] = type;
        event["action"] = action;
        event["stage"] = stage;
        // Without a place or user data this gives only the modes and the open modal roots.
        event["context"] = BuildContextInformation();
    });
}

void AnalyticsDataManager::LogFirstLaunch(bool isFirstLaunch)
{
    // Set on every launch that gets here, although only the first one sends an event.
    firstLaunchReached = true;
    if (isFirstLaunch)
        SendEvent(EventIndexes::FirstLaunch, "first_launch", [](EventTable&) {});
}

void AnalyticsDataManager::LogPlatformSignUp(const std::string& context)
{
    SendEvent(EventIndexes::PlatformSignUp, "platform_sign_up", [&](EventTable& event) { event["context"] = context; });
}

void AnalyticsDataManager::LogDeviceLinked(const std::string& context)
{
    SendEvent(EventIndexes::DeviceLinked, "device_linked", [&](EventTable& event) { event["context"] = context; });
}

void AnalyticsDataManager::LogPreDeviceLinked()
{
    SendEvent(EventIndexes::PreDeviceLinked, "pre_device_linked", [](EventTable&) {});
}

void AnalyticsDataManager::LogBlockedDevice()
{
    // This and the next go straight to ZubAmplitude, past SendEvent, and therefore have no entry
    // in EventIndexes.
    ZubAmplitude::LogEvent("zub_blocked_device");
}

void AnalyticsDataManager::LogBlockedProfile(const std::string& profileId)
{
    // The id has to be set before the event is logged: EventPoster, for one, writes the user id of
    // that moment into each event.
    ZubAmplitude::SetUserId(profileId);
    ZubAmplitude::LogEvent("zub_blocked_profile");
}

// ---- Matches and seasons

void AnalyticsDataManager::LogPVPMatchMaking(const std::string& type, const std::string& info, std::int32_t secondsTaken)
{
    SendEvent(EventIndexes::PvpMatchMaking, "pvp_match_making", [&](EventTable& event) {
        event["type"] = type;
        event["info"] = info;
        event["time_taken"] = secondsTaken;
    });
}

void AnalyticsDataManager::TrackTaunt(std::string_view tauntId)
{
    // Only counted here; nothing is sent before LogPVPTaunts, and ResetPvpTaunts discards the
    // counts untold.
    tauntData.Add(tauntId);
}

void AnalyticsDataManager::ResetPvpTaunts()
{
    tauntData.Clear();
}

void AnalyticsDataManager::LogPVPTaunts()
{
    // A match without taunts sends no event, rather than one with an empty table.
    if (tauntData.Data().empty())
        return;
    SendEvent(EventIndexes::PvpTaunts, "pvp_taunts", [&](EventTable& event) {
        // The counts go into a table of their own under "data", so that a taunt's id can't collide
        // with a field of the event.
        EventTable counts;
        for (const auto& [id, count] : tauntData.Data())
            counts[id] = count;
        event["data"] = counts;
    });
    ResetPvpTaunts(); // Each is told once.
}

void AnalyticsDataManager::LogChallengeRewardMet(const ChallengeReward& met)
{
    SendEvent(EventIndexes::ChallengeRewardMet, "challenge_reward_met", [&](EventTable& event) {
        event["points_threshold"] = met.pointsThreshold;
        event["reward"] = met.reward;
        event["reward_VIP"] = met.rewardVip;
        event["season"] = met.season;
    });
}

void AnalyticsDataManager::LogChallengeComplete(const CompletedChallenge& completed)
{
    SendEvent(EventIndexes::ChallengeComplete, "challenge_complete", [&](EventTable& event) {
        event["challenge_set"] = completed.challengeSet;
        event["challenge"] = completed.challenge;
        event["challenge_points_received"] = completed.pointsReceived;
        event["total_challenge_points"] = completed.totalPoints;
        event["trigger_value"] = completed.triggerValue;
        event["day_of_season"] = completed.dayOfSeason;
        event["time_elapsed"] = completed.timeElapsed;
    });
}

// ---- Downloads

void AnalyticsDataManager::LogRegion(EventIndexes kind, std::string_view name, const std::string& regionId)
{
    // Shared by the region events that tell nothing but the id. Those with a further field, such
    // as a failure, fill in their own.
    SendEvent(kind, name, [&](EventTable& event) { event["region_id"] = regionId; });
}

void AnalyticsDataManager::LogShowRegionDownloadUI(const std::string& regionId)
{
    LogRegion(EventIndexes::ShowRegionDownloadUI, "show_region_download_ui", regionId);
}

void AnalyticsDataManager::LogShowNewRegionUnlocked(const std::string& regionId)
{
    LogRegion(EventIndexes::ShowNewRegionUnlocked, "show_new_region_unlocked", regionId);
}

void AnalyticsDataManager::LogRegionDownloadSuccess(const std::string& regionId)
{
    LogRegion(EventIndexes::RegionDownloadSuccess, "region_download_success", regionId);
}

void AnalyticsDataManager::LogRegionDownloadFailed(const std::string& regionId, const std::string& failure)
{
    SendEvent(EventIndexes::RegionDownloadFailed, "region_download_failed", [&](EventTable& event) {
        event["region_id"] = regionId;
        event["exception"] = failure;
    });
}

void AnalyticsDataManager::LogPinTouchAfterRegionDownload(const std::string& regionId, const std::string& missionType)
{
    SendEvent(EventIndexes::RegionDownloadPinTouch, "region_download_pin_touch", [&](EventTable& event) {
        event["region_id"] = regionId;
        event["mission_type"] = missionType;
    });
}

void AnalyticsDataManager::LogDlcEvent(const DlcEvent& dlc)
{
    SendEvent(EventIndexes::DlcEvent, "zub_dlc_event", [&](EventTable& event) {
        event["state"] = dlc.state;
        event["msg"] = dlc.message;
        event["non_patch"] = dlc.nonPatch;
        // Converted so that the event holds the time as a floating-point number.
        event["time"] = static_cast<double>(dlc.time);
        event["extra"] = dlc.extra;
    });
}
