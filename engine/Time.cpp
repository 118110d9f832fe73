/*
 * Tells the time from the system's clocks once StartClock has set start, and before that from
 * unscaledTime, so that whoever writes it decides what all three readers say.
 */
#include "engine/Time.h"

#include <chrono>
#include <ctime>

namespace
{

using Clock = std::chrono::steady_clock;

std::optional<Clock::time_point> start;

} // namespace

double Time::RealtimeSinceStart()
{
    return start ? std::chrono::duration<double>(Clock::now() - *start).count() : unscaledTime;
}

std::int64_t Time::UnixMilliseconds()
{
    using namespace std::chrono;
    return start ? duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count()
                 : unixStart + std::llround(unscaledTime * 1000);
}

std::int64_t Time::UptimeMilliseconds()
{
    if (!start)
        return std::llround(unscaledTime * 1000);
    timespec uptime; // std::chrono has no clock that goes on while the device sleeps.
    clock_gettime(CLOCK_BOOTTIME, &uptime);
    return uptime.tv_sec * 1000 + uptime.tv_nsec / 1'000'000;
}

void Time::StartClock()
{
    // A second call makes RealtimeSinceStart begin at 0 again.
    start = Clock::now();
}

void Time::Reset()
{
    delta = unscaledDelta = smoothDelta = 0;
    time = unscaledTime = 0;
    scale = 1;
    fixedStep = 0.02f;
    maximumDelta = 1 / 3.f;
    frameCount = 0;
    unixStart = 1'577'836'800'000;
    // Without a start the readers go by unscaledTime again, which is 0 by now, so UnixMilliseconds
    // gives unixStart.
    start.reset();
}
