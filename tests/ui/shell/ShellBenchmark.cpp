/*
 * Measures two costs in the shell: asking a question after many others, and making buttons with
 * their widget compared with the bare elements. Each benchmark runs with two arguments, and the
 * ratio of the two results is what counts. Setting up the sample and the interface is kept out of
 * the loops or paused.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "flow/menus/MenuController.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// Clears the folder on every way out, including the early return when the menus are missing.
struct SampleFolder {
    SampleFolder() { Files::packageFolder = "sample"; }
    ~SampleFolder() { Files::packageFolder.clear(); }
};

// ---- The hundredth question takes at most 1.5 times as long as the tenth, from its opening until it's gone.

void AskOnce()
{
    using Confirmation = ModalDialog_GenericConfirmation;
    const Ref<Confirmation> dialog = Confirmation::ShowOneButtonPositive({.title = "Ask", .prompts = {"Sure?"}, .positivePrompt = "Yes"});
    while (dialog) {
        World::Frame(0.2f);
        // The frame may have destroyed the dialog, so the reference is checked again before it's
        // used.
        if (dialog)
            dialog->DoAndroidBackButton();
    }
}

void Question(benchmark::State& state)
{
    const SampleFolder folder;
    const Interface ui;
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    SceneObject::Create("Controller", &SceneObject::Create("Menus").GetTransform()).AddComponent<MenuController>();
    if (!MenuController::Instance() || !MenuController::uiPrefabs())
        return state.SkipWithError("There are no menus.");
    // These questions aren't timed. After 9 of them the five iterations time the 10th to the 14th,
    // after 99 the 100th to the 104th.
    for (int i = 0; i < state.range(0); ++i)
        AskOnce();
    for (auto _ : state)
        AskOnce();
}
BENCHMARK(Question)->ArgName("before")->Arg(9)->Arg(99)->Iterations(5)->Unit(benchmark::kMicrosecond);

// ---- A button takes at most 1.5 times as long as its elements alone.

void MakeButtons(benchmark::State& state)
{
    // The argument is 0 or 1: bare elements first, then the whole widget.
    const bool withWidget = state.range(0);
    const SampleFolder folder;
    for (auto _ : state) {
        state.PauseTiming();
        const Interface ui;
        auto& stack = UIElement::Create<UIStackPanel>(ui.root);
        const SceneObject& button = *Assets::Load<SceneObject>("templates/widgets/Button.json");
        SceneObject& elements = World::InstantiateInactive(button);
        // The copy was made inactive, so the widget is taken off before it's switched on. What
        // remains are the same elements for the comparison.
        World::DestroyImmediate(elements.GetComponent<XUIButtonHelper>());
        World::Frame(0.01f);
        state.ResumeTiming();
        for (int i = 0; i < 100; ++i) {
            if (withWidget)
                Widget::Make<XUIButtonHelper>(button, stack.GetTransform());
            else
                World::InstantiateInactive(elements, &stack.GetTransform()).SetActive(true);
        }
        // Timed as well, so that the work a new button leaves for its first frame is counted.
        World::Frame(0.01f);
    }
}
BENCHMARK(MakeButtons)->ArgName("widget")->Arg(false)->Arg(true)->Unit(benchmark::kMicrosecond);

} // namespace
