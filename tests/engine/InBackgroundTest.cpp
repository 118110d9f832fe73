/*
 * Checks work that runs on another thread while a task awaits it. The tests use atomic flags to
 * hold the work up, run frames meanwhile, and then let it go. Results and errors have to arrive in
 * the task, which goes on within a frame on the main thread. As the work refers to locals of the
 * test, it must have ended before the test does.
 */
#include "engine/InBackground.h"

#include <thread>

#include "engine/World.h"

namespace
{

/// Frames go on until the task has ended.
template<class T>
ResultHandle<T> Finish(Task<T> task)
{
    const ResultHandle<T> result = World::StartTask(std::move(task));
    while (result.IsRunning())
        World::Frame(0);
    return result;
}

} // namespace

TEST(InBackgroundTest, RunsBesideTheFramesAndReturnsToThem)
{
    World::Reset();
    std::atomic<int> step = 0;
    // The closure holds the references that the coroutine uses, so it is kept in a variable until
    // the task has ended.
    const auto work = [&]() -> Task<std::string> {
        const std::thread::id mainThread = std::this_thread::get_id();
        const bool isElsewhere = co_await InBackground([&, mainThread] {
            // Holds the work until the test sets step, so the ten frames below surely pass while
            // it is unfinished.
            while (step == 0)
                std::this_thread::yield();
            return std::this_thread::get_id() != mainThread;
        });
        EXPECT_TRUE(isElsewhere);
        EXPECT_EQ(std::this_thread::get_id(), mainThread);
        // A unique_ptr can't be copied, so the work has to be moved to the other thread. It adds 5
        // to the 1 from the test, which makes 6.
        co_await InBackground([&, text = std::make_unique<int>(5)] { step += *text; });
        co_return fmt::format("{}", step.load());
    };
    const auto result = World::StartTask(work());
    for (int i = 0; i < 10; ++i)
        World::Frame(0);
    EXPECT_TRUE(result.IsRunning()) << "Frames don't wait for the work.";
    step = 1;
    while (result.IsRunning())
        World::Frame(0);
    EXPECT_EQ(*result.GetResult(), "6");
}

TEST(InBackgroundTest, ShortWorkIsNotHeldUp)
{
    World::Reset();
    std::atomic<bool> go = false;
    const auto longWork = World::StartTask(InBackground([&] {
        while (!go)
            std::this_thread::yield();
    }));
    // The long work still waits for go, so this would never return if short work had to queue
    // behind it.
    EXPECT_EQ(*Finish(InBackgroundSoon([] { return 3; })).GetResult(), 3);
    EXPECT_TRUE(longWork.IsRunning());
    go = true;
    // Waits until the long work has let go of the local flag: this work comes after it in the same
    // order.
    Finish(InBackground([] { return 0; }));
}

TEST(InBackgroundTest, ErrorsReachTheTaskAndNotTheNextWork)
{
    World::Reset();
    const auto work = []() -> Task<std::string> {
        std::string text;
        try {
            // Thrown on the other thread and thrown again at the co_await, where the task can
            // catch it.
            co_await InBackground([] { throw std::runtime_error("damaged"); });
        } catch (const std::runtime_error& error) {
            text = error.what();
        }
        co_return text + co_await InBackground([] { return std::string(" data"); });
    };
    EXPECT_EQ(*Finish(work()).GetResult(), "damaged data");
}

TEST(InBackgroundTest, WorkOfAStoppedTaskIsStillDone)
{
    World::Reset();
    std::atomic<bool> go = false, done = false;
    const auto task = World::StartTask(InBackground([&] {
        while (!go)
            std::this_thread::yield();
        done = true;
    }));
    // Stopped before go is set, so the work can't have finished by then.
    task.Stop();
    go = true;
    // Work is done in order, so when this has ended, the work of the stopped task has too.
    Finish(InBackground([] { return 0; }));
    EXPECT_TRUE(done);
}
