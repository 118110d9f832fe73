#include "flow/menus/ScreenSteps.h"

Task<> ScreenSteps::ShowDailyRewards(MenuModes from, MenuModes to)
{
    struct Shown {
        Shown() { areRewardsShown = true; }
        ~Shown() { areRewardsShown = false; }
    } const shown;
    co_await dailyRewards->show(from, to);
}
