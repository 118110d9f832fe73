// TransitionFade.h: the screen fades to black, or from it.
#pragma once

#include "flow/transitions/TransitionController.h"

class TransitionFade final : public TransitionController
{
    REFLECTED_OBJECT(TransitionFade)

public:
    float fadeMaxTime = 0.5f; ///< how long it takes, in seconds of real time

    void WhenCreated() override;
    void WhenDestroyed() override;

protected:
    void DoStartTransitionIn() override { Start(1, 0); }
    void DoStartTransitionOut() override { Start(0, 1); }
    void DoUpdateTransition() override;

private:
    void Start(float startAlpha, float endAlpha);
    void Draw();

    float fadeTimer = 0;
    float fadeStartAlpha = 0;
    float fadeEndAlpha = 1;
    float fadeAlpha = 0;
};
