// A frame of the map, with all its panels, tabs and badges, in which nothing changes takes at most as long as one of 200 idle components.
// That it takes no memory is held by MemoryTest.
#include <benchmark/benchmark.h>

#include "engine/ComponentCalls.h"
#include "flow/menus/MenuController.h"
#include "tests/SpeedGoals.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/Widget.h"

/// Does nothing in each frame.
class MapIdler final : public Component
{
    REFLECTED_OBJECT(MapIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(MapIdler, Component){};

namespace
{

class MapVisitor final : public ProgramTest
{
public:
    bool Enter()
    {
        Start();
        if (!AwaitMode(MenuModes::map))
            return false;
        Run(20);
        return true;
    }

private:
    void TestBody() override {}
};

/// The screen, and whatever on it is called in each frame.
std::vector<Component*> GetShownParts()
{
    std::vector<Component*> parts{MenuController::Instance()};
    for (Widget* widget : World::FindAllLoaded<Widget>())
        if (widget->IsActiveAndEnabled() && ComponentCalls::Overrides(*widget, ComponentCall::Frame))
            parts.push_back(widget);
    return parts;
}

void MapFrame(benchmark::State& state)
{
    MapVisitor visitor;
    if (!visitor.Enter())
        return state.SkipWithError("The map can't be entered.");
    std::vector<Component*> components = GetShownParts();
    if (state.range(0)) {
        components.clear();
        for (int i = 0; i < 200; ++i)
            components.push_back(&SceneObject::Create("Idle").AddComponent<MapIdler>());
    }
    for (auto _ : state)
        for (Component* each : components)
            each->EachFrame();
}
BENCHMARK(MapFrame)->ArgName("idle")->Arg(false)->Arg(true)->Unit(benchmark::kNanosecond);
const SpeedGoal quietMap("A quiet frame of the map", "MapFrame/idle:0", "200 idle components", "MapFrame/idle:1");

} // namespace
