/*
 * Keeps two JSON records in the preferences: lists of scheduled, sent and opened notifications,
 * and running totals for each context. Each change loads a record, alters it and writes it back
 * whole. An entry starts as scheduled, moves to sent once its time has passed, and is counted by
 * UpdateFromStats, which then empties the sent and opened lists. While the server's setting is off
 * the lists load as empty, but the totals can still be read.
 */
#include "platform/NotifStats.h"

#include <numeric>

#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr std::string_view statsKey = "NotifStats2", historyKey = "NotifHistory2";
constexpr std::size_t mostScheduled = 200, mostSent = 200, mostOpened = 100;

DateTime GetNow()
{
    return DateTime(std::chrono::milliseconds(Time::UnixMilliseconds()));
}

template<class T>
T Read(std::string_view key)
{
    const std::string text = Preferences::GetText(key);
    // A record that doesn't parse is logged and read as empty, so the next write replaces it.
    try {
        return text.empty() ? T() : FromJson<T>(text);
    } catch (const JsonError&) {
        Log::Exception("The statistics of notifications");
        return {};
    }
}

template<class T>
void Write(std::string_view key, const T& value)
{
    Preferences::SetText(key, ToJson(value));
    Preferences::Save();
}

/// The oldest ones go.
void Shorten(std::vector<NotifStats::TrackedNotif>& list, std::size_t most)
{
    // Sent and opened entries are appended at the back: of 205 with a limit of 200, the first five
    // are erased.
    if (list.size() > most)
        list.erase(list.begin(), list.end() - static_cast<std::ptrdiff_t>(most));
}

bool IsEnabled()
{
    return MetaConstsManager::metaConsts->notifStats;
}

std::int64_t Total(const Map<std::string, std::int64_t>& counts)
{
    return std::accumulate(counts.begin(), counts.end(), std::int64_t(0),
                           [](std::int64_t sum, const auto& entry) { return sum + entry.second; });
}

} // namespace

NotifStats NotifStats::Load()
{
    return IsEnabled() ? Read<NotifStats>(statsKey) : NotifStats();
}

void NotifStats::LogScheduled(std::vector<TrackedNotif> notifications)
{
    if (!IsEnabled())
        return;
    NotifStats stats = Load();
    std::erase_if(notifications, [](const TrackedNotif& notification) { return notification.context.empty(); });
    Shorten(notifications, mostScheduled);
    // Replaces the former list, so ConvertScheduledToSent has to run before this, or those whose
    // time has come are never counted as sent.
    stats.scheduled = std::move(notifications);
    Write(statsKey, stats);
}

void NotifStats::LogOpened(const std::string& context)
{
    if (!IsEnabled() || context.empty())
        return;
    NotifStats stats = Load();
    stats.opened.push_back({context, GetNow()});
    Shorten(stats.opened, mostOpened);
    Write(statsKey, stats);
}

void NotifStats::ConvertScheduledToSent()
{
    NotifStats stats = Load();
    if (stats.scheduled.empty())
        return;
    // The list is emptied while it's walked: entries whose time is still to come are dropped, not
    // kept as scheduled.
    for (TrackedNotif& notification : std::exchange(stats.scheduled, {}))
        if (notification.dt < GetNow())
            stats.sent.push_back(std::move(notification));
    Shorten(stats.sent, mostSent);
    Write(statsKey, stats);
}

void NotifStats::Collect()
{
    NotifStats stats = Load();
    if (stats.sent.empty() && stats.opened.empty())
        return;
    stats.sent.clear();
    stats.opened.clear();
    Write(statsKey, stats);
}

std::int64_t NotifHistory::TotalSent() const
{
    return Total(sent);
}

std::int64_t NotifHistory::TotalOpened() const
{
    return Total(opened);
}

NotifHistory NotifHistory::Load()
{
    return Read<NotifHistory>(historyKey);
}

void NotifHistory::UpdateFromStats()
{
    const NotifStats stats = NotifStats::Load();
    if (stats.sent.empty() && stats.opened.empty())
        return;
    for (const auto& notification : stats.sent)
        ++sent[notification.context];
    for (const auto& notification : stats.opened)
        ++opened[notification.context];
    // Saved before the lists are cleared. If the program ends between the two, entries are counted
    // twice rather than lost.
    Write(historyKey, *this);
    NotifStats::Collect();
}

#include "platform/NotifStats.described.h"
