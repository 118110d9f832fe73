// ChallengeManager.h: the season's challenges: which season is on, which challenges it has, and how far the player has come.
//
//     if (const ChallengeSeason* season = ChallengeManager::GetSeason())
//         for (const SeasonChallenge& each : ChallengeManager::GetSeasonChallenges(*season)) ...
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "frontend/challenges/ChallengeData.h"
#include "frontend/challenges/ChallengeState.h"
#include "server/ServerPoll.h"

/// As it stands in one of the sets.
struct SeasonChallenge {
    ChallengeInstance challenge;
    std::string set;
    ChallengePlace place;
    DateTime start; ///< before it, the challenge is locked

    bool IsLocked() const;
    DateTime::duration TimeToUnlock() const; ///< zero once it's open
};

/// What the player has seen of his progress is one state, what he sees now is the next: so screens can show what has changed. Both stay as
/// they were when they were taken, whatever the server tells meanwhile.
class ChallengeManager final : public MonoSingletonAuto<ChallengeManager>, public IGameFlow
{
    REFLECTED_OBJECT(ChallengeManager)

public:
    // ---- The season, by the server's clock

    /// The first that is on now, or null. Good until the next boot.
    static const ChallengeSeason* GetSeason();
    /// Whether there is one, with challenges for today.
    static bool IsChallengeSeasonActive();
    /// How long today's challenges stay.
    static DateTime::duration DailyChallengeTimeRemaining();

    /// Of all pools, in their order. What the data files lack is left out.
    static std::vector<SeasonChallenge> GetSeasonChallenges(const ChallengeSeason& season);
    static std::vector<SeasonChallenge> GetDailyChallenges(const ChallengeSeason& season);
    /// In the order of the set; none for one that there isn't.
    static std::vector<ChallengeInstance> GetChallengeInstances(std::string_view setID);
    /// Null if there is no such track.
    static const ChallengeRewards* GetChallengeRewards(std::string_view id);
    /// Of the season that is on: none without one.
    static std::vector<ChallengeRewards::Rank> GetRanks();

    // ---- Passes

    static bool HasGoldPass();
    static bool HasBattlePass(); ///< that comes with VIP
    static bool HasGoldOrBattlePass() { return HasBattlePass() || HasGoldPass(); }

    // ---- How far he has come

    /// What the server has told last. It tells who has what.
    const CardChallengeData& GetProfileChallengeData();
    /// What is shown now, and before.
    const CardChallengeData& GetCurrent() const { return *current; }
    const CardChallengeData& GetPrevious() const { return *previous; }
    void RefreshProfileChallengeState();
    void RecordPreviousProfileChallengeState() { previous = current; }
    /// In each frame of a screen that shows any of this: asks the server anew as soon as another day or season begins.
    void KeepUpWithTime();
    /// To which what he did today belongs: another number after each midnight, as soon as the server has told of the new day.
    std::int64_t GetDay() const { return told.day; }

    /// Rewards that he could claim at once, of the lines named. Each threshold at which a line has something is one.
    int CountRewardsWaiting(bool withPassLine);

    // ---- Ranks. Each threshold of the track is one, counted from 0; -1 before the first. Without a season there are none.

    static int ChallengeRankFromScore(std::int32_t score);
    int ChallengeRank() const { return ChallengeRankFromScore(current->score); }
    /// The last rank stays the next one.
    int NextChallengeRank() const;
    std::int32_t NextChallengeRankScore() const;

    void OnBootComplete(int bootCount) override;

private:
    using State = std::shared_ptr<const CardChallengeData>;
    /// In which the server counts. When the next one begins, it begins anew.
    struct Period {
        std::string season;   ///< its name; empty for none
        std::int64_t day = 0; ///< since 1970
        bool operator==(const Period&) const = default;
    };

    static Period GetPeriod();
    static Task<bool> Renew();
    State Read();

    State known = std::make_shared<CardChallengeData>();
    State previous = known;
    State current = known;
    std::int32_t cardsVersion = -1; ///< of what is known
    Period knownIn;
    Period told;                ///< when the server has told all
    std::int64_t lookedAt = -1; ///< in seconds since 1970: whether another period has begun
    ServerPoll poll{Bind(&Renew), Bind([] {
                        constexpr std::int32_t pause = 60; // After a failure, in seconds.
                        return ServerPoll::Pace{.min = pause, .max = pause};
                    })};
};
