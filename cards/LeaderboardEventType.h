// LeaderboardEventType.h: what players compete for in an event with a leaderboard.
#pragma once

#include <cstdint>

#include "engine/Reflect.h"

KNOWN_AS("LeaderboardManager+EventType")
enum class LeaderboardEventType : std::int32_t {
    Unknown = 0,
    ClanChest = 1,
    KillCount = 2,
    RaidBoss = 3,
    HiddenTarget = 4,
    PointsTarget = 5,
    Arena = 6,
    PvP = 7
};
