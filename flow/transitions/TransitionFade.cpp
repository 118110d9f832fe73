/*
 * Draws a black rectangle over the screen, whose alpha moves evenly from a start to an end value.
 * Each update moves the timer on, and Draw shows the result while the transition runs, also when
 * it is complete but held.
 */
#include "flow/transitions/TransitionFade.h"

#include "engine/Time.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "flow/transitions/TransitionManager.h"

void TransitionFade::WhenCreated()
{
    // For good, so that whatever joins the overlay later, such as a message box, lies above the fade.
    Overlay::drawing->Add(Bind<&TransitionFade::Draw>(this));
}

void TransitionFade::WhenDestroyed()
{
    Overlay::drawing->Remove(Bind<&TransitionFade::Draw>(this));
}

void TransitionFade::Start(float startAlpha, float endAlpha)
{
    fadeStartAlpha = fadeAlpha = startAlpha;
    fadeEndAlpha = endAlpha;
    fadeTimer = 0;
}

void TransitionFade::DoUpdateTransition()
{
    // Capped, so the alpha can't overshoot: with 0.5 seconds in all, 0.25 gives half black.
    fadeTimer = std::min(fadeTimer + Time::unscaledDelta * TransitionManager::Instance()->TimeScale(), fadeMaxTime);
    fadeAlpha = std::lerp(fadeStartAlpha, fadeEndAlpha, fadeTimer / fadeMaxTime);
    complete = fadeTimer >= fadeMaxTime;
}

void TransitionFade::Draw()
{
    if (running)
        Overlay::Rectangle({0, 0, static_cast<float>(Screen::width), static_cast<float>(Screen::height)}, {0, 0, 0, fadeAlpha});
}

#include "flow/transitions/TransitionFade.described.h"
