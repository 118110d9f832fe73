/*
 * Decides whether a moment lies in the hours without notifications, and when one that was put off
 * comes instead. A DateTime is turned into local time, Find returns the period that covers it, and
 * that period's GetLastDay and GetRelease give the new time, which FromLocalTime turns back.
 */
#include "platform/QuietTimes.h"

#include <ctime>

#include "server/ServerTime.h"
#include "tuning/MetaConsts.h"

using namespace std::chrono;

LocalTime ToLocalTime(DateTime time)
{
    return LocalTime(floor<seconds>(ServerTime(time).LocalTime().time_since_epoch()));
}

DateTime FromLocalTime(LocalTime time)
{
    const local_days day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    std::tm local{};
    local.tm_year = static_cast<int>(date.year()) - 1900;
    local.tm_mon = static_cast<int>(static_cast<unsigned>(date.month())) - 1;
    local.tm_mday = static_cast<int>(static_cast<unsigned>(date.day()));
    local.tm_hour = static_cast<int>(clock.hours().count());
    local.tm_min = static_cast<int>(clock.minutes().count());
    local.tm_sec = static_cast<int>(clock.seconds().count());
    local.tm_isdst = -1; // As it is on that day.
    return DateTime(seconds(std::mktime(&local)));
}

bool QuietTimePeriod::Contains(LocalTime time) const
{
    const seconds clock = time - floor<days>(time);
    // From 22:00 to 07:00, 23:00 passes the first test and 06:00 the second, so either is enough.
    // Within one day both must hold.
    return IsOverMidnight() ? clock >= startTime || clock <= endTime : clock >= startTime && clock <= endTime;
}

local_days QuietTimePeriod::GetLastDay(LocalTime time) const
{
    const local_days day = floor<days>(time);
    // Friday 23:00 and Saturday 06:00 of a period from 22:00 to 07:00 both give Saturday, so one
    // night is counted under one day.
    return IsOverMidnight() && time - day >= startTime ? day + days(1) : day;
}

LocalTime QuietTimePeriod::GetRelease(local_days lastDay, int place) const
{
    // Places count from 0: with a release at 08:00 and a gap of 600 seconds, place 2 comes at
    // 08:20. A negative gap counts as none.
    return lastDay + std::max(releaseTime, endTime) + place * std::max(releaseGapTime, seconds(0));
}

QuietTimes QuietTimes::Get()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return {.weekday = {seconds(consts.qtNotifWeekdayStartTime), seconds(consts.qtNotifWeekdayEndTime),
                        seconds(consts.qtNotifWeekdayReleaseTime), seconds(consts.qtNotifWeekdayReleaseGapTime)},
            .weekend = {seconds(consts.qtNotifWeekendStartTime), seconds(consts.qtNotifWeekendEndTime),
                        seconds(consts.qtNotifWeekendReleaseTime), seconds(consts.qtNotifWeekendReleaseGapTime)}};
}

std::optional<QuietTimePeriod> QuietTimes::Find(LocalTime time) const
{
    const QuietTimePeriod& governing = GetGoverning(time);
    return governing.Contains(time) ? std::optional(governing) : std::nullopt;
}

const QuietTimePeriod& QuietTimes::GetGoverning(LocalTime time) const
{
    const local_days day = floor<days>(time);
    const seconds clock = time - day;
    bool isWeekend = false;
    // Sunday is 0 and Saturday 6.
    switch (std::chrono::weekday(day).c_encoding()) {
    case 6:
        isWeekend = true;
        break;
    case 0:
        isWeekend = weekend.IsOverMidnight() || !weekday.IsOverMidnight() || clock <= weekday.startTime;
        break;
    case 1:
        isWeekend = weekend.IsOverMidnight() && (!weekday.IsOverMidnight() || clock < weekday.startTime);
        break;
    case 5:
        // With weekdays from 22:00 to 07:00 and weekends from 23:00 to 09:00, Friday 06:00 still
        // belongs to Thursday's night, but Friday 23:30 is the weekend's.
        isWeekend = weekend.IsOverMidnight() ? clock > weekday.endTime : weekday.IsOverMidnight() && clock > weekday.startTime;
        break;
    default:
        break;
    }
    return isWeekend ? weekend : weekday;
}
