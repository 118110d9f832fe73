/*
 * Describes the streak of matches won for the two versions of its panel, which take their
 * commodity, cards and texts from one shared constant. A change to it therefore reaches both. The
 * analytics source beside it reads the same shield card.
 */
#include "frontend/pvp/XUIPanelPvPWinningStreak.h"

#include <cmath>

#include "analytics/UserProperties.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr StreakKind pvpStreak{.commodity = ProfileManager::commodityPvPWinStreakS,
                               .fullCard = "miscCrown_MaxPStreak",
                               .shieldCard = "miscCrown_581310",
                               .token = "commodityCPvPStrkP",
                               .purchase = &MetaConsts::pvpWinStreakShieldPurchaseID,
                               .analyticName = "pvpWinStreakShield",
                               .info = "TX_PVP_League_WinningStreak_Tooltip"};

const UserPropertySource analytics([](UserProperties& user) {
    const std::optional<ServerTime> end = FindShieldEnd(pvpStreak.shieldCard);
    // Without a shield the time is 0.
    const double seconds = end ? std::chrono::duration<double>(end->SpanToServer()).count() : 0;
    // Rounds to hundredths of a second: 12.3456 becomes 1235 / 100 = 12.35.
    user.pvpShieldRemaining = std::round(seconds * 100) / 100;
});

} // namespace

const StreakKind& XUIPanelPvPWinningStreak::GetKind() const
{
    return pvpStreak;
}

const StreakKind& XUIPanelPvPWinningStreak_v2::GetKind() const
{
    return pvpStreak;
}

#include "frontend/pvp/XUIPanelPvPWinningStreak.described.h"
