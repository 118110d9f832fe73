/*
 * Works out from a moment when its daily, weekly or monthly season starts and ends, all in whole
 * days.
 */
#include "frontend/boards/LeaderboardSeason.h"

using namespace std::chrono;

ServerTime GetSeasonStart(LeaderboardPeriod period, DateTime time, std::int32_t seasonsBack)
{
    const sys_days day = floor<days>(time);
    const year_month_day date(day);
    switch (period) {
    case LeaderboardPeriod::Daily:
        return ServerTime(day - days(seasonsBack));
    case LeaderboardPeriod::Weekly:
        // Weeks begin on Sunday: the difference is 0 to 6 days, so a Wednesday goes back by 3.
        return ServerTime(day - (weekday(day) - Sunday) - weeks(seasonsBack));
    case LeaderboardPeriod::Monthly:
        // Months carry over into years: January 2024 less 2 is November 2023.
        return ServerTime(sys_days((date.year() / date.month() - months(seasonsBack)) / 1));
    default:
        return {};
    }
}

std::optional<LeaderboardSeason> GetSeason(LeaderboardPeriod period, DateTime time)
{
    if (period == LeaderboardPeriod::Fixed)
        return std::nullopt;
    // One season back from -1 is the next one, whose start is this one's end.
    return LeaderboardSeason{GetSeasonStart(period, time), GetSeasonStart(period, time, -1)};
}
