// XUIPanelMapDetails_HQ.h: leads to all that the player has, whatever the mission: perks, squad, weapons, and how he compares with others.
#pragma once

#include "ui/framework/lookup/Widget.h"

class XUIPanelMapDetails_HQItem;

/// It's hidden until it's shown.
class XUIPanelMapDetails_HQ final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMapDetails_HQ)

public:
    void Show();
    void Hide();
    bool IsShowing() const;

    Ref<XUIPanelMapDetails_HQItem> perksUI;
    Ref<XUIPanelMapDetails_HQItem> squadUI;
    Ref<XUIPanelMapDetails_HQItem> automaticUI; ///< this and the next ones lead to his weapon of that type
    Ref<XUIPanelMapDetails_HQItem> pistolUI;
    Ref<XUIPanelMapDetails_HQItem> rifleUI;
    Ref<XUIPanelMapDetails_HQItem> shotgunUI;
    Ref<XUIPanelMapDetails_HQItem> leaderboardsUI; ///< disabled if the server has none

protected:
    void WhenBound() override;
};
