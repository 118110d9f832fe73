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
