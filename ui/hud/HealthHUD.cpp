/*
 * Turns a health fraction into a position on the hit timeline and into overlays with or without
 * blood. Show runs the value through FollowHit, writes it to the elements only if it or the blood
 * setting has changed, and remembers it in shown. A pause bypasses this and makes the next Show
 * write everything again.
 */
#include "ui/hud/HealthHUD.h"

#include "engine/Time.h"
#include "flow/sessions/PauseManager.h"
#include "platform/SettingsManager.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimeModifier.h"
#include "timeline/TimelineController.h"
#include "ui/hud/UIElementCollection_InGame.h"

using enum UIElement::VisibilityType;

namespace
{

void ShowOverlays(UIElementCollection_InGame& elements, bool isHurt, bool withBlood)
{
    for (UIElement* blood : {&*elements.uiBlood, &*elements.uiBlood2}) {
        blood->GetSceneObject().SetActive(isHurt && withBlood); // A pause switches it off.
        blood->SetVisibility(isHurt && withBlood ? Visible : Hidden);
    }
    for (UIElement* other : {&*elements.uiNoBlood1, &*elements.uiNoBlood2})
        other->SetVisibility(isHurt && !withBlood ? Visible : Hidden);
}

} // namespace

void HealthHUD::Begin()
{
    *this = {};
}

void HealthHUD::Show(UIElementCollection_InGame* elements, float fraction)
{
    if (!elements)
        return;
    if (PauseManager::GamePaused()) {
        ShowPaused(*elements, fraction);
        // The clamped value below can't be -1, so the first call after the pause never counts as
        // unchanged.
        shown = -1;
        return;
    }
    const float now = std::clamp(fraction < 1 ? FollowHit(fraction) : fraction, 0.f, 1.f);
    const bool withBlood = SettingsManager::Instance()->GetShowBlood();
    if (now == shown && withBlood == isBloodShown)
        return;
    shown = now;
    isBloodShown = withBlood;
    TimelineController& timeline = *elements->timelineHit;
    if (now >= 1)
        timeline.PlayRange("Default");
    else
        timeline.SetLocalTime(now);
    timeline.GetTimeModifierComponent().SetTimeScale(0); // It stays where it is.
    ShowOverlays(*elements, now < 1, withBlood);
}

void HealthHUD::ShowPaused(UIElementCollection_InGame& elements, float fraction)
{
    elements.timelineHit->SetLocalTime(fraction);
    elements.uiBlood->GetSceneObject().SetActive(false);
    for (UIElement* overlay : {&*elements.uiBlood, &*elements.uiBlood2, &*elements.uiNoBlood1, &*elements.uiNoBlood2})
        overlay->SetVisibility(Hidden);
}

float HealthHUD::FollowHit(float fraction)
{
    constexpr float overshoot = 0.5f;
    // Only a new low starts the effect. With 0.8 left, fading starts at 0.8 - 0.5 = 0.3 and climbs
    // back to 0.8; with 0.3 left it starts at -0.2, which Show clamps to 0.
    if (fraction < lowest) {
        lowest = fraction;
        isFading = true;
        fading = fraction - overshoot;
    } else if (isFading) {
        const float slowed = GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoPowerTimeContextID);
        // Slow motion is divided out, so the fade keeps its normal speed: a delta of 0.004 at a
        // scale of 0.25 counts as 0.016.
        const float seconds = slowed > 0 ? Time::delta / slowed : Time::unscaledDelta;
        fading = std::min(fading + (fraction - fading) * std::min(seconds, 1.f), fraction); // It never shows more than there is.
    } else {
        return fraction;
    }
    return fading;
}
