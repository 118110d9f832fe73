/*
 * Shows the daily rewards, with a scope object that resets the flags even if showing them throws.
 */
#include "flow/menus/ScreenSteps.h"

Task<> ScreenSteps::ShowDailyRewards(MenuModes from, MenuModes to)
{
    struct Shown {
        Shown() { areRewardsShown = true; }
        ~Shown()
        {
            areRewardsShown = false;
            wereRewardsShown = true;
        }
    } const shown;
    co_await dailyRewards.show(from, to);
}
