/*
 * Compares the time of a quiet frame of the top strip with that of 100 idle components. IdleFrame
 * sets up the menus outside the timed loop and gets them to the map, and then times nothing but
 * EachFrame calls. Its argument chooses what is called, and the SpeedGoal at the end refers to
 * both runs by name.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "tests/SpeedGoals.h"
#include "tests/ui/framework/Interface.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

/// Does nothing in each frame.
class StripIdler final : public Component
{
    REFLECTED_OBJECT(StripIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(StripIdler, Component){};

namespace
{

class EmptyScreen final : public MenuMode
{
};

// ---- A frame of the strip in which nothing changed takes at most as long as one of 100 idle components.

void IdleFrame(benchmark::State& state)
{
    // The order matters: Strip is 0 and Components is 1, which match Arg(false) and Arg(true) and
    // the endings of the names in the goal.
    enum Content { Strip, Components };
    const MenuModeRegistration<EmptyScreen> boot(MenuModes::boot);
    const MenuModeRegistration<EmptyScreen> map(MenuModes::map);
    const Interface ui;
    Files::packageFolder = "sample";
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    auto& overlay = World::Instantiate(*Assets::Load<SceneObject>("menus/TopStrip.json")).RequireComponent<MenuOverlay_TopStrip>();
    SceneObject::Create("Controller", &SceneObject::Create("Menus").GetTransform()).AddComponent<MenuController>();
    // Gives up after 100 frames of 0.01, which is one second of game time.
    for (int frame = 0; frame < 100 && MenuController::GetMode() != MenuModes::map; ++frame) {
        World::Frame(0.01f);
        MenuController::ForceSetMode(MenuModes::map); // Refused until the first screen is there.
    }
    World::Frame(0.01f);
    // A strip that isn't shown could have less to do, and its time would say little.
    if (!GetCurrentModeIsStable() || !overlay.IsOverlayEnabled())
        return state.SkipWithError("The strip isn't shown.");
    // The idle components are created in both runs, so the world is the same size; for the strip
    // just the list of what is called shrinks to one entry.
    std::vector<Component*> components(100);
    for (Component*& each : components)
        each = &SceneObject::Create("Idle").AddComponent<StripIdler>();
    if (state.range(0) == Strip)
        components = {&overlay};
    for (auto _ : state)
        for (Component* each : components)
            each->EachFrame();
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(IdleFrame)->ArgName("components")->Arg(false)->Arg(true);
const SpeedGoal quietStrip("A quiet frame of the strip at the top", "IdleFrame/components:0", "100 idle components",
                           "IdleFrame/components:1");

} // namespace
