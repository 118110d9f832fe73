// StarBarRewards.h: what the player has of a star bar, and how it's collected, whatever shows it.
#pragma once

#include "cards/StarBarManager.h"
#include "engine/Task.h"

enum class StarBarRewardState : std::int32_t {
    Hidden = 0,
    Locked = 1,   ///< out of reach so far
    Unlocked = 2, ///< waits to be collected
    Earned = 3,   ///< reached, on a bar that needs no collecting
    Collected = 4
};

/// The amount is that of the bar, such as the player's stars.
StarBarRewardState GetStarBarRewardState(StarBarManager::Usage usage, const StarBarManager::RegionRewardInfo& reward, std::int64_t amount);

/// Asks the server for a reward that waits, and shows it. Ends when the player has seen it. False if he hasn't got it.
Task<bool> CollectStarBarReward(StarBarManager::Usage usage, StarBarManager::RegionRewardInfo reward);

/// Where the rewards stand on a bar, and how far it's filled. Lengths are shares of the bar.
struct StarBarLayout {
    struct Place {
        StarBarManager::RegionRewardInfo reward;
        float space; ///< before it; 0 for one that marks the left edge
    };
    std::vector<Place> places; ///< from left to right
    float spaceAfter = 0;      ///< behind the last one
    float filled = 0;
    float rest = 0;

    /// Which part of a bar of several pages is shown.
    struct Page {
        int rewards = 0; ///< on a page; 0 or less for all
        int index = -1;  ///< -1 for the one that the player is about to fill
    };
    /// Of the rewards in ascending order. A total below 0 stands for none. A bar of equal distances is filled at least as far as atLeast.
    static StarBarLayout Make(StarBarManager::LayoutType type, const StarBarManager::Rewards& rewards, float amount, std::int64_t total,
                              float atLeast, Page page);
    /// A page turns as soon as its last reward is reached, but the last one stays.
    static int GetPage(const StarBarManager::Rewards& rewards, std::int64_t amount, int rewardsPerPage);
};
