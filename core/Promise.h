// Promise.h: a result that comes later, or a number that tells why it doesn't. Callbacks run as soon as it is known.
//
//     Zub::Promise<Ref<SceneObject>> Dialog::Load(const std::string& layout)
//     {
//         return LoadText(layout).Then(Bind(this, [](Dialog& self, const std::string& text) { return self.Build(text); }));
//     }
//
//     Load("offer").Done(Bind<&Dialog::Show>(this), Bind<&Dialog::Fail>(this));
//     SceneObject* offer = co_await Load("offer"); // In a task. A rejection is thrown as a Zub::PromiseRejection.
#pragma once

#include <memory>
#include <stdexcept>
#include <variant>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"

namespace Zub
{

enum class PromiseState { Pending, Rejected, Resolved };

/// The numbers with which promises themselves reject. Those of their users are positive.
enum class PromiseError {
    None = 0,
    ExceptionResolvingPromise = -1,
    ExceptionInvokingHandler = -2, ///< in a callback of a promise with a value
    ExceptionInvokingResolveHandler = -3,
    ExceptionInvokingRejectHandler = -4,
    ResolveNonPendingPromise = -5,
    RejectNonPendingPromise = -6
};

struct PromiseRejection : std::runtime_error {
    explicit PromiseRejection(int error);
    int error;
};

/// What promises of all types have in common. Copies stand for the same promise.
class PromiseBase
{
public:
    PromiseState GetState() const;
    /// 0 unless it was rejected.
    int GetRejectError() const;

    /// A promise that is settled again, either way, ends up rejected, but calls nobody a second time.
    void Reject(int error) const;

    /// Ends a chain: a rejection that comes this far raises unhandledError.
    void Done() const;
    static inline Global<Event<void(int error)>> unhandledError;

protected:
    using SharedValue = std::shared_ptr<const void>;

    explicit PromiseBase(bool hasValue);

    void Settle(SharedValue value) const;
    /// The next promise is rejected after onRejected, which may be missing, or if one of the two throws. To resolve it is up to
    /// onResolved; without that it gets the same value.
    void Attach(PromiseBase next, Callback<void(const SharedValue& value)> onResolved, Callback<void(int error)> onRejected = {}) const;
    /// Lets go of the promise, which must not be used any more.
    void Drop() { data = nullptr; }

    static void LogResolverError();
    static std::exception_ptr MakeDropped();

private:
    struct Handler;
    struct Data;

    void RunHandlers(int error) const;
    static void Run(const Handler& handler, const Data& data, int error);

    std::shared_ptr<Data> data;
};

template<class T = void>
class Promise;

namespace detail
{

/// The callbacks that take a promise's value, if it has one.
template<class T>
struct Listener {
    template<class Result>
    using Returning = Callback<Result(const T& value)>;
    template<class Bound>
    using ResultOf = ::ResultOf<Bound, const T&>;
};
template<>
struct Listener<void> {
    template<class Result>
    using Returning = Callback<Result()>;
    template<class Bound>
    using ResultOf = ::ResultOf<Bound>;
};

/// What follows a promise of T when a callback returned the result.
template<class T, class Result>
struct NextPromise {
    using Type = Promise<Result>;
};
template<class T>
struct NextPromise<T, void> {
    using Type = Promise<T>;
};
template<class T, class U>
struct NextPromise<T, Promise<U>> {
    using Type = Promise<U>;
};

} // namespace detail

/// Objects of the world are promised as Ref<T>, since they may be gone by the time somebody asks.
template<class T>
class Promise : public PromiseBase
{
    static constexpr bool hasValue = !std::is_void_v<T>;
    using Value = std::conditional_t<hasValue, T, std::monostate>;
    template<class Result>
    using Listener = typename detail::Listener<T>::template Returning<Result>;
    using RejectListener = Callback<void(int error)>;

public:
    Promise() : PromiseBase(hasValue) {}
    /// The resolver is called at once with the promise, to settle it now or later. What it throws rejects the promise.
    template<std::invocable<const Promise&> Resolver>
    explicit Promise(Resolver resolver) : Promise()
    {
        try {
            resolver(*this);
        } catch (...) {
            LogResolverError();
            Reject(static_cast<int>(PromiseError::ExceptionResolvingPromise));
        }
    }

    static Promise Resolved()
        requires(!hasValue)
    {
        Promise promise;
        promise.Resolve();
        return promise;
    }
    static Promise Resolved(Value value)
        requires hasValue
    {
        Promise promise;
        promise.Resolve(std::move(value));
        return promise;
    }
    static Promise Rejected(int error)
    {
        Promise promise;
        promise.Reject(error);
        return promise;
    }

    void Resolve() const
        requires(!hasValue)
    {
        Settle(nullptr);
    }
    void Resolve(Value value) const
        requires hasValue
    {
        Settle(std::make_shared<const Value>(std::move(value)));
    }

    // Callbacks are made with Bind. They run within Resolve or Reject, or at once if the promise is settled already. Whatever they do,
    // a rejection goes on to the promise that is returned.

    /// What onResolved returns becomes the value of the next promise, or is a promise that the next one follows. If it returns
    /// nothing, the value stays the same.
    template<class Bound>
    auto Then(Bound onResolved, RejectListener onRejected = {}) const
    {
        using Result = typename detail::Listener<T>::template ResultOf<Bound>;
        using Next = typename detail::NextPromise<T, Result>::Type;
        const Listener<Result> callback = std::move(onResolved);
        Next next;
        const auto resolve = [callback, next](const SharedValue& value) {
            if constexpr (std::is_void_v<Result>) {
                if (callback)
                    Call(callback, value);
                next.Settle(value);
            } else if constexpr (std::is_same_v<Result, Next>) {
                Call(callback, value).Attach(next, {});
            } else {
                next.Resolve(Call(callback, value));
            }
        };
        Attach(next, Bind(resolve), std::move(onRejected));
        return next;
    }
    Promise Catch(RejectListener onRejected) const
    {
        Promise next;
        Attach(next, {}, std::move(onRejected));
        return next;
    }
    using PromiseBase::Done;
    void Done(Listener<void> onResolved, RejectListener onRejected = {}) const
    {
        Then(std::move(onResolved), std::move(onRejected)).Done();
    }
    /// Goes on when the promise is settled, either way, as if it had been resolved without a value.
    template<class Bound>
    auto Finally(Bound onComplete) const
    {
        const Promise<> settled;
        Then(Bind([settled](const auto&...) { settled.Resolve(); }), Bind([settled](int) { settled.Resolve(); }));
        return settled.Then(std::move(onComplete));
    }

    /// Resolved with the values of all, in the same order, as soon as there are all. The first rejection counts for the whole.
    static auto All(const std::vector<Promise>& promises);
    /// Calls each function when the promise of the one before it is resolved. After a rejection no more are called.
    static Promise Sequence(const std::vector<Callback<Promise()>>& functions)
        requires(!hasValue);
    /// Then with all the promises, or the functions, that the chain returns.
    template<class Bound>
    auto ThenAll(Bound chain) const;
    template<class Bound>
    Promise<> ThenSequence(Bound chain) const;

    /// For co_await. If everybody drops the promise before it is settled, the task fails.
    TaskSource<T> GetTaskSource() const&
    {
        struct Awaited {
            ~Awaited() { source.Fail(MakeDropped()); } // Only the first result counts.
            TaskSource<T> source;
        };
        const auto awaited = std::make_shared<Awaited>();
        Then(Bind([awaited](const auto&... value) { awaited->source.Set(value...); }),
             Bind([awaited](int error) { awaited->source.Fail(std::make_exception_ptr(PromiseRejection(error))); }));
        return awaited->source;
    }
    /// The task that awaits what a function just gave it doesn't count among those that hold the promise.
    TaskSource<T> GetTaskSource() &&
    {
        TaskSource<T> source = static_cast<const Promise&>(*this).GetTaskSource();
        Drop();
        return source;
    }

private:
    template<class>
    friend class Promise;

    template<class Result>
    static Result Call(const Listener<Result>& callback, const SharedValue& value)
    {
        if constexpr (hasValue)
            return callback(*static_cast<const T*>(value.get()));
        else
            return callback();
    }
};

template<class T>
auto Promise<T>::All(const std::vector<Promise>& promises)
{
    struct Progress {
        std::size_t missing;
        std::vector<Value> values;
    };
    const auto progress = std::make_shared<Progress>(promises.size(), std::vector<Value>(promises.size()));
    Promise<std::conditional_t<hasValue, std::vector<Value>, void>> all;
    const auto resolve = [progress, all] {
        if constexpr (hasValue)
            all.Resolve(std::move(progress->values));
        else
            all.Resolve();
    };
    if (promises.empty())
        resolve();
    for (std::size_t i = 0; i < promises.size(); ++i)
        promises[i].Done(Bind([progress, resolve, i](const auto&... value) {
                             ((progress->values[i] = value), ...);
                             if (--progress->missing == 0)
                                 resolve();
                         }),
                         Bind([all](int error) {
                             if (all.GetState() == PromiseState::Pending)
                                 all.Reject(error);
                         }));
    return all;
}

template<class T>
Promise<T> Promise<T>::Sequence(const std::vector<Callback<Promise()>>& functions)
    requires(!hasValue)
{
    Promise last = Resolved();
    for (const Callback<Promise()>& function : functions)
        last = last.Then(function);
    return last;
}

template<class T>
template<class Bound>
auto Promise<T>::ThenAll(Bound chain) const
{
    using Promises = typename detail::Listener<T>::template ResultOf<Bound>;
    const Listener<Promises> getPromises = std::move(chain);
    return Then(Bind([getPromises](const auto&... value) { return Promises::value_type::All(getPromises(value...)); }));
}

template<class T>
template<class Bound>
Promise<> Promise<T>::ThenSequence(Bound chain) const
{
    const Listener<std::vector<Callback<Promise<>()>>> getFunctions = std::move(chain);
    return Then(Bind([getFunctions](const auto&... value) { return Promise<>::Sequence(getFunctions(value...)); }));
}

} // namespace Zub
