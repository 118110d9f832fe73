// CardGains.h: how much players have gained of each commodity, hour by hour. Boards and events rank them by it.
#pragma once

#include "core/UnixTime.h"
#include "engine/Map.h"
#include "engine/Reflect.h"

struct ServerMessage;
struct ServerPlayer;

struct CardGain {
    REFLECTED(CardGain)

    std::int64_t hour = 0; ///< since 1970
    std::int64_t count = 0;
    std::int64_t last = 0; ///< when he gained the last of it, in seconds since 1970
};

/// Of one player, kept by his public id.
struct CardGains {
    REFLECTED(CardGains)

    Map<std::string, std::vector<CardGain>> byCommodity;

    /// What he has now and hadn't before. Returns whether there is anything.
    static bool Note(ServerMessage& message, const ServerPlayer& before, const ServerPlayer& now);
    /// So many of what the message's player has just gained count as gained at an earlier moment.
    static void Backdate(ServerMessage& message, const std::string& commodity, std::int64_t count, DateTime time);
};

struct GainInSpan {
    std::int64_t count = 0;
    DateTime last; ///< when he had it all
};

/// Hours count that begin at `from` or later, and before `to`. What he has spent meanwhile changes nothing.
GainInSpan GetGainInSpan(const ServerMessage& message, const ServerPlayer& player, const std::string& commodity, DateTime from,
                         DateTime to);
std::int64_t GetGain(const ServerMessage& message, const ServerPlayer& player, const std::string& commodity, DateTime from, DateTime to);
