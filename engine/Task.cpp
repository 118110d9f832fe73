#include "engine/Task.h"

#include <list>

#include "engine/Log.h"
#include "engine/Time.h"

namespace detail
{

using TaskPointer = std::shared_ptr<RunningTask>;

enum class TaskWait : std::uint8_t { Frame, EndOfFrame, PhysicsStep, Completion };

/// What a TaskRunner knows. A task may destroy the runner, so whoever goes through the queues holds them.
class TaskQueues
{
public:
    void Add(const TaskPointer& task);
    void Remove(const RunningTask& task);
    std::vector<TaskPointer> GetTasks() const;
    std::vector<TaskPointer> GetTasks(const void* host) const;

    /// Goes on with the tasks that wait for this and need not wait longer.
    void Update(TaskWait what);
    void Run(TaskPointer task);
    void RunReady();

    std::vector<TaskPointer> ready; ///< their wait for a completion is over

private:
    std::array<std::vector<TaskPointer>, 3> waiting; ///< by TaskWait
    std::vector<TaskPointer> spare;                  ///< an empty list, for its memory
    int depth = 0;                                   ///< how many tasks run, each started by the one before
    std::int64_t started = 0;
    std::unordered_map<const void*, std::list<TaskPointer>> tasksByHost;
};

/// A started task: the function that was started, and those that it awaits, one within the other. Only the innermost runs.
class RunningTask : public Completion, public std::enable_shared_from_this<RunningTask>
{
public:
    RunningTask(TaskBase function, std::shared_ptr<TaskQueues> queues, const void* host, Callback<bool()> mayGoOn,
                std::shared_ptr<void> result);

    bool IsRunning() const { return !ended; }
    void Stop();

    /// Runs on to the next wait, or to the end.
    void Resume();

    void WaitForFrame();
    void WaitForTime(const double& whichClock, double seconds);
    void WaitForHandle(std::shared_ptr<const WaitHandle> newHandle);
    /// Whether a task that waits for a frame, a time or a handle must go on doing so.
    bool KeepsWaiting();
    /// Whether it waits for a moment that this frame has passed already, since the wait before was over long ago.
    bool IsLate() const { return wait == TaskWait::Frame && isLate; }

    std::shared_ptr<TaskQueues> queues; ///< null once the task has ended
    const void* const host;
    TaskPromiseBase* innermost;
    const char* const kind;
    const std::shared_ptr<void> result; ///< where the started function puts what it returns
    TaskWait wait = TaskWait::Completion;

    std::int64_t number = 0;
    std::list<TaskPointer>::iterator place; ///< among the tasks of its host

private:
    void End(const std::exception_ptr& failure);

    TaskBase outermost;
    Callback<bool()> mayGoOn;
    bool running = false;
    bool ended = false;

    std::int32_t waitingSince = 0; ///< the frame
    const double* clock = nullptr;
    double until = 0;
    std::int32_t resumedIn = -1; ///< the frame in which the last wait for game time was over
    bool isLate = false;
    std::shared_ptr<const WaitHandle> handle;
};

// ---- TaskQueues

void TaskQueues::Add(const TaskPointer& task)
{
    auto& tasks = tasksByHost[task->host];
    task->place = tasks.insert(tasks.end(), task);
    task->number = ++started;
}

void TaskQueues::Remove(const RunningTask& task)
{
    const auto found = tasksByHost.find(task.host);
    found->second.erase(task.place);
    if (found->second.empty())
        tasksByHost.erase(found);
}

std::vector<TaskPointer> TaskQueues::GetTasks() const
{
    std::vector<TaskPointer> all;
    for (const auto& [host, tasks] : tasksByHost)
        all.insert(all.end(), tasks.begin(), tasks.end());
    std::ranges::sort(all, {}, [](const TaskPointer& task) { return task->number; });
    return all;
}

std::vector<TaskPointer> TaskQueues::GetTasks(const void* host) const
{
    const auto found = tasksByHost.find(host);
    return found == tasksByHost.end() ? std::vector<TaskPointer>() : std::vector(found->second.begin(), found->second.end());
}

void TaskQueues::Update(TaskWait what)
{
    auto& queue = waiting[static_cast<std::size_t>(what)];
    auto current = std::exchange(queue, std::move(spare));
    for (TaskPointer& task : current) {
        if (!task->IsRunning())
            continue;
        if (what == TaskWait::Frame && task->KeepsWaiting())
            queue.push_back(std::move(task));
        else if (task->IsRunning())
            Run(std::move(task));
    }
    current.clear();
    spare = std::move(current);
    RunReady();
}

void TaskQueues::Run(TaskPointer task)
{
    ++depth;
    do
        task->Resume();
    while (task->IsRunning() && task->IsLate());
    --depth;
    if (task->IsRunning() && task->wait != TaskWait::Completion)
        waiting[static_cast<std::size_t>(task->wait)].push_back(std::move(task));
    RunReady();
}

void TaskQueues::RunReady()
{
    if (depth > 0 || ready.empty())
        return;
    ++depth; // Tasks that make each other ready take turns here, instead of running one within the other.
    while (!ready.empty()) {
        for (TaskPointer& task : std::exchange(ready, {})) {
            if (task->IsRunning())
                Run(std::move(task));
        }
    }
    --depth;
}

// ---- RunningTask

RunningTask::RunningTask(TaskBase function, std::shared_ptr<TaskQueues> queues, const void* host, Callback<bool()> mayGoOn,
                         std::shared_ptr<void> result)
    : queues(std::move(queues)), host(host), innermost(&function.GetAnyPromise()), kind(innermost->kind), result(std::move(result)),
      outermost(std::move(function)), mayGoOn(std::move(mayGoOn))
{
    innermost->owner = &outermost;
    innermost->task = this;
}

void RunningTask::Stop()
{
    if (ended)
        return;
    ended = true;
    if (!running)
        End(nullptr);
}

void RunningTask::Resume()
{
    running = true;
    handle = nullptr;
    std::exception_ptr failure;
    for (;;) {
        TaskPromiseBase& function = *innermost;
        if (!function.caller && mayGoOn) {
            try {
                if (!mayGoOn())
                    ended = true;
            } catch (...) {
                ended = true;
                failure = std::current_exception();
            }
            if (ended)
                break;
        }
        function.function.resume();
        failure = function.error;
        if (ended)
            break;
        if (function.function.done()) {
            if (!function.caller)
                break;
            innermost = function.caller;
        } else if (innermost == &function) {
            running = false;
            return;
        }
    }
    running = false;
    End(failure);
}

void RunningTask::End(const std::exception_ptr& failure)
{
    const auto self = shared_from_this();
    ended = true;
    std::exchange(queues, nullptr)->Remove(*this);
    // The functions are destroyed one after the other, the innermost first: if each destroyed those that it awaits, a deep
    // recursion would overflow the stack.
    while (innermost) {
        TaskPromiseBase& function = *std::exchange(innermost, innermost->caller);
        function.owner->promise = nullptr;
        function.function.destroy();
    }
    handle = nullptr; // Whoever holds on to a TaskHandle shall not hold these.
    mayGoOn = nullptr;
    if (failure && std::ranges::none_of(waiting, &RunningTask::IsRunning)) {
        try {
            std::rethrow_exception(failure);
        } catch (...) {
            Log::Exception(kind);
        }
    }
    Complete(failure);
}

void RunningTask::WaitForFrame()
{
    wait = TaskWait::Frame;
    waitingSince = Time::frameCount;
    clock = nullptr;
    isLate = false;
}

void RunningTask::WaitForTime(const double& whichClock, double seconds)
{
    WaitForFrame();
    clock = &whichClock;
    // A frame of game time is short, but one of real time may be a night in which the device slept: those rounds are left out.
    // Shorter waits last a frame: their rounds would hold it up, or never end.
    const bool keepsPace = clock == &Time::time && resumedIn == Time::frameCount && seconds >= 0.001;
    until = (keepsPace ? until : whichClock) + seconds;
    isLate = keepsPace && until <= whichClock;
}

void RunningTask::WaitForHandle(std::shared_ptr<const WaitHandle> newHandle)
{
    WaitForFrame();
    handle = std::move(newHandle);
}

bool RunningTask::KeepsWaiting()
{
    if (waitingSince == Time::frameCount || (clock && *clock < until))
        return true;
    if (clock == &Time::time)
        resumedIn = Time::frameCount;
    if (!handle)
        return false;
    auto asked = std::move(handle); // It may stop this task, which lets go of its handle.
    try {
        const bool keepsWaiting = asked->KeepWaiting();
        if (keepsWaiting && !ended)
            handle = std::move(asked);
        return keepsWaiting;
    } catch (...) {
        if (!ended)
            End(std::current_exception());
        return true;
    }
}

// ---- The parts of awaiting that need no template

void Completion::Complete(std::exception_ptr failure)
{
    done = true;
    error = std::move(failure);
    for (TaskPointer& task : std::exchange(waiting, {})) {
        if (task->queues)
            task->queues->ready.push_back(std::move(task));
    }
}

void CompletionAwaiter::await_suspend(std::coroutine_handle<>) const
{
    task.wait = TaskWait::Completion;
    completion->waiting.push_back(task.shared_from_this());
}

void CompletionAwaiter::await_resume() const
{
    if (completion && completion->error)
        std::rethrow_exception(completion->error);
}

TaskBase::~TaskBase()
{
    if (promise)
        promise->function.destroy();
}

void TaskBase::Enter(TaskPromiseBase& caller)
{
    GetAnyPromise().owner = this;
    promise->caller = &caller;
    promise->task = caller.task;
    promise->task->innermost = promise;
}

TaskPromiseBase& TaskBase::GetAnyPromise() const
{
    return promise ? *promise : throw std::logic_error("A task was started or awaited twice.");
}

void TaskBase::RethrowError() const
{
    if (promise->error)
        std::rethrow_exception(promise->error);
}

std::suspend_always TaskPromiseBase::await_transform(NextFrame)
{
    task->WaitForFrame();
    return {};
}

std::suspend_always TaskPromiseBase::await_transform(EndOfFrame)
{
    task->wait = TaskWait::EndOfFrame;
    return {};
}

std::suspend_always TaskPromiseBase::await_transform(PhysicsStep)
{
    task->wait = TaskWait::PhysicsStep;
    return {};
}

std::suspend_always TaskPromiseBase::await_transform(Seconds time)
{
    task->WaitForTime(Time::time, time.value);
    return {};
}

std::suspend_always TaskPromiseBase::await_transform(RealSeconds time)
{
    task->WaitForTime(Time::unscaledTime, time.value);
    return {};
}

std::suspend_always TaskPromiseBase::await_transform(std::shared_ptr<const WaitHandle> handle)
{
    task->WaitForHandle(std::move(handle));
    return {};
}

CompletionAwaiter TaskPromiseBase::await_transform(const TaskHandle& handle)
{
    return {handle.task, *task};
}

CompletionAwaiter TaskPromiseBase::await_transform(const TaskSource<void>& source)
{
    return {source.completion, *task};
}

void TaskSourceBase::Finish(std::exception_ptr error) const
{
    if (IsDone())
        return;
    const auto woken = completion->waiting;
    completion->Complete(std::move(error));
    for (const TaskPointer& task : woken) {
        if (const auto queues = task->queues)
            queues->RunReady();
    }
}

} // namespace detail

// ---- TaskHandle

bool TaskHandle::IsRunning() const
{
    return task && task->IsRunning();
}

void TaskHandle::Stop() const
{
    if (const auto running = task) // The handle may be destroyed with what the task holds.
        running->Stop();
}

std::exception_ptr TaskHandle::GetError() const
{
    return task ? task->error : nullptr;
}

std::string_view TaskHandle::GetKind() const
{
    return task ? task->kind : "";
}

std::shared_ptr<const void> TaskHandle::GetAnyResult() const
{
    return task ? task->result : nullptr;
}

// ---- TaskRunner

TaskRunner::TaskRunner() : queues(std::make_shared<detail::TaskQueues>()) {}

TaskRunner::~TaskRunner()
{
    StopAll();
}

TaskHandle TaskRunner::Start(Task<> task, const void* host, Callback<bool()> mayGoOn)
{
    return StartAny(std::move(task), host, std::move(mayGoOn), nullptr);
}

TaskHandle TaskRunner::StartAny(detail::TaskBase function, const void* host, Callback<bool()> mayGoOn, std::shared_ptr<void> result)
{
    const auto running = queues;
    const auto task = std::make_shared<detail::RunningTask>(std::move(function), queues, host, std::move(mayGoOn), std::move(result));
    running->Add(task);
    running->Run(task);
    return TaskHandle(task);
}

void TaskRunner::StopAll()
{
    for (const auto& task : queues->GetTasks())
        task->Stop();
}

void TaskRunner::StopAll(const void* host)
{
    for (const auto& task : queues->GetTasks(host))
        task->Stop();
}

void TaskRunner::Update()
{
    const auto running = queues;
    running->Update(detail::TaskWait::Frame);
}

void TaskRunner::EndFrame()
{
    const auto running = queues;
    running->Update(detail::TaskWait::EndOfFrame);
}

void TaskRunner::StepPhysics()
{
    const auto running = queues;
    running->Update(detail::TaskWait::PhysicsStep);
}
