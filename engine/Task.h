// Task.h: functions that run across frames, on the main thread.
//
//     Task<int> Door::Open(float delay) // Parameters by value: the function outlives the call. It keeps the door's memory.
//     {
//         co_await Seconds{delay};
//         while (IsBlocked())
//             co_await NextFrame{};
//         co_return co_await CountVisitors();
//     }
#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <ranges>
#include <source_location>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Callback.h"

// ---- What a task can wait for, besides other tasks

struct NextFrame {
};
/// After drawing.
struct EndOfFrame {
};
struct PhysicsStep {
};
/// The first later frame in which that much game time has passed. A loop of such waits keeps its pace: each counts from the moment at which
/// the one before was over, not from the frame that came after that, so a long frame has several rounds.
struct Seconds {
    double value;
};
struct RealSeconds {
    double value;
};

/// Anything else that takes time: co_await a std::shared_ptr to it. It is asked once a frame, from the next one on.
class WaitHandle
{
public:
    virtual ~WaitHandle() = default;
    virtual bool KeepWaiting() const = 0;
};

/// How something ended that others had a say in. New functions end with it in place of a bool, which can mean either.
enum class Outcome {
    Done,
    Declined, ///< in good order, so nobody is told of an error, but it has not happened either: nothing to celebrate
    Failed,
};

template<class T = void>
class Task;
class TaskHandle;
template<class T>
class ResultHandle;
template<class T = void>
class TaskSource;

namespace detail
{

class RunningTask;
class TaskPromiseBase;
class TaskQueues;

/// Something that ends once, and who waits for it.
struct Completion {
    bool done = false;
    std::exception_ptr error;
    std::vector<std::shared_ptr<RunningTask>> waiting;

    void Complete(std::exception_ptr failure);
};

struct CompletionAwaiter {
    std::shared_ptr<Completion> completion;
    RunningTask& task;

    bool await_ready() const noexcept { return !completion || completion->done; }
    void await_suspend(std::coroutine_handle<>) const;
    void await_resume() const;
};

template<class T>
struct ResultAwaiter : CompletionAwaiter {
    std::shared_ptr<const std::optional<T>> result;

    T await_resume() const
    {
        CompletionAwaiter::await_resume();
        return result && *result ? **result : throw std::logic_error("A result was awaited of a task that was stopped.");
    }
};

/// Owns a function that was not started yet or is being awaited.
class TaskBase
{
public:
    TaskBase(TaskBase&& other) noexcept : promise(std::exchange(other.promise, nullptr)) {}
    TaskBase& operator=(TaskBase other) noexcept
    {
        std::swap(promise, other.promise);
        return *this;
    }
    ~TaskBase();

protected:
    explicit TaskBase(TaskPromiseBase* promise) noexcept : promise(promise) {}

    /// From now on the runner goes on with this function, and with the one that awaits it after that.
    void Enter(TaskPromiseBase& caller);
    void RethrowError() const;
    /// Throws if the task was started or awaited before.
    TaskPromiseBase& GetAnyPromise() const;

    TaskPromiseBase* promise;

private:
    friend class RunningTask;
};

template<class T>
class TaskAwaiter : Task<T>
{
public:
    TaskAwaiter(Task<T> task, TaskPromiseBase& caller) : Task<T>(std::move(task)), caller(caller) {}

    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) { this->Enter(caller); }
    T await_resume()
    {
        this->RethrowError();
        if constexpr (!std::is_void_v<T>)
            return std::move(*this->GetPromise().result).value();
    }

private:
    TaskPromiseBase& caller;
};

class TaskPromiseBase
{
public:
    TaskPromiseBase(const TaskPromiseBase&) = delete;

    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void unhandled_exception() noexcept { error = std::current_exception(); }

    std::suspend_always await_transform(NextFrame);
    std::suspend_always await_transform(EndOfFrame);
    std::suspend_always await_transform(PhysicsStep);
    std::suspend_always await_transform(Seconds time);
    std::suspend_always await_transform(RealSeconds time);
    std::suspend_always await_transform(std::shared_ptr<const WaitHandle> handle);
    CompletionAwaiter await_transform(const TaskHandle& handle);
    template<class T>
    ResultAwaiter<T> await_transform(const ResultHandle<T>& handle);
    template<class T>
    ResultAwaiter<T> await_transform(const TaskSource<T>& source);
    CompletionAwaiter await_transform(const TaskSource<void>& source);
    /// Anything that can give a TaskSource.
    template<class T>
        requires requires(T&& giver) { std::forward<T>(giver).GetTaskSource(); }
    auto await_transform(T&& giver)
    {
        return await_transform(std::forward<T>(giver).GetTaskSource());
    }
    template<class T>
    TaskAwaiter<T> await_transform(Task<T> callee)
    {
        return {std::move(callee), *this};
    }

protected:
    explicit TaskPromiseBase(std::coroutine_handle<> function) : function(function) {}

    const char* kind = "";

private:
    friend class RunningTask;
    friend class TaskBase;

    std::coroutine_handle<> function;
    RunningTask* task = nullptr;
    TaskPromiseBase* caller = nullptr;
    TaskBase* owner = nullptr;
    std::exception_ptr error;
};

template<class T>
class TaskPromise : public TaskPromiseBase
{
public:
    TaskPromise() : TaskPromise(std::coroutine_handle<TaskPromise>::from_promise(*this)) {}
    Task<T> get_return_object(std::source_location place = std::source_location::current())
    {
        kind = place.function_name();
        return Task<T>(*this);
    }
    void return_value(T value) { result->emplace(std::move(value)); }

    std::optional<T>* result = &ownResult; ///< a started task's result outlives the function

protected:
    using TaskPromiseBase::TaskPromiseBase;

private:
    std::optional<T> ownResult;
};

template<>
class TaskPromise<void> : public TaskPromiseBase
{
public:
    TaskPromise() : TaskPromise(std::coroutine_handle<TaskPromise>::from_promise(*this)) {}
    Task<void> get_return_object(std::source_location place = std::source_location::current());
    void return_void() const noexcept {}

protected:
    using TaskPromiseBase::TaskPromiseBase;
};

/// Of a member function. Like a callback, it keeps the memory of its object: one that goes on after the object was destroyed finds
/// the object's references null, so that their use throws.
template<class T>
class MemberTaskPromise : public TaskPromise<T>
{
public:
    template<class Class, class... Parameters>
    explicit MemberTaskPromise(Class& object, Parameters&...)
        : TaskPromise<T>(std::coroutine_handle<MemberTaskPromise>::from_promise(*this)),
          memory(KeepMemoryOf(const_cast<std::remove_const_t<Class>*>(&object)))
    {
    }

private:
    std::shared_ptr<void> memory;
};

/// Whether a parameter can't lead to something that ended with the caller.
template<class T>
constexpr bool outlivesCall =
    !std::is_reference_v<T> && !std::ranges::borrowed_range<T> && (!std::is_pointer_v<T> || std::is_function_v<std::remove_pointer_t<T>>);

template<class T>
consteval bool IsLambda()
{
    constexpr std::string_view function = __PRETTY_FUNCTION__;
    return function.find("(lambda at ") != function.npos && function.ends_with(")]"); // "... [T = Range::(lambda at Range.cpp:5:9)]"
}

template<class... Parameters>
struct TaskParameters {
    static_assert((outlivesCall<Parameters> && ...),
                  "A task outlives its call: take Ref<T>, texts and lists, not pointers, references or views.");
};

/// What the compiler asks about a function that is a task, by the types of its parameters.
template<class T, class... Parameters>
struct TaskTraits : TaskParameters<Parameters...> {
    using promise_type = TaskPromise<T>;
};
/// A member function: the object comes first.
template<class T, class Class, class... Parameters>
struct TaskTraits<T, Class&, Parameters...> : TaskParameters<Parameters...> {
    static_assert(Receiver<Class>, "Nothing keeps the memory of this object, or parameter, while the task waits. See detail::Receiver.");
    using promise_type = MemberTaskPromise<T>;
};
/// A lambda is free to refer to variables of the test that runs the task.
template<class T, class Class, class... Parameters>
    requires(IsLambda<std::remove_const_t<Class>>())
struct TaskTraits<T, Class&, Parameters...> {
    using promise_type = TaskPromise<T>;
};

} // namespace detail

template<class T, class... Parameters>
struct std::coroutine_traits<Task<T>, Parameters...> : detail::TaskTraits<T, Parameters...> {
};

/// What a function returns that runs across frames. It begins when it is awaited or given to a TaskRunner; a Task that is dropped
/// never runs. Awaiting a function and its callees takes no stack, however deep they go.
template<class T>
class [[nodiscard]] Task : public detail::TaskBase
{
public:
    using Handle = std::conditional_t<std::is_void_v<T>, TaskHandle, ResultHandle<T>>; ///< what one gets for starting it

private:
    using Promise = detail::TaskPromise<T>;
    friend Promise;
    friend class detail::TaskAwaiter<T>;
    friend class TaskRunner;

    explicit Task(Promise& promise) : TaskBase(&promise) {}
    Promise& GetPromise() const { return static_cast<Promise&>(this->GetAnyPromise()); }
};

/// A started task, to ask about, to stop or to await. Dropping the handle leaves the task running.
/// Awaiting one that failed throws its exception again; one that was stopped counts as ended.
class TaskHandle
{
public:
    TaskHandle() = default;

    bool IsRunning() const;
    /// Ends the task where it waits: what its functions hold is destroyed, the innermost function's first. A task that stops itself
    /// goes on to its next wait.
    void Stop() const;
    /// What the task ended with, or null.
    std::exception_ptr GetError() const;
    /// The signature of the function that was started. Tasks of one function share it.
    std::string_view GetKind() const;

    bool operator==(const TaskHandle&) const = default;

private:
    friend class TaskRunner;
    friend class detail::TaskPromiseBase;
    template<class T>
    friend class ResultHandle;

    explicit TaskHandle(std::shared_ptr<detail::RunningTask> task) : task(std::move(task)) {}
    /// Points to the std::optional<T> of a ResultHandle<T>.
    std::shared_ptr<const void> GetAnyResult() const;

    std::shared_ptr<detail::RunningTask> task;
};

/// A started task that ends in a value. Awaiting it gives a copy, and throws if the task was stopped before.
template<class T>
class ResultHandle : public TaskHandle
{
public:
    ResultHandle() = default;

    /// Null until the task has ended, and if it failed.
    const T* GetResult() const
    {
        const auto* result = static_cast<const std::optional<T>*>(GetAnyResult().get());
        return result && *result ? &**result : nullptr;
    }

private:
    friend class TaskRunner;
    friend class detail::TaskPromiseBase;

    explicit ResultHandle(TaskHandle handle) : TaskHandle(std::move(handle)) {}
};

namespace detail
{

class TaskSourceBase
{
public:
    bool IsDone() const { return completion->done; }
    void Fail(std::exception_ptr error) const { Finish(std::move(error)); }

protected:
    friend class TaskPromiseBase;

    void Finish(std::exception_ptr error) const;

    std::shared_ptr<Completion> completion = std::make_shared<Completion>();
};

} // namespace detail

/// A result that somebody else sets: the bridge from callbacks to tasks. Copies share it, and any number of tasks may await it. They
/// go on within Set; or, if a task calls that, as soon as that task waits again. Only the first result counts.
template<class T>
class TaskSource : public detail::TaskSourceBase
{
public:
    void Set(T value) const
    {
        if (IsDone())
            return;
        result->emplace(std::move(value));
        Finish(nullptr);
    }

private:
    friend class detail::TaskPromiseBase;

    std::shared_ptr<std::optional<T>> result = std::make_shared<std::optional<T>>();
};

template<>
class TaskSource<void> : public detail::TaskSourceBase
{
public:
    void Set() const { Finish(nullptr); }
};

/// Runs tasks. The world has one for everybody; a test may have its own. It reads the clocks of Time, which its owner sets.
class TaskRunner
{
public:
    TaskRunner();
    /// Stops all tasks.
    ~TaskRunner();
    TaskRunner(const TaskRunner&) = delete;
    TaskRunner& operator=(const TaskRunner&) = delete;

    /// Runs the task up to its first wait. An exception that it ends with is logged, unless somebody awaits the task.
    /// The host is whatever StopAll will be called with. mayGoOn is asked before each step of the started function, but not before
    /// those of functions that it awaits; when it says no, the task ends.
    TaskHandle Start(Task<> task, const void* host = nullptr, Callback<bool()> mayGoOn = {});
    template<class T>
    ResultHandle<T> Start(Task<T> task, const void* host = nullptr, Callback<bool()> mayGoOn = {})
    {
        auto result = std::make_shared<std::optional<T>>();
        task.GetPromise().result = result.get();
        return ResultHandle<T>(StartAny(std::move(task), host, std::move(mayGoOn), std::move(result)));
    }

    void StopAll();
    void StopAll(const void* host);

    /// Once a frame: goes on with the tasks whose wait for a frame, a time or a handle is over.
    void Update();
    /// After drawing.
    void EndFrame();
    void StepPhysics();

private:
    TaskHandle StartAny(detail::TaskBase task, const void* host, Callback<bool()> mayGoOn, std::shared_ptr<void> result);

    std::shared_ptr<detail::TaskQueues> queues;
};

// ---- Only the compiler needs to read on.

template<class T>
detail::ResultAwaiter<T> detail::TaskPromiseBase::await_transform(const ResultHandle<T>& handle)
{
    return {await_transform(static_cast<const TaskHandle&>(handle)),
            std::static_pointer_cast<const std::optional<T>>(handle.GetAnyResult())};
}

template<class T>
detail::ResultAwaiter<T> detail::TaskPromiseBase::await_transform(const TaskSource<T>& source)
{
    return {{source.completion, *task}, source.result};
}

inline Task<void> detail::TaskPromise<void>::get_return_object(std::source_location place)
{
    kind = place.function_name();
    return Task<void>(*this);
}
