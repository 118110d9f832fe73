#include "frontend/arena/ArenaStreakPanels.h"

#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

// Both panels are about the same streak and the same shield.

constexpr const char* shieldPurchase = "arenaWinStreakShield"; ///< as analytics know it
constexpr const char* shieldInfo = "TX_ARENA_WinningStreak_Tooltip";

std::int64_t CountStreak(std::int64_t limit)
{
    const ProfileManager& player = *ProfileManager::Instance();
    return player.IsMiscCardActive("miscCrown_MaxAStreak") ? limit : player.ArenaWinStreak();
}

std::optional<ServerTime> FindArenaShieldEnd()
{
    return FindShieldEnd("miscCrown_43374");
}

std::string FindShieldPurchase()
{
    const std::string token = FindTokenPurchase("commodityCArenaStrkP");
    return token.empty() ? MetaConstsManager::metaConsts->arenaWinStreakShieldPurchaseID : token;
}

} // namespace

void XUIPanelArenaWinningStreak::SetBonus(std::string_view text)
{
    const std::optional<CardAmount> amount = CardAmount::Read(text);
    if (!amount)
        return;
    bonusCommodity = amount->friendlyID;
    bonusValue = amount->count;
    PopulateBonus();
}

void XUIPanelArenaWinningStreak::SetInteraction(bool allowed)
{
    if (std::exchange(isAllowed, allowed) != allowed)
        PopulateShieldState();
}

std::int64_t XUIPanelArenaWinningStreak::GetValue() const
{
    return CountStreak(valueLimit);
}

std::optional<CardAmount> XUIPanelArenaWinningStreak::GetBonus() const
{
    return bonusCommodity.empty() ? std::nullopt : std::optional(CardAmount{bonusCommodity, bonusValue});
}

std::optional<ServerTime> XUIPanelArenaWinningStreak::FetchBestShieldEndTime() const
{
    return FindArenaShieldEnd();
}

std::string XUIPanelArenaWinningStreak::GetPurchaseID() const
{
    return FindShieldPurchase();
}

std::string XUIPanelArenaWinningStreak::GetPurchaseAnalyticName() const
{
    return shieldPurchase;
}

std::string XUIPanelArenaWinningStreak::GetInfo() const
{
    return shieldInfo;
}

void XUIPanelArenaWinningStreak_v2::SetInteraction(bool allowed)
{
    if (std::exchange(isAllowed, allowed) != allowed)
        PopulateShieldState();
}

std::int64_t XUIPanelArenaWinningStreak_v2::GetValue() const
{
    return CountStreak(valueLimit);
}

std::optional<ServerTime> XUIPanelArenaWinningStreak_v2::FetchBestShieldEndTime() const
{
    return FindArenaShieldEnd();
}

std::string XUIPanelArenaWinningStreak_v2::GetPurchaseID() const
{
    return FindShieldPurchase();
}

std::string XUIPanelArenaWinningStreak_v2::GetPurchaseAnalyticName() const
{
    return shieldPurchase;
}

std::string XUIPanelArenaWinningStreak_v2::GetInfo() const
{
    return shieldInfo;
}

#include "frontend/arena/ArenaStreakPanels.described.h"
