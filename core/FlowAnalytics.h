// FlowAnalytics.h: the events by which one can later see how far players got, and how long it took.
//
//     FlowAnalytics::LogAnalyticsEvent("uiModeEnd", "Armory", {.seconds = 12});
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Map.h"

struct FlowEvent {
    std::string type;
    std::string data;
    std::string time; ///< since the program began, without the time it spent in the background
    std::optional<std::string> period;
    std::optional<std::int32_t> filter;
};

class FlowAnalytics
{
public:
    struct Details {
        std::optional<std::int32_t> seconds = {}; ///< how long something took
        std::optional<std::int32_t> filter = {};
        bool checkEventDelta = false; ///< drops the event if there was one of its type in the last two seconds, itself dropped or not
    };
    static void LogAnalyticsEvent(std::string_view type, std::string_view data, const Details& details);
    static void LogAnalyticsEvent(std::string_view type, std::string_view data) { LogAnalyticsEvent(type, data, {}); }

    /// Where events go.
    static inline Global<Event<void(const FlowEvent& event)>> logged;

    /// Whether events are also written to the log, as the server decides. Until that is known they wait.
    static inline Global<std::optional<bool>> echo;

    /// To be told when the program goes to the background and when it returns.
    static void OnApplicationPause(bool pause);

    /// Minutes, seconds and hundredths, with the hours before them if there are any: "01:05:25", "01:02:05:50".
    static std::string FormatTime(double seconds);

private:
    static void WriteEcho(const FlowEvent& event);

    static inline Global<Map<std::string, double>> lastTimes; ///< by type
    static inline Global<std::vector<std::string>> echoLines;
    static inline Global<double> backgroundTime = 0; ///< all of it, in seconds
    static inline Global<std::optional<double>> pauseStart;
};
