// QuietTimes.h: the hours in which no notification disturbs the player, and when those come that would have.
#pragma once

#include <optional>

#include "core/UnixTime.h"

/// A date and time of day where the device is.
using LocalTime = std::chrono::local_seconds;
LocalTime ToLocalTime(DateTime time);
DateTime FromLocalTime(LocalTime time);

/// All times of day, from midnight. One that ends earlier than it starts goes over midnight.
struct QuietTimePeriod {
    std::chrono::seconds startTime{};
    std::chrono::seconds endTime{}; ///< still belongs to it, as does the start
    std::chrono::seconds releaseTime{};
    std::chrono::seconds releaseGapTime{}; ///< between two that were put off

    bool IsOverMidnight() const { return startTime > endTime; }
    bool Contains(LocalTime time) const;
    /// The day on which it ends, if the time lies in it.
    std::chrono::local_days GetLastDay(LocalTime time) const;
    /// When the notification in that place of those that were put off comes. Never before the end.
    LocalTime GetRelease(std::chrono::local_days lastDay, int place) const;
};

struct QuietTimes {
    QuietTimePeriod weekday, weekend;

    /// As the server has them.
    static QuietTimes Get();
    /// The period in which the time lies, if any.
    std::optional<QuietTimePeriod> Find(LocalTime time) const;

private:
    const QuietTimePeriod& GetGoverning(LocalTime time) const;
};
