/*
 * Settles promises and hands the outcome down their chains. Copies share one Data, where Attach
 * queues a Handler while the state is pending; otherwise it runs the handler at once. Settle and
 * Reject store the outcome first and then empty the queue through RunHandlers. Run picks the
 * callback that fits the state, and a rejection or an exception goes on to the handler's next
 * promise, whose own handlers run within the same call.
 */
#include "core/Promise.h"

#include <list>

#include <fmt/format.h>

#include "engine/Log.h"

namespace Zub
{

PromiseRejection::PromiseRejection(int error)
    : std::runtime_error(fmt::format("An awaited promise was rejected with {}.", error)), error(error)
{
}

// Since it holds next, a pending promise keeps the rest of its chain alive.
struct PromiseBase::Handler {
    PromiseBase next;
    Callback<void(const SharedValue& value)> onResolved;
    Callback<void(int error)> onRejected;
};

struct PromiseBase::Data {
    bool hasValue;
    PromiseState state = PromiseState::Pending;
    int error = 0;
    SharedValue value = {};
    std::list<Handler> handlers = {}; ///< those that have not run yet
};

PromiseBase::PromiseBase(bool hasValue) : data(std::make_shared<Data>(hasValue)) {}

PromiseState PromiseBase::GetState() const
{
    return data->state;
}

int PromiseBase::GetRejectError() const
{
    return data->error;
}

void PromiseBase::Settle(SharedValue value) const
{
    if (data->state == PromiseState::Pending) {
        data->state = PromiseState::Resolved;
        data->value = std::move(value);
    } else {
        // Even a resolved promise turns into a rejected one here, so callbacks attached later get
        // -5.
        data->state = PromiseState::Rejected;
        data->error = static_cast<int>(PromiseError::ResolveNonPendingPromise);
    }
    RunHandlers(data->error);
}

void PromiseBase::Reject(int error) const
{
    // Reads the old state, so it must precede the next line. Rejecting with 7 and then with 8
    // leaves -6.
    data->error = data->state == PromiseState::Pending ? error : static_cast<int>(PromiseError::RejectNonPendingPromise);
    data->state = PromiseState::Rejected;
    RunHandlers(error);
}

void PromiseBase::LogResolverError()
{
    Log::Exception("What was to settle a promise");
}

std::exception_ptr PromiseBase::MakeDropped()
{
    return std::make_exception_ptr(std::logic_error("A promise was awaited that nobody can settle any more."));
}

void PromiseBase::Done() const
{
    Attach(PromiseBase(false), {}, Bind([](int error) { (*unhandledError)(error); }));
}

void PromiseBase::Attach(PromiseBase next, Callback<void(const SharedValue& value)> onResolved, Callback<void(int error)> onRejected) const
{
    Handler handler{std::move(next), std::move(onResolved), std::move(onRejected)};
    const std::shared_ptr<Data> kept = data; // A callback may drop the last copy of the promise.
    if (kept->state == PromiseState::Pending)
        kept->handlers.push_back(std::move(handler));
    else
        Run(handler, *kept, kept->error);
}

void PromiseBase::RunHandlers(int error) const
{
    const std::shared_ptr<Data> kept = data;
    while (!kept->handlers.empty()) {
        // Taken off the list before it runs, because a callback that settles this promise again
        // re-enters this loop and must not meet the same handler.
        const Handler handler = std::move(kept->handlers.front());
        kept->handlers.pop_front();
        Run(handler, *kept, error);
    }
}

void PromiseBase::Run(const Handler& handler, const Data& data, int error)
{
    const bool isResolved = data.state == PromiseState::Resolved;
    try {
        if (isResolved) {
            if (handler.onResolved)
                handler.onResolved(data.value);
            else
                handler.next.Settle(data.value);
            return;
        }
        if (handler.onRejected)
            handler.onRejected(error);
    } catch (...) {
        Log::Exception("A callback of a promise"); // The number that goes on doesn't tell what happened.
        // With a value, both callbacks give -2; without one, a throwing onResolved gives -3 and a
        // throwing onRejected -4.
        error = static_cast<int>(data.hasValue ? PromiseError::ExceptionInvokingHandler
                                 : isResolved  ? PromiseError::ExceptionInvokingResolveHandler
                                               : PromiseError::ExceptionInvokingRejectHandler);
    }
    handler.next.Reject(error);
}

} // namespace Zub
