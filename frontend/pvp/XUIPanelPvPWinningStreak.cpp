#include "frontend/pvp/XUIPanelPvPWinningStreak.h"

#include <cmath>

#include "analytics/UserProperties.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr const char* shieldCard = "miscCrown_581310";
constexpr const char* analyticName = "pvpWinStreakShield";
constexpr const char* info = "TX_PVP_League_WinningStreak_Tooltip";

std::int64_t GetStreak(std::int64_t limit)
{
    const ProfileManager& player = *ProfileManager::Instance();
    return player.IsMiscCardActive("miscCrown_MaxPStreak") ? limit : player.PvPWinStreak();
}

std::string GetShieldPurchase()
{
    const std::string ofToken = FindTokenPurchase("commodityCPvPStrkP");
    return ofToken.empty() ? MetaConstsManager::metaConsts->pvpWinStreakShieldPurchaseID : ofToken;
}

const UserPropertySource analytics([](UserProperties& user) {
    const std::optional<ServerTime> end = FindShieldEnd(shieldCard);
    const double seconds = end ? std::chrono::duration<double>(end->SpanToServer()).count() : 0;
    user.pvpShieldRemaining = std::round(seconds * 100) / 100;
});

} // namespace

std::int64_t XUIPanelPvPWinningStreak::GetValue() const
{
    return GetStreak(valueLimit);
}

std::optional<ServerTime> XUIPanelPvPWinningStreak::FetchBestShieldEndTime() const
{
    return FindShieldEnd(shieldCard);
}

std::string XUIPanelPvPWinningStreak::GetPurchaseID() const
{
    return GetShieldPurchase();
}

std::string XUIPanelPvPWinningStreak::GetPurchaseAnalyticName() const
{
    return analyticName;
}

std::string XUIPanelPvPWinningStreak::GetInfo() const
{
    return info;
}

void XUIPanelPvPWinningStreak::SetBonus(const std::string& newBonus)
{
    if (!CardAmount::Read(newBonus))
        return;
    bonus = newBonus;
    PopulateBonus();
}

void XUIPanelPvPWinningStreak::SetAllowsInteraction(bool allows)
{
    if (std::exchange(allowsInteraction, allows) != allows)
        PopulateShieldState();
}

// ---- The second generation

/// As many as count with the rifle that he has.
std::int64_t XUIPanelPvPWinningStreak_v2::GetValue() const
{
    return std::min(GetStreak(valueLimit), valueLimit);
}

std::optional<ServerTime> XUIPanelPvPWinningStreak_v2::FetchBestShieldEndTime() const
{
    return FindShieldEnd(shieldCard);
}

std::string XUIPanelPvPWinningStreak_v2::GetPurchaseID() const
{
    return GetShieldPurchase();
}

std::string XUIPanelPvPWinningStreak_v2::GetPurchaseAnalyticName() const
{
    return analyticName;
}

std::string XUIPanelPvPWinningStreak_v2::GetInfo() const
{
    return info;
}

void XUIPanelPvPWinningStreak_v2::SetAllowsInteraction(bool allows)
{
    if (std::exchange(allowsInteraction, allows) != allows)
        PopulateShieldState();
}

#include "frontend/pvp/XUIPanelPvPWinningStreak.described.h"
