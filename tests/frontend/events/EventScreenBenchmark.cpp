// A frame of an event's open screen in which nothing changes takes at most as long as one of 200 idle components, and no memory.
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/frontend/events/EventVisit.h"

/// Does nothing in each frame.
class EventScreenIdler final : public Component
{
    REFLECTED_OBJECT(EventScreenIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(EventScreenIdler, Component){};

namespace
{

class EventVisitor final : public EventVisitTest
{
public:
    bool Enter()
    {
        Start();
        if (!AwaitMenu() || !GoThere(LeaderboardEventType::KillCount))
            return false;
        // The star bar has its turn first.
        const bool hasTurned = AwaitThat([] { return Elements().overkillBarOverview->IsShowing(); });
        Run(3);
        return hasTurned;
    }
    static std::vector<Component*> GetParts()
    {
        std::vector<Component*> parts{MenuController::Instance()};
        for (Widget* widget : MenuController::ModeUIRoot(MenuModes::eventMission)->GetSceneObject().GetComponentsInChildren<Widget>(false))
            parts.push_back(widget);
        return parts;
    }

private:
    void TestBody() override {}
};

void EventScreenFrame(benchmark::State& state)
{
    EventVisitor visitor;
    if (!visitor.Enter())
        return state.SkipWithError("The screen can't be entered.");
    std::vector<Component*> components = EventVisitor::GetParts();
    if (state.range(0)) {
        components.clear();
        for (int i = 0; i < 200; ++i)
            components.push_back(&SceneObject::Create("Idle").AddComponent<EventScreenIdler>());
    }
    MeasureWithoutAllocating(state, [&] {
        for (Component* each : components)
            each->EachFrame();
    });
}
BENCHMARK(EventScreenFrame)->ArgName("idle")->Arg(false)->Arg(true)->Unit(benchmark::kNanosecond);
const SpeedGoal quietEventScreen("A quiet frame of an event's screen", "EventScreenFrame/idle:0", "200 idle components",
                                 "EventScreenFrame/idle:1");

} // namespace
