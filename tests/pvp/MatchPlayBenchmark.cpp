// The usual frame of a match, beside one of a mission with as many figures, in processor time.
#include <ctime>

#include <benchmark/benchmark.h>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "tests/SpeedGoals.h"
#include "tests/pvp/MatchVisit.h"

namespace
{

constexpr float frameTime = 1 / 60.f;

enum Content { Mission, Match };

/// Of this thread, in seconds.
double ReadProcessorTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

/// Whoever stands in a level. In a match these are the player and his opponent.
class Duel final : public MatchVisit
{
public:
    bool Begin(int content)
    {
        if (content == Mission)
            return Play();
        RestartServer(); // Which now has the sample's made-up players.
        Plan(R"({"players": ["madeupAda"], "killsAfter": [0]})");
        Start();
        return AwaitMenu() && AwaitMode(MenuModes::map) && OpenLobby() && EnterMatch();
    }
    /// Those who are too many leave.
    static void KeepFigures(std::size_t count)
    {
        std::vector<AIBrain*> men;
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
            if (brain->IsEnemy(true, false) && brain->GetSceneObject().IsActive())
                men.push_back(brain);
        for (std::size_t i = count; i < men.size(); ++i)
            World::Destroy(&men[i]->GetSceneObject());
    }
    static bool IsPlaying(int content) { return content == Mission || (GetMatch() && GetMatch()->MatchPlayModeActive()); }

private:
    void TestBody() override {}
};

/// The usual frame of ten seconds, in seconds. Nothing if it can't be played.
std::optional<double> MeasureFrame(int content)
{
    Duel duel;
    if (!duel.Begin(content))
        return std::nullopt;
    Duel::KeepFigures(1);
    // Matches ask the server twice in a second. Whoever sleeps until it answers finds the processor's caches empty, which would slow down
    // most of the frames in between.
    World::GetFrameLoop().Find("WaitForAnswers")->update = {};
    for (int i = 0; i < 60; ++i)
        World::Frame(frameTime);
    std::vector<double> frames(600);
    for (double& frame : frames) {
        while (WebRequest::IsAnyOpen() || IsWorkInBackground())
            World::Frame(0);
        const double start = ReadProcessorTime();
        World::Frame(frameTime);
        frame = ReadProcessorTime() - start;
    }
    if (!Duel::IsPlaying(content))
        return std::nullopt;
    const auto middle = frames.begin() + std::ssize(frames) / 2;
    std::ranges::nth_element(frames, middle);
    return *middle;
}

void FrameWithOneOpponent(benchmark::State& state)
{
    for (auto _ : state) {
        const std::optional<double> frame = MeasureFrame(int(state.range(0)));
        if (!frame)
            return state.SkipWithError("It didn't begin, or was over too soon.");
        state.SetIterationTime(*frame);
    }
}
BENCHMARK(FrameWithOneOpponent)
    ->ArgName("content")
    ->Arg(Mission)
    ->Arg(Match)
    ->Iterations(1)
    ->Repetitions(8) // Each measures for a moment only, and other programs may slow down all of it.
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);
const SpeedGoal frameOfMatch("A frame of a match", "FrameWithOneOpponent/content:1", "one of a mission with as many figures",
                             "FrameWithOneOpponent/content:0", 1.2);

} // namespace
