// TimeLimit.h: what is left of a mission's time.
#pragma once

#include <optional>

class MissionInstance;

/// Matches have none: their rounds have clocks of their own.
struct TimeLimit {
    TimeLimit() = default;
    explicit TimeLimit(const MissionInstance& mission);
    /// Whether the time is over with them.
    bool Pass(float seconds);

    std::optional<float> secondsLeft; ///< nothing without a limit, and once it is over
    bool isShown = false;             ///< to the player
};
