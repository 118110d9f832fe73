/*
 * Measures registered moments against the server's clock; HasExpired and Format both rest on
 * GetSecondsLeft, while decoys are kept apart by their owner.
 */
#include "pvp/match/MatchTimes.h"

#include <algorithm>
#include <limits>

#include "server/ServerClock.h"
#include "server/ServerTime.h"

DateTime MatchTimes::Get(MatchTime id) const
{
    return times[static_cast<std::size_t>(id)].value_or(ServerTime().Time());
}

float MatchTimes::GetSecondsLeft(MatchTime id) const
{
    if (!times[static_cast<std::size_t>(id)])
        return std::numeric_limits<float>::infinity();
    return std::chrono::duration<float>(Get(id) - ServerClock::GetServerTime()).count();
}

bool MatchTimes::HasExpired(MatchTime id) const
{
    return GetSecondsLeft(id) <= 0;
}

std::string MatchTimes::Format(MatchTime id, int maxSeconds) const
{
    // The clamp comes before the cast, as an unknown moment is infinitely far away. 65.9 seconds
    // become 1:05.
    const int seconds = static_cast<int>(std::clamp(GetSecondsLeft(id), 0.f, static_cast<float>(maxSeconds)));
    return fmt::format("{}:{:02}", seconds / 60, seconds % 60);
}

bool MatchTimes::HasDecoyExpired(const ReplicaKey& owner) const
{
    const DateTime* end = decoys.TryGet(owner);
    // A decoy that was not registered hasn't expired.
    return end && ServerClock::GetServerTime() >= *end;
}
