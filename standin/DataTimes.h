// DataTimes.h: moments in data files, as seen from when the server began, so that nothing in them is ever over.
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
std::string WorkOutTimes(std::string_view text, DateTime now);

/// A file that people have written, with such times in it.
template<class T>
T ReadWithTimes(const std::filesystem::path& file, DateTime now)
{
    return FromJson<T>(WorkOutTimes(Files::Read(file).value(), now), {.file = file, .handWritten = true});
}
