/*
 * Runs functions on two threads, one for long work and one for short, each in the order of its
 * queue. QueueWork counts a Work, hands it to its thread and returns it as the handle. The thread
 * runs it, sets done, which ends the waiting, and then lowers the count.
 */
#include "engine/InBackground.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace
{

struct Work final : WaitHandle {
    explicit Work(std::function<void()> function) : function(std::move(function)) {}
    bool KeepWaiting() const override { return !done; }

    std::function<void()> function;
    std::atomic<bool> done = false;
};

std::atomic<int> unfinished = 0;

class Worker
{
public:
    ~Worker()
    {
        // The null goes behind all queued work, so join returns only when that has run.
        Add(nullptr);
        thread.join();
    }

    void Add(std::shared_ptr<Work> work)
    {
        {
            const std::lock_guard lock(mutex);
            queue.push_back(std::move(work));
        }
        added.notify_one();
    }

private:
    std::shared_ptr<Work> Take()
    {
        std::unique_lock lock(mutex);
        added.wait(lock, [this] { return !queue.empty(); });
        std::shared_ptr<Work> next = std::move(queue.front());
        queue.pop_front();
        return next;
    }

    void Run()
    {
        while (const std::shared_ptr<Work> work = Take()) {
            std::exchange(work->function, nullptr)(); // What it holds goes with it.
            // Set after the function and its captures are gone, so that whoever waited finds them
            // released.
            work->done = true;
            --unfinished;
        }
    }

    std::mutex mutex;
    std::condition_variable added;
    std::deque<std::shared_ptr<Work>> queue; ///< a null ends the thread
    std::thread thread{&Worker::Run, this};  ///< the last, since it uses the others
};

} // namespace

std::shared_ptr<const WaitHandle> detail::QueueWork(std::function<void()> work, bool isShort)
{
    static Worker workers[2];
    auto queued = std::make_shared<Work>(std::move(work));
    // Counted before the worker can see it, or IsWorkInBackground could say no while it is still
    // queued.
    ++unfinished;
    workers[isShort].Add(queued);
    return queued;
}

bool IsWorkInBackground()
{
    return unfinished > 0;
}
