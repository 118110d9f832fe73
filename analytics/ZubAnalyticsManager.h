// ZubAnalyticsManager.h: what analytics tell of the program and its frames.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "analytics/FPSStats.h"
#include "core/UnixTime.h"
#include "engine/GlobalState.h"

class ZubAnalyticsManager
{
public:
    /// By which shops know the program.
    static constexpr std::string_view BundleIdentifier = "tolvo";
    /// When it first ran here, and when its files were last changed.
    static DateTime FirstInstallTime();
    static DateTime LastUpdateTime();

    /// "2020-03-04T05:06:07.089Z"
    static std::string ToISO8601(DateTime time);
    /// The fraction and the Z may be missing. The earliest moment for anything else.
    static DateTime FromISO8601(std::string_view text);

    /// Each frame.
    static void UpdateFPSStats();
    static void ResetFPSStats() { fpsStats->ResetStats(); }
    static FPSStats::FPSTotals GetFPSStats(bool reset) { return fpsStats->ProcessStats(reset); }

private:
    static inline Global<FPSStats> fpsStats;
};
