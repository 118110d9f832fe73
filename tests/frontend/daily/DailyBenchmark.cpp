/*
 * Measures what a frame costs when nothing changes, for the open calendar and for a league's strip
 * on the map. A fixture without a test of its own brings the program to the map and opens the
 * content. The benchmark then collects the components that have work in a frame and calls them
 * directly, over and over. The speed goals compare the times with those of 100 components that do
 * nothing.
 */
#include "engine/Assets.h"
#include "engine/ComponentCalls.h"
#include "engine/Files.h"
#include "frontend/daily/DailyRewards.h"
#include "frontend/daily/ModalDialog_DailyRewards.h"
#include "frontend/leagues/XUIPanelPlayerLeague.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"

/// Does nothing in each frame.
class DailyIdler final : public Component
{
    REFLECTED_OBJECT(DailyIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(DailyIdler, Component){};

namespace
{

/// Somebody who is on the map.
class DailyVisitor final : public ProgramTest
{
public:
    bool Enter()
    {
        Start();
        return AwaitMode(MenuModes::map);
    }
    static bool OpenCalendar()
    {
        World::StartTask(ShowDailyRewards(GetDailyCalendars(false), false));
        const bool isOpen = AwaitThat([] { return World::FindObject<ModalDialog_DailyRewards>() && !UIHelper::IsWaitingForServer(); });
        // Lets the opening run out, since a quiet frame is to be measured and not one in which
        // things still move.
        Run(3);
        return isOpen;
    }
    static void ShowStrip()
    {
        const auto& prefab = *Assets::Load<SceneObject>("templates/leagues/Strip.json");
        Widget::Make<XUIPanelPlayerLeague>(prefab, World::FindSceneObject("UIRoot:Map")->GetTransform()).ShowTrophies(340);
        Run(1);
    }

private:
    // The base class leaves this abstract, so without it no visitor could be made outside of a
    // test.
    void TestBody() override {}
};

// ---- A frame of the open calendar, and one of a league's strip on the map, in which nothing changes take at most as long as one of 100
// idle components, and no memory.

enum Content { Idlers, Calendar, Strip };

void DailyFrame(benchmark::State& state)
{
    // Has to live until the end of the function, since the components measured belong to its
    // program.
    DailyVisitor visitor;
    if (!visitor.Enter())
        return state.SkipWithError("The map can't be entered.");
    std::vector<Component*> components;
    // Takes the widgets below the given one that override the frame's call. Counting the others
    // would add calls that don't happen in the game.
    const auto add = [&](const Component* widget) {
        for (Widget* each : widget->GetSceneObject().GetComponentsInChildren<Widget>(false))
            if (ComponentCalls::Overrides(*each, ComponentCall::Frame)) // The game calls no others.
                components.push_back(each);
    };
    if (state.range(0) == Idlers) {
        for (int i = 0; i < 100; ++i)
            components.push_back(&SceneObject::Create("Idle").AddComponent<DailyIdler>());
    } else if (state.range(0) == Calendar) {
        if (!DailyVisitor::OpenCalendar())
            return state.SkipWithError("There is no calendar.");
        add(World::FindObject<ModalDialog_DailyRewards>());
    } else {
        DailyVisitor::ShowStrip();
        add(World::FindObject<XUIPanelPlayerLeague>());
    }
    // Just the collected calls are timed. The world's own frame isn't run, so no time passes and
    // nothing has a reason to change.
    MeasureWithoutAllocating(state, [&] {
        for (Component* each : components)
            each->EachFrame();
    });
}
BENCHMARK(DailyFrame)->ArgName("content")->Arg(Idlers)->Arg(Calendar)->Arg(Strip)->Unit(benchmark::kNanosecond);
// The numbers in these names are the values of Content: 0 for Idlers, 1 for Calendar, 2 for Strip.
// Whoever changes the order there has to change them here.
const SpeedGoal quietCalendar("A quiet frame of the calendar", "DailyFrame/content:1", "100 idle components", "DailyFrame/content:0");
const SpeedGoal quietLeague("A quiet frame of a league's strip", "DailyFrame/content:2", "100 idle components", "DailyFrame/content:0");

} // namespace
