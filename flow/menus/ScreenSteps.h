// ScreenSteps.h: what may come between two screens, and before the first one. Whoever has it says so:
//
//     const HookFiller rewards[]{{ScreenSteps::dailyRewards.isDue, &HasRewards}, {ScreenSteps::dailyRewards.show, &ShowRewards}};
#pragma once

#include "core/MenuModes.h"
#include "engine/Hook.h"
#include "engine/Task.h"

struct MenuModeData;

struct ScreenStep {
    /// Whether it is to be shown on the way from one screen to the other.
    Hook<bool(MenuModes from, MenuModes to)> isDue{[](MenuModes, MenuModes) { return false; }};
    /// Ends when the player is done with it. All stays covered until it shows a dialog.
    Hook<Task<>(MenuModes from, MenuModes to)> show{[](MenuModes, MenuModes) -> Task<> { co_return; }};
};

struct ScreenSteps {
    // In this order. The game before the first screen is the mode "noMode".
    static inline ScreenStep advert;
    static inline ScreenStep dailyRewards;
    static inline ScreenStep vipOffer;
    static inline ScreenStep scriptedOffer;

    /// Nothing else stands beside the daily rewards: areRewardsShown meanwhile.
    static Task<> ShowDailyRewards(MenuModes from, MenuModes to);
    static inline Global<bool> areRewardsShown = false;
    static inline Global<bool> wereRewardsShown = false; ///< since the last screen. Whoever makes use of it takes it back

    // ---- Before the first screen

    /// Whether the player has left a match that still goes on, and whether he is in it again.
    static inline Hook<bool(bool isColdBoot)> isMatchOpen{[](bool) { return false; }};
    static inline Hook<Task<bool>(bool isColdBoot)> resumeMatch{[](bool) -> Task<bool> { co_return false; }};
    /// Whether a new player will begin with a mission, as far as that is known while the game still loads.
    static inline Hook<bool()> isTutorialExpected{[] { return false; }};
    /// Whether he does, and whether he is offered to be a VIP before it. The mission is the next session then.
    static inline Hook<bool()> isTutorialDue{[] { return false; }};
    static inline Hook<bool()> isFirstVipDue{[] { return false; }};

    /// The result of a mission is being shown. It may take the wish for another screen, and returns true then: it makes it come true
    /// itself, once the player has seen the result.
    static inline Hook<bool(const MenuModeData& wish)> takeWish{[](const MenuModeData&) { return false; }};
};
