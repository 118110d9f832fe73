/*
 * Stamps events with the time spent in the foreground, broadcasts them and then echoes them to the
 * log. The pause handler feeds the same clock: it adds up the background time that later stamps
 * leave out. An event dropped for coming too soon reaches neither the listeners nor the log.
 */
#include "core/FlowAnalytics.h"

#include "engine/Log.h"
#include "engine/Time.h"

void FlowAnalytics::LogAnalyticsEvent(std::string_view type, std::string_view data, const Details& details)
{
    constexpr double shortestDelta = 2;
    const double time = Time::RealtimeSinceStart() - *backgroundTime;
    const auto [last, isFirst] = lastTimes->try_emplace(std::string(type), time);
    // The new time is stored even if the event is then dropped. With the check on, events at 10,
    // 11 and 12.5 seconds yield only the first, because 12.5 is measured from 11.
    const double delta = time - std::exchange(last->second, time);
    if (details.checkEventDelta && !isFirst && delta < shortestDelta)
        return;

    FlowEvent event{.type = std::string(type), .data = std::string(data), .time = FormatTime(time), .filter = details.filter};
    if (details.seconds)
        event.period = FormatTime(*details.seconds);
    logged->Broadcast("FlowAnalytics::logged", event);
    WriteEcho(event);
}

void FlowAnalytics::WriteEcho(const FlowEvent& event)
{
    if (*echo && !**echo) {
        echoLines->clear();
        return;
    }
    echoLines->push_back(fmt::format("[GFA] {} : {} : {} {} {}", event.time, event.type, event.data, event.period.value_or(""),
                                     event.filter ? std::to_string(*event.filter) : ""));
    // Lines that waited come out with the first event after echo became true, ahead of that
    // event's own line. Setting echo writes nothing by itself.
    if (*echo)
        for (const std::string& line : std::exchange(*echoLines, {}))
            Log::Info(line);
}

void FlowAnalytics::OnApplicationPause(bool pause)
{
    const double now = Time::RealtimeSinceStart();
    if (pause) {
        pauseStart = now;
        LogAnalyticsEvent("appPause", "RT : " + FormatTime(now));
    } else if (const std::optional<double> start = std::exchange(*pauseStart, {})) {
        *backgroundTime += now - *start;
        // The pause has been added by now, so after a first pause from 100 to 130 seconds this
        // event is stamped with 100.
        LogAnalyticsEvent("appResume", fmt::format("E : {} A : {}", FormatTime(now - *start), FormatTime(*backgroundTime)));
    }
}

std::string FlowAnalytics::FormatTime(double seconds)
{
    // Cuts off instead of rounding: 59.999 seconds become 5999 hundredths and read "00:59:99".
    const auto hundredths = static_cast<std::int64_t>(seconds * 100);
    const std::int64_t hours = hundredths / 360'000 % 24;
    return fmt::format("{}{:02}:{:02}:{:02}", hours ? fmt::format("{:02}:", hours) : "", hundredths / 6000 % 60, hundredths / 100 % 60,
                       hundredths % 100);
}
