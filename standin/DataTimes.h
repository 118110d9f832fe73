// DataTimes.h: moments in data files, as seen from when the server began, so that nothing in them is over before somebody plays.
#pragma once

#include <string>
#include <string_view>

#include "core/UnixTime.h"
#include "engine/Files.h"
#include "engine/Json.h"

/// Such a text stands in place of a value, with as many days, hours or minutes before or after the moment as one likes, or none:
///
///     "StartDate": "<date+2d>", "StartHour": "<hour-3h>", "scheduleDownTime": "<second+30m>", "EndTime": "<time+90m>"
///
/// The four are the day, such as "2024-03-01"; its hour, and the seconds since it began, both as numbers; and a time of the server. All are
/// UTC. A day and an hour that belong together name the same moment.
///
/// What takes place again and again is as seen from the beginning of its turn: "<date%7d+2d>" is the third day of this week, and weeks are
/// counted from the start. So that players see its end, and what comes next, there are records for "<date%7d-5d>" and "<date%7d+9d>", too.
std::string WorkOutTimes(std::string_view text, DateTime start, DateTime now);

/// A file that people have written, with such times in it.
template<class T>
T ReadWithTimes(const std::filesystem::path& file, DateTime now)
{
    return FromJson<T>(WorkOutTimes(Files::Read(file).value(), now, now), {.file = file, .handWritten = true});
}
