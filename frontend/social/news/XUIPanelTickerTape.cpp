/*
 * Moves one server message at a time from right to left across a window and follows its link when
 * touched. EachFrame compares the manager's cache version with the last one seen; a difference
 * makes ShowMessage take the active message and start it anew. WhenEnabled sets the remembered
 * version to -1, which brings the same about for an unchanged cache.
 */
#include "frontend/social/news/XUIPanelTickerTape.h"

#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "frontend/social/news/LockedModes.h"
#include "frontend/social/news/TickerTapeManager.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelTickerTape::WhenBound()
{
    button->SetEventHandler(Bind<&XUIPanelTickerTape::OnClick>(this));
    button->InstallEventHandlers();
    button->SetVisibility(Collapsed);
}

void XUIPanelTickerTape::EachFrame()
{
    if (lastGoodCacheVersion != TickerTapeManager::Instance()->GetCacheVersion())
        ShowMessage();
    if (button->GetVisibility() != Visible)
        return;
    const float scale = UIManager::GetDefinitionScalar();
    const float window = uiElementWindow->GetRenderSize().width / scale;
    const float message = uiTextBlockMessage->GetRenderSize().width / scale;
    if (!(window > 0) || !(message > 0))
        return; // It has no place yet.
    // The first frame with measured sizes puts the text at 0, just outside the right end, and
    // later frames add the way covered. At 150 units per second, a window of 600 and a message of
    // 300 take 6 seconds until it begins again.
    place = place ? *place + Time::delta * messageSpeed : 0;
    if (*place > window + message) {
        place = 0;
        ShowLink();
    }
    uiTextBlockMessage->SetOffset({window - *place, 0});
}

void XUIPanelTickerTape::ShowMessage()
{
    const TickerTapeManager& manager = *TickerTapeManager::Instance();
    lastGoodCacheVersion = manager.GetCacheVersion();
    const bool knowsEvents = LessonServices::isLessonDone("eventUnlock"); // That's what the messages are about.
    const TickerTapeManager::TickerTapeItem* item = knowsEvents ? manager.GetActiveMessage() : nullptr;
    const std::string text = item && !item->messageKey.empty() ? UIPalette::Expand(TextManager::Msg(item->messageKey)) : "";
    // A text that isn't empty proves that item isn't null, so it is read only then.
    actionURL = text.empty() ? "" : item->actionURL;
    place.reset();
    uiTextBlockMessage->SetText(text);
    uiTextBlockMessage->SetOffset({uiElementWindow->GetRenderSize().width / UIManager::GetDefinitionScalar(), 0});
    ShowLink();
    button->EnableButton(!actionURL.empty());
    button->SetVisibility(text.empty() ? Collapsed : Visible);
}

void XUIPanelTickerTape::ShowLink() const
{
    uiElementLink->SetVisibility(CustomLinkHandler::LeadsSomewhere(actionURL) ? Visible : Collapsed);
}

void XUIPanelTickerTape::OnClick(UIControl& control)
{
    links.Init(actionURL, &control, Bind([](LinkResponse response) { TellIfLocked(response); }));
    links.OnLeaveUI(); // There is nothing to close.
}

#include "frontend/social/news/XUIPanelTickerTape.described.h"
