#include "engine/Time.h"

#include <chrono>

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
    constexpr milliseconds beginOf2020 = sys_days(year(2020) / 1 / 1).time_since_epoch();
    return start ? duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count()
                 : beginOf2020.count() + std::llround(unscaledTime * 1000);
}

void Time::StartClock()
{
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
    start.reset();
}
