// ServerTime.h: the times in what the server sends, and how far they are away.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/UnixTime.h"
#include "engine/Reflect.h"

/// A moment on the server's clock. Where there may be none, it is a std::optional<ServerTime>; a server that has none to tell sends
/// the earliest one, the beginning of the year 1.
class ServerTime
{
    REFLECTED(ServerTime)

public:
    using Span = DateTime::duration;

    ServerTime() = default;
    explicit ServerTime(DateTime time) : time(time) {}
    /// Since 1970; 0 is the earliest moment. Throws std::invalid_argument for years that have more than four digits, or none.
    static ServerTime FromSeconds(std::int64_t seconds);
    /// As the server writes times: the nanoseconds since 1970 in decimal digits. "" and "Empty" are the earliest moment, other texts
    /// throw std::invalid_argument.
    static ServerTime FromText(std::string_view text);

    DateTime Time() const { return time; }
    /// The date and time of day where the device is.
    DateTime LocalTime() const;

    /// How long ago it was, and how long it still takes; below zero for the opposite.
    Span SpanFromServer() const;
    Span SpanToServer() const { return -SpanFromServer(); }
    Span AbsSpanFromServer() const { return std::chrono::abs(SpanFromServer()); }
    bool IsInTheFuture() const { return SpanToServer() > Span::zero(); }
    bool IsInThePast() const { return !IsInTheFuture(); }

    /// For analytics: "2020-01-05 01:07 PM", where midnight is "00:00 AM".
    std::string SendString() const;

    auto operator<=>(const ServerTime&) const = default;

    /// A number is one of seconds.
    void FromJson(const JsonValue& json);
    void ToJson(JsonValue& json) const;

private:
    TRANSIENT DateTime time = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
};

/// The beginning of that hour on a day such as "2024-03-01", or "1-3-2024" with formatDMY. Nothing if there is no such day or hour.
std::optional<ServerTime> SafeExtractServerTime(std::string_view day, std::int32_t hour, char delimiter = '-', bool formatDMY = false);
