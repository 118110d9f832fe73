// ArenaEnd.h: the last match in the arena that a player has ended, so that he can tell its score, and no other. Kept by his public id.
#pragma once

#include <string>

#include "engine/Reflect.h"

struct ArenaEnd {
    REFLECTED(ArenaEnd)

    std::string set, mission;
    std::int32_t score = 0;
};
