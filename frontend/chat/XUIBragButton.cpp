/*
 * Offers to tell the cartel about a subject, and counts down while the player has to wait. The end
 * of the wait is the stored time of the last telling plus a tuned duration. EachFrame keeps the
 * text and state of the button current, and a touch starts TellAsync, which stores a new time if
 * it succeeds. Empty texts mean that the button is hidden and idle.
 */
#include "frontend/chat/XUIBragButton.h"

#include "core/ScopedFlag.h"
#include "engine/World.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/TellCartel.h"
#include "frontend/events/TimePreference.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// With a duration of 3600 seconds, a subject told at 12:00 is free again at 13:00.
ServerTime GetNextTime(const std::string& subject)
{
    return ServerTime(ReadTimePreference(subject) + std::chrono::seconds(MetaConstsManager::metaConsts->bragBlockerDuration_Generic));
}

} // namespace

void XUIBragButton::WhenBound()
{
    button = &GetSceneObject().RequireComponent<XUIButtonHelper>();
    button->WhenClicked(Bind<&XUIBragButton::Tell>(this));
    button->SetDisabledEventHandler(Bind<&XUIBragButton::ExplainWhyNot>(this));
}

void XUIBragButton::Show(std::string newSubject, std::vector<std::string> newTexts)
{
    subject = std::move(newSubject);
    texts = std::move(newTexts);
    next = GetNextTime(subject);
    button->SetVisibility(texts.empty() ? UIElement::VisibilityType::Collapsed : UIElement::VisibilityType::Visible);
    // Forced, as another subject may happen to have the same number of seconds left.
    Refresh(true);
}

void XUIBragButton::Hide()
{
    texts.clear();
    button->SetVisibility(UIElement::VisibilityType::Collapsed);
}

void XUIBragButton::EachFrame()
{
    if (!texts.empty())
        Refresh(false);
}

void XUIBragButton::Refresh(bool anew)
{
    const auto left = std::max(next.SpanToServer(), ServerTime::Span::zero());
    // Rounded up, so 0.4 seconds left still count as 1, and 0 means that the wait is really over.
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(left).count();
    // The exchange stands first so that it runs even when anew is set. Otherwise the text is only
    // made when the second changes.
    if (std::exchange(shownSeconds, seconds) != seconds || anew)
        button->SetText(seconds == 0 ? TextManager::Msg("TX_DIALOG_CardReward_Brag_ButtonText") : FormatTimeCountdown(left));
    // Outside the condition above, as the cartel or isTelling can change while the seconds stay
    // the same.
    button->EnableButton(seconds == 0 && !isTelling && CartelHelpers::GetIsPlayerCartelValid());
}

void XUIBragButton::Tell()
{
    if (!isTelling && !texts.empty())
        World::StartTask(TellAsync());
}

/// It may show something else by the end.
Task<> XUIBragButton::TellAsync()
{
    const Ref<XUIBragButton> self = this;
    // Show may change the subject during the wait, but the time belongs to the one that was told.
    const std::string told = subject;
    const ScopedFlag tells(isTelling);
    const std::chrono::seconds visible(static_cast<std::int64_t>(MetaConstsManager::metaConsts->bragChatVisibleTimeout));
    // Rounded down to whole minutes: 7199 seconds become 119.
    const Outcome outcome = co_await TellCartel(texts, std::chrono::floor<std::chrono::minutes>(visible));
    if (outcome == Outcome::Done)
        WriteTimePreference(told, ServerClock::GetServerTime());
    TellIfDeclined(outcome);
    if (self)
        next = GetNextTime(subject);
}

void XUIBragButton::ExplainWhyNot(UIControl& control) const
{
    // A running wait needs no tooltip, as the button shows the countdown.
    if (!CartelHelpers::GetIsPlayerCartelValid())
        ModalDialog_ToolTip::Show({.uiFocus = &control,
                                   .texts = {TextManager::Msg("TX_DIALOG_CardReward_Brag_ToolTip_NoCartel")},
                                   .layout = ModalDialog_ToolTip::Layout::RightItem});
}

#include "frontend/chat/XUIBragButton.described.h"
