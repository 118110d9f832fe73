// XUIPanelVIPFreeGold.h: tells how much gold a VIP gets for nothing.
#pragma once

#include "ui/framework/lookup/Widget.h"

class UITextBlock;

class XUIPanelVIPFreeGold final : public Widget
{
    REFLECTED_OBJECT(XUIPanelVIPFreeGold)

public:
    /// So much of it each time, and the days from one time to the next.
    void Show(std::int64_t amount, int frequency) const;
    /// It takes no space.
    void Hide() const;

    Ref<UITextBlock> uiTextBlockLine1;
    Ref<UITextBlock> uiTextBlockLine2;
    Ref<UITextBlock> uiTextBlockLine3; ///< what a year brings
};
