/*
 * Measures how long a cartel's member list takes to show its first entries, for ten members and
 * for 50. The speed goal compares the two, so it holds whatever the machine's speed.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "frontend/cartels/view/XUICartelMembers.h"
#include "frontend/cartels/view/XUICartelView.h"
#include "tests/SpeedGoals.h"
#include "tests/ui/framework/Interface.h"

namespace
{

// 7 shares no factor with 10 or 50, so the names are distinct but out of order: with ten members
// they begin 0, 7, 4, 1.
CartelPtr MakeCartel(std::int64_t size)
{
    CartelData cartel{.cartel = {.internalID = MetaID("bakers")}};
    for (std::int64_t i = 0; i < size; ++i)
        cartel.members.push_back({.name = {fmt::format("Member {}", i * 7 % size)},
                                  .internalID = MetaID(fmt::format("member{}", i)),
                                  .profileID = MetaID(fmt::format("player{}", i))});
    return std::make_shared<const CartelData>(std::move(cartel));
}

// ---- The first members show at most 1.5 times as late in a cartel of 50 as in one of ten.

void FirstMembers(benchmark::State& state)
{
    const Interface ui;
    Files::packageFolder = "sample";
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    XUICartelMembers& list =
        *Widget::Make<XUICartelView>(*Assets::Load<SceneObject>("templates/cartels/View.json"), ui.root->GetTransform()).membersUI;
    const CartelPtr cartel = MakeCartel(state.range(0));
    for (auto _ : state) {
        // Filling the list and three frames of 10 ms are timed together.
        list.Populate(cartel, false);
        for (int i = 0; i < 3; ++i)
            World::Frame(0.01f);
        // Emptying the list, and the frame after it, stay out of the measurement; each round thus
        // starts from a cleared list.
        state.PauseTiming();
        list.Clear();
        World::Frame(0.01f);
        state.ResumeTiming();
    }
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(FirstMembers)->ArgName("members")->Arg(10)->Arg(50)->Unit(benchmark::kMicrosecond);
const SpeedGoal firstMembers("Showing the first members of a cartel of 50", "FirstMembers/members:50", "one of 10",
                             "FirstMembers/members:10", 1.5);

} // namespace
