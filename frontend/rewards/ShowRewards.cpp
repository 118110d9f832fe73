#include "frontend/cards/CardDialogs.h"

Task<> ShowRewards(CardRewards rewards)
{
    if (rewards.onVisible)
        rewards.onVisible();
    co_return;
}
