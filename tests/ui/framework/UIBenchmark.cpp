#include "engine/graphics/MeshRenderer.h"
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIBorder.h"

namespace
{

/// It has a call in each frame, and does nothing there.
class Idler final : public Component
{
    REFLECTED_OBJECT(Idler)

public:
    void EachFrame() override { benchmark::DoNotOptimize(this); }
};
DESCRIBE(Idler, Component){};

class Picture final : public UIElement
{
    REFLECTED_OBJECT(Picture)

protected:
    Size MeasureOverride(Size /*available*/) override { return {20, 20}; }
    bool HasMesh() const override { return true; }
};
DESCRIBE(Picture, UIElement){};

/// One below the other.
class Column final : public UIPanel
{
    REFLECTED_OBJECT(Column)

protected:
    Size MeasureOverride(Size available) override
    {
        float height = 0;
        VisitChildren([&](UIElement& child) {
            child.Measure({available.width, INFINITY});
            height += child.GetDesiredSize().height;
        });
        return {0, height};
    }
    Size ArrangeOverride(Size size) override
    {
        float y = 0;
        VisitChildren([&](UIElement& child) {
            child.Arrange({0, y, size.width, child.GetDesiredSize().height});
            y += child.GetDesiredSize().height;
        });
        return size;
    }
};
DESCRIBE(Column, UIPanel){};

/// A screen of many elements, each in a decorator of its own, as buttons with a text are.
struct Screenful : Interface {
    explicit Screenful(int count)
    {
        auto& panel = UIElement::Create<Column>(root);
        for (int i = 0; i < count / 2; ++i) {
            auto& decorator = UIElement::Create<UIDecorator>(&panel);
            last = &UIElement::Create<Picture>(&decorator);
            UIManager::ObtainMeshRenderer(*last);
        }
    }
    Picture* last = nullptr;
};

// ---- A frame of 2,000 elements that stay as they are takes at most as long as one of 2,000 idle components.

void FrameOfIdlers(benchmark::State& state)
{
    World::Reset();
    for (int i = 0; i < state.range(0); ++i)
        SceneObject::Create("Idler").AddComponent<Idler>();
    MeasureWithoutAllocating(state, [] { World::Frame(0.01f); });
}
BENCHMARK(FrameOfIdlers)->Arg(2000)->Arg(5000);

void FrameOfUnchangedElements(benchmark::State& state)
{
    const Screenful screen(2000);
    MeasureWithoutAllocating(state, [] { World::Frame(0.01f); });
}
BENCHMARK(FrameOfUnchangedElements);

// ---- One new width among them takes at most a tenth of the first layout.

void FirstLayout(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        const Screenful screen(2000);
        state.ResumeTiming();
        World::Frame(0.01f);
    }
}
BENCHMARK(FirstLayout);

void FrameWithOneNewWidth(benchmark::State& state)
{
    const Screenful screen(2000);
    float width = 1;
    MeasureWithoutAllocating(state, [&] {
        screen.last->SetWidth(width = 3 - width);
        World::Frame(0.01f);
    });
}
BENCHMARK(FrameWithOneNewWidth);

// ---- A frame that scrolls a list of 1,000 rows, five elements each, takes at most 10 times as long as one of 5,000 idle components.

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

// ---- Ten times as many renderers take at most 20 times as long.

void SwitchScreenOffAndOn(benchmark::State& state)
{
    const Screenful screen(int(state.range(0)) * 2);
    for (auto _ : state) {
        screen.root->Deactivate();
        World::Frame(0.01f);
        screen.root->Activate();
        World::Frame(0.01f);
    }
}
BENCHMARK(SwitchScreenOffAndOn)->Arg(200)->Arg(2000);

} // namespace
