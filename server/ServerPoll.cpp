#include "server/ServerPoll.h"

#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"

struct ServerPoll::State {
    Callback<Task<bool>()> ask;
    Callback<Pace()> pace;
    TaskHandle question;
    std::int64_t wait = 0;      ///< in seconds
    std::int64_t nextCheck = 0; ///< by the uptime, as the device may sleep
};

ServerPoll::ServerPoll(Callback<Task<bool>()> ask, Callback<Pace()> pace)
    : state(std::make_shared<State>(State{.ask = std::move(ask), .pace = std::move(pace)}))
{
}

void ServerPoll::Update() const
{
    if (!state->question.IsRunning() && Time::UptimeMilliseconds() >= state->nextCheck && state->pace().max > 0)
        Ask(state);
}

Task<> ServerPoll::Refresh() const
{
    return AskAnew(state);
}

void ServerPoll::Ask(const std::shared_ptr<State>& state)
{
    state->question = World::StartTask(AskOnce(state));
}

Task<> ServerPoll::AskOnce(std::shared_ptr<State> state)
{
    bool hasNews = false;
    try {
        hasNews = co_await state->ask();
    } catch (const std::exception&) {
        Log::Exception("ServerPoll");
    }
    const Pace pace = state->pace();
    const std::int64_t longer = std::min<std::int64_t>(state->wait + pace.delta, pace.max);
    state->wait = std::max<std::int64_t>({hasNews ? pace.min : longer, pace.min, 1});
    state->nextCheck = Time::UptimeMilliseconds() + state->wait * 1000;
}

/// An answer that is on its way may not know yet what has happened.
Task<> ServerPoll::AskAnew(std::shared_ptr<State> state)
{
    const TaskHandle before = state->question;
    co_await before;
    if (state->question == before) // Otherwise somebody else has waited, too, and has asked.
        Ask(state);
    co_await state->question;
}
