// CardServices.h: what the rules of cards must know of the game around them. See Hook.h.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Hook.h"

struct CardServices {
    /// Of the mission that is being played, or empty.
    static inline Hook<std::string()> missionType{[] { return std::string(); }};
    /// Of the player in a mission, in per cent.
    static inline Hook<std::optional<float>()> playerHealth{[] { return std::optional<float>(); }};
    /// What the HUD shows, in seconds: what is left of the mission's time, and how long it has gone on. Below 0 for none.
    static inline Hook<std::optional<float>()> missionTimeLeft{[] { return std::optional<float>(); }};
    static inline Hook<std::optional<float>()> missionTime{[] { return std::optional<float>(); }};
    /// The type of the mission whose rules the present match borrows, or empty.
    static inline Hook<std::string()> aliasedMissionType{[] { return std::string(); }};
    /// The player has done that step of the tutorial, such as "equipPerk".
    static inline Hook<void(std::string_view step)> consumeTutorialStep{[](std::string_view) {}};
};
