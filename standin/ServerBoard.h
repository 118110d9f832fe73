// ServerBoard.h: what a leaderboard ranks, and in which time.
#pragma once

#include <string>
#include <vector>

#include "core/UnixTime.h"
#include "engine/Map.h"
#include "engine/Reflect.h"

struct ServerMessage;

/// One season of a board of LeaderBoards.JSON, or an event of LBEvents.JSON.
struct ServerBoard {
    std::string commodity; ///< of which the most wins
    bool ranksCartels = false;
    bool isForVIPs = false;
    DateTime from, to;
    std::string event = {};         ///< its code, if it's the board of one
    std::int64_t hiddenTargets = 0; ///< so many there are in such an event, of which each player finds each one once

    /// The season is the second since 1970 in which it begins, as text, and 0 for a board that has none. Throws a ServerRefusal if there is
    /// no such board, or if none of its seasons has begun then.
    static ServerBoard Find(const ServerMessage& message, const std::string& code, const std::string& season);
};

/// Of one player, kept by his public id.
struct BoardNotes {
    REFLECTED(BoardNotes)

    Map<std::string, std::int64_t> paid; ///< by the codes of boards: the end of the last season that was looked at, in seconds since 1970
};

/// What the best of a board's last season wins.
struct BoardPrize {
    std::string code, crown;
    ServerBoard season; ///< the one that ended last
};
/// Of the players' boards that pay at the end of each season.
std::vector<BoardPrize> FindBoardPrizes(const ServerMessage& message);
