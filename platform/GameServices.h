// GameServices.h: the system's service for players' accounts, their results and achievements.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Task.h"

/// Nobody implements it here, so there is none. What ends with a bool tells whether it worked.
class IGameServices : public std::enable_shared_from_this<IGameServices>
{
public:
    virtual ~IGameServices() = default;

    /// Whether this device has it.
    virtual bool IsSupported() const = 0;
    /// Empty while nobody is signed in.
    virtual std::string GetUserID() const = 0;
    /// The silent way asks the player nothing.
    virtual Task<bool> SignIn(bool isSilent) = 0;
    virtual void SignOut() = 0;

    /// All leaderboards, or the one with that id.
    virtual void ShowLeaderboards(const std::string& id) = 0;
    virtual Task<bool> ReportScore(std::string leaderboardID, std::int64_t score) = 0;

    struct Achievement {
        std::string id;
        bool isCompleted = false;
    };
    virtual void ShowAchievements() = 0;
    virtual Task<std::vector<Achievement>> LoadAchievements() = 0;
    virtual Task<bool> ReportProgress(std::string achievementID, double percent) = 0;
    virtual Task<bool> Increment(std::string achievementID, std::int32_t steps) = 0;

    static inline Global<std::shared_ptr<IGameServices>> service;
};
