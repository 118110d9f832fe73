// A frame of a match in which the server tells nothing new takes at most as long as one of 100 idle components, and no memory.
#include <benchmark/benchmark.h>

#include "engine/World.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "pvp/match/PVPMatch.h"
#include "server/ServerClock.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tuning/MetaConsts.h"

/// Does nothing in each frame.
class MatchIdler final : public Component
{
    REFLECTED_OBJECT(MatchIdler)

public:
    void EachFrame() override {}
};
DESCRIBE(MatchIdler, Component){};

namespace
{

void MatchFrame(benchmark::State& state)
{
    // The values match the benchmark's argument: false arrives as 0 and measures the match, true
    // arrives as 1 and measures the components.
    enum Content { Match, Components };
    World::Reset();
    ProfileManager::Instance()->SetSession(MetaID("session"), MetaID("the player's own id is a long one"));
    // An interval this long keeps the match from asking the server again while it is measured. A
    // request would allocate memory and spoil the result.
    MetaConstsManager::metaConsts->pvpMatchUpdateFrequency = 1'000'000'000;
    const auto definition = std::make_shared<PVPMatchDefinition>();
    definition->autoTagTime = 60;
    definition->roundTime = 120;
    const ServerTime now(ServerClock::GetServerTime());
    auto lobby = std::make_shared<MetaPvPSearch>();
    lobby->state = MetaPvPState::Playing;
    lobby->startTime = now;
    lobby->profiles = {{.profileID = ProfileManager::Instance()->GetAnalID(), .updated = now},
                       {.profileID = MetaID("the opponent's id is another long one"), .updated = now}};
    lobby->OnAfterDeserialize();
    const auto match = PVPMatch::Make({.definition = definition, .lobby = lobby, .resumed = now.Time()});
    match->OnMissionStart();
    match->OnSessionStart();
    match->UpdateMatch();
    // In another mode UpdateMatch() does other work, so the measurement would say nothing about a
    // quiet frame of a round.
    if (!match->MatchPlayModeActive())
        return state.SkipWithError("The round hasn't begun.");
    // These objects are made before the measurement begins, as creating them allocates. Both cases
    // share the setup, so they run in the same world.
    std::vector<Component*> components(100);
    for (Component*& each : components)
        each = &SceneObject::Create("Idle").AddComponent<MatchIdler>();
    if (state.range(0) == Match)
        MeasureWithoutAllocating(state, [&] { match->UpdateMatch(); });
    else
        MeasureWithoutAllocating(state, [&] {
            for (Component* each : components)
                each->EachFrame();
        });
    World::Reset();
}
// The argument's name and value become part of the benchmark's name, as in
// "MatchFrame/components:0". The goal below finds its two results by these names, so both places
// have to change together.
BENCHMARK(MatchFrame)->ArgName("components")->Arg(false)->Arg(true);
const SpeedGoal quietMatch("A quiet frame of the match itself", "MatchFrame/components:0", "100 idle components",
                           "MatchFrame/components:1");

} // namespace
