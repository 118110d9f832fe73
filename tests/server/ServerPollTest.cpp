/*
 * Steps a ServerPoll through simulated seconds and compares the moments at which it asked. The
 * question callback writes the current second into `questions` before it answers, throws or waits,
 * so a failed or open question is counted too. Run() moves time, and Take() hands over what was
 * written since the last look.
 */
#include "server/ServerPoll.h"

#include "engine/Log.h"
#include "engine/World.h"

namespace
{

/// Asks from the first second on, and writes down when.
class ServerPollTest : public testing::Test
{
protected:
    ServerPollTest() { World::Reset(); }

    void Run(int seconds)
    {
        // `now` goes on across calls and grows after Update(), so the first question is written
        // down as 0.
        for (int i = 0; i < seconds; ++i, ++now) {
            World::Frame(1);
            poll->Update();
        }
    }
    std::string Take() { return std::exchange(questions, ""); }

    int now = 0;
    std::string questions;
    std::optional<TaskSource<bool>> answer; ///< at once without one
    bool hasNews = false;
    bool isBroken = false;
    ServerPoll::Pace pace{.min = 5, .max = 30, .delta = 10};
    // Stands last because its callbacks use the fields above: they are ready before it and outlive
    // it.
    std::optional<ServerPoll> poll{std::in_place, Bind([this]() -> Task<bool> {
                                       questions += fmt::format("{} ", now);
                                       if (isBroken)
                                           throw std::runtime_error("The line is dead.");
                                       co_return answer ? co_await *answer : hasNews;
                                   }),
                                   Bind([this] { return pace; })};
};

} // namespace

TEST_F(ServerPollTest, AsksMoreSeldomWhileNothingComes)
{
    // Without news the gap grows by delta up to max: 10, 20, 30, 30.
    Run(95);
    EXPECT_EQ(Take(), "0 10 30 60 90 ");
    hasNews = true;
    // News at 120 shortens the gap to min, hence 125.
    Run(32);
    EXPECT_EQ(Take(), "120 125 ");
    const LogCapture log;
    isBroken = true;
    Run(15);
    EXPECT_EQ(Take(), "130 ") << "A failure brings nothing new.";
    EXPECT_GT(log.Count(LogLevel::Error), 0);
    isBroken = hasNews = false;
    pace = {};
    Run(100);
    EXPECT_EQ(Take(), "") << "The server hasn't told a pace.";
}

TEST_F(ServerPollTest, ARefreshBringsWhatHappenedBeforeIt)
{
    int ended = 0;
    const auto ask = [&]() -> Task<> {
        co_await poll->Refresh();
        ++ended;
    };
    const auto refresh = [&] { World::StartTask(ask()); };
    answer.emplace();
    Run(3);
    refresh();
    refresh();
    EXPECT_EQ(Take(), "0 ") << "one question at a time";
    // The fresh source goes in before the old one is answered, so the follow-up question has
    // something open to wait for.
    const TaskSource<bool> first = std::exchange(answer, TaskSource<bool>()).value();
    first.Set(false);
    Run(1);
    EXPECT_EQ(Take(), "3 ") << "once for both";
    EXPECT_EQ(ended, 0);
    answer->Set(true);
    Run(1);
    EXPECT_EQ(ended, 2);

    answer.emplace();
    refresh();
    const TaskSource<bool> last = *answer;
    poll.reset();
    last.Set(true);
    World::Frame(1);
    EXPECT_EQ(ended, 3) << "Its owner is gone.";
}
