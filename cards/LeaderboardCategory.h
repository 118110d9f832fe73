// LeaderboardCategory.h: whose points count on a leaderboard or in an event.
#pragma once

#include <cstdint>

#include "engine/Reflect.h"

KNOWN_AS("LeaderboardManager+Category")
enum class LeaderboardCategory : std::int32_t { Unknown = 0, Personal = 1, Cartel = 2 };
