// The usual frame of a match takes at most 1.2 times as long as one of a mission with as many figures, in microseconds of processor time.
// Both are played by turns, and each counts as it was at best, so that the rest of the machine hardly matters.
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

/// The usual frame of ten seconds, in microseconds. Nothing if it can't be played.
std::optional<double> MeasureFrame(int content)
{
    Duel duel;
    if (!duel.Begin(content))
        return std::nullopt;
    Duel::KeepFigures(1);
    for (int i = 0; i < 60; ++i)
        World::Frame(frameTime);
    std::vector<double> frames(600);
    for (double& frame : frames) {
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
    std::array<double, 2> least{1e9, 1e9};
    for (auto _ : state)
        for (const int content : {Mission, Match}) {
            const std::optional<double> frame = MeasureFrame(content);
            if (!frame)
                return state.SkipWithError("It didn't begin, or was over too soon.");
            least[content] = std::min(least[content], *frame);
        }
    const double ratio = least[Match] / least[Mission];
    state.counters["mission"] = least[Mission];
    state.counters["match"] = least[Match];
    state.counters["ratio"] = ratio;
    if (ratio > 1.2)
        state.SkipWithError(fmt::format("{:.2f} times a mission's", ratio).c_str());
}
BENCHMARK(FrameWithOneOpponent)->Iterations(5)->Unit(benchmark::kSecond);

} // namespace
