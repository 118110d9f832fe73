// ArenaResult.h: what a match in the arena has brought the player, as the server gives it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "missions/play/arena/ArenaPayout.h"

class MissionInstance;

struct ArenaResult {
    int rank = 0; ///< 0 for the first place
    int cash = 0; ///< no more than the pot had
    int clanPoints = 0;
    int heroPoints = 0;
    bool areClanPointsDoubled = false;
    bool areHeroPointsDoubled = false;

    /// What the table promised for his place, with the points of his streak. Nothing if the match doesn't pay for places.
    std::optional<ArenaPayout::Sum> forRank;

    struct Line {
        std::string label; ///< a text, or its key
        int cash;
    };
    /// For what else he got cash. What the match doesn't pay for isn't in it.
    std::vector<Line> lines;
};
/// Of a mission that has its arenaMatch.
ArenaResult ReviewArena(const MissionInstance& mission);
