// RewardTrack.h: the marks that a player, or his cartel, reaches one after the other with the points of an event.
#pragma once

#include "frontend/events/RewardTable.h"

/// Ranges of points with what they bring. The first one is where everybody begins, and is no mark. Empty if there is nothing to win.
using RewardTrack = std::vector<EventRewardTable::RewardGroup>;
/// Of a chest it's the event's reward table, of others a bar of "ZombBar.JSON". Of two events of a kind, only the first one has the bar.
RewardTrack GetRewardTrack(const EventItem& event);

/// How far so many points are: 2.5 is half way from the second mark to the third. From the last one on it's the number of ranges.
float GetTrackPosition(const RewardTrack& track, std::int64_t points);

/// How many marks the player has reached whose rewards he hasn't collected yet.
std::int32_t CountWaitingRewards(const EventItem& event);
