// MissionRewards.h: what a mission earns.
#pragma once

#include "cards/CommodityCalculator.h"

class MissionInstance;

class MissionRewards
{
public:
    explicit MissionRewards(MissionInstance& mission) : mission(mission) {}

    /// As it ends. Cash beside that for its objectives goes to the mission's counts.
    void AddRewards(bool win);

    CommodityCalculator rewardTotal;         ///< what its objectives bring this time, with buffs
    int failCashBase = 0, failCashBonus = 0; ///< cash for who reaches no new objective

private:
    /// For the first time in this player's life.
    bool IsNewlyCompleted(int objective) const;
    void AddArenaRewards();
    void LogArenaResults();
    void AddObjectiveRewards(int objective);
    void AddConsolation();
    void AddBuffsToRewards();

    MissionInstance& mission;
};
