// LeaderboardSeason.h: how often a leaderboard begins anew. All days are those of the server, in UTC.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/Reflect.h"
#include "server/ServerTime.h"

KNOWN_AS("LeaderboardManager+LeaderboardItem+ScheduleData+Period")
enum class LeaderboardPeriod : std::int32_t {
    Fixed = 0, ///< never
    Daily = 1,
    Weekly = 2, ///< on Sunday
    Monthly = 3
};

struct LeaderboardSeason {
    ServerTime start, end;
};

/// In which that moment lies. Nothing for Fixed.
std::optional<LeaderboardSeason> GetSeason(LeaderboardPeriod period, DateTime time);
/// When the season began in which that moment lies, or the one so many before it. The earliest moment for Fixed.
ServerTime GetSeasonStart(LeaderboardPeriod period, DateTime time, std::int32_t seasonsBack = 0);
