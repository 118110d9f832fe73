// A frame of a match takes at most 1.2 times as long as one of a mission with as many figures: the quickest of ten seconds, in microseconds
// of processor time ("least"), so that the rest of the machine hardly matters.
#include <ctime>

#include <benchmark/benchmark.h>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "tests/pvp/MatchVisit.h"

namespace
{

constexpr float frameTime = 1 / 60.f;

enum Content { Mission, Match };

/// Of this thread, in microseconds.
double ReadProcessorTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e6 + double(time.tv_nsec) / 1e3;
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
        Plan(R"({"player": "madeupAda", "killsAfter": [0]})");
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

void FrameWithOneOpponent(benchmark::State& state)
{
    const auto content = static_cast<int>(state.range(0));
    Duel duel;
    if (!duel.Begin(content))
        return state.SkipWithError("It didn't begin.");
    Duel::KeepFigures(1);
    for (int i = 0; i < 60; ++i)
        World::Frame(frameTime);
    double least = std::numeric_limits<double>::max();
    for (auto _ : state) {
        const double start = ReadProcessorTime();
        World::Frame(frameTime);
        least = std::min(least, ReadProcessorTime() - start);
    }
    state.counters["least"] = least;
    if (!Duel::IsPlaying(content))
        state.SkipWithError("The round was over too soon.");
}
BENCHMARK(FrameWithOneOpponent)->ArgName("content")->Arg(Mission)->Arg(Match)->Iterations(600)->Unit(benchmark::kMicrosecond);

} // namespace
