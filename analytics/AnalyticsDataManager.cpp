/*
 * Keeps one analytics session per login: it fills in who plays, adds up time each frame, stores
 * the state on disk and sends it as an event at the end. OnProfileReady leads through StartSession
 * to FillSession, which first sends what an earlier run left on disk. EachFrame then counts, saves
 * and restarts idle sessions, and EndSession closes them. The user id in sessionData marks a
 * session as running, so it is set late and cleared to end it. SafeToLog guards the counting and
 * saving. Milestones for attribution take a separate path, through a list that the server keeps.
 */
#include "analytics/AnalyticsDataManager.h"

#include "analytics/ZubAdjustManager.h"
#include "analytics/ZubAnalyticsManager.h"
#include "analytics/ZubFirebaseManager.h"
#include "analytics/ZubRemoteLog.h"
#include "core/Hashes.h"
#include "engine/Files.h"
#include "engine/NumberText.h"
#include "platform/DeviceSettings.h"
#include "platform/OptionsHelpers.h"
#include "player/AccountRequests.h"
#include "player/ProfileManager.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/InputManager.h"

namespace
{

const ServiceRegistration<AnalyticsDataManager> registration;

constexpr std::string_view DebugHdr = "AnalyticsDataManager";

double ToSeconds(DateTime::duration time)
{
    return std::chrono::duration<double>(time).count();
}

// ---- The file of a session that runs. Ids come from the server, and mustn't lead to other files.

constexpr std::int32_t SaveDataVersion = 18;

// The same id gives the same path, so each player has one file, which saving, loading and deleting
// share.
std::filesystem::path SessionPath(const std::string& userId)
{
    return Files::persistentFolder / (MD5Digits(userId) + ".ad0");
}

void SaveSession(const std::shared_ptr<SessionData>& session)
{
    // The session's JSON is parsed again so that it nests as an object in the file and not as
    // quoted text.
    const JsonValue::Members file{{"version", SaveDataVersion}, {"session", JsonValue::Parse(ToJson(*session))}};
    Files::ReplaceInCache(SessionPath(session->user.userId), JsonValue(file).ToText());
}

void DeleteSession(const std::string& userId)
{
    std::error_code ignored; // There may be none.
    std::filesystem::remove(SessionPath(userId), ignored);
}

/// Null if there is none, or none that can be read.
std::shared_ptr<SessionData> LoadSession(const std::string& userId)
{
    const std::optional<std::string> text = Files::Read(SessionPath(userId));
    if (!text)
        return nullptr;
    const JsonValue file = JsonValue::Parse(*text);
    // A file without a version is refused as well. SendSavedSession deletes it afterwards, so the
    // warning comes once per file.
    if (file["version"] != JsonValue(SaveDataVersion)) {
        AnalyticsDataManager::LogWarning("A session of another version isn't sent.");
        return nullptr;
    }
    auto session = std::make_shared<SessionData>();
    file["session"].Read(*reflect::TypeOf<SessionData>(), session.get());
    session->isLoaded = true;
    return session;
}

/// As far as the server wants them.
void StartServices()
{
    // This runs after the early tweaks and again once the profile is ready, so each Init has to
    // bear a second call. Without tweaks only the last one is reached.
    const BootTweak* tweak = BootTweaks::BootTweakData();
    if (tweak && tweak->analytics)
        ZubAmplitude::Init();
    if (tweak && tweak->attribution)
        ZubAdjustManager::Init();
    ZubFirebaseManager::Init();
}

std::int64_t ToSlot(float random)
{
    // There are 100 slots, and numbers outside go to the nearest: 100 becomes 99, and -3 becomes
    // 0.
    return std::clamp(ToInteger(random), 0, 99);
}

std::vector<MilestoneSource::Name>& GetMilestoneSources()
{
    // Made on first use, because a MilestoneSource may be a global in another source file, and the
    // order in which those are constructed isn't fixed.
    static std::vector<MilestoneSource::Name> sources;
    return sources;
}

std::vector<std::string> GetUACClientData()
{
    // Text that can't be parsed counts as an empty list, so UpdateUACEvents then takes all names
    // for new ones.
    const std::string text = AnalyticsDataManager::GetClientData(ClientDataIndex::UAC);
    try {
        return text.empty() ? std::vector<std::string>() : FromJson<std::vector<std::string>>(text);
    } catch (const JsonError& error) {
        Log::Error(fmt::format("[UAC] Failed to deserialize UAC client data {}", error.what()));
        return {};
    }
}

/// False if there is no such milestone.
bool TellMilestone(const std::string& name)
{
    const reflect::Enumerator* event = reflect::TypeOf<ZubAdjustManager::EventInds>()->FindEnumerator(name);
    if (event) {
        ZubAdjustManager::LogEvent(static_cast<ZubAdjustManager::EventInds>(event->value));
        return true;
    }
    if (!name.ends_with("Zone") && !name.ends_with("Complete")) // Of many regions nobody needs to know.
        Log::Error(fmt::format("[UAC] Failed to find event ID : {}", name.empty() ? "[none]" : name));
    return false;
}

} // namespace

// ---- The boot

void AnalyticsDataManager::OnCreate()
{
    lastUpdateTime = lastTouchTime = GetServerTime();
}

Task<> AnalyticsDataManager::OnBootStart(int /*bootCount*/)
{
    isManagerPaused = true;
    firstLaunchReached = false;
    if (sessionData->IsStarted())
        EndSession();
    ForgetPlayer();
    co_return;
}

Task<> AnalyticsDataManager::OnProfileReady(int /*bootCount*/)
{
    // This comes first: while the manager is paused SafeToLog is false, and the ForceSessionSave
    // within FillSession would do nothing.
    isManagerPaused = false;
    StartServices();
    ZubFirebaseManager::SetUserId(ProfileManager::Instance()->InviteID());
    if (sessionData->IsStarted() && sessionData->user.userId == ProfileManager::Instance()->InviteID())
        co_return; // An earlier attempt to boot has begun it.
    // A session of another player has to end here, since StartSession refuses to begin while one
    // is running.
    OnProfileChanging();
    co_await StartSession();
}

Task<> AnalyticsDataManager::OnEarlyTweakLoaded()
{
    StartServices();
    co_return;
}

void AnalyticsDataManager::OnScheduleRestart(const RestartReason& /*reason*/)
{
    // The session isn't ended, but SafeToLog now stops its time and its saves. OnBootStart ends
    // it.
    isManagerPaused = true;
}

void AnalyticsDataManager::OnProfileChanging()
{
    if (sessionData->IsStarted())
        EndSession();
}

// ---- Sessions

Task<> AnalyticsDataManager::StartSession()
{
    const std::string userId = ProfileManager::Instance()->InviteID();
    if (userId.empty() || sessionData->IsStarted()) {
        LogError(userId.empty() ? "StartSession : invalid id" : "StartSession : in session");
        co_return;
    }
    LogInfo(fmt::format("StartSession {}", ToText(ProfileManager::Instance()->ProfileChangedDuringLogin())));
    if (!FillSession(userId))
        co_return;

    // While the request below is under way sessionData may come to point to a newer session. A
    // failure must clear the one that this call began.
    const std::shared_ptr<SessionData> session = sessionData;
    // Taken out before the wait, so that no other start reports it too, and added back on failure.
    // If 300 seconds were taken and a session of 40 ended meanwhile, 340 remain to be reported.
    const double lastDuration = std::exchange(lastSessionDuration, 0);
    const auto clientData = MyClientDataSession::ReadFromProfile(lastDuration);
    session->user.sessionCounter = clientData.totalSessionCount;
    session->user.inAppTime = clientData.totalSessionDuration;
    session->activeDay = clientData.daysPlayed;
    const Reply reply = co_await Replied(SetClientData(ClientDataIndex::Analytics, clientData.ToText()));
    if (reply.outcome == Outcome::Failed) {
        lastSessionDuration += lastDuration;
        session->user.userId.clear(); // The next boot begins another one.
    }
}

bool AnalyticsDataManager::FillSession(const std::string& userId)
{
    try {
        SessionData::InitSamplingRates();
        TakeSettings();
        // This has to come before the new session is first saved: both use the same file, and this
        // call deletes it.
        SendSavedSession(userId);
        sessionData = std::make_shared<SessionData>();
        UserProperties& user = sessionData->user;
        if (!lastProfileId.empty() && lastProfileId != userId)
            user.lastUserId = lastProfileId;
        lastProfileId = userId;
        const ProfileManager& player = *ProfileManager::Instance();
        user.userSamplingAssignment = ToSlot(player.Random2());
        for (std::size_t index = 0; index < 4; ++index)
            user.experimentSamplingAssignment.push_back(ToSlot(player.Random(index)));
        sessionData->BuildExperiments();
        // One reading sets all the clocks, so the first frame adds only the time since now, and
        // the idle timeout runs in full from here.
        lastUpdateTime = lastTouchTime = sessionData->startTime = sessionData->endTime = GetServerTime();

        const MetaConsts& consts = *MetaConstsManager::metaConsts;
        const DeviceSettings& device = *DeviceSettings::Instance();
        user.store = "GooglePlay";
        user.server = OptionsHelpers::GetVersionText();
        user.serverInd = GameServer::ServerUrlInd();
        user.tweakVer = consts.tweakVersion;
        user.revServer = consts.revServer;
        user.testUser = TestUserVal();
        user.devCaps = fmt::format("m:{} p:{} y:{} d:{}", device.DeviceCapsMemLevel(), device.DeviceCapsPerfLevel(),
                                   device.DeviceCapsYear(), device.DeviceCapsModel());
        // Set only once the rest is filled in, as it makes the session count as started.
        // ForceSessionSave needs that, or it returns without effect.
        user.userId = userId;
        ForceSessionSave();
        return true;
    } catch (...) {
        LogException();
        // A session that is half filled mustn't count as started. If the failure came before the
        // new object was made, this is the old one, which had ended already.
        sessionData->user.userId.clear();
        return false;
    }
}

void AnalyticsDataManager::TakeSettings()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Only values above 0 replace a setting: a timeout of 0 leaves the present one, 900 at first.
    // The two switches below have no such unset value and are taken as they are.
    const auto take = [](std::int32_t& setting, std::int32_t value) { setting = value > 0 ? value : setting; };
    take(sessionIdleTimeoutTime, consts.analyticsTimeoutTime);
    take(saveDataSaveRate, consts.analyticsPersistTime);
    take(maxModeChanges, consts.analyticsMaxModeChanges);
    saveOnBg = consts.analyticsSaveOnBg;
    saveOnQuit = consts.analyticsSaveOnQuit;
}

void AnalyticsDataManager::SendSavedSession(const std::string& userId)
{
    try {
        if (const std::shared_ptr<SessionData> session = LoadSession(userId)) {
            lastSessionDuration += session->duration; // That before it may be unknown to the server, too.
            session->LogSessionAccount();
        }
    } catch (...) {
        LogException();
    }
    // Outside the try, so the file goes even if reading or sending failed, and a broken one isn't
    // met again at each login.
    DeleteSession(userId);
}

void AnalyticsDataManager::EndSession()
{
    LogInfo("EndSession");
    const std::string userId = sessionData->user.userId;
    try {
        // Noted before anything that may throw, so the next StartSession can still report the time
        // if the event fails.
        lastSessionDuration = sessionData->duration;
        SaveNow(); // Should the program end before the event is out, the next start sends it.
        sessionData->LogSessionAccount();
    } catch (...) {
        LogException();
    }
    DeleteSession(userId);
    sessionData->user.userId.clear();
}

Task<> AnalyticsDataManager::ForceSendSession()
{
    // The order matters: StartSession refuses while a session runs, and it passes on the duration
    // that EndSession leaves behind.
    EndSession();
    co_await StartSession();
}

void AnalyticsDataManager::ForceSessionSave()
{
    if (!SafeToLog())
        return;
    sessionData->UpdateGlobalProps();
    // Only marks the save as due, so many calls within one frame cost a single write.
    sessionLastSaveTime.reset();
}

void AnalyticsDataManager::SaveNow()
{
    // Set before the attempt, so that after a failure the next try waits for saveDataSaveRate and
    // doesn't come with each frame.
    sessionLastSaveTime = GetServerTime();
    try {
        SaveSession(sessionData);
    } catch (...) {
        LogException(); // An earlier state stays on the disk.
    }
}

void AnalyticsDataManager::EachFrame()
{
    ZubAnalyticsManager::UpdateFPSStats();
    const DateTime now = GetServerTime();
    // The clock moves on even without a session, so time spent before one begins isn't added to
    // it.
    const double elapsed = std::max(ToSeconds(now - std::exchange(lastUpdateTime, now)), 0.0); // The server may set the clock back.
    if (Zub::InputManager::TouchCount() > 0)
        lastTouchTime = now;
    const bool isIdle = ToSeconds(now - lastTouchTime) >= sessionIdleTimeoutTime;
    // Begins the wait anew. Otherwise each further frame would count as idle too and start another
    // ForceSendSession while the first still waits.
    if (isIdle)
        lastTouchTime = now;
    if (!SafeToLog())
        return;
    // The time of this frame is added before an idle session ends, so that it belongs to the old
    // one.
    UpdateSessionTime(now, elapsed);
    if (isIdle && firstLaunchReached)
        StartRoutine(ForceSendSession());
}

void AnalyticsDataManager::UpdateSessionTime(DateTime now, double seconds)
{
    sessionData->endTime = now;
    sessionData->duration += seconds;
    sessionData->user.sessionTime += seconds;
    sessionData->user.inAppTime += seconds;
    // With a rate of 60, a save at second 100 is followed by one in the first frame from second
    // 160 on.
    if (!sessionLastSaveTime || ToSeconds(now - *sessionLastSaveTime) >= saveDataSaveRate)
        SaveNow();
}

void AnalyticsDataManager::WhenPaused(bool paused)
{
    // A repeated call with the same state would count the stay in the background twice, or move
    // its beginning.
    if (paused == isAppBackgrounded)
        return;
    const DateTime now = GetServerTime();
    if (paused) {
        // This must precede the setting of isAppBackgrounded, after which SafeToLog is false.
        if (saveOnBg && SafeToLog()) {
            LogInfo("SaveOnBg");
            sessionData->UpdateGlobalProps();
            SaveNow();
        }
        ++*backgroundCount;
        appBackgroundStartTime = now;
        isAppBackgrounded = true;
        return;
    }
    // Cleared before the check below, as SafeToLog is false while it is set.
    isAppBackgrounded = false;
    lastUpdateTime = now; // The time away is no play.
    const double away = std::max(ToSeconds(now - appBackgroundStartTime), 0.0);
    *backgroundSeconds += away;
    // A shorter absence resumes the same session. lastTouchTime stays as it was, so in EachFrame
    // the time away still counts towards idleness.
    if (away >= sessionIdleTimeoutTime && firstLaunchReached && SafeToLog())
        StartRoutine(ForceSendSession());
}

void AnalyticsDataManager::WhenQuitting()
{
    // SafeToLog is false in the background, so the flag is lowered for a moment. A program that
    // quits from there can still save.
    const bool wasBackgrounded = std::exchange(isAppBackgrounded, false);
    if (saveOnQuit && SafeToLog()) {
        LogInfo("SaveOnQuit");
        sessionData->UpdateGlobalProps();
        SaveNow();
    }
    isAppBackgrounded = wasBackgrounded;
}

// ---- What the server keeps

std::string AnalyticsDataManager::GetClientData(ClientDataIndex place)
{
    const auto card = ProfileManager::Instance()->FindCard("miscClientData");
    const auto index = static_cast<std::size_t>(place);
    // The list may be shorter than the place asks for, which gives an empty text, just like a
    // missing card.
    return card && index < card->genericStringA.size() ? card->genericStringA[index] : "";
}

std::shared_ptr<RequestHandle> AnalyticsDataManager::SetClientData(ClientDataIndex place, std::string text)
{
    return RequestSetClientDataIndex(std::vector{place}, CardMessage::Texts{std::move(text)});
}

std::shared_ptr<RequestHandle> AnalyticsDataManager::UpdateUACEvents(const std::vector<std::string>& names)
{
    std::vector<std::string> told = GetUACClientData();
    // A set, so a name given twice is told once: with A told before, the names A, B and B leave
    // only B.
    Set<std::string> fresh;
    for (const std::string& name : names) {
        if (std::ranges::count(told, name) == 0)
            fresh.insert(name);
    }
    if (fresh.empty())
        return nullptr;
    // The predicate does the telling as it filters. Names without an event aren't added to the
    // list, so they count as fresh again next time.
    std::ranges::copy_if(fresh, std::back_inserter(told), &TellMilestone);
    return SetClientData(ClientDataIndex::UAC, ToJson(told));
}

std::shared_ptr<RequestHandle> AnalyticsDataManager::UpdateMissionUACEvents()
{
    std::vector<std::string> names;
    // The sources add to one shared list. They may repeat names or give old ones, since
    // UpdateUACEvents sorts these out.
    for (const MilestoneSource::Name name : GetMilestoneSources())
        name(names);
    return UpdateUACEvents(names);
}

MilestoneSource::MilestoneSource(Name name)
{
    GetMilestoneSources().push_back(name);
}

// ---- What events and properties share

bool AnalyticsDataManager::SafeToLog()
{
    const AnalyticsDataManager* hub = NullableInstance();
    // The instance is checked first, because this is static and may be called when there is none.
    return hub && !hub->isManagerPaused && !hub->isAppBackgrounded && hub->sessionData->IsStarted() && ProfileManager::ProfileValid();
}

bool AnalyticsDataManager::IsPaused()
{
    const AnalyticsDataManager* hub = NullableInstance();
    // Unlike SafeToLog this says nothing about a session or the background. Without an instance it
    // counts as paused.
    return !hub || hub->isManagerPaused;
}

double AnalyticsDataManager::TotalSessionTime() const
{
    return SafeToLog() ? sessionData->user.sessionTime : 0;
}

DateTime AnalyticsDataManager::GetServerTime()
{
    return ServerClock::GetServerTime();
}

std::int64_t AnalyticsDataManager::UnixTime(DateTime time)
{
    return ToInteger<std::int64_t>(RoundHalfToEven(ToSeconds(time.time_since_epoch())));
}

std::int32_t AnalyticsDataManager::TestUserVal()
{
    if (!ProfileManager::ProfileValid())
        return 0;
    const Profile& profile = ProfileManager::Instance()->GetProfile();
    // A player with both flags gets 5.
    return (profile.analTU ? 1 : 0) | (profile.specere ? 4 : 0);
}

void AnalyticsDataManager::LogInfo(std::string_view line)
{
    ZubRemoteLog::Log(LogLevel::Info, line, DebugHdr);
}

void AnalyticsDataManager::LogWarning(std::string_view line)
{
    ZubRemoteLog::Log(LogLevel::Warning, line, DebugHdr);
}

void AnalyticsDataManager::LogError(std::string_view line)
{
    ZubRemoteLog::Log(LogLevel::Error, line, DebugHdr);
}

void AnalyticsDataManager::LogException()
{
    try {
        // Throws the current exception again, to sort it by type here. Without one in flight this
        // would end the program, hence the need for a catch around each call.
        throw;
    } catch (const std::exception& exception) {
        LogError(exception.what());
    } catch (...) {
        LogError("an unknown exception");
    }
}

#include "analytics/AnalyticsDataManager.described.h"
