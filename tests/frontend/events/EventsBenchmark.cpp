/*
 * Measures what a frame costs when 50 events, their map panels and an open dialog have nothing to
 * do, and compares it with 200 components whose EachFrame is empty. QuietFrame builds the same
 * scene for both runs, lets it settle for 200 frames and then picks by its argument which
 * components the measured loop calls. The loop calls EachFrame directly instead of running
 * World::Frame, so the rest of the world isn't counted. The goal at the end compares the two runs
 * by their names.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/map/XUIPanelEventMini.h"
#include "frontend/events/points/ModalDialog_PointsEvent.h"
#include "frontend/map/MapColumn.h"
#include "server/ServerClock.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "tuning/MetaConsts.h"

/// Does nothing in each frame.
class EventIdler final : public Component
{
    REFLECTED_OBJECT(EventIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(EventIdler, Component){};

namespace
{

class EmptyMap final : public MenuMode
{
};

/// In five places, which go on for a day.
std::vector<LiveEvent> MakeEvents()
{
    std::vector<LiveEvent> events;
    // The remainder of i by 5 spreads them over the pins -1 to -5, ten on each, so the manager has
    // to choose among events that start at the same time.
    for (int i = 0; i < 50; ++i)
        events.push_back(std::make_shared<const EventItem>(EventItem{.code = std::to_string(i),
                                                                     .type = LeaderboardEventType::PointsTarget,
                                                                     .cat = LeaderboardCategory::Personal,
                                                                     .pinIndex = -1 - i % 5,
                                                                     .date = ServerTime(ServerClock::GetServerTime()),
                                                                     .durationDays = 1}));
    return events;
}

// ---- A frame with 50 events, five panels of the map and an open dialog, in which nothing changes, takes at most as long as one of 200
// idle components, and no memory.

void QuietFrame(benchmark::State& state)
{
    // The registrations and the interface are locals, so they last as long as the function, and
    // the modes are registered before the MenuController is created.
    const MenuModeRegistration<EmptyMap> boot(MenuModes::boot);
    const MenuModeRegistration<EmptyMap> map(MenuModes::map);
    const Interface ui;
    Files::packageFolder = "sample";
    MetaConstsManager::isLoaded = true;
    MetaConstsManager::metaConsts->exp24Data = MetaABTestString(JsonValue("control"));
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    SceneObject::Create("Controller", &SceneObject::Create("Menus").GetTransform()).AddComponent<MenuController>();
    LeaderboardManager::Instance()->SetEvents(MakeEvents());
    SceneObject& column = World::Instantiate(*Assets::Load<SceneObject>("menus/MapColumn.json"));
    Widget::BindAll(column);
    for (int frame = 0; frame < 100; ++frame) {
        World::Frame(0.01f);
        MenuController::ForceSetMode(MenuModes::map); // Refused until the first screen is there.
    }
    auto* dialog = ModalDialog_PointsEvent::Show(LeaderboardManager::Instance()->GetActiveEvent(-1));
    // The dialog gets its own 100 frames to open and settle, so that this isn't measured.
    for (int frame = 0; frame < 100; ++frame)
        World::Frame(0.01f);
    // Created for both runs, so that the world is equally full. The list is also filled before the
    // measuring, in which no memory may be taken.
    std::vector<Component*> components(200);
    for (Component*& each : components)
        each = &SceneObject::Create("Idle").AddComponent<EventIdler>();
    auto& panels = column.RequireComponent<XUIMapColumn>();
    panels.DoUpdate();
    // Guards against a good time for an empty scene: without the dialog or with fewer than five
    // available panels, the run counts as an error.
    if (!dialog || std::ranges::count_if(panels.GetPanels(), [](const auto& panel) { return panel->IsAvailable(); }) < 5)
        return state.SkipWithError("There is nothing to see.");
    const bool isIdle = state.range(0) != 0;
    if (!isIdle) {
        // Replaces the list of idlers by the dialog and the event panels. The idlers stay in the
        // world but are no longer called.
        components = {dialog};
        for (XUIMapMiniPanel* panel : panels.GetPanels())
            if (CastTo<XUIPanelEventMini>(panel))
                components.push_back(panel);
    }
    MeasureWithoutAllocating(state, [&] {
        // Updating the column belongs to the cost of the events, so the idle run leaves it out.
        if (!isIdle)
            panels.DoUpdate();
        for (Component* each : components)
            each->EachFrame();
    });
    World::Reset();
    Files::packageFolder.clear();
}
// The name of the argument and its values 0 and 1 make up the names that the goal below looks for.
// Change them together.
BENCHMARK(QuietFrame)->ArgName("components")->Arg(false)->Arg(true);
const SpeedGoal quietEvents("A quiet frame of 50 events, their panels and a dialog", "QuietFrame/components:0", "200 idle components",
                            "QuietFrame/components:1");

} // namespace
