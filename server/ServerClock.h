// ServerClock.h: the time of the game, by which events, timers and offers begin and end.
#pragma once

#include <optional>

#include "core/UnixTime.h"
#include "engine/GlobalState.h"

/// The server's clock: what it last told, plus the time that has passed since then. Setting the device's clock doesn't change it.
class ServerClock
{
public:
    /// Until the server tells the time it is the device's.
    static DateTime GetServerTime();
    static void SetServerTime(DateTime time);

private:
    static inline Global<std::optional<DateTime>> deviceStart; ///< when the device was switched on, by the server's clock
};
