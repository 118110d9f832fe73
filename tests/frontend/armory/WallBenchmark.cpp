/*
 * Times frames over a hundred filled armory panels, once with their widgets enabled and once with
 * them disabled, so that the two results differ by what the widgets cost. Catalogue, texts,
 * window, interface and camera are prepared before the timed loop, which does nothing but run
 * World::Frame.
 */
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Window.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "standin/CardContent.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/text/TextManager.h"

namespace
{

// ---- A frame in which nothing changes: a hundred weapons take at most 1.2 times as long as the same elements without widgets.

void ShowWallPanels(benchmark::State& state)
{
    Files::packageFolder = "sample";
    CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
    TextManager::Init();
    if (!Window::IsOpen())
        Window::Open("Benchmark", 640, 360, Window::Place::Offscreen);
    const Interface ui;
    ui.root->SetCameraUI(&SceneObject::Create("Camera").AddComponent<Camera>());
    UIStackPanel& stack = UIElement::Create<UIStackPanel>(ui.root);
    const Ref<SceneObject> original = Assets::Load<SceneObject>("templates/armory/WallPanel.json");
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>("weaponRifle");
    for (int i = 0; i < 100; ++i) {
        auto& panel = Widget::Make<XUIPanelArmory>(*original, stack.GetTransform());
        panel.Populate({.weapon = weapon, .missionType = "rifle", .showEquippedState = true});
        // The switching off comes after Populate, so both runs hold panels with the same content;
        // argument 1 leaves the widgets on.
        if (state.range(0))
            continue;
        for (Widget* widget : panel.GetSceneObject().GetComponentsInChildren<Widget>(true))
            widget->SetEnabled(false);
    }
    // These frames go untimed, so that what is left to do after building the panels isn't
    // measured.
    for (int i = 0; i < 3; ++i)
        World::Frame(0.01f);
    for (auto _ : state)
        World::Frame(0.01f);
    // The folder is static and would stay set for whatever runs next.
    Files::packageFolder.clear();
}
BENCHMARK(ShowWallPanels)->ArgName("widgets")->Arg(true)->Arg(false)->Unit(benchmark::kMicrosecond);

} // namespace
