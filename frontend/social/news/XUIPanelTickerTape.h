// XUIPanelTickerTape.h: the line in which the server's short messages run from right to left. A touch follows a message's link.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/shell/links/CustomLinkHandler.h"

class UIElement;
class UITextBlock;
class XUIButtonHelper;

/// Hidden while there is nothing to tell. The text stands in a canvas, which clips it.
class XUIPanelTickerTape final : public Widget
{
    REFLECTED_OBJECT(XUIPanelTickerTape)

public:
    Ref<XUIButtonHelper> button;
    Ref<UIElement> uiElementWindow; ///< in which it runs
    Ref<UITextBlock> uiTextBlockMessage;
    Ref<UIElement> uiElementLink; ///< a sign that it leads somewhere
    float messageSpeed = 150;     ///< in layout units per second

    void WhenEnabled() override { lastGoodCacheVersion = -1; } // He may have learnt something since his last visit.
    void WhenStarted() override { EachFrame(); }
    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void ShowMessage();
    void ShowLink() const;
    void OnClick(UIControl& control);

    std::int64_t lastGoodCacheVersion = -1;
    std::string actionURL;
    std::optional<float> place; ///< how far the message has come, in layout units from the right end. Nothing if it begins anew
    CustomLinkHandler links;
};
