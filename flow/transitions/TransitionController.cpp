/*
 * Keeps the state that transitions share, and leaves the work to hooks.
 */
#include "flow/transitions/TransitionController.h"

void TransitionController::StartTransitionIn(bool hold)
{
    // Resets the flags first, so that the hook may already change them.
    Begin(hold);
    DoStartTransitionIn();
}

void TransitionController::StartTransitionOut(bool hold)
{
    Begin(hold);
    DoStartTransitionOut();
}

void TransitionController::Begin(bool hold)
{
    holdTransition = hold;
    running = true;
    complete = false;
}

void TransitionController::StopTransition()
{
    running = false;
    DoStopTransition();
}

#include "flow/transitions/TransitionController.described.h"
