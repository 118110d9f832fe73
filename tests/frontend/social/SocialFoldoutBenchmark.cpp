/*
 * Measures a frame of the closed social fold-out against fifty idle components. ClosedFrame builds
 * a small interface from the sample menus, brings it to an empty map screen, and then calls
 * EachFrame on either the fold-out alone or the fifty components. The goal at the end refers to
 * both runs by name, so its strings must match what the benchmark library makes from the function,
 * the argument's name and its value.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"

/// Does nothing in each frame.
class SocialIdler final : public Component
{
    REFLECTED_OBJECT(SocialIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(SocialIdler, Component){};

namespace
{

class EmptyScreen final : public MenuMode
{
};

// ---- A frame of the closed fold-out, beside 50 events, takes at most as long as one of 50 idle components, and no memory.

void ClosedFrame(benchmark::State& state)
{
    // The values equal the benchmark's arguments: false is 0, the fold-out, and true is 1, the
    // components.
    enum Content { Foldout, Components };
    const MenuModeRegistration<EmptyScreen> boot(MenuModes::boot);
    const MenuModeRegistration<EmptyScreen> map(MenuModes::map);
    const Interface ui;
    Files::packageFolder = "sample";
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    World::Instantiate(*Assets::Load<SceneObject>("menus/TopStrip.json"));
    SceneObject& object = World::Instantiate(*Assets::Load<SceneObject>("menus/SocialFoldout.json"));
    Widget::BindAll(object);
    SceneObject::Create("Controller", &SceneObject::Create("Menus").GetTransform()).AddComponent<MenuController>();
    LeaderboardManager::Instance()->SetEvents(std::vector<LiveEvent>(50, std::make_shared<const EventItem>()));
    // The limit of 100 frames keeps a failed start from hanging the benchmark.
    for (int frame = 0; frame < 100 && MenuController::GetMode() != MenuModes::map; ++frame) {
        World::Frame(0.01f);
        MenuController::ForceSetMode(MenuModes::map); // Refused until the first screen is there.
    }
    World::Frame(0.01f);
    if (!MenuOverlay_SocialFoldout::GetInstance())
        return state.SkipWithError("There is no fold-out.");
    std::vector<Component*> components(50);
    // Made in both runs, so that the world holds the same objects whichever list is measured.
    for (Component*& each : components)
        each = &SceneObject::Create("Idle").AddComponent<SocialIdler>();
    if (state.range(0) == Foldout)
        components = {MenuOverlay_SocialFoldout::GetInstance()};
    MeasureWithoutAllocating(state, [&] {
        for (Component* each : components)
            each->EachFrame();
    });
    // The library may call this function several times, so the shared world and folder are cleared
    // for the next call.
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(ClosedFrame)->ArgName("components")->Arg(false)->Arg(true);
const SpeedGoal closedFoldout("A quiet frame of the closed social fold-out", "ClosedFrame/components:0", "50 idle components",
                              "ClosedFrame/components:1");

} // namespace
