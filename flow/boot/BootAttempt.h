// BootAttempt.h: logs the player in, and brings the game's content and data up to date.
#pragma once

#include <optional>

#include "engine/Task.h"

/// Where an attempt can fail. The log tells these numbers.
enum class BootStage : std::int32_t {
    Unexpected = -1, ///< something threw
    LogIn = 0,
    PostPatchFiles = 1,
    RegionData = 2,
    Language = 3,
    NotificationPrompt = 4,
    ContentPatch = 1000,
};

/// Nothing if it has succeeded. May throw anything.
Task<std::optional<BootStage>> RunBootAttempt(int bootCount, int attempt);
