/*
 * Fills a small panel with up to two lines of text and a badge. Populate empties it, and
 * PopulateTexts then arranges the lines by which of them have a text. SetVisibility gives the
 * panel and both lines the same value, whatever their texts are.
 */
#include "frontend/store/offers/XUIPanelBlackMarketMini.h"

#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelBlackMarketMini::SetVisibility(UIElement::VisibilityType visibility)
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(visibility);
    uiTextBlockPrompt->SetVisibility(visibility);
    uiTextBlockAction->SetVisibility(visibility);
}

void XUIPanelBlackMarketMini::Populate()
{
    HideNotifyWidget();
    uiTextBlockPrompt->SetText("");
    uiTextBlockAction->SetText("");
}

void XUIPanelBlackMarketMini::PopulateTexts(const std::string& prompt, const std::string& action)
{
    const auto show = [](UITextBlock& line, const std::string& text, bool isSecond, bool isAlone) {
        line.SetText(text);
        line.SetVisibility(text.empty() ? Collapsed : Visible);
        line.SetRow(isSecond ? 1 : 0);
        line.SetRowSpan(isAlone ? 2 : 1);
    };
    show(*uiTextBlockPrompt, prompt, false, action.empty());
    // The action moves to the second row only below a prompt. With "" and "Open" it gets row 0 and
    // a span of 2, while the prompt is collapsed.
    show(*uiTextBlockAction, action, !prompt.empty(), prompt.empty());
}

void XUIPanelBlackMarketMini::ShowNotifyWidget(std::int64_t count, XUINotifyIcon::Badge badge, bool showActualCount)
{
    if (notifyIcon)
        notifyIcon->Show(count, badge, {.showActualCount = showActualCount});
}

void XUIPanelBlackMarketMini::HideNotifyWidget()
{
    if (notifyIcon)
        notifyIcon->Hide(false);
}

#include "frontend/store/offers/XUIPanelBlackMarketMini.described.h"
