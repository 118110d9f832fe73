// XUIPanelLeaderboard.h: a button that leads to the leaderboards, for any screen: sample/templates/boards/Panel.json.
#pragma once

#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;

class XUIPanelLeaderboard final : public Widget
{
    REFLECTED_OBJECT(XUIPanelLeaderboard)

public:
    Ref<XUIButtonHelper> button;

protected:
    void WhenBound() override;
};
