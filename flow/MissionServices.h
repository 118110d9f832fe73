// MissionServices.h: what a mission, its figures and its HUD must know of the parts of the game above them, and what these hear of it.
// Whoever has an answer says so:
//
//     MissionServices::showResult = Bind(&Show);
#pragma once

#include <memory>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"

class MissionInstance;

/// Until then a callback has the answer that holds without that part, and nobody listens to the events.
struct MissionServices {
    /// The kill camera begins.
    static inline Global<Event<void()>> killCameraShown;

    // ---- Results and new regions

    /// Shows the player how the mission has ended, and leads him on when he wants to.
    static inline Global<Callback<void(const std::shared_ptr<MissionInstance>& mission)>> showResult{
        Bind(+[](const std::shared_ptr<MissionInstance>&) {})};
    static inline Global<Callback<bool()>> isResultShown{Bind(+[] { return false; })};
    /// Offers that waited for it are over.
    static inline Global<Event<void()>> regionUnlocked;

    // ---- Options

    /// Until the player closes them. Without an answer there are none.
    static inline Global<Callback<Task<>(bool inMission)>> openOptions;

    // ---- What else the player opens from the menus. Without an answer it isn't there.

    static inline Global<Callback<void()>> openConsumables;

    // ---- What the player gets

    /// Whether a dialog tells him so now.
    static inline Global<Callback<bool()>> areCardRewardsShown{Bind(+[] { return false; })};
    /// Offers him the levels that his experience pays for, if that is due. Whether it was.
    static inline Global<Callback<Task<bool>()>> checkLevelUp{Bind(+[]() -> Task<bool> { co_return false; })};
    /// The same in any case.
    static inline Global<Callback<Task<>()>> showLevelUp;

    // ---- What counters and panels show

    /// Whether the screen isn't in the midst of something, such as the search for an opponent.
    static inline Global<Callback<bool()>> isScreenIdle{Bind(+[] { return true; })};
};
