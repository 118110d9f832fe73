// XUIPanelWinningStreakBase_v2.h: a line that offers to protect the player's winning streak, or tells how long it's protected. See
// XUIPanelStreakShield.h; sample/templates/pvp/StreakShield.json is what it looks like.
#pragma once

#include "frontend/pvp/XUIPanelStreakShield.h"

class UITextBlock;

class XUIPanelWinningStreakBase_v2 : public XUIPanelStreakShield
{
    REFLECTED_OBJECT(XUIPanelWinningStreakBase_v2)

public:
    /// It's collapsed if no shield is of use.
    void Populate();

    Ref<UITextBlock> uiTextBlockInfo;

protected:
    void ShowProtected(std::chrono::milliseconds remaining) override;
    void ShowOffer() override;
};
