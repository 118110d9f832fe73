/*
 * Keeps the scheduled notifications in a list sorted by time and logs what happens to them.
 * Entries whose time has passed stay in it until they are cancelled; GetScheduled leaves them out
 * of the copy it returns.
 */
#include "engine/platform/Notifications.h"

#include "engine/Log.h"
#include "engine/Time.h"

namespace
{

Global<std::vector<Notification>> all;
// Counts on even after CancelAll, so an old id never cancels a newer notification. The first is 1,
// which leaves 0 for those not scheduled.
Global<int> lastId = 0;

std::chrono::system_clock::time_point GetNow()
{
    return std::chrono::system_clock::time_point(std::chrono::milliseconds(Time::UnixMilliseconds()));
}

/// Where the device is: "2026-12-24 18:30".
std::string TellLocalTime(std::chrono::system_clock::time_point time)
{
    const std::time_t second = std::chrono::system_clock::to_time_t(time);
    std::tm local{};
    localtime_r(&second, &local);
    return fmt::format("{}-{:02}-{:02} {:02}:{:02}", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min);
}

} // namespace

int Notifications::Schedule(Notification notification)
{
    notification.id = ++*lastId;
    Log::Info(fmt::format("Notification {} at {}: {}: {}", notification.id, TellLocalTime(notification.time), notification.title,
                          notification.text));
    // The upper bound keeps the list sorted and puts a notification behind those of the same time
    // that were scheduled before it.
    const auto later = std::ranges::upper_bound(*all, notification.time, {}, &Notification::time);
    all->insert(later, std::move(notification));
    return lastId;
}

void Notifications::Cancel(int id)
{
    if (std::erase_if(*all, [id](const Notification& notification) { return notification.id == id; }))
        Log::Info(fmt::format("Notification {} is cancelled", id));
}

void Notifications::CancelAll()
{
    all->clear();
    Log::Info("All notifications are cancelled");
}

std::vector<Notification> Notifications::GetScheduled()
{
    std::vector<Notification> scheduled = *all;
    // The time is taken once, so all are compared with the same moment.
    std::erase_if(scheduled, [now = GetNow()](const Notification& notification) { return notification.time <= now; });
    return scheduled;
}
