/*
 * Collects local notifications while the player is here and hands them to the system when he
 * leaves. ScheduleLocalNotification checks each and puts it into pending; WhenPaused and
 * WhenQuitting call Schedule, which moves those in quiet times and empties pending into the
 * system. On his return all that was handed over is cancelled, and the one he opened goes into
 * received, from which EachFrame logs and broadcasts it once a player is logged in. isSuspended
 * keeps a pause and the quit after it from scheduling twice.
 */
#include "platform/ZubNotificationManager.h"

#include "engine/Json.h"
#include "engine/Time.h"
#include "engine/platform/Notifications.h"
#include "platform/NotifStats.h"
#include "platform/NotificationConsent.h"
#include "platform/PlatformEvents.h"
#include "platform/ZubNotificationTask.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

const ServiceRegistration<ZubNotificationManager> service;

/// As far ahead as any may be.
constexpr years longest(2);

DateTime GetNow()
{
    return DateTime(milliseconds(Time::UnixMilliseconds()));
}

void Note(const std::string& line)
{
    if (MetaConstsManager::metaConsts->notifLogging)
        Log::Info("[ZubNotificationManager] " + line);
}

/// The same date and time of day, or the day before if that year has no such date.
DateTime AddLongest(DateTime time)
{
    const sys_days day = floor<days>(time);
    const year_month_day date = year_month_day(day) + longest;
    // Two years after 29 February 2024 there is no such date, so the last day of that month is
    // taken, 28 February 2026, with the time of day added again.
    return (date.ok() ? sys_days(date) : sys_days(date.year() / date.month() / last)) + (time - day);
}

std::string GetValue(const Map<std::string, std::string>& payload, std::string_view key, const std::string& otherwise = "")
{
    const std::string* value = payload.TryGet(key);
    return value ? *value : otherwise;
}

NotifStats::TrackedNotif Track(const ZubNotificationManager::Pending& notification)
{
    return {GetValue(notification.data.userInfo, "CO"), notification.time};
}

} // namespace

// ---- While the player is here

int ZubNotificationManager::ScheduleLocalNotification(ZubNotifData notification, double secondsFromNow)
{
    // Lies beyond the two years that are allowed, so an endless delay is cut to a number that fits
    // and is still refused below.
    constexpr double tooFar = 3.0 * 366 * 24 * 3600; // Of which milliseconds can still be counted.

    // NaN has to be caught first, as clamp would let it through. Like a negative delay it becomes
    // 0, which is refused as past.
    const double delay = std::isnan(secondsFromNow) ? 0 : std::clamp(secondsFromNow, 0.0, tooFar);
    return ScheduleLocalNotification(std::move(notification), GetNow() + milliseconds(static_cast<std::int64_t>(delay * 1000)));
}

int ZubNotificationManager::ScheduleLocalNotification(ZubNotifData notification, DateTime time)
{
    constexpr int refused = -1;

    if (!*NotificationConsent::isSchedulingEnabled)
        return refused;
    // The present moment is already too late, while exactly two years ahead is still accepted.
    if (time <= GetNow() || time > AddLongest(GetNow())) {
        Note(fmt::format("{} is refused: it is past, or too far ahead", notification.userID));
        return refused;
    }
    // Only the rule Remove is decided here. The others wait in pending until the player leaves.
    if (notification.quietTimeRule == ZubNotifData::QuietTimeRule::Remove && NotificationConsent::IsQuietTimeEnabled() &&
        QuietTimes::Get().Find(ToLocalTime(time))) {
        Note(fmt::format("{} is refused: it is in a quiet time", notification.userID));
        return refused;
    }
    // Texts that aren't localised yet are looked up in TextManager. The title is checked again
    // afterwards, so that one without text gets the default.
    if (!notification.textLocalised) {
        notification.bodyText = TextManager::MsgPlatform(notification.bodyText);
        if (!notification.titleText.empty())
            notification.titleText = TextManager::MsgPlatform(notification.titleText);
    }
    if (notification.titleText.empty())
        notification.titleText = TextManager::Msg("NOTIF_Default_Title");
    // The number is used up only here, so a refused notification takes none.
    pending.push_back({nextID, std::move(notification), time});
    return nextID++;
}

void ZubNotificationManager::CancelNotification(int id)
{
    // It may still wait in pending or be with the system already, which knows it by another
    // number, so both are searched.
    std::erase_if(pending, [id](const Pending& notification) { return notification.id == id; });
    if (const auto known = systemIDs.find(id); known != systemIDs.end()) {
        Notifications::Cancel(known->second);
        systemIDs.erase(known);
    }
}

void ZubNotificationManager::CancelAllNotifications()
{
    // Touches only what the system has. What is in pending stays and is handed over at the next
    // leave.
    systemIDs.clear();
    Notifications::CancelAll();
}

// ---- When he leaves

void ZubNotificationManager::Schedule()
{
    // Comes before the quiet times are applied, so that they hold for whatever this adds, too.
    if (*NotificationConsent::isSchedulingEnabled)
        ZubNotificationTask::ScheduleAll(*this);
    if (NotificationConsent::IsQuietTimeEnabled())
        PutOffThoseInQuietTimes();
    std::vector<NotifStats::TrackedNotif> tracked;
    // Emptied as it is read, so that the next leave doesn't hand over the same ones again.
    for (const Pending& notification : std::exchange(pending, {})) {
        HandOver(notification);
        tracked.push_back(Track(notification));
    }
    NotifStats::LogScheduled(std::move(tracked));
}

void ZubNotificationManager::PutOffThoseInQuietTimes()
{
    constexpr int mostInANight = 2;

    const QuietTimes quietTimes = QuietTimes::Get();
    // The highest priority comes first, then the earliest time. This order gives out the places
    // below and so decides who is dropped. The priority is widened before its sign is turned, so
    // that the smallest int doesn't overflow.
    std::ranges::stable_sort(pending, [](const Pending& a, const Pending& b) {
        return std::pair(-std::int64_t(a.data.quietTimePriority), a.time) < std::pair(-std::int64_t(b.data.quietTimePriority), b.time);
    });
    std::map<local_days, int> counts; // Of those put off, by the days on which they come.
    std::erase_if(pending, [&](Pending& notification) {
        const LocalTime time = ToLocalTime(notification.time);
        const auto period = quietTimes.Find(time);
        // With the rule Ignore it keeps its time and takes no place from the others.
        if (!period || notification.data.quietTimeRule == ZubNotifData::QuietTimeRule::Ignore)
            return false;
        const local_days day = period->GetLastDay(time);
        // With a release at 08:00 and a gap of 600 seconds, the first of a night gets place 0 and
        // 08:00, the second place 1 and 08:10, and the third, at place 2, is dropped.
        const int place = counts[day]++;
        notification.time = FromLocalTime(period->GetRelease(day, place));
        return place >= mostInANight;
    });
}

void ZubNotificationManager::HandOver(const Pending& notification)
{
    // Works on a copy, in which "ID" and "NID" replace any entries of the same name.
    Payload payload = notification.data.userInfo;
    payload["ID"] = notification.data.userID;
    payload["NID"] = std::to_string(notification.id);
    systemIDs[notification.id] = Notifications::Schedule({.title = notification.data.titleText,
                                                          .text = notification.data.bodyText,
                                                          .time = notification.time,
                                                          .channel = "channel_id",
                                                          .group = "GAME",
                                                          .data = ToJson(payload)});
}

void ZubNotificationManager::WhenPaused(bool paused)
{
    // A repeated call with the same state does nothing, so a second pause can't schedule again.
    if (std::exchange(isSuspended, paused) == paused)
        return;
    if (paused) {
        Schedule();
        return;
    }
    CancelAllNotifications();
    NotifStats::ConvertScheduledToSent();
    TakeOpened();
}

void ZubNotificationManager::WhenQuitting()
{
    if (!std::exchange(isSuspended, true))
        Schedule();
}

// ---- When he returns

void ZubNotificationManager::WhenStarted()
{
    TakeOpened();
    // The numbers from an earlier run are not in systemIDs, so those notifications can only be
    // cancelled all together.
    CancelAllNotifications();
}

Task<> ZubNotificationManager::OnProfileReady(int bootCount)
{
    if (bootCount == 0) // Only now the server's settings tell whether there are statistics.
        NotifStats::ConvertScheduledToSent();
    co_return;
}

void ZubNotificationManager::TakeOpened()
{
    // Taken out in any case, so it is not seen twice, and one that comes while killIncoming is set
    // is lost for good.
    const auto opened = std::exchange(*Notifications::opened, std::nullopt);
    if (!opened || opened->data.empty() || killIncoming)
        return;
    try {
        received.push_back(FromJson<Payload>(opened->data));
    } catch (const JsonError&) {
        Log::Exception("A notification that was opened");
    }
}

void ZubNotificationManager::StopNotificationDispatch(bool killIncomingNotifications)
{
    // Without the kill, opened notifications go on gathering in received and are sent after
    // ResumeNotificationDispatch. With it, the queue is emptied and TakeOpened drops new ones
    // until then.
    isDispatchHeld = true;
    killIncoming = killIncomingNotifications;
    if (killIncoming)
        received.clear();
}

void ZubNotificationManager::ResumeNotificationDispatch()
{
    isDispatchHeld = killIncoming = false;
}

void ZubNotificationManager::EachFrame()
{
    // Before the login nobody could tell who has opened it.
    while (!received.empty() && !isDispatchHeld && *NotificationConsent::isSchedulingEnabled && ProfileManager::ProfileValid()) {
        // Removed before the broadcast, so a listener may stop the dispatch and clear the queue,
        // which the loop notices before the next one.
        const Payload payload = std::move(received.front());
        received.pop_front();
        // Such a one is dropped without a trace in the statistics.
        if (GetValue(payload, "NO_DISPATCH") == "1")
            continue;
        NotifStats::LogOpened(GetValue(payload, "CO"));
        // The substitutes serve only for missing keys; an entry that is there but empty is passed
        // on empty.
        PlatformEvents::notificationOpened->Broadcast("PlatformEvents::notificationOpened", GetValue(payload, "TYPE", "local"),
                                                      GetValue(payload, "CO", "MISC"));
    }
}

#include "platform/ZubNotificationManager.described.h"
