// Season.h: the season of challenges that is on.
#pragma once

#include <optional>

#include "frontend/challenges/ChallengeData.h"

class StandIn;

/// Nothing between seasons.
std::optional<ChallengeSeason> FindSeason(const StandIn& server);
