// ServerBoard.h: what a leaderboard ranks, and in which time.
#pragma once

#include <string>

#include "core/UnixTime.h"

struct ServerMessage;

/// One season of a board of LeaderBoards.JSON, or an event of LBEvents.JSON.
struct ServerBoard {
    std::string commodity; ///< of which the most wins
    bool ranksCartels = false;
    bool isForVIPs = false;
    DateTime from, to;

    /// The season is the second since 1970 in which it begins, as text, and 0 for a board that has none. Throws a ServerRefusal if there is
    /// no such board, or if none of its seasons has begun then.
    static ServerBoard Find(const ServerMessage& message, const std::string& code, const std::string& season);
};
