// KillScore.h: what a kill scores in the arena.
#pragma once

#include <string>
#include <vector>

class AIBrain;
class HitInfo;
class MissionInstance;

class KillScore
{
public:
    explicit KillScore(MissionInstance& mission) : mission(mission) {}

    /// The mission is requested.
    void Begin();
    /// Adds it to the mission's counts, and shows it.
    void AddBrainKillScore(AIBrain& brain, const HitInfo& hit);
    /// In each frame.
    void UpdateTime();
    /// A line for each kill since the last question, if such lines are wanted.
    std::vector<std::string> TakeLogs();

private:
    int CountArenaMultiKill();
    /// What the current one makes of the score of a kill.
    float ShowKillingSpree();

    MissionInstance& mission;
    float timeSinceFirstArenaMultiKill = 0; ///< in seconds; until there was one, since the mission was requested
    int arenaMultiKillCount = 0;            ///< kills within that time
    int shownKillingSpree = 0;              ///< how many kills it takes; 0 for none
    std::vector<std::string> killScoreLogs;
};
