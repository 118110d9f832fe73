// XUIPanelBlackMarketMini.h: a small panel with a line or two and a badge, for the black market.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/XUINotifyIcon.h"

class UITextBlock;
class XUIButtonHelper;

class XUIPanelBlackMarketMini final : public Widget
{
    REFLECTED_OBJECT(XUIPanelBlackMarketMini)

public:
    void SetVisibility(UIElement::VisibilityType visibility);
    /// Without texts and badge.
    void Populate();
    /// A single line takes the place of both.
    void PopulateTexts(const std::string& prompt, const std::string& action);
    void ShowNotifyWidget(std::int64_t count, XUINotifyIcon::Badge badge, bool showActualCount);
    void HideNotifyWidget();

    Ref<XUIButtonHelper> buttonUI;
    Ref<UITextBlock> uiTextBlockPrompt; ///< this and the next stand in a grid of two rows
    Ref<UITextBlock> uiTextBlockAction;
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;

protected:
    void WhenBound() override { HideNotifyWidget(); }
};
