/*
 * Measures how long 100 tab buttons and their first frame take, once as whole widgets and once as
 * bare elements. Both come from the same template, so the difference is the cost of the widgets.
 */
#include "engine/Assets.h"
#include "engine/Files.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/widgets/options/XUITabButton.h"

namespace
{

// ---- A tab button takes at most 1.5 times as long as its elements alone.

void MakeTabButtons(benchmark::State& state)
{
    const bool withWidgets = state.range(0);
    Files::packageFolder = "sample";
    for (auto _ : state) {
        // Loading and preparing aren't measured.
        state.PauseTiming();
        const Interface ui;
        auto& stack = UIElement::Create<UIStackPanel>(ui.root);
        const SceneObject& button = *Assets::Load<SceneObject>("templates/widgets/TabButton.json");
        // The copy stays inactive, so its widgets are removed before they can start.
        SceneObject& elements = World::InstantiateInactive(button);
        for (Widget* widget : elements.GetComponentsInChildren<Widget>(true))
            World::DestroyImmediate(widget);
        // Lets the work left from preparing finish before the clock runs.
        World::Frame(0.01f);
        state.ResumeTiming();
        for (int i = 0; i < 100; ++i) {
            if (withWidgets)
                Widget::Make<XUITabButton>(button, stack.GetTransform());
            else
                World::InstantiateInactive(elements, &stack.GetTransform()).SetActive(true);
        }
        // Work that the buttons put off until the next frame counts too.
        World::Frame(0.01f);
    }
    Files::packageFolder.clear();
}
BENCHMARK(MakeTabButtons)->ArgName("widgets")->Arg(false)->Arg(true)->Unit(benchmark::kMicrosecond);

} // namespace
