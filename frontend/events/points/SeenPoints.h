// SeenPoints.h: how many points of an event the player has last seen, so that what has come since then is counted before his eyes.
#pragma once

#include <optional>

#include "frontend/events/EventItem.h"

struct SeenPoints {
    std::string code;
    ServerTime start;
    std::int64_t points = 0;

    /// Nothing if he has last looked at another event.
    std::optional<std::int64_t> Find(const EventItem& event) const
    {
        return code == event.code && start == event.date ? std::optional(points) : std::nullopt;
    }
    void Note(const EventItem& event, std::int64_t newPoints) { *this = {event.code, event.date, newPoints}; }
};
