// XUIPanelPvPWinningStreak.h: how often the player has won matches without a defeat between, and a shield for that.
#pragma once

#include "frontend/pvp/XUIPanelWinningStreakBase.h"
#include "frontend/pvp/XUIPanelWinningStreakBase_v2.h"

class XUIPanelPvPWinningStreak final : public XUIPanelWinningStreakBase
{
    REFLECTED_OBJECT(XUIPanelPvPWinningStreak)

public:
    const StreakKind& GetKind() const override;
};

class XUIPanelPvPWinningStreak_v2 final : public XUIPanelWinningStreakBase_v2
{
    REFLECTED_OBJECT(XUIPanelPvPWinningStreak_v2)

public:
    const StreakKind& GetKind() const override;
};
