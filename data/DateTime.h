// DateTime.h: a point in time among the fields of a described class.
#pragma once

#include <chrono>
#include <compare>
#include <cstdint>

#include "engine/Reflect.h"

/// Stored to the second and without a time zone: "2020-01-02 03:04:05". It begins with the first day of the year 1.
struct DateTime {
    REFLECTED(DateTime)

    using Time = std::chrono::sys_time<std::chrono::milliseconds>;

    constexpr DateTime() = default;
    constexpr DateTime(Time time) : milliseconds(time.time_since_epoch().count()) {}
    constexpr operator Time() const { return Time(std::chrono::milliseconds(milliseconds)); }

    constexpr auto operator<=>(const DateTime&) const = default;

    void FromJson(const JsonValue& json);
    void ToJson(JsonValue& json) const;

private:
    std::int64_t milliseconds = -62'135'596'800'000; ///< since 1970
};
