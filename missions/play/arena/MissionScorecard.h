// MissionScorecard.h: the player and his opponents in the arena, the best first.
#pragma once

#include "engine/Math.h"
#include "player/MissionRequests.h"

class MissionInstance;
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

/// Outside of the arena, the player is alone on it.
class MissionScorecard
{
public:
    explicit MissionScorecard(const MissionInstance& mission) : mission(mission) {}

    /// As the mission starts: his opponents' scores begin to grow.
    void CreateMissionScorecard();
    /// Returns the player's place.
    int UpdateMissionScorecard();
    const std::vector<MissionScorecardEntry>& GetMissionScorecard() const { return entries; }
    /// -1 if there is none.
    int GetMissionScorecardIndexByUID(std::string_view uid) const;
    int GetPlayerScorecardIndex() const;
    /// Who is just before the player, or behind him if he leads. Null if there is nobody.
    const MissionScorecardEntry* GetNextOpponent() const;
    std::vector<std::string> GetOpponentNames() const;

private:
    void MoveOpponents(float secondsLeft);

    const MissionInstance& mission;
    std::vector<MissionScorecardEntry> entries; ///< the best first
};
