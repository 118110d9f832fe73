// BossUnlock.h: tells the player once in each run that he can fight the next boss of his region.
#pragma once

#include <optional>

#include "frontend/missionflow/StoryRequest.h"

/// That story, if it's to be told now: the caller goes there.
std::optional<StoryRequest> CheckBossUnlock();
