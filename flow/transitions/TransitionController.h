// TransitionController.h: the base of what covers the whole screen while it changes.
#pragma once

#include "engine/Component.h"

/// Its object is active from its start until it's stopped. TransitionManager sees to both.
class TransitionController : public Component
{
    REFLECTED_OBJECT(TransitionController)

public:
    /// The cover goes away, or it comes. Held, it then stays as it is.
    void StartTransitionIn(bool hold);
    void StartTransitionOut(bool hold);
    /// Once in each frame.
    void UpdateTransition() { DoUpdateTransition(); }
    void StopTransition();
    bool TransitionComplete() const { return DoTransitionComplete(); }
    bool TransitionHolding() const { return holdTransition; }

protected:
    virtual void DoStartTransitionIn() {}
    virtual void DoStartTransitionOut() {}
    virtual void DoUpdateTransition() {}
    virtual void DoStopTransition() {}
    virtual bool DoTransitionComplete() const { return complete; }

    bool running = false;
    bool complete = false;

private:
    void Begin(bool hold);

    bool holdTransition = false;
};
