// ArenaStreakPanels.h: the player's victories in a row in the arena, and a shield that keeps them when he loses.
#pragma once

#include "frontend/pvp/XUIPanelWinningStreakBase.h"
#include "frontend/pvp/XUIPanelWinningStreakBase_v2.h"

/// With what the streak brings.
class XUIPanelArenaWinningStreak final : public XUIPanelWinningStreakBase
{
    REFLECTED_OBJECT(XUIPanelArenaWinningStreak)

public:
    const StreakKind& GetKind() const override;
};

/// Only the shield.
class XUIPanelArenaWinningStreak_v2 final : public XUIPanelWinningStreakBase_v2
{
    REFLECTED_OBJECT(XUIPanelArenaWinningStreak_v2)

public:
    /// The same as Populate, with the number of victories in the prompt.
    void PopulateWithPrompt();

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockPrompt;

    const StreakKind& GetKind() const override;
};
