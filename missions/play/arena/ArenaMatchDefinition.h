// ArenaMatchDefinition.h: the matches that take turns in the arena, and whom the player meets there if there are too few others.
#pragma once

#include "missions/schedule/MatchDefinition.h"

class ArenaMatchDefinition final : public MatchDefinition
{
    REFLECTED_OBJECT(ArenaMatchDefinition)

public:
    std::string weaponType; ///< with which it's played
    bool showTimer = true;
    std::string includeRewards; ///< "RANK+HEADSHOTS": see ArenaMatch

    // Of made-up opponents. Each is from the first number up to, but not including, the second.
    std::int32_t fakeScoreMin = 0, fakeScoreMax = 0;
    std::int32_t fakeKillsMin = 0, fakeKillsMax = 0;
    std::int32_t fakeDeathsMin = 0, fakeDeathsMax = 0;
};

struct ArenaMatchScheduleItem : MatchScheduleItem {
    REFLECTED(ArenaMatchScheduleItem)

    std::string contexts; ///< "Arena,ArenaShowcase": to whose schedules it belongs, see ArenaManager. Empty for none
};

struct ArenaMatchFakeOpponent {
    REFLECTED(ArenaMatchFakeOpponent)

    std::string name;
    std::int32_t seed = 0;     ///< of his score, which is the same whenever he comes to that match
    std::int32_t headpack = 0; ///< his looks, see ProfileIconManager
};
