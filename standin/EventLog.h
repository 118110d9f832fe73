// EventLog.h: the stand-in for the analytics service: it writes a line for each event into the server's log.
#pragma once

#include <mutex>
#include <string>
#include <string_view>

#include "engine/Map.h"

/// Any thread may use it.
class EventLog
{
public:
    /// A batch, as EventPoster sends it. One that comes again is passed over. False if it makes no sense.
    bool Take(std::string_view batch);

private:
    std::mutex mutex;
    Set<std::string> known; ///< ids
};
