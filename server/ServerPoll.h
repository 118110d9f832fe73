// ServerPoll.h: asks the server again and again whether there is something new: often while there is, and ever more seldom while there
// isn't.
//
//     ServerPoll poll{Bind<&ChatManager::Fetch>(this), Bind([] { return ServerPoll::Pace{.min = 5, .max = 60, .delta = 10}; })};
//     poll.Update(); // In each frame in which it may ask.
#pragma once

#include <memory>

#include "engine/Task.h"

/// It asks one question at a time. What it waits for goes on when it's destroyed.
class ServerPoll
{
public:
    /// In seconds. What brings something is followed by the next question after min, anything else adds delta to the wait, up to max. If
    /// max is 0 it only asks when it's told to.
    struct Pace {
        std::int32_t min = 0;
        std::int32_t max = 0;
        std::int32_t delta = 0;
    };

    /// Ask returns whether something new has come; what it throws is logged, and counts as nothing new. The pace may change at any time,
    /// and counts from the next answer on.
    ServerPoll(Callback<Task<bool>()> ask, Callback<Pace()> pace);

    /// In each frame, by a manager, while it makes sense to ask: asks if it's time.
    void Update() const;
    /// Asks at once, for something that has happened just now. Ends with the answer.
    Task<> Refresh() const;

private:
    struct State;
    static void Ask(const std::shared_ptr<State>& state);
    static Task<> AskOnce(std::shared_ptr<State> state);
    static Task<> AskAnew(std::shared_ptr<State> state);

    std::shared_ptr<State> state;
};
