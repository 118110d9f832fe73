/*
 * Shows and hides the loading display and the platform's busy sign. Request only records the wish;
 * EachFrame carries it out when its delay is over, and EachFrameLate starts the busy sign. The
 * autoplay mark goes its own way and blinks by the frame count.
 */
#include "flow/transitions/TransitionLoadingIcon.h"

#include "core/FlowAnalytics.h"
#include "engine/Time.h"
#include "platform/ActivityIndicatorView.h"
#include "ui/framework/element/UIElement.h"

namespace
{

void SetVisible(UIElement* element, bool visible)
{
    if (element)
        element->SetVisibility(visible ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
}

} // namespace

void TransitionLoadingIcon::WhenCreated()
{
    Request(false, "", 0);
    ShowAutoPlay(false);
}

void TransitionLoadingIcon::Show(bool show, const std::string& meta, float showDelay)
{
    if (TransitionLoadingIcon* icon = Instance())
        icon->Request(show, meta, showDelay);
}

void TransitionLoadingIcon::Request(bool show, const std::string& meta, float delay)
{
    if (show && !showing)
        FlowAnalytics::LogAnalyticsEvent("showLoading", meta);
    // Counts from the latest request, as a repeated Show starts showTime anew.
    if (!show && showing)
        FlowAnalytics::LogAnalyticsEvent("hideLoading", meta, {.seconds = static_cast<std::int32_t>(Time::unscaledTime - showTime)});
    showing = show;
    showTime = Time::unscaledTime;
    // Hiding never waits. Show with a delay of 0.5 and hide after 0.3, and the pending request
    // becomes a hide before anything was seen.
    showDelay = show ? delay : 0;
    showOpPending = true;
}

void TransitionLoadingIcon::ShowAutoPlay(bool state)
{
    SetVisible(autoGrid, state);
    showingAutoPlay = state;
}

void TransitionLoadingIcon::EachFrame()
{
    if (showingAutoPlay)
        SetVisible(autoGrid, !(Time::frameCount & 16));
    if (!showOpPending || Time::unscaledTime < showTime + showDelay)
        return;
    showOpPending = false;
    SetVisible(displayGrid, showing);
    doShow = showing;
    if (!showing)
        ActivityIndicatorView::StopActivityIndicator();
}

void TransitionLoadingIcon::EachFrameLate()
{
    if (std::exchange(doShow, false) && spinnerLocator)
        ActivityIndicatorView::StartActivityIndicator(*spinnerLocator);
}

void TransitionLoadingIcon::WhenDisabled()
{
    if (showing)
        ActivityIndicatorView::StopActivityIndicator();
}

#include "flow/transitions/TransitionLoadingIcon.described.h"
