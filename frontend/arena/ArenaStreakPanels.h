// ArenaStreakPanels.h: the player's victories in a row in the arena, and a shield that keeps them when he loses.
#pragma once

#include "frontend/pvp/XUIPanelWinningStreakBase.h"
#include "frontend/pvp/XUIPanelWinningStreakBase_v2.h"

/// With what the streak brings.
class XUIPanelArenaWinningStreak final : public XUIPanelWinningStreakBase
{
    REFLECTED_OBJECT(XUIPanelArenaWinningStreak)

public:
    void SetValueLimit(std::int64_t value) { valueLimit = value; }
    /// "commodityCash:50". Nothing changes for what is no amount.
    void SetBonus(std::string_view text);
    /// Whether the player may buy a shield now.
    void SetInteraction(bool allowed);

    std::int64_t GetValue() const override;
    std::int64_t GetValueLimit() const override { return valueLimit; }
    std::optional<CardAmount> GetBonus() const override;
    std::optional<ServerTime> FetchBestShieldEndTime() const override;
    std::string GetPurchaseID() const override;
    std::string GetPurchaseAnalyticName() const override;
    bool AllowsInteraction() const override { return isAllowed; }
    std::string GetInfo() const override;

private:
    std::int64_t valueLimit = 0;
    std::string bonusCommodity; ///< empty for none
    std::int64_t bonusValue = 0;
    bool isAllowed = true;
};

/// Only the shield.
class XUIPanelArenaWinningStreak_v2 final : public XUIPanelWinningStreakBase_v2
{
    REFLECTED_OBJECT(XUIPanelArenaWinningStreak_v2)

public:
    void SetValueLimit(std::int64_t value) { valueLimit = value; }
    void SetInteraction(bool allowed);

    std::int64_t GetValue() const override;
    std::int64_t GetValueLimit() const override { return valueLimit; }
    std::optional<ServerTime> FetchBestShieldEndTime() const override;
    std::string GetPurchaseID() const override;
    std::string GetPurchaseAnalyticName() const override;
    bool AllowsInteraction() const override { return isAllowed; }
    std::string GetInfo() const override;

private:
    std::int64_t valueLimit = 0;
    bool isAllowed = true;
};
