// ChallengeData.h: what the data files of the season's challenges say.
//
// A season has a set of challenges for each of its days, and pools of further ones, which open one after another. What they bring are
// points, which lead along a track with rewards on two lines: one for everybody, one for who holds the gold pass.
#pragma once

#include "core/UnixTime.h"
#include "engine/Reflect.h"

/// Of Challenges.JSON.
struct ChallengeSetDefinition {
    REFLECTED(ChallengeSetDefinition)

    KEY("ID") std::string id;
    KEY("Challenges") std::vector<std::string> challenges; ///< "winMissions:E", in the order in which they are shown
};

/// Of ChallengePool.JSON. There are three of each, from easy to hard.
struct ChallengeDefinition {
    REFLECTED(ChallengeDefinition)

    KEY("ID") std::string id;
    KEY("TrackingFID") std::string trackingFID;     ///< what the server counts
    KEY("Values") std::vector<std::int32_t> values; ///< how much of it each level asks for
    KEY("Points") std::vector<std::int32_t> points; ///< and brings
    std::string textInfo;                           ///< the key of a text with "<VALUE>" in it. That with "_SINGLE" behind it is for 1
    std::string textAction;                         ///< that on its button
    std::string challengeIcon;                      ///< the path of a material, with tokens
    std::string linkTarget;                         ///< where it can be done; empty if nowhere in particular
};

/// A challenge at one of its levels.
struct ChallengeInstance {
    std::string id; ///< "winMissions:E": that of its definition, and the level's letter
    ChallengeDefinition definition;
    std::int32_t value = 0;
    std::int32_t points = 0;

    /// Nothing if the definition lacks that level, which is 0 for "E", 1 for "M" and 2 for "H".
    static std::optional<ChallengeInstance> Make(const ChallengeDefinition& definition, std::size_t level);
    /// The letter's level.
    static std::optional<std::size_t> FindLevel(std::string_view code);

    std::string ResolvedDescription() const;
    std::string ResolvedActionText() const;
    std::string MaterialPath() const;
};

/// Of ChallengeSeason.JSON.
struct ChallengeSeason {
    REFLECTED(ChallengeSeason)

    KEY("Date") std::string date; ///< "2024-3-1", on which it begins at midnight
    KEY("Name") std::string name; ///< by which progress, files and analytics know it. No player sees it
    KEY("Days") std::int32_t days = 0;
    KEY("Daily") std::vector<std::string> daily;                ///< the set of each day. The last one also stands for all days after it
    KEY("Season") std::vector<std::string> season;              ///< the sets of the pools
    KEY("SeasonOffset") std::vector<std::int32_t> seasonOffset; ///< after how many days each pool opens
    KEY("Rewards") std::string rewards;                         ///< the id of its track

    /// Why it can't be played, or empty.
    std::string FindFault() const;
    /// Throws std::invalid_argument if the date is none.
    DateTime GetDate() const;
    DateTime GetEnd() const { return GetDate() + std::chrono::days(days); }
    /// Zero from its end on.
    DateTime::duration TimeRemaining() const;
    /// Counted from 0.
    int GetDay(DateTime now) const;
    /// Empty if it has none for that day.
    std::string GetDailySet(DateTime now) const;
    DateTime GetPoolStart(std::size_t pool) const { return GetDate() + std::chrono::days(seasonOffset.at(pool)); }
};

struct RewardTier {
    bool vip = false; ///< of the line for the pass
    std::int32_t points = 0;
    std::string reward; ///< "commodityCash:100"; empty for none
};

/// Of ChallengeRewards.JSON.
struct ChallengeRewards {
    REFLECTED(ChallengeRewards)

    KEY("ID") std::string id;
    KEY("Points") std::vector<std::int32_t> points; ///< that each reward asks for
    KEY("Rewards") std::vector<std::string> rewards;
    KEY("VIPPoints") std::vector<std::int32_t> vipPoints; ///< the same on the line for the pass
    KEY("VIPRewards") std::vector<std::string> vipRewards;

    /// All that is to be had for the same points is one rank, and its free rewards come first.
    struct Rank {
        std::int32_t points = 0;
        std::vector<RewardTier> tiers;
    };
    /// By their points.
    std::vector<Rank> GetRanks() const;
};
