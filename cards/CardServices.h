// CardServices.h: what the rules of cards must know of the game around them. Whoever knows it says so:
//
//     CardServices::missionType = Bind([] { return MissionManager::Instance()->CurrentMissionInstance().MissionType(); });
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

/// Until then each has the answer that holds without a mission, a player and a HUD.
struct CardServices {
    /// Of the mission that is being played, or empty.
    static inline Global<Callback<std::string()>> missionType{Bind(+[] { return std::string(); })};
    /// Of the player in a mission, in per cent.
    static inline Global<Callback<std::optional<float>()>> playerHealth{Bind(+[] { return std::optional<float>(); })};
    /// What the HUD shows, in seconds: what is left of the mission's time, and how long it has gone on. Below 0 for none.
    static inline Global<Callback<std::optional<float>()>> missionTimeLeft{Bind(+[] { return std::optional<float>(); })};
    static inline Global<Callback<std::optional<float>()>> missionTime{Bind(+[] { return std::optional<float>(); })};
    /// The type of the mission whose rules the present match borrows, or empty.
    static inline Global<Callback<std::string()>> aliasedMissionType{Bind(+[] { return std::string(); })};
    /// The player has done that step of the tutorial, such as "equipPerk".
    static inline Global<Callback<void(std::string_view step)>> consumeTutorialStep{Bind(+[](std::string_view) {})};
};
