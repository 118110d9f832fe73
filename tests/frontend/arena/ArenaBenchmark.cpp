#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/frontend/arena/ArenaVisit.h"

/// Does nothing in each frame.
class ArenaIdler final : public Component
{
    REFLECTED_OBJECT(ArenaIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(ArenaIdler, Component){};

namespace
{

/// Somebody who looks at the screen.
class ArenaVisitor final : public ArenaVisitTest
{
public:
    bool Enter()
    {
        Start();
        if (!GoThere())
            return false;
        Run(3);
        return true;
    }
    static std::vector<Component*> GetWidgets()
    {
        std::vector<Component*> widgets;
        for (Widget* widget : World::FindSceneObject("UIRoot:Arena Mission")->GetComponentsInChildren<Widget>(false))
            widgets.push_back(widget);
        return widgets;
    }

private:
    void TestBody() override {}
};

// ---- A frame of the open screen in which nothing changes takes at most as long as one of 200 idle components, and no memory.

void ArenaFrame(benchmark::State& state)
{
    ArenaVisitor visitor;
    if (!visitor.Enter())
        return state.SkipWithError("The arena can't be entered.");
    std::vector<Component*> components = ArenaVisitor::GetWidgets();
    if (state.range(0)) {
        components.clear();
        for (int i = 0; i < 200; ++i)
            components.push_back(&SceneObject::Create("Idle").AddComponent<ArenaIdler>());
    }
    MeasureWithoutAllocating(state, [&] {
        for (Component* each : components)
            each->EachFrame();
    });
}
BENCHMARK(ArenaFrame)->ArgName("idle")->Arg(false)->Arg(true)->Unit(benchmark::kNanosecond);
const SpeedGoal quietArena("A quiet frame of the arena's screen", "ArenaFrame/idle:0", "200 idle components", "ArenaFrame/idle:1");

} // namespace
