// ServerClock.h: the time of the game, by which events, timers and offers begin and end.
#pragma once

#include "core/UnixTime.h"
#include "engine/GlobalState.h"

/// The server's clock: what it last told, plus what the device's clock has moved on since then.
class ServerClock
{
public:
    /// Until the server tells the time it is the device's.
    static DateTime GetServerTime();
    static void SetServerTime(DateTime time);

private:
    static inline Global<DateTime::duration> aheadOfDevice{};
};
