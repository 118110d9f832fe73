// Callback.h: callbacks that somebody keeps, and lists of them.
//
// Bind<&Door::Open>(this)                                    an operation of an object
// Bind(this, [stage](Door& self, bool failed) { ... })       the same with data; never a lambda that captures this
// Bind(&Function)                                            a function, or a lambda, that belongs to nobody
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/Object.h"

namespace detail
{

/// A callback whose signature only its user knows, so that all signatures share one kind of list.
struct AnyCallback {
    void (*function)() = nullptr; ///< in truth Result (*)(void* target, Arguments...)
    void* target = nullptr;
    std::shared_ptr<void> memory;     ///< keeps what the target points to
    const Object* receiver = nullptr; ///< if it is an object of the world

    bool operator==(const AnyCallback& other) const { return function == other.function && target == other.target; }
};

/// A list that is copied before it changes if somebody is going through it.
class CallbackList
{
public:
    using Snapshot = std::shared_ptr<const std::vector<AnyCallback>>;

    void Add(AnyCallback callback);
    void RemoveLast(const AnyCallback& callback);
    void Clear() { callbacks = nullptr; }
    /// Null when the list is empty.
    Snapshot Get() const { return callbacks; }
    bool IsEmpty() const { return !callbacks; }

private:
    std::vector<AnyCallback>& Change();

    std::shared_ptr<std::vector<AnyCallback>> callbacks;
};

/// The data of a callback. Its type is erased at once, since a std::shared_ptr to each lambda would take long to compile.
struct CallbackData {
    virtual ~CallbackData() = default;
};

void LogListenerError(std::string_view event);
/// Once for each class, as such a listener is called again and again.
void WarnOfDeadListener(const Object& receiver);

std::shared_ptr<void> KeepMemory(Object* object);
std::shared_ptr<void> KeepMemory(CallbackData* data);
/// Throws std::logic_error if there is none.
std::shared_ptr<void> RequireMemory(std::shared_ptr<void> memory);

/// Whose memory a callback or a task can keep: an object of the world, a plain object that a std::shared_ptr holds and that derives from
/// std::enable_shared_from_this, or an interface of an object of the world.
template<class T>
concept Receiver = std::is_base_of_v<Object, T> || std::is_polymorphic_v<T> || requires(T& plain) { plain.weak_from_this(); };

template<Receiver T>
std::shared_ptr<void> KeepMemoryOf(T* receiver)
{
    if constexpr (std::is_base_of_v<Object, T>)
        return KeepMemory(receiver);
    else if constexpr (requires { receiver->weak_from_this(); })
        return RequireMemory(receiver->weak_from_this().lock());
    else
        return RequireMemory(KeepMemory(dynamic_cast<Object*>(receiver)));
}

template<class Target, class Operation>
Target TargetOf(Operation Target::*);

/// What Bind makes. It becomes a callback of every signature with which the operation can be called.
struct Binding {
    void* target;
    std::shared_ptr<void> memory;
    const Object* receiver = nullptr;
};

template<class T>
const Object* AsObject(const T* receiver)
{
    if constexpr (std::is_base_of_v<Object, T>)
        return receiver;
    else
        return nullptr;
}

// Their parameters are those of the signature, which callers know only by its address.
// NOLINTBEGIN(performance-unnecessary-value-param)
template<auto operation>
struct OperationBinding : Binding {
    template<class Result, class... Arguments>
    static Result Call(void* target, Arguments... arguments)
    {
        auto* receiver = static_cast<decltype(TargetOf(operation))*>(target);
        return static_cast<Result>((receiver->*operation)(std::forward<Arguments>(arguments)...));
    }
};

template<class Function>
struct FunctionBinding : Binding {
    struct Data final : CallbackData {
        explicit Data(Function&& function) : function(std::move(function)) {}
        Function function;
    };

    template<class Result, class... Arguments>
    static Result Call(void* target, Arguments... arguments)
    {
        return static_cast<Result>((*static_cast<Function*>(target))(std::forward<Arguments>(arguments)...));
    }
};

template<class Result, class... Arguments>
struct FunctionBinding<Result (*)(Arguments...)> : Binding {
    template<class R, class... A>
    static R Call(void* target, A... arguments)
    {
        return static_cast<R>(reinterpret_cast<Result (*)(Arguments...)>(target)(std::forward<A>(arguments)...));
    }
};
// NOLINTEND(performance-unnecessary-value-param)

template<class T, class Function>
struct FunctionOnReceiver {
    T* receiver;
    std::shared_ptr<void> memory;
    Function function;

    template<class... Arguments>
    decltype(auto) operator()(Arguments&&... arguments)
    {
        return function(*receiver, std::forward<Arguments>(arguments)...);
    }
};

} // namespace detail

template<auto operation, detail::Receiver T>
detail::OperationBinding<operation> Bind(T* receiver)
{
    decltype(detail::TargetOf(operation))* target = receiver;
    return {{target, detail::KeepMemoryOf(receiver), detail::AsObject(receiver)}};
}

template<class Function>
detail::FunctionBinding<Function> Bind(Function function)
{
    if constexpr (std::is_pointer_v<Function>) {
        return {{reinterpret_cast<void*>(function), nullptr}};
    } else {
        auto* data = new typename detail::FunctionBinding<Function>::Data(std::move(function));
        return {{&data->function, detail::KeepMemory(data)}};
    }
}

template<detail::Receiver T, class Function>
auto Bind(T* receiver, Function function)
{
    auto binding = Bind(detail::FunctionOnReceiver<T, Function>{receiver, detail::KeepMemoryOf(receiver), std::move(function)});
    binding.receiver = detail::AsObject(receiver);
    return binding;
}

template<class Signature>
class Callback;

namespace detail
{

template<class... Arguments>
struct ResultWith {
    template<auto operation>
    static std::invoke_result_t<decltype(operation), decltype(TargetOf(operation))&, Arguments...> Of(const OperationBinding<operation>&);
    template<class Function>
    static std::invoke_result_t<Function&, Arguments...> Of(const FunctionBinding<Function>&);
    template<class Signature>
    static std::invoke_result_t<Callback<Signature>, Arguments...> Of(const Callback<Signature>&);
};

} // namespace detail

/// What a call returns of something that Bind made, or of a Callback.
template<class Bound, class... Arguments>
using ResultOf = decltype(detail::ResultWith<Arguments...>::Of(std::declval<Bound>()));

/// A receiver and an operation, made with Bind. Two callbacks are equal when both are the same; one with data only equals its own
/// copies. It keeps the receiver's memory, so that calling one whose receiver was destroyed is safe; references that the receiver
/// holds then read as null.
template<class Result, class... Arguments>
class Callback<Result(Arguments...)>
{
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template<class Bound>
        requires std::is_base_of_v<detail::Binding, Bound>
    Callback(Bound binding)
        : callback{reinterpret_cast<void (*)()>(&Bound::template Call<Result, Arguments...>), binding.target, std::move(binding.memory),
                   binding.receiver}
    {
    }

    explicit operator bool() const { return callback.function != nullptr; }
    bool operator==(const Callback&) const = default;

    /// Throws std::bad_function_call when there is nothing to call.
    Result operator()(Arguments... arguments) const
    {
        if (!callback.function)
            throw std::bad_function_call();
        const auto running = callback; // The call may replace this callback.
        return Call(running, std::forward<Arguments>(arguments)...);
    }

private:
    template<class Signature>
    friend class Event;

    static Result Call(const detail::AnyCallback& callback, Arguments... arguments)
    {
        return reinterpret_cast<Result (*)(void*, Arguments...)>(callback.function)(callback.target, std::forward<Arguments>(arguments)...);
    }

    detail::AnyCallback callback;
};

template<class Signature>
class Event;

/// An ordered list of callbacks. A running call goes through the list as it was when the call began; an exception ends it.
template<class Result, class... Arguments>
class Event<Result(Arguments...)>
{
    using Listener = Callback<Result(Arguments...)>;

public:
    void Add(Listener listener)
    {
        if (listener)
            listeners.Add(std::move(listener.callback));
    }
    /// Removes the last one that is equal, if there is any.
    void Remove(const Listener& listener) { listeners.RemoveLast(listener.callback); }
    void Clear() { listeners.Clear(); }
    bool IsEmpty() const { return listeners.IsEmpty(); }

    /// Calls all and returns the last answer: Result() if there is nobody to answer.
    Result operator()(Arguments... arguments) const
    {
        const auto current = listeners.Get();
        if constexpr (std::is_void_v<Result>) {
            for (std::size_t i = 0; current && i < current->size(); ++i)
                Call((*current)[i], arguments...);
        } else {
            Result answer{};
            for (std::size_t i = 0; current && i < current->size(); ++i)
                answer = Call((*current)[i], arguments...);
            return answer;
        }
    }

    /// Calls all for somebody who isn't concerned with what happens there: an exception is logged, with the name of the event, and
    /// ends that listener's call alone.
    void Broadcast(std::string_view name, Arguments... arguments) const
    {
        const auto current = listeners.Get();
        for (std::size_t i = 0; current && i < current->size(); ++i) {
            try {
                Call((*current)[i], arguments...);
            } catch (...) {
                detail::LogListenerError(name);
            }
        }
    }

    /// Calls all and returns each one's answer.
    std::vector<Result> AskAll(Arguments... arguments) const
    {
        std::vector<Result> answers;
        const auto current = listeners.Get();
        for (std::size_t i = 0; current && i < current->size(); ++i)
            answers.push_back(Call((*current)[i], arguments...));
        return answers;
    }

private:
    static Result Call(const detail::AnyCallback& listener, Arguments... arguments)
    {
        if (const auto key = detail::KeyOf(listener.receiver); key.id != 0 && detail::livingIds[key.slot] != key.id)
            detail::WarnOfDeadListener(*listener.receiver);
        return Listener::Call(listener, std::forward<Arguments>(arguments)...);
    }

    detail::CallbackList listeners;
};
