#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIBorder.h"

namespace
{

/// It has a call in each frame, and does nothing there.
class Sleeper final : public Component
{
    REFLECTED_OBJECT(Sleeper)

public:
    void EachFrame() override { benchmark::DoNotOptimize(this); }
};
DESCRIBE(Sleeper, Component){};

// ---- A frame that scrolls a list of 1,000 rows, five elements each, takes at most 10 times as long as one of 5,000 idle components.

void FrameOfSleepers(benchmark::State& state)
{
    World::Reset();
    for (int i = 0; i < 5000; ++i)
        SceneObject::Create("Sleeper").AddComponent<Sleeper>();
    MeasureWithoutAllocating(state, [] { World::Frame(0.01f); });
}
BENCHMARK(FrameOfSleepers);

void FrameOfScrolling(benchmark::State& state)
{
    const Interface ui;
    auto& viewer = UIElement::Create<UIScrollViewer>(ui.root);
    auto& list = UIElement::Create<UIStackPanel>(&viewer);
    for (int i = 0; i < 1000; ++i) {
        auto& row = UIElement::Create<UIStackPanel>(&list);
        row.SetOrientation(UIStackPanel::OrientationType::Horizontal);
        for (int column = 0; column < 4; ++column) {
            auto& cell = UIElement::Create<UIBorder>(&row);
            cell.SetFill(true);
            cell.SetWidth(100);
            cell.SetHeight(40);
        }
    }
    World::Frame(0.01f);
    float place = -20'000;
    for (auto _ : state) { // Cells that come into view get a mesh.
        viewer.SetScrollPosition({0, place -= 7});
        if (place < -30'000)
            place = -20'000;
        World::Frame(0.01f);
    }
}
BENCHMARK(FrameOfScrolling);

} // namespace
