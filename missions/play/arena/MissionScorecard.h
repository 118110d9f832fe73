// MissionScorecard.h: the player and his opponents in the arena, the best first.
#pragma once

#include "engine/Math.h"
#include "player/MissionRequests.h"

struct MissionScoringProfile;

struct MissionScorecardEntry {
    std::string uid;  ///< the player's profile, or the opponent's index: "0" for the first
    std::string name; ///< "????????" if he has none
    int rank = 0;     ///< 0 for the best
    int charID = 0;   ///< 0 for the player, from 1 for his opponents
    int score = 0, kills = 0, deaths = 0;
    float scoreTimeAdjust = 0;                                   ///< by how many seconds the opponent lags behind
    MetaArenaScores metaArenaScore;                              ///< what the opponent has reached at the end, and who he is
    std::shared_ptr<const MissionScoringProfile> scoringProfile; ///< how he comes there; evenly if it's null

    Color GetBackgroundColour() const { return GetBackgroundColour(charID); }
    /// White for nobody's.
    static Color GetBackgroundColour(int charID);
    /// Whether he is the better one.
    bool operator<(const MissionScorecardEntry& other) const;
};
