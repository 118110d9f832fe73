// UnixTime.h: points in time as the server and the log know them: counted from 1970 in UTC, fractions cut off.
#pragma once

#include <chrono>
#include <cstdint>

/// A date and time of day in UTC, from the year 1 on.
using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;

template<class Duration>
constexpr std::int64_t UnixTimeSeconds(std::chrono::sys_time<Duration> time)
{
    return std::chrono::duration_cast<std::chrono::seconds>(time.time_since_epoch()).count();
}

template<class Duration>
constexpr std::int64_t UnixTimeMilliseconds(std::chrono::sys_time<Duration> time)
{
    return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}
