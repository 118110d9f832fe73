// MatchTimes.h: the moments of a match on which its players agree, by the server's clock.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "core/UnixTime.h"
#include "engine/Map.h"
#include "pvp/replicas/ReplicaHash.h"

enum class MatchTime {
    Start,           ///< of the match or round, as the server has set it
    IntroEnd,        ///< when the round begins for the players
    AutoTag,         ///< from then on everybody sees where the others are
    MaxRound1v1,     ///< the round ends without a winner
    WaitRoundEnd,    ///< the next phase may follow
    WaitHideResults, ///< enough of who has won the round
    WaitOutroEnd,
    Count
};

class MatchTimes
{
public:
    void Register(MatchTime id, DateTime time) { times[static_cast<std::size_t>(id)] = time; }
    /// False for one that isn't known yet.
    bool HasExpired(MatchTime id) const;
    /// In seconds until then, below 0 after it. Endless for one that isn't known yet.
    float GetSecondsLeft(MatchTime id) const;
    /// The earliest moment for one that isn't known yet.
    DateTime Get(MatchTime id) const;
    /// "1:05", and "0:00" once it's over. Longer times are shown as so many seconds.
    std::string Format(MatchTime id, int maxSeconds) const;

    /// Until when that player's decoy stands.
    void RegisterDecoy(const ReplicaKey& owner, DateTime end) { decoys[owner] = end; }
    bool HasDecoyExpired(const ReplicaKey& owner) const;

private:
    std::array<std::optional<DateTime>, std::size_t(MatchTime::Count)> times;
    Map<ReplicaKey, DateTime> decoys;
};
