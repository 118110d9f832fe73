// EventMessages.h: what the server notes of players in live events.
#pragma once

#include <string>
#include <vector>

#include "engine/Map.h"
#include "engine/Reflect.h"

/// Of one player, kept by his public id. Events are named by code and start.
struct EventNotes {
    REFLECTED(EventNotes)

    Map<std::string, std::int64_t> boosted; ///< points beyond those that he has gained, also by their commodity
    std::vector<std::string> paid;          ///< those that are over, and whose rewards he has got
};
