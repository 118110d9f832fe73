// BootSteps.h: what higher folders do in each boot, between its login and the first menu. Whoever has such a step says so:
//
//     BootSteps::regionData = Bind([] { return MissionManager::Instance()->LoadBootRegionData(MissionType::rifle); });
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"

/// What need not know its place in the boot implements IGameFlow.
struct BootSteps {
    /// What the login did to the player's profile.
    struct Login {
        bool profileCreated = false;    ///< this is his first launch
        bool profileLinked = false;     ///< to his account with the platform
        std::string deviceLinkedResult; ///< why the device now has another profile; empty if it hasn't
    };
    /// Before the content is looked at.
    static inline Global<Event<void(const Login& login)>> loggedIn;
    /// Content and data files are there.
    static inline Global<Event<void(const Login& login)>> dataLoaded;

    /// True if it failed. Somebody must have told the player then, whose answer begins the next attempt.
    using Step = Callback<Task<bool>()>;
    // In this order.
    static inline Global<Step> notificationPrompt;
    static inline Global<Step> regionData;
    static inline Global<Step> squadLoadout;
};
