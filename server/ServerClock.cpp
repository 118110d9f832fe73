#include "server/ServerClock.h"

#include "engine/Time.h"

namespace
{

DateTime GetDeviceTime()
{
    return DateTime(std::chrono::milliseconds(Time::UnixMilliseconds()));
}

} // namespace

DateTime ServerClock::GetServerTime()
{
    return GetDeviceTime() + *aheadOfDevice;
}

void ServerClock::SetServerTime(DateTime time)
{
    aheadOfDevice = time - GetDeviceTime();
}
