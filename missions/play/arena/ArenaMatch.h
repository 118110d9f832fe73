// ArenaMatch.h: what the arena's screens have settled before a mission is played there.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "player/MissionRequests.h"

class MissionScoringProfileManager;

struct ArenaMatch {
    std::string friendlyID;
    std::string includeRewards; ///< "RANK+HEADSHOTS": the kinds that it brings, see ArenaRewards.h
    std::int32_t energy = 0;    ///< that the player spends on it
    bool isShowcase = false;    ///< of a live event

    float rewardFactor = 1;     ///< of all cash
    float clanPointsFactor = 1; ///< of the points for the player's cartel
    int winStreak = 0;          ///< how many matches he had won in a row when it began
    bool isPotEmpty = false;    ///< the reward pot, which makes the arena's heroes earn more
    float pointBooster = 0;     ///< by how many per cent his kills score more

    std::vector<MetaArenaScores> opponents; ///< as RequestArenaGetScores brings them; the first three take part
    std::shared_ptr<const MissionScoringProfileManager> scoringProfiles; ///< null if there are none
    MetaUTF8String cartelName;                                           ///< the player's; empty if he has none
    std::int32_t cartelIcon = 0;
};
