// ArenaPayout.h: all that a match in the arena promises. The map, the arena's screen and the result show the same table.
#pragma once

#include <array>

struct ArenaMatch;

/// Never more cash than the pot has.
struct ArenaPayout {
    struct Sum {
        int cash = 0, heroPoints = 0, clanPoints = 0;
    };
    std::array<Sum, 4> places; ///< cash with the bonus for the player's first matches
    Sum streak;                ///< what the first place has on top of that
    Sum total;                 ///< of the first place
};

/// In a match that doesn't list the streak apart, the first place has its points.
ArenaPayout WorkOutPayout(const ArenaMatch& match);

/// What a match pays that has earned so much cash.
int GetPaidCash(const ArenaMatch& match, int earned);
