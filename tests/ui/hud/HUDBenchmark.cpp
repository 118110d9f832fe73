// A frame in which the HUD has nothing new to show takes at most as long as one of 1,000 idle components, and no memory.
#include "engine/Assets.h"
#include "engine/Files.h"
#include "tests/engine/Allocations.h"
#include "ui/framework/root/UIManager.h"
#include "ui/hud/HUDArena.h"
#include "ui/hud/HUDBuffs.h"
#include "ui/hud/HUDControls.h"
#include "ui/hud/HUDFilm.h"
#include "ui/hud/HUDMessages.h"
#include "ui/hud/HUDPowerUps.h"
#include "ui/hud/HealthHUD.h"
#include "ui/hud/ObjectiveHUD.h"
#include "ui/hud/UIElementCollection_InGame.h"

namespace
{

// The least a component can do in a frame. DoNotOptimize keeps the compiler from dropping the
// otherwise empty call.
class Idler final : public Component
{
    REFLECTED_OBJECT(Idler)

public:
    void EachFrame() override { benchmark::DoNotOptimize(this); }
};
DESCRIBE(Idler, Component){};

// The measure for FrameOfHUD: the cost of calling 1,000 components that do nothing.
void FrameOfIdlersForHUD(benchmark::State& state)
{
    World::Reset();
    for (int i = 0; i < 1000; ++i)
        SceneObject::Create("Idler").AddComponent<Idler>();
    MeasureWithoutAllocating(state, [] { World::Frame(0.01f); });
    World::Reset();
}

void FrameOfHUD(benchmark::State& state)
{
    World::Reset();
    // Set before the menus are loaded by their relative paths, and cleared at the end so that the
    // next benchmark doesn't inherit it.
    Files::packageFolder = "sample";
    UIManager::Create();
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    // The collection lives within the instantiated component, so the reference, and the parts
    // built on it, may be used until the world is reset.
    UIElementCollection_InGame& elements =
        World::Instantiate(*Assets::Load<SceneObject>("menus/InGame.json")).RequireComponent<MenuMode_ElementCollection_InGame>().elements;
    elements.uiElementHUD->SetVisibility(UIElement::VisibilityType::Visible);

    ObjectiveHUD objective;
    HealthHUD health;
    HUDPowerUps powerUps(elements);
    HUDControls controls(elements);
    HUDFilm film(elements);
    HUDMessages messages(elements);
    HUDBuffs buffs(elements);
    HUDArena arena(elements);
    // Film, messages and buffs need their Begin before the first Update; the other parts here are
    // updated right away.
    film.Begin();
    messages.Begin();
    buffs.Begin();
    const auto runFrame = [&] {
        // The arguments are the same in each frame, full health among them, so the parts find
        // nothing that has changed.
        objective.Update(&elements, false);
        health.Show(&elements, 1);
        controls.Update(true);
        powerUps.Update(true);
        film.Update(true);
        messages.Update(true);
        buffs.Update();
        arena.Update(false);
        World::Frame(0.01f);
    };
    // At 0.01 seconds a frame this is two seconds.
    for (int i = 0; i < 200; ++i) // Until what moves at the beginning stands still.
        runFrame();
    MeasureWithoutAllocating(state, runFrame);
    World::Reset();
    Files::packageFolder.clear();
}

BENCHMARK(FrameOfIdlersForHUD)->Unit(benchmark::kMicrosecond);
BENCHMARK(FrameOfHUD)->Unit(benchmark::kMicrosecond);

} // namespace
