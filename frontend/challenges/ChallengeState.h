// ChallengeState.h: how far the player has come with the season's challenges, as the server tells it.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Map.h"

struct ChallengeInstance;

/// The same challenge may be in several sets, and is counted anew in each.
struct ChallengePlace {
    int pool = -1; ///< of the season; -1 for the day

    bool IsDaily() const { return pool < 0; }
    bool operator==(const ChallengePlace&) const = default;
};

/// Of one set, by the ids of challenges.
struct CardChallenges {
    Map<std::string, std::int32_t> progress;
    Map<std::string, std::int32_t> rewards; ///< -1 once the points are collected. Without an entry there are none yet
};

/// Which line of the track. The server knows them by these numbers.
enum class ChallengeLine : std::int32_t { Free = 0, Pass = 1 };

struct CardChallengeData {
    CardChallenges daily;
    std::vector<CardChallenges> pools;
    std::vector<std::int32_t> claimedFree; ///< the points of rewards that he has
    std::vector<std::int32_t> claimedPass;
    std::int32_t score = 0; ///< all points that he has collected

    /// The text comes from outside. What can't be read of it is left out.
    static CardChallengeData Read(std::string_view json, std::int64_t score);

    bool RewardClaimed(ChallengeLine line, std::int32_t points) const;
};

std::int32_t GetProgress(const CardChallengeData& state, const ChallengeInstance& challenge, ChallengePlace place);
bool IsComplete(const CardChallengeData& state, const ChallengeInstance& challenge, ChallengePlace place);

enum class ChallengePoints { None, Waiting, Collected };
ChallengePoints GetPoints(const CardChallengeData& state, const ChallengeInstance& challenge, ChallengePlace place);
