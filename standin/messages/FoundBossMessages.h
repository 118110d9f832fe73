// FoundBossMessages.h: what testers have said of the next try to find a raid boss.
#pragma once

#include <string>

#include "engine/Reflect.h"

/// Of one player, kept by his public id.
struct RaidBossTry {
    REFLECTED(RaidBossTry)

    std::string boss; ///< the code of the one that he finds; empty if he has no other try
    float chance = 0; ///< in per cent
};
