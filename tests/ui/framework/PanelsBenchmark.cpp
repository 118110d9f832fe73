/*
 * Times how a stack takes in many rows, and how panels lay themselves out again after one child
 * changes. The first benchmark builds a fresh interface for each iteration with the clock stopped,
 * then times the adding together with the frame that lays the rows out. The second keeps one panel
 * with 100 children and hands the repeated change and frame to MeasureWithoutAllocating.
 */
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/framework/panels/UIDockPanel.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/panels/UITabPanel.h"
#include "ui/framework/panels/UIUniformGrid.h"
#include "ui/framework/panels/UIWrapPanel.h"

namespace
{

// ---- Ten times as many rows take at most 20 times as long, whichever way they come into the stack.

void AddRowsToStack(benchmark::State& state)
{
    const bool below = state.range(1);
    for (auto _ : state) {
        state.PauseTiming();
        const Interface ui;
        auto& stack = UIElement::Create<UIStackPanel>(ui.root);
        World::Frame(0.01f);
        state.ResumeTiming();
        for (int i = 0; i < state.range(0); ++i) {
            // Either the object stands below the stack's transform before it becomes an element,
            // or the element is created with the stack as its parent.
            if (below)
                SceneObject::Create("Row", &stack.GetTransform()).AddComponent<UIDecorator>().SetHeight(10);
            else
                UIElement::Create<UIDecorator>(&stack).SetHeight(10);
        }
        World::Frame(0.01f);
    }
}
BENCHMARK(AddRowsToStack)->ArgNames({"rows", "below"})->ArgsProduct({{100, 1000}, {false, true}});

// ---- Once a panel has been laid out, it takes no memory for that.

template<class T>
void LayOutPanel(benchmark::State& state)
{
    const Interface ui;
    auto& panel = UIElement::Create<T>(ui.root);
    if constexpr (std::is_same_v<T, UIGrid>)
        panel.SetColumnDefinitions({{{UIGridUnitType::Auto}}, {{UIGridUnitType::Star}}, {{UIGridUnitType::Pixel, 100}}});
    for (int i = 0; i < 100; ++i) {
        auto& child = UIElement::Create<UIDecorator>(&panel);
        child.SetWidth(float(50 + i));
        child.SetHeight(10);
        // Child 5, for example, gets column 2 and span 2, which reaches past the last of the
        // grid's three columns.
        child.SetColumn(std::uint16_t(i % 3));
        child.SetColumnSpan(std::uint16_t(1 + i % 2));
    }
    float width = 100;
    MeasureWithoutAllocating(state, [&] {
        // Child 50 starts 100 wide and then goes 200, 100, 200 and so on, so that each frame has a
        // real change to lay out.
        panel.GetChildren()[50]->SetWidth(width = 300 - width);
        World::Frame(0.01f);
    });
}
BENCHMARK(LayOutPanel<UICanvas>);
BENCHMARK(LayOutPanel<UIDockPanel>);
BENCHMARK(LayOutPanel<UIGrid>);
BENCHMARK(LayOutPanel<UIStackPanel>);
BENCHMARK(LayOutPanel<UITabPanel>);
BENCHMARK(LayOutPanel<UIUniformGrid>);
BENCHMARK(LayOutPanel<UIWrapPanel>);

} // namespace
