// BootSteps.h: what higher folders do in each boot, between its login and the first menu. Whoever has such a step says so:
//
//     const HookFiller regions(BootSteps::regionData, &LoadRegionsOfBoot);
#pragma once

#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Task.h"

/// Who need not know his place in the boot implements IGameFlow.
struct BootSteps {
    /// The player is known, and every IGameFlow has heard of it. The content comes next.
    static inline Global<Event<void(bool isFirstLaunch)>> loggedIn;
    /// Content and data files are there.
    static inline Global<Event<void()>> dataLoaded;

    /// True if it failed: the player is told, and his answer begins the next attempt.
    static inline Hook<Task<bool>()> regionData{[]() -> Task<bool> { co_return false; }};

    /// What runs before the first menu, and says which offers may come between screens.
    static constexpr const char* offersScript = "RegisterInterstitialOffers.mini";

    /// Groups of data files that need the content, and so are loaded after it.
    static inline Global<std::vector<std::string>> postPatchFileGroups;
    /// The region that the player was in last, whose content is brought up to date. Empty for the server's first one.
    static inline Hook<std::string()> profileRegion{[] { return std::string(); }};
};
