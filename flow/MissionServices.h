// MissionServices.h: what a mission, its figures and its HUD must know of the parts of the game above them, and what these hear of it.
// See Hook.h.
#pragma once

#include <memory>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Task.h"

class MissionInstance;

struct MissionServices {
    /// The kill camera begins.
    static inline Global<Event<void()>> killCameraShown;

    // ---- Results and new regions

    /// Shows the player how the mission has ended, and leads him on when he wants to.
    static inline Hook<void(const std::shared_ptr<MissionInstance>& mission)> showResult{[](const std::shared_ptr<MissionInstance>&) {}};
    static inline Hook<bool()> isResultShown{[] { return false; }};
    /// Offers that waited for it are over.
    static inline Global<Event<void()>> regionUnlocked;

    // ---- Options

    /// Until the player closes them.
    static inline Hook<Task<>(bool inMission)> openOptions{[](bool) -> Task<> { co_return; }};

    // ---- What else the player opens from the menus

    static inline Hook<void()> openConsumables{[] {}};

    // ---- What the player gets

    /// Whether a dialog tells him so now.
    static inline Hook<bool()> areCardRewardsShown{[] { return false; }};
    /// Offers him the levels that his experience pays for, if that is due. Whether it was.
    static inline Hook<Task<bool>()> checkLevelUp{[]() -> Task<bool> { co_return false; }};
    /// Offers him the levels that his experience pays for, in any case.
    static inline Hook<Task<>()> showLevelUp{[]() -> Task<> { co_return; }};

    // ---- What counters and panels show

    /// Whether the screen isn't in the midst of something, such as the search for an opponent.
    static inline Hook<bool()> isScreenIdle{[] { return true; }};
};
