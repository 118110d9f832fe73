/*
 * Turns a session into its closing event and keeps the totals that outlast it. LogSessionAccount
 * asks CanLogEvent, fills the shared eventProps from the counters and calls DoLogEvent, which
 * takes that table, lets LogGlobalProps send changed properties and then sends the event. Apart
 * from that, ReadFromProfile parses the server's text and adds the new session to it, and ToText
 * writes the same five fields in the same order.
 */
#include "analytics/SessionData.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/NumberText.h"
#include "player/AccountRequests.h"
#include "server/ServerTime.h"

namespace
{

template<class T>
JsonValue ToList(const std::vector<T>& values)
{
    return JsonValue::List(values.begin(), values.end());
}

JsonValue ToTable(const TypeCounter& counter)
{
    EventTable table;
    for (const auto& [id, count] : counter.Data())
        table[id] = count;
    return table;
}

/// Our reports expect some tables as lists of pairs.
JsonValue ToPairs(const Map<std::string, std::int32_t>& counts)
{
    JsonValue::List pairs;
    for (const auto& [id, count] : counts)
        pairs.emplace_back(JsonValue::List{id, count});
    return pairs;
}

JsonValue ToLists(const std::vector<std::vector<std::string>>& texts)
{
    JsonValue::List lists;
    for (const std::vector<std::string>& list : texts)
        lists.push_back(ToList(list));
    return lists;
}

// ---- What the server keeps: "2,7,3600.5,637134336000000000,3", whose second last is a time in units of 100 ns since the year 1

constexpr std::int32_t currentVersion = 2;
constexpr std::int64_t ticksPerMillisecond = 10'000;
// Reading and writing count from this same point, so a date survives the round trip to the
// millisecond.
const DateTime firstTick = ServerTime().Time();

std::optional<MyClientDataSession> Parse(std::string_view text)
{
    std::vector<std::string> parts;
    // The <= lets an empty text, or the end after a last comma, yield an empty part. For "2,7"
    // begin goes 0, 2, 4, and 4 is past the size of 3, which ends the loop.
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find(',', begin), text.size());
        parts.emplace_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    // Too few parts or another version make the caller start afresh without an error in the log.
    // Parts beyond the fifth are ignored.
    if (parts.size() < 5 || FromText<std::int32_t>(parts[0]) != currentVersion)
        return std::nullopt;
    const auto count = FromText<std::int64_t>(parts[1]), ticks = FromText<std::int64_t>(parts[3]), days = FromText<std::int64_t>(parts[4]);
    const auto duration = FromText<double>(parts[2]);
    // An infinity or NaN must not get in, since every later sum would keep it.
    if (!count || !duration || !std::isfinite(*duration) || !ticks || !days) {
        AnalyticsDataManager::LogError("The player's statistics are damaged, and begin anew.");
        return std::nullopt;
    }
    return MyClientDataSession{.totalSessionCount = *count,
                               .totalSessionDuration = *duration,
                               .sessionDate = firstTick + std::chrono::milliseconds(*ticks / ticksPerMillisecond),
                               .daysPlayed = *days};
}

} // namespace

MyClientDataSession MyClientDataSession::ReadFromProfile(double lastDuration)
{
    const DateTime now = AnalyticsDataManager::GetServerTime();
    std::optional<MyClientDataSession> data = Parse(AnalyticsDataManager::GetClientData(ClientDataIndex::Analytics));
    // This session then counts as the first, and lastDuration isn't added.
    if (!data)
        return {.totalSessionCount = 1, .sessionDate = now, .daysPlayed = 1};
    ++data->totalSessionCount;
    data->totalSessionDuration += lastDuration;
    // sessionDate moves only when the day differs, so it keeps the first session of that day. Two
    // sessions on one new day raise totalSessionCount by 2 but daysPlayed by 1.
    if (std::chrono::floor<std::chrono::days>(now) != std::chrono::floor<std::chrono::days>(data->sessionDate)) {
        data->sessionDate = now;
        ++data->daysPlayed;
    }
    return *data;
}

std::string MyClientDataSession::ToText() const
{
    // Parse reads these fields by position, so a change of their order or meaning needs a new
    // currentVersion. The :: is needed because this method hides the function for numbers.
    return fmt::format("{},{},{},{},{}", currentVersion, totalSessionCount, ::ToText(totalSessionDuration),
                       (sessionDate - firstTick).count() * ticksPerMillisecond, daysPlayed);
}

void TypeCounter::Add(std::string_view id)
{
    if (!id.empty())
        ++d[id];
}

void SessionData::DoLogEvent(std::string_view name)
{
    EventTable event = std::exchange(*eventProps, {}); // Sources that are asked now may have events of their own.
    LogGlobalProps();
    ZubAmplitude::LogEvent(name, std::move(event));
}

void SessionData::LogSessionAccount()
{
    // Must come before anything is written to eventProps, because it clears them.
    if (!CanLogEvent(EventIndexes::SessionAccount))
        return;
    EventTable& event = *eventProps;
    event["start_time"] = AnalyticsDataManager::UnixTime(startTime);
    event["end_time"] = AnalyticsDataManager::UnixTime(endTime);
    // Halves go to the even second: 90.5 becomes 90 and 91.5 becomes 92.
    event["duration"] = ToInteger<std::int64_t>(RoundHalfToEven(duration));
    event["notif_type"] = notifType;
    event["notif_context"] = notifContext;
    event["ads_requested"] = ToTable(adsRequested2);
    event["ads_started"] = ToTable(adsStarted2);
    event["ads_seen"] = ToTable(adsSeen2);
    event["ads_clicked"] = ToTable(adsClicked2);
    event["ads_unfilled"] = ToTable(adsUnfilled2);
    event["ads_seen_why"] = ToTable(adsSeenWhy2);
    event["active_day"] = activeDay;
    event["xpromo_map"] = ToLists(xpromoMap2);
    event["xpromo_popup"] = ToLists(xpromoPopup2);
    event["xpromo_followed"] = xpromoFollowed2;
    std::vector<std::pair<std::string, std::int32_t>> changes(modeChanges.begin(), modeChanges.end());
    std::ranges::stable_sort(changes, {}, &std::pair<std::string, std::int32_t>::first);
    event["mode_changes"] = ToPairs({changes.begin(), changes.end()});
    event["newsfeed_opened_auto"] = newsfeedOpenedAuto;
    event["newsfeed_opened"] = newsfeedOpenedManual;
    event["newsfeed_clicked_auto"] = ToPairs(newsfeedClickedAuto.Data());
    event["newsfeed_clicked"] = ToPairs(newsfeedClickedManual.Data());
    event["newsfeed_followed_auto"] = ToPairs(newsfeedFollowedAuto.Data());
    event["newsfeed_followed"] = ToPairs(newsfeedFollowedManual.Data());
    event["inbox_clicked"] = ToPairs(inboxClicked.Data());
    event["ticker_clicked"] = ToPairs(tickerClicked.Data());
    // While this is set UpdateGlobalProps does nothing, so the event goes out with the player's
    // properties as they were stored.
    event["loaded"] = isLoaded;
    DoLogEvent("session_account");
    modeChanges.clear();
}

#include "analytics/SessionData.described.h"
