// LeaderboardInfo.h: a leaderboard as "LeaderBoards.JSON" has it.
#pragma once

#include <string>

#include "engine/Reflect.h"

struct LeaderboardInfo {
    REFLECTED(LeaderboardInfo)

    KEY("Name") std::string name; ///< for those who write the file
    KEY("Code") std::string code;
    KEY("FID") std::string commodity;       ///< the friendly id of what counts
    KEY("Cat") std::string category;        ///< a LeaderboardCategory
    KEY("ResetSched") std::string reset;    ///< a LeaderboardPeriod, like the next
    KEY("RewardSched") std::string rewards; ///< anything else is Fixed
    KEY("From") std::string from;
    KEY("Tracking") std::string tracking;
    KEY("RewardType") std::string rewardType;
    KEY("RewardTable") std::string rewardTable; ///< its name in "LBRewards.JSON"
    KEY("RewardCrown") std::string rewardCrown;
};
