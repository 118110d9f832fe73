// XUIPanelVIPReward.h: one line of what a VIP gets.
#pragma once

#include "engine/Math.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;

class XUIPanelVIPReward final : public Widget
{
    REFLECTED_OBJECT(XUIPanelVIPReward)

public:
    void Show(const std::string& reward, RectOffset margin = {}) const;
    /// It takes no space.
    void Hide() const;

    Ref<UITextBlock> uiTextBlock;
};
