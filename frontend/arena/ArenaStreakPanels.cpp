#include "frontend/arena/ArenaStreakPanels.h"

#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr StreakKind arenaStreak{.commodity = ProfileManager::commodityArenaWinStreakS,
                                 .fullCard = "miscCrown_MaxAStreak",
                                 .shieldCard = "miscCrown_43374",
                                 .token = "commodityCArenaStrkP",
                                 .purchase = &MetaConsts::arenaWinStreakShieldPurchaseID,
                                 .analyticName = "arenaWinStreakShield",
                                 .info = "TX_ARENA_WinningStreak_Tooltip"};

} // namespace

const StreakKind& XUIPanelArenaWinningStreak::GetKind() const
{
    return arenaStreak;
}

const StreakKind& XUIPanelArenaWinningStreak_v2::GetKind() const
{
    return arenaStreak;
}

#include "frontend/arena/ArenaStreakPanels.described.h"
