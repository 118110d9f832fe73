/*
 * Checks the life of coroutine tasks: waits, results, exceptions, stopping and the memory they
 * hold. TaskRunner::Start runs a task at once up to its first wait; from then on the fixture's
 * Frame moves the clocks and drives the runner through StepPhysics, Update and EndFrame. Tasks
 * write into a log in which Frame sets a bar after Update, so comparing the text proves both the
 * order of events and their frame. Guest counts its living objects, which shows whether a stopped
 * task destroyed all it held.
 */
#include "engine/Task.h"

#include "engine/Log.h"
#include "engine/ObjectTable.h"
#include "engine/Time.h"

namespace
{

/// A runner with frames of half a second.
class TaskTest : public testing::Test
{
protected:
    ~TaskTest() override { Time::scale = 1; }

    // Text from EndFrame lands behind the bar of its own frame. At scale 0.5 a frame adds 0.25 s
    // to the time but still 0.5 s to the unscaled time.
    void Frame()
    {
        ++Time::frameCount;
        Time::time += 0.5 * Time::scale;
        Time::unscaledTime += 0.5;
        runner->StepPhysics();
        runner->Update();
        log += '|';
        runner->EndFrame();
    }

    // Declared before runner and so destroyed after it: guests may still write here while the
    // runner destroys its tasks.
    std::string log;
    std::unique_ptr<TaskRunner> runner = std::make_unique<TaskRunner>();
};

class Door : public WaitHandle
{
public:
    bool KeepWaiting() const override { return open ? false : throwing ? throw std::runtime_error("stuck") : true; }
    bool open = false;
    bool throwing = false;
};

/// Notes down its end and counts all that live.
struct Guest {
    explicit Guest(std::string* log = nullptr, std::string name = {}) : log(log), name(std::move(name)) { ++living; }
    // The copy does not report its end, so the log shows a named guest once. There is no move
    // constructor beside this one, so a moved guest counts as another life too.
    Guest(const Guest& other) : name(other.name) { ++living; }
    Guest& operator=(const Guest&) = default;
    ~Guest()
    {
        --living;
        if (log)
            *log += "~" + name;
    }

    std::string* log = nullptr; ///< not copied
    std::string name;
    static inline int living = 0;
};

Task<int> Sum(int a, int b)
{
    co_await NextFrame{};
    co_return a + b;
}

Task<> Fail(std::string message)
{
    co_await NextFrame{};
    throw std::runtime_error(message);
}

/// Counts its steps until it is told to stop.
class Walker : public Object
{
public:
    Walker() { ++living; }
    ~Walker() override { --living; }

    Task<int> Walk(std::string greeting)
    {
        greeted = std::move(greeting);
        for (; !stopped; ++steps)
            co_await NextFrame{};
        co_return friendly->steps; // Once destroyed, it finds no friend.
    }

    std::string greeted;
    int steps = 0;
    bool stopped = false;
    // Refers to the walker itself, so it goes dead as soon as ObjectTable::End is called, even
    // while a task still keeps the memory.
    Ref<Walker> friendly = this;
    static inline int living = 0;
};

struct PlainWalker : std::enable_shared_from_this<PlainWalker> {
    Task<int> Walk() const
    {
        co_await NextFrame{};
        co_return steps;
    }
    int steps = 3;
};

// What a task may take.
static_assert(detail::outlivesCall<std::string> && detail::outlivesCall<Ref<Walker>> && detail::outlivesCall<std::vector<int>> &&
              detail::outlivesCall<void (*)(int&)>);
// These only refer to something that may end with the call, and the coroutine would copy just the
// reference, view or pointer. A pointer to a function is accepted above because functions do not
// end.
static_assert(!detail::outlivesCall<const std::string&> && !detail::outlivesCall<std::string&&> &&
              !detail::outlivesCall<std::string_view> && !detail::outlivesCall<std::span<int>> && !detail::outlivesCall<Walker*> &&
              !detail::outlivesCall<const char*>);

/// Calls itself until depth is 0, then waits for a frame.
Task<int> Recurse(int depth)
{
    // Each level adds 1 and only the innermost waits: Recurse(2) gives 1 + (1 + 0) = 2 after one
    // frame.
    if (depth > 0)
        co_return 1 + co_await Recurse(depth - 1);
    co_await NextFrame{};
    co_return 0;
}

} // namespace

TEST_F(TaskTest, GoesOnWhenItsWaitIsOver)
{
    const auto door = std::make_shared<Door>();
    // The log and the door are parameters because those live in the coroutine's frame. Captures
    // would stay in the lambda, a temporary that ends with this statement.
    const TaskHandle task = runner->Start([](std::string& log, std::shared_ptr<Door> door) -> Task<> {
        log += "start";
        co_await NextFrame{};
        log += "frame";
        co_await EndOfFrame{};
        log += "end";
        co_await PhysicsStep{};
        log += "physics";
        co_await Seconds{1};
        log += "second";
        co_await RealSeconds{1};
        log += "real";
        co_await door;
        log += "door";
        co_await door;
        log += "idle";
    }(log, door));
    log += ",";
    runner->Update();
    Time::scale = 0.5f;
    for (int i = 0; i < 9; ++i)
        Frame();
    // Seconds{1} takes 1 / 0.25 = 4 frames at half speed, from the second to the sixth;
    // RealSeconds{1} takes 1 / 0.5 = 2, up to the eighth. In the ninth the door is still shut.
    EXPECT_EQ(log, "start,frame|end"
                   "physics||||second||real||");
    door->open = true;
    Frame();
    Frame();
    EXPECT_EQ(log.substr(log.find("real")), "real||door|idle|");
    EXPECT_FALSE(task.IsRunning());
}

TEST_F(TaskTest, ALoopOfWaitsKeepsItsPace)
{
    int rounds = 0, realRounds = 0;
    runner->Start([](int& rounds) -> Task<> {
        for (;; ++rounds)
            co_await Seconds{0.2};
    }(rounds));
    runner->Start([](int& rounds) -> Task<> {
        for (;; ++rounds)
            co_await RealSeconds{0.2};
    }(realRounds));
    for (int i = 0; i < 20; ++i)
        Frame();
    // 20 frames of 0.5 s make 10 s, and 10 / 0.2 gives 50 rounds: a wait counts from when the last
    // one was due, so one frame may hold several rounds. RealSeconds counts from the present and
    // gets one round a frame.
    EXPECT_NEAR(rounds, 50, 1);
    EXPECT_EQ(realRounds, 20) << "A device that slept for an hour must not make up for it.";
}

TEST_F(TaskTest, GivesResultsToThoseWhoAwaitIt)
{
    const auto started = runner->Start(Sum(1, 2));
    EXPECT_EQ(started.GetResult(), nullptr);
    const auto total = runner->Start([](ResultHandle<int> three) -> Task<int> { co_return co_await Sum(3, 4) + co_await three; }(started));
    Frame();
    ASSERT_TRUE(total.GetResult());
    EXPECT_EQ(*total.GetResult(), 10);
    EXPECT_EQ(*started.GetResult(), 3);

    const LogCapture capture;
    const auto stopped = runner->Start(Sum(1, 2));
    stopped.Stop();
    // Neither handle will ever have a result, so awaiting it throws into the new task at once,
    // without a frame. These are the two errors counted below; the second Start of the same task
    // throws to its caller instead.
    for (const auto& without : {stopped, ResultHandle<int>()})
        runner->Start([](ResultHandle<int> handle) -> Task<> { co_await handle; }(without));
    Task<int> task = Sum(1, 2);
    runner->Start(std::move(task));
    EXPECT_THROW(runner->Start(std::move(task)), std::logic_error); // NOLINT(bugprone-use-after-move)
    EXPECT_EQ(capture.Count(LogLevel::Error), 2u);
}

TEST_F(TaskTest, AnExceptionGoesToWhomeverAwaitsOrIntoTheLog)
{
    const LogCapture capture;
    const TaskHandle unheard = runner->Start(Fail("unheard"));
    const TaskHandle gone = runner->Start([](TaskHandle other) -> Task<> { co_await other; }(unheard));
    // Nobody is left to await the failing task when its exception comes, so that goes into the
    // log.
    gone.Stop();
    const TaskHandle heard = runner->Start(Fail("heard"));
    runner->Start([](std::string& log, TaskHandle other) -> Task<> {
        try {
            co_await [](TaskHandle other) -> Task<> { co_await other; }(other);
        } catch (const std::runtime_error& error) {
            log += error.what();
        }
        try {
            co_await Fail("direct");
        } catch (const std::runtime_error& error) {
            log += error.what();
        }
    }(log, heard));
    const TaskHandle bystander = runner->Start(Recurse(1));
    Frame();
    EXPECT_FALSE(bystander.IsRunning());
    Frame();
    // The first handler runs in the first frame and only then starts Fail("direct"), which needs a
    // frame of its own.
    EXPECT_EQ(log, "heard|direct|");
    EXPECT_THROW(std::rethrow_exception(unheard.GetError()), std::runtime_error);
    EXPECT_EQ(capture.Count(LogLevel::Error), 1u);
    EXPECT_TRUE(capture.Has("Fail(std::string): unheard"));

    const auto door = std::make_shared<Door>();
    door->throwing = true;
    runner->Start([](std::shared_ptr<Door> door) -> Task<> { co_await door; }(door));
    Frame();
    EXPECT_TRUE(capture.Has("stuck"));
}

TEST_F(TaskTest, KeepsTheMemoryOfItsObject)
{
    auto* walker = new Walker;
    const auto walk = runner->Start(walker->Walk(std::string(50, 'x')));
    const auto outer = runner->Start([](Task<int> inner) -> Task<int> { co_return co_await std::move(inner); }(walker->Walk("y")));
    ObjectTable::End(*walker);
    ObjectTable::FreeDestroyed();
    Frame();
    ASSERT_EQ(Walker::living, 1);
    EXPECT_EQ(walker->steps, 2);
    outer.Stop();
    walker->stopped = true;
    const LogCapture capture;
    // The remaining walk leaves its loop and reads friendly, which is dead, so it ends with the
    // logged error. With it goes the last hold on the memory.
    Frame();
    EXPECT_TRUE(capture.Has("Walker was used that is missing or was destroyed.", LogLevel::Error));
    EXPECT_FALSE(walk.IsRunning());
    ObjectTable::FreeDestroyed();
    EXPECT_EQ(Walker::living, 0);

    auto plain = std::make_shared<PlainWalker>();
    const std::weak_ptr<PlainWalker> memory = plain;
    // From here on the task alone holds the object. The memory expires when the task ends,
    // although plainWalk still exists.
    const auto plainWalk = runner->Start(std::exchange(plain, nullptr)->Walk());
    Frame();
    ASSERT_TRUE(plainWalk.GetResult());
    EXPECT_EQ(*plainWalk.GetResult(), 3);
    EXPECT_TRUE(memory.expired());
    // No std::shared_ptr owns this temporary, so a task could not keep it alive.
    EXPECT_THROW(runner->Start(PlainWalker().Walk()), std::logic_error);
}

TEST_F(TaskTest, DeepCallsUseNoStack)
{
    // Three long chains come apart here: nested returns, the destruction of nested calls, and
    // tasks that wake one another. With a stack frame for each link, 100,000 links would risk an
    // overflow.
    constexpr int depth = 100'000;
    const auto all = runner->Start(Recurse(depth));
    const TaskHandle stopped = runner->Start(Recurse(depth));
    TaskHandle last = runner->Start(Recurse(0));
    for (int i = 0; i < depth; ++i)
        last = runner->Start([](TaskHandle before) -> Task<> { co_await before; }(last));
    stopped.Stop();
    Frame();
    ASSERT_TRUE(all.GetResult());
    EXPECT_EQ(*all.GetResult(), depth);
    EXPECT_FALSE(last.IsRunning());
}

// Each function leaves objects of every lifetime in the way of a wait; the test stops it at each of its waits.
TEST_F(TaskTest, StoppingDestroysWhatTheTaskHolds)
{
    struct Order {
        Guest guest;
        std::string text;
    };
    const auto pass = [](Guest guest, int waits) -> Task<Guest> {
        const Guest local;
        while (waits-- > 0)
            co_await NextFrame{};
        co_return guest;
    };
    const auto ask = [](std::function<std::string()> question, Order order) -> Task<bool> {
        co_await NextFrame{};
        co_return question() == order.text;
    };
    using Function = Task<> (*)(decltype(pass), decltype(ask));
    const std::vector<Function> functions = {
        [](auto pass, auto) -> Task<> {
            const Guest outer;
            for (int i = 0; i < 2; ++i) {
                const Guest inner = co_await pass(Guest(), i);
                co_await EndOfFrame{};
            }
        },
        [](auto, auto ask) -> Task<> {
            const Guest named;
            if (co_await ask([named] { return std::string("a"); }, {.guest = Guest(), .text = "a"}))
                co_await Seconds{1};
        },
        [](auto pass, auto) -> Task<> {
            // A stop during the last wait must destroy the two guests already made, although the
            // vector does not exist yet.
            const std::vector<Guest> guests{co_await pass(Guest(), 1), Guest(), co_await pass(Guest(), 2)};
            const Order order{co_await pass(guests[0], 1), std::string(50, 'x')};
            co_await PhysicsStep{};
        },
        [](auto pass, auto) -> Task<> {
            // C++ allows no co_await inside a handler, so the guest is carried out in caught and
            // awaited with afterwards.
            std::optional<Guest> caught;
            try {
                const Guest guest = co_await pass(Guest(), 1);
                throw guest;
            } catch (const Guest& guest) {
                caught = guest;
            }
            co_await (caught ? pass(*std::exchange(caught, {}), 1) : pass(Guest(), 2));
        },
    };
    for (const Function& function : functions) {
        // Each run allows one more frame before it stops the task, until a task ends by itself.
        // The first function is caught after 0 and 1 frames and has ended after 2.
        for (int frames = 0;; ++frames) {
            const TaskHandle task = runner->Start(function(pass, ask));
            for (int i = 0; i < frames; ++i)
                Frame();
            const bool ended = !task.IsRunning();
            EXPECT_EQ(Guest::living > 0, !ended);
            task.Stop();
            EXPECT_EQ(Guest::living, 0) << "function " << &function - functions.data() << ", frame " << frames;
            EXPECT_FALSE(task.IsRunning());
            if (ended)
                break;
        }
    }
}

TEST_F(TaskTest, MayStopItselfAndDestroyItsRunner)
{
    TaskHandle self;
    // The handle is taken by reference because it is assigned only when Start returns, and by then
    // the task stands at its first wait.
    const auto stopSelf = [](std::string& log, TaskHandle& self) -> Task<> {
        const Guest outer(&log, "outer");
        co_await [](std::string& log, TaskHandle& self) -> Task<> {
            const Guest inner(&log, "inner");
            co_await NextFrame{};
            // Stopping the running task takes effect at its next wait: "on" is still written, then
            // the inner guest goes before the outer one.
            self.Stop();
            log += "on";
            co_await NextFrame{};
            log += "never";
        }(log, self);
    };
    self = runner->Start(stopSelf(log, self));
    const TaskHandle waiter = runner->Start([](TaskHandle other) -> Task<> { co_await other; }(self));
    Frame();
    EXPECT_EQ(log, "on~inner~outer|");
    EXPECT_FALSE(waiter.IsRunning());

    log.clear();
    const auto destroyRunner = [](std::string& log, std::unique_ptr<TaskRunner>& runner) -> Task<> {
        const Guest guest(&log, "first");
        co_await NextFrame{};
        // The waiting task ends at once with the runner, this running one only at its next wait,
        // so "~second" comes before "~first".
        runner = nullptr;
        co_await NextFrame{};
        log += "never";
    };
    const auto wait = [](std::string& log) -> Task<> {
        const Guest guest(&log, "second");
        co_await NextFrame{};
        log += "never";
    };
    runner->Start(destroyRunner(log, runner));
    runner->Start(wait(log));
    // Frame cannot be used here: it would call EndFrame on runner, which is null after this
    // Update.
    ++Time::frameCount;
    runner->Update();
    EXPECT_EQ(log, "~second~first");
}

TEST_F(TaskTest, EndsWithItsHostOrWhenItMayNotGoOn)
{
    const auto count = [](int& steps) -> Task<> {
        for (;; ++steps)
            co_await Sum(1, 1);
    };
    int hosted = 0;
    int free = 0;
    int asked = 0;
    const int host = 0;
    runner->Start(count(hosted), &host);
    runner->Start(count(free));
    // The condition is asked before each step: after two frames asked is 2, and the task ends
    // instead of taking a third.
    const TaskHandle limited = runner->Start(count(asked), &host, Bind([&] { return asked < 2; }));
    const TaskHandle refused = runner->Start(
        [](std::string& log) -> Task<> {
            log += "never";
            co_return;
        }(log),
        nullptr, Bind([] { return false; }));
    EXPECT_FALSE(refused.IsRunning());
    for (int i = 0; i < 3; ++i)
        Frame();
    EXPECT_FALSE(limited.IsRunning());
    runner->StopAll(&host);
    Frame();
    EXPECT_EQ(hosted, 3);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(free, 4);
    EXPECT_EQ(log, "||||");
}

TEST_F(TaskTest, ASourceWakesAllThatAwaitIt)
{
    const auto print = [](std::string& log, TaskSource<std::string> source, std::string name) -> Task<> {
        try {
            log += name + co_await source;
        } catch (const std::runtime_error& error) {
            log += name + error.what();
        }
    };
    TaskSource<std::string> source;
    runner->Start(print(log, source, "a"));
    const TaskHandle stopped = runner->Start(print(log, source, "b"));
    runner->Start(print(log, source, "c"));
    stopped.Stop();
    // Set wakes the waiting tasks at once, without a frame. The first outcome stays: the later Set
    // and Fail change nothing, and "d", which only now begins to wait, still gets "1".
    source.Set("1");
    source.Set("2");
    source.Fail(std::make_exception_ptr(std::runtime_error("3")));
    runner->Start(print(log, source, "d"));
    EXPECT_EQ(log, "a1c1d1");

    TaskSource<std::string> failing;
    runner->Start(print(log, failing, "e"));
    failing.Fail(std::make_exception_ptr(std::runtime_error("!")));
    EXPECT_EQ(log, "a1c1d1e!");
}

// Whom the runner asks whether a task may go on can end that task, as game code does by destroying its host.
TEST_F(TaskTest, MayBeStoppedWhileItIsAskedAbout)
{
    class Trap : public WaitHandle
    {
    public:
        Trap(TaskHandle& task, bool wait) : task(task), wait(wait) {}
        bool KeepWaiting() const override
        {
            const Guest guest;
            const bool answer = wait;
            task.Stop();
            // Reads a member after Stop, so the trap must stay alive until this call returns,
            // though the stopped task held the only pointer to it.
            return answer && wait;
        }
        TaskHandle& task;
        bool wait;
    };
    const auto pass = [](std::string& log, std::shared_ptr<Trap> trap) -> Task<> {
        co_await std::move(trap);
        log += "never";
    };
    for (const bool wait : {true, false}) {
        TaskHandle task;
        task = runner->Start(pass(log, std::make_shared<Trap>(task, wait)));
        Frame();
        EXPECT_FALSE(task.IsRunning());
        Frame();
    }

    TaskHandle task;
    const auto count = [](std::string& log) -> Task<> {
        for (;; log += "step")
            co_await NextFrame{};
    };
    // Start asks first, while the handle is still empty. The question in the next frame stops the
    // task, so the answer true must not resume it and no "step" is written.
    task = runner->Start(count(log), nullptr, Bind([&] { return task.Stop(), true; }));
    Frame();
    EXPECT_EQ(log, "|||||");
}
