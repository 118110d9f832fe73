// State.h: what to do in one state of something.
#pragma once

#include "engine/Callback.h"

/// Callbacks that are missing are left out.
class State
{
public:
    using StateCallback = Callback<void()>;

    State(StateCallback start, StateCallback update, StateCallback timedEvent)
        : start(std::move(start)), update(std::move(update)), timedEvent(std::move(timedEvent))
    {
    }

    void Start() const { Call(start); }
    void Update() const { Call(update); }
    void TimedEvent() const { Call(timedEvent); }

private:
    static void Call(const StateCallback& callback)
    {
        if (callback)
            callback();
    }

    StateCallback start;
    StateCallback update;
    StateCallback timedEvent;
};
