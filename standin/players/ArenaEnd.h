// ArenaEnd.h: the matches in the arena that a player has ended. Kept by his public id.
#pragma once

#include <string>

#include "engine/Map.h"
#include "engine/Reflect.h"

/// The last one: he can tell its score, and no other.
struct ArenaEnd {
    REFLECTED(ArenaEnd)

    std::string set, mission;
    std::int32_t score = 0;
};

struct ArenaScore {
    REFLECTED(ArenaScore)

    std::int32_t score = 0, kills = 0, deaths = 0;
};
/// Which others meet.
struct ArenaScores {
    REFLECTED(ArenaScores)

    Map<std::string, ArenaScore> byMission; ///< "mdeArena:1", the last one of each
};
