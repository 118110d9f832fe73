/*
 * Measures a frame of the challenge season's screen in a fully started program. A long season, at
 * rest or while its road fills, is compared with a minimal season that has 200 idle components
 * beside it. Those components serve as the yardstick, so the goals are ratios and not absolute
 * times.
 */
#include <benchmark/benchmark.h>

#include "engine/Files.h"
#include "flow/menus/MenuController.h"
#include "frontend/challenges/MenuMode_Challenge.h"
#include "frontend/challenges/XUIChallengeRewardsPanel.h"
#include "tests/SpeedGoals.h"
#include "tests/support/ProgramTest.h"

/// Does nothing in each frame.
class ChallengeIdler final : public Component
{
    REFLECTED_OBJECT(ChallengeIdler)

public:
    // Overridden although empty, so that the idle component has a frame method of its own to be
    // called.
    void EachFrame() override {}
};

DESCRIBE(ChallengeIdler, Component){};

namespace
{

// ---- 60 challenges and 50 rewards, at rest, take at most as long in a frame as 200 idle components do beside an empty season. While the
// road fills, they take at most three times that.

enum Content { Components, AtRest, Driving };

// Borrows the test fixture to start the program with made-up server files and bring it to the
// challenge screen. The files must be written before Start, which is why all of this happens in
// the constructor.
class LongSeason final : public ProgramTest
{
public:
    explicit LongSeason(bool isLong)
    {
        std::string challenges, points, rewards;
        for (int i = 0; i < (isLong ? 60 : 1); ++i)
            challenges += fmt::format(R"({}"wins:{}")", i ? "," : "", "EMH"[i % 3]);
        // The thresholds run from 10 to 250. The list serves both the normal and the VIP rewards,
        // which makes 50, and the player's 250 points below reach the last threshold.
        for (int i = 1; i <= (isLong ? 25 : 1); ++i) {
            points += fmt::format("{}{}", i > 1 ? "," : "", 10 * i);
            rewards += fmt::format(R"({}"commodityCash:{}")", i > 1 ? "," : "", i);
        }
        WriteDataFile("Challenges.JSON",
                      fmt::format(R"([{{"ID": "none", "Challenges": []}}, {{"ID": "all", "Challenges": [{}]}}])", challenges));
        WriteDataFile("ChallengeSeason.JSON", R"([{"Date": "<date-1d>", "Name": "long", "Days": 9, "Daily": ["none"],
                                                   "Season": ["all"], "SeasonOffset": [0], "Rewards": "long"}])");
        WriteDataFile("ChallengeRewards.JSON",
                      fmt::format(R"([{{"ID": "long", "Points": [{0}], "Rewards": [{1}], "VIPPoints": [{0}], "VIPRewards": [{1}]}}])",
                                  points, rewards));
        Files::ReplaceInCache(serverFolder.path / "content/server/NewPlayer.json",
                              R"({"profile": {"Name": "Mila"}, "cards": [{"fID": "weaponRifle"}, {"fID": "heroHero_1_1"},
                                  {"fID": "commodityChallenge", "value": 250},
                                  {"fID": "miscChallengeData", "genericStringA": ["{\"season\": \"long\"}"]}]})");
        Start();
        AwaitMode(MenuModes::map);
        MenuController::TransitionToMode(MenuModes::challenge_B);
        AwaitMode(MenuModes::challenge_B);
    }
    // The base class demands a body; the benchmark drives the object itself and never runs it as a
    // test.
    void TestBody() override {}
};

void FrameOfSeason(benchmark::State& state)
{
    const LongSeason player(state.range(0) != Components);
    if (state.range(0) == Components)
        for (int i = 0; i < 200; ++i)
            SceneObject::Create("Idle").AddComponent<ChallengeIdler>();
    auto* screen = MenuController::RawLogicMode<MenuMode_Challenge_B>();
    // Without this check a failed start would be measured as a very fast frame.
    if (!screen || MenuController::GetMode() != MenuModes::challenge_B) {
        state.SkipWithError("The screen isn't there.");
        return;
    }
    // 2000 frames of 0.02 seconds, 40 seconds of program time, let the screen settle. Driving
    // skips them, so its road is still filling when the measurement begins.
    if (state.range(0) != Driving) {
        screen->ShowTab(MenuMode_Challenge::challenges, true);
        for (int i = 0; i < 2000; ++i)
            World::Frame(0.02f);
    }
    for (auto _ : state)
        World::Frame(0.001f);
}
// The fixed count keeps the measured stretch at 2000 frames of a millisecond, two seconds of
// program time, however fast the machine is.
BENCHMARK(FrameOfSeason)->ArgName("content")->Arg(Components)->Arg(AtRest)->Arg(Driving)->Iterations(2000)->Unit(benchmark::kMicrosecond);
const SpeedGoal quietSeason("A quiet frame of the season's screen", "FrameOfSeason/content:1", "an empty one and 200 idle components",
                            "FrameOfSeason/content:0");
const SpeedGoal drivingSeason("A frame in which its road fills", "FrameOfSeason/content:2", "an empty one and 200 idle components",
                              "FrameOfSeason/content:0", 3);

} // namespace
