// ScreenSteps.h: what may come between two screens, and before the first one. Whoever has it says so:
//
//     ScreenSteps::dailyRewards = {.isDue = Bind(&HasRewards), .show = Bind(&ShowRewards)};
#pragma once

#include "core/MenuModes.h"
#include "engine/Callback.h"
#include "engine/Task.h"

struct MenuModeData;

/// Without an answer, nothing comes.
struct ScreenSteps {
    struct Step {
        /// Whether it is to be shown on the way from one screen to the other. Without this it always is.
        Callback<bool(MenuModes from, MenuModes to)> isDue = {};
        /// Ends when the player is done with it.
        Callback<Task<>(MenuModes from, MenuModes to)> show = {};

        bool IsDue(MenuModes from, MenuModes to) const { return show && (!isDue || isDue(from, to)); }
    };

    // In this order. The game before the first screen is the mode "noMode".
    static inline Global<Step> advert;
    static inline Global<Step> dailyRewards;
    static inline Global<Step> vipOffer;
    static inline Global<Step> scriptedOffer;

    /// Nothing else stands beside the daily rewards: areRewardsShown meanwhile.
    static Task<> ShowDailyRewards(MenuModes from, MenuModes to);
    static inline Global<bool> areRewardsShown = false;
    static inline Global<bool> wereRewardsShown = false; ///< since the last screen. Whoever makes use of it takes it back

    // ---- Before the first screen

    /// Whether the player has left a match that still goes on, and whether he is in it again.
    static inline Global<Callback<bool(bool isColdBoot)>> isMatchOpen;
    static inline Global<Callback<Task<bool>(bool isColdBoot)>> resumeMatch;
    /// Whether a new player will begin with a mission, as far as that is known while the game still loads.
    static inline Global<Callback<bool()>> isTutorialExpected;
    /// Whether he does, and whether he is offered to be a VIP before it. The mission is the next session then.
    static inline Global<Callback<bool()>> isTutorialDue;
    static inline Global<Callback<bool()>> isFirstVipDue;

    /// The result of a mission is being shown. It may take the wish for another screen, and returns true then: it makes it come true
    /// itself, once the player has seen the result.
    static inline Global<Callback<bool(const MenuModeData& wish)>> takeWish;
};
