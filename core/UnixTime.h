// UnixTime.h: points in time as the server and the log know them: counted from 1970 in UTC, fractions cut off.
#pragma once

#include <chrono>
#include <cstdint>

#include "engine/Reflect.h"

/// A date and time of day in UTC, from the year 1 on.
using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;

/// Fields of described classes are stored without the fraction: "2020-01-02 03:04:05".
template<>
struct reflect::ValueTraits<DateTime> {
    static constexpr Kind kind = Kind::Class;
    static void FromJson(void* time, const JsonValue& json);
    static void ToJson(const void* time, JsonValue& json);
    static constexpr Hooks hooks{.fromJson = FromJson, .toJson = ToJson};
};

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
