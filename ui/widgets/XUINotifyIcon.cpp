/*
 * Draws a small badge with a digit or "!" that fades in and out. The Show overloads end in the one
 * that takes a count; it skips a request that would change nothing, and otherwise updates the
 * badge or turns to Hide. EachFrame asks a tracked function again when the clock's period changes,
 * and moves the badge along with an element in a scroll viewer. Fades and pulse are tweens on one
 * scene object, so StopTweens ends them together.
 */
#include "ui/widgets/XUINotifyIcon.h"

#include "engine/Time.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

// In seconds.
constexpr float durationFadeIn = 0.4f;
constexpr float durationFadeOut = 0.4f;
constexpr float durationFadeOutDelay = 1;
constexpr float durationPulse = 0.5f;

/// A number that changes with the clock's second or minute.
std::int64_t GetPeriod(XUINotifyIcon::Period period)
{
    // Whole periods since the Unix epoch: 125,000 ms give 125 seconds or 2 minutes. It steps on
    // the clock's own boundary, so the first refresh can come less than a period after Track.
    return Time::UnixMilliseconds() / (period == XUINotifyIcon::Period::EverySecond ? 1000 : 60'000);
}

} // namespace

void XUINotifyIcon::WhenBound()
{
    WhenEnabled();
}

void XUINotifyIcon::WhenEnabled()
{
    uiElementContent->GetSceneObject().SetActive(isContentShown);
    ShowArrow(shownArrow);
}

void XUINotifyIcon::WhenDestroyed()
{
    if (auto* cards = CardUIStateManager::NullableInstance())
        cards->RemoveTrackedNotify(*this);
}

// ---- Showing and hiding

void XUINotifyIcon::Show(std::int64_t count, Badge badge, ShowOptions options)
{
    const std::string text = options.showActualCount && count >= 0 && count <= 9 ? std::to_string(count) : "!";
    const bool isSame = count == lastGoodPendingCount && badge == lastGoodBadge && options.showAlways == lastGoodShowAlways;
    // Hide leaves a count of 0 behind, so asking for 0 again stops here. The text is compared too,
    // because a count of 1 can show as "1" or as "!".
    if (!options.forceUpdate && isSame && (!isContentShown || uiTextBlockMain->GetText() == text))
        return;
    // Must be set before Hide, which does nothing while showAlways is true; otherwise a permanent
    // 0 could not become a hidden one.
    showAlways = lastGoodShowAlways = options.showAlways;
    lastGoodBadge = badge;
    if (count <= 0 && !showAlways)
        return Hide(false);

    uiImageMain->SetAtlasSprite(badge == Badge::Green ? "HUD_Notify_Green" : "HUD_Notify");
    uiTextBlockMain->SetText(text);
    const Color digit = badge == Badge::Green ? Color::black : Color::white;
    // Carries the current alpha over, so that a new colour doesn't make a half-faded digit opaque.
    uiTextBlockMain->SetFontColour({digit.r, digit.g, digit.b, alpha * alphaMultiplier});
    // A badge on its way out counts as hidden: its fade must be cancelled, or its end would switch
    // the content off again. While Time::scale is 0 it appears at full alpha without a tween.
    if (!isContentShown || fadeOut.IsRunning()) {
        StopTweens();
        SetAlpha(Time::scale == 0 ? 1 : 0);
        if (Time::scale != 0)
            Tween::Start<float>(GetSceneObject(), {.to = 1, .duration = durationFadeIn, .step = Bind<&XUINotifyIcon::SetAlpha>(this)});
    }
    uiElementContent->GetSceneObject().SetActive(isContentShown = true);
    lastGoodPendingCount = count;
    if (options.animateScale)
        Tween::Start<float>(GetSceneObject(),
                            {.from = 3, .to = 1, .duration = durationPulse, .step = Bind<&XUINotifyIcon::SetScale>(this)});
}

void XUINotifyIcon::Show(bool hasPending, Badge badge, bool forceUpdate)
{
    Show(hasPending ? 1 : 0, badge, {.showActualCount = false, .forceUpdate = forceUpdate});
}

void XUINotifyIcon::Show(const UINotifyCounts& counts, bool forceUpdate, bool always)
{
    // A state gives "!" whatever the numbers are, and drops always. Otherwise the numbers are
    // added: info 2 and alert 1 give a red "3", info 12 and alert 0 a green "!".
    if (counts.alertState > 0)
        Show(true, Badge::Red, forceUpdate);
    else if (counts.infoState > 0)
        Show(true, Badge::Green, forceUpdate);
    else
        Show(counts.info + counts.alert, counts.alert > 0 ? Badge::Red : Badge::Green, {.forceUpdate = forceUpdate, .showAlways = always});
}

void XUINotifyIcon::Hide(bool immediate)
{
    if (showAlways)
        return;
    // Reset even if the fade merely goes on, so that a later Show with the old count isn't taken
    // for a repeat.
    lastGoodPendingCount = 0;
    if (!isContentShown || (fadeOut.IsRunning() && !immediate))
        return;
    const auto hideContent = [](XUINotifyIcon& self) { self.uiElementContent->GetSceneObject().SetActive(self.isContentShown = false); };
    StopTweens();
    if (immediate || Time::scale == 0 || alpha * alphaMultiplier < 0.1f) {
        SetAlpha(0);
        hideContent(*this);
        return;
    }
    // Cuts a running fade-in short at full alpha. The content stays active through 1 second of
    // delay and 0.4 seconds of fading, until done switches it off.
    SetAlpha(1);
    fadeOut = Tween::Start<float>(GetSceneObject(), {.from = 1,
                                                     .duration = durationFadeOut,
                                                     .delay = durationFadeOutDelay,
                                                     .step = Bind<&XUINotifyIcon::SetAlpha>(this),
                                                     .done = Bind(this, hideContent)});
}

void XUINotifyIcon::StopTweens()
{
    Tween::Cancel(GetSceneObject());
    SetScale(1);
}

void XUINotifyIcon::SetAlpha(float value)
{
    // Kept without the multiplier, so that SetAlphaMultiplier can apply a new one: 0.5 with a
    // multiplier of 0.5 shows as 0.25.
    alpha = value;
    for (UIElement* each : std::initializer_list<UIElement*>{uiImageMain, uiTextBlockMain, uiImageLeft, uiImageRight})
        SafeUI::SetAlphaGeneric(each, alpha * alphaMultiplier);
}

void XUINotifyIcon::SetAlphaMultiplier(float value)
{
    if (std::exchange(alphaMultiplier, value) != value)
        SetAlpha(alpha);
}

void XUINotifyIcon::SetScale(float value)
{
    uiImageMain->SetScale(Vector2::one * value);
    uiTextBlockMain->SetScale(Vector2::one * value);
}

UIElement* XUINotifyIcon::GetUIElement() const
{
    return GetSceneObject().GetComponent<UIElement>();
}

bool XUINotifyIcon::CanShow() const
{
    return IsActiveAndEnabled() && GetUIElement() && GetUIElement()->GetIsVisibleInHierarchy();
}

// ---- What it shows by itself

void XUINotifyIcon::Track(CountsFunction function, Period period)
{
    trackFunc = std::move(function);
    trackFuncPeriod = period;
    if (trackFunc)
        ShowCounts();
}

void XUINotifyIcon::TrackCards(std::string missionType, std::string cardTypeA, std::string cardTypeB)
{
    CardUIStateManager::Instance()->AddTrackedNotify(*this, std::move(missionType), std::move(cardTypeA), std::move(cardTypeB));
}

void XUINotifyIcon::RemoveCardTracking()
{
    if (auto* cards = CardUIStateManager::NullableInstance())
        cards->RemoveTrackedNotify(*this);
    trackFunc = {};
    Hide(true);
}

void XUINotifyIcon::Track(UIScrollViewer* viewer, UIElement* element)
{
    uiScrollViewer = viewer;
    uiElementToTrack = element;
}

void XUINotifyIcon::EachFrame()
{
    if (trackFunc && GetPeriod(trackFuncPeriod) != trackFuncLastGoodPeriod)
        ShowCounts();
    if (uiScrollViewer && uiElementToTrack)
        FollowElement();
}

void XUINotifyIcon::ShowCounts()
{
    trackFuncLastGoodPeriod = GetPeriod(trackFuncPeriod);
    // No value removes the badge at once, while counts of 0 let it fade out.
    if (const std::optional<UINotifyCounts> counts = trackFunc())
        Show(*counts);
    else
        Hide(true);
}

void XUINotifyIcon::FollowElement()
{
    const float width = uiElementContent->GetFinalRect().width;
    const float viewerWidth = uiScrollViewer->GetRenderSize().width;
    const UIElement* parent = useParentMargin ? uiElementToTrack->GetParent() : nullptr;
    const float right = uiElementToTrack->GetFinalRect().GetRight() + (parent ? float(parent->GetMargin().left) : 0.f);
    const auto halfOf = [](const UIImage* arrow) { return arrow ? arrow->GetRenderSize().width / 2 : 0; };

    // The badge's left edge within the viewer. With a viewer 400 wide, a badge of 40 and an
    // element ending at 500, scroll 0 gives 460, beyond 360, so it stops at 360 less half the
    // right arrow. Scroll 200 gives 260, which is in view. Scroll 480 gives -20, so it stops at
    // half the left arrow's width.
    float x = right - width - uiScrollViewer->GetScrollPosition().x;
    int side = 0;
    if (x < 0) {
        side = -1;
        x = halfOf(uiImageLeft);
    } else if (x > viewerWidth - width) {
        side = 1;
        x = viewerWidth - width - halfOf(uiImageRight);
    }
    ShowArrow(side);
    // The offset is in units before scaling: with a scalar of 2, an x of 260 becomes 130.
    uiElementContent->SetOffsetX(x / UIManager::GetDefinitionScalar());
}

void XUINotifyIcon::ShowArrow(int side)
{
    shownArrow = side;
    SafeUI::SetActive(uiImageLeft, side < 0);
    SafeUI::SetActive(uiImageRight, side > 0);
}

#include "ui/widgets/XUINotifyIcon.described.h"
