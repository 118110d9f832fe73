// ChallengeClaims.h: brings the player what he has earned by challenges.
#pragma once

#include "engine/Task.h"
#include "frontend/challenges/ChallengeState.h"

/// The points of a challenge that is complete. Whether they have come: otherwise he can try again.
Task<bool> CollectChallengePoints(std::string id, ChallengePlace place);

/// A reward of the track, which he then sees. The callback hears that it has come before that.
Task<> ClaimChallengeReward(ChallengeLine line, std::int32_t points, Callback<void()> onClaimed);

/// Whether any of this is under way.
bool IsClaimingChallenges();
