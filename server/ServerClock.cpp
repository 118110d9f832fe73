/*
 * Derives the server's time from the device's uptime.
 */
#include "server/ServerClock.h"

#include "engine/Time.h"

namespace
{

DateTime::duration GetUptime()
{
    return std::chrono::milliseconds(Time::UptimeMilliseconds());
}

} // namespace

DateTime ServerClock::GetServerTime()
{
    const std::optional<DateTime>& start = *deviceStart;
    return start ? *start + GetUptime() : DateTime(std::chrono::milliseconds(Time::UnixMilliseconds()));
}

void ServerClock::SetServerTime(DateTime time)
{
    // Told 12:00 after ten minutes of uptime, it stores 11:50. Five minutes later GetServerTime
    // gives 11:50 plus 15 minutes, 12:05.
    deviceStart = time - GetUptime();
}
