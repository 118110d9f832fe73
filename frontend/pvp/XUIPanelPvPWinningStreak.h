// XUIPanelPvPWinningStreak.h: how often the player has won matches without a defeat between, and a shield for that.
#pragma once

#include "frontend/pvp/XUIPanelWinningStreakBase.h"
#include "frontend/pvp/XUIPanelWinningStreakBase_v2.h"

class XUIPanelPvPWinningStreak final : public XUIPanelWinningStreakBase
{
    REFLECTED_OBJECT(XUIPanelPvPWinningStreak)

public:
    std::int64_t GetValue() const override;
    std::int64_t GetValueLimit() const override { return valueLimit; }
    std::optional<CardAmount> GetBonus() const override { return CardAmount::Read(bonus); }
    std::optional<ServerTime> FetchBestShieldEndTime() const override;
    std::string GetPurchaseID() const override;
    std::string GetPurchaseAnalyticName() const override;
    bool AllowsInteraction() const override { return allowsInteraction; }
    std::string GetInfo() const override;

    void SetValueLimit(std::int64_t limit) { valueLimit = limit; }
    /// "commodityTrophy:5". Other texts change nothing.
    void SetBonus(const std::string& newBonus);
    void SetAllowsInteraction(bool allows);

private:
    std::int64_t valueLimit = 0;
    std::string bonus;
    bool allowsInteraction = false;
};

class XUIPanelPvPWinningStreak_v2 final : public XUIPanelWinningStreakBase_v2
{
    REFLECTED_OBJECT(XUIPanelPvPWinningStreak_v2)

public:
    std::int64_t GetValue() const override;
    std::int64_t GetValueLimit() const override { return valueLimit; }
    std::optional<ServerTime> FetchBestShieldEndTime() const override;
    std::string GetPurchaseID() const override;
    std::string GetPurchaseAnalyticName() const override;
    bool AllowsInteraction() const override { return allowsInteraction; }
    std::string GetInfo() const override;

    void SetValueLimit(std::int64_t limit) { valueLimit = limit; }
    void SetAllowsInteraction(bool allows);

private:
    std::int64_t valueLimit = 0;
    bool allowsInteraction = false;
};
