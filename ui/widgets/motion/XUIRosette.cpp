/*
 * Shows a small badge that can appear by date, pulse or fade, and that takes turns with others. In
 * each frame TakeTurns reports to the manager whether the badge can be seen, then the date ranges
 * show or collapse uiElementRosette, and then Animate sets the alpha. SetVisibility is separate
 * from the dates: it works on the element of this object, which starts collapsed, and nothing is
 * animated until that is visible.
 */
#include "ui/widgets/motion/XUIRosette.h"

#include "engine/Time.h"
#include "server/ServerClock.h"
#include "timeline/TimelineController.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/MetagameUIManager.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr float durationFadeIn = 0.4f; // In seconds, as the next one.
constexpr float durationFadeOut = 0.4f;
constexpr double pulseDegreesPerSecond = 80;

} // namespace

void XUIRosette::WhenBound()
{
    id = MetagameUIManager::Instance()->AllocateNextRosetteID();
    SetVisibility(false);
}

void XUIRosette::WhenDisabled()
{
    // Makes the first frame after it's enabled again report the ID at once, even within the same
    // second.
    lastIDUpdateSecond = -1;
    if (MetagameUIManager* manager = MetagameUIManager::NullableInstance())
        manager->RemoveRosetteID(id);
}

void XUIRosette::SetVisibility(bool isVisible)
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), isVisible ? VisibilityType::Visible : VisibilityType::Collapsed);
}

bool XUIRosette::IsVisible() const
{
    const auto* element = GetSceneObject().GetComponent<UIElement>();
    return element && element->GetVisibility() == VisibilityType::Visible;
}

void XUIRosette::SetText(const std::string& text)
{
    SafeUI::SetText(uiTextBlock, text);
}

// Reads the dates in pairs of start and end, and leaves out a pair of which one can't be read.
// Once this has been called the dates decide: with no range in the list, uiElementRosette stays
// collapsed. An odd number of dates adds nothing, but without combine the former ranges are gone
// by then.
void XUIRosette::AutoShow(const std::vector<std::string>& dates, bool combine)
{
    if (!combine || !autoShowRanges)
        autoShowRanges.emplace();
    if (dates.size() % 2 != 0)
        return;
    const auto read = [](const std::string& date) { return SafeExtractServerTime(date, 0, '/', true); };
    for (std::size_t i = 0; i < dates.size(); i += 2)
        if (const auto start = read(dates[i]), end = read(dates[i + 1]); start && end)
            autoShowRanges->push_back({*start, *end});
}

void XUIRosette::AutoAnimate(bool isAnimating)
{
    autoAnimate = isAnimating;
    // The pulse may have stopped at any alpha, even 0.
    if (!isAnimating)
        SetAlpha(1);
}

void XUIRosette::SetAlpha(float alpha)
{
    SafeUI::SetAlphaGeneric(uiImage, alpha);
    SafeUI::SetAlphaGeneric(uiTextBlock, alpha);
}

float XUIRosette::GetAlpha() const
{
    return uiImage ? uiImage->GetVertexColour().a : 0;
}

void XUIRosette::EachFrame()
{
    TakeTurns();
    if (autoShowRanges) {
        const bool isTime = std::ranges::any_of(*autoShowRanges, [](const DateRange& range) {
            // Both ends count: the badge shows from the moment of the start up to and including
            // that of the end.
            return range.startTime.SpanFromServer() >= ServerTime::Span::zero() && range.endTime.SpanToServer() >= ServerTime::Span::zero();
        });
        SafeUI::SetVisibility(uiElementRosette, isTime ? VisibilityType::Visible : VisibilityType::Collapsed);
        // Without the pulse it goes on, so that a fade still reaches its end while the badge is
        // collapsed.
        if (!isTime && uiElementRosette && autoAnimate)
            return; // Nobody would see it pulse.
    }
    if (IsVisible())
        Animate();
}

void XUIRosette::TakeTurns()
{
    MetagameUIManager& manager = *MetagameUIManager::Instance();
    const std::int64_t second = std::chrono::floor<std::chrono::seconds>(ServerClock::GetServerTime()).time_since_epoch().count();
    // The manager is told once per second of server time, not in each frame.
    if (std::exchange(lastIDUpdateSecond, second) != second) {
        if (uiElementRosette && uiElementRosette->GetIsVisibleInHierarchy())
            manager.AddRosetteID(id);
        else
            manager.RemoveRosetteID(id);
    }
    // Held at its start while another badge has its turn, so that it plays from the beginning when
    // its own comes.
    if (timeline && manager.GetRosetteCyclingSequencedID() != id)
        timeline->SetTime(0);
}

void XUIRosette::Animate()
{
    if (autoAnimate) {
        const double degrees = std::fmod(Time::time * pulseDegreesPerSecond, 360);
        // A round takes 360 / 80 = 4.5 s. The alpha rises to 1 at 1.125 s and is back at 0 after
        // 2.25 s; the negative half of the sine is clamped, so it stays dark for the other 2.25 s.
        SetAlpha(std::clamp(float(std::sin(degrees * std::numbers::pi / 180)), 0.f, 1.f));
    } else if (activeAnimation != Animation::None) {
        const bool isFadingIn = activeAnimation == Animation::FadeIn;
        // Without an image GetAlpha gives 0, and a fade would begin anew from there in each frame;
        // the text's alpha is used then.
        const float present = uiImage || !uiTextBlock ? GetAlpha() : uiTextBlock->GetFontColour().a;
        // A frame of 0.1 s changes the alpha by 0.25, so a whole fade takes four of them.
        const float alpha = present + (isFadingIn ? Time::delta / durationFadeIn : -Time::delta / durationFadeOut);
        SetAlpha(std::clamp(alpha, 0.f, 1.f));
        if (isFadingIn ? alpha >= 1 : alpha <= 0)
            activeAnimation = Animation::None;
    }
}

#include "ui/widgets/motion/XUIRosette.described.h"
