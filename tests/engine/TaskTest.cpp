#include "engine/Task.h"

#include "engine/Log.h"
#include "engine/Time.h"

namespace
{

/// A runner with frames of half a second.
class TaskTest : public testing::Test
{
protected:
    void Frame()
    {
        ++Time::frameCount;
        Time::time += 0.5 * Time::scale;
        Time::unscaledTime += 0.5;
        runner.Update();
        runner.EndFrame();
    }

    ~TaskTest() override { Time::scale = 1; }

    std::string log;
    TaskRunner runner;
};

class Door : public WaitHandle
{
public:
    bool KeepWaiting() const override { return !open; }
    bool open = false;
};

Task<int> Add(int a, int b)
{
    co_await NextFrame{};
    co_return a + b;
}

Task<int> Fail(std::string message)
{
    co_await NextFrame{};
    throw std::runtime_error(message);
}

} // namespace

TEST_F(TaskTest, FirstStepRunsWithinStart)
{
    const TaskHandle task = runner.Start([](std::string& log) -> Task<> {
        log += "a";
        co_await NextFrame{};
        log += "b";
    }(log));
    EXPECT_EQ(log, "a");
    runner.Update();
    EXPECT_EQ(log, "a") << "The same frame.";
    Frame();
    EXPECT_EQ(log, "ab");
    EXPECT_FALSE(task.IsRunning());
}

TEST_F(TaskTest, GivesResultsAndErrors)
{
    const auto sum = runner.Start(Add(1, 2));
    EXPECT_EQ(sum.GetResult(), nullptr);
    runner.Start([](std::string& log, ResultHandle<int> sum) -> Task<> {
        log += std::to_string(co_await Add(3, 4) + co_await sum);
        try {
            co_await Fail("broken");
        } catch (const std::runtime_error& error) {
            log += error.what();
        }
    }(log, sum));
    Frame();
    EXPECT_EQ(*sum.GetResult(), 3);
    Frame();
    EXPECT_EQ(log, "10broken");
}
