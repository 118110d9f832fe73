// ArenaMatch.h: what the arena's screens have settled before a mission is played there. It's what the player was promised, so his result
// goes by it, too, whatever has changed meanwhile.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "player/MissionRequests.h"

class MissionScoringProfileManager;

struct ArenaMatch {
    static constexpr std::size_t maxOpponents = 3;
    static constexpr std::int32_t smallestEnergy = 1; ///< that a match takes

    std::string friendlyID;
    std::string includeRewards; ///< "RANK+HEADSHOTS": the kinds that it brings, see ArenaRewards.h
    std::int32_t energy = 0;    ///< that the player spends on it
    std::string event;          ///< the code of the live event whose showcase it is, or empty
    bool showsTimer = true;

    // Cash, when it began.
    int pot = 0;            ///< that of the reward pot, which pays all of it. Once it's empty, heroes earn other points
    int firstPlayBonus = 0; ///< beside the rewards, of a player's first matches

    float rewardFactor = 1;     ///< of all cash
    float clanPointsFactor = 1; ///< of the points for the player's cartel
    int winStreak = 0;          ///< how many matches he had won in a row when it began
    float pointBooster = 0;     ///< by how many per cent his kills score more

    std::vector<MetaArenaScores> opponents; ///< as RequestArenaGetScores brings them; the first three take part
    std::shared_ptr<const MissionScoringProfileManager> scoringProfiles; ///< null if there are none
    MetaUTF8String cartelName;                                           ///< the player's; empty if he has none
    std::int32_t cartelIcon = 0;
};
