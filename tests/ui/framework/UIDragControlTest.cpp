#include "ui/framework/controls/UIDragControl.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/panels/UIStackPanel.h"

namespace
{

/// With two pixels in each layout unit, if it's an HD screen.
struct DragScreen : TouchScreen {
    explicit DragScreen(bool isHD) : scalar(isHD ? 2 : 1)
    {
        Screen::width *= scalar;
        Screen::height *= scalar;
    }
    /// In layout units.
    void DragFrom(Vector2 from, Vector2 to) const
    {
        Press(from * float(scalar));
        DragTo(to);
    }
    void DragTo(Vector2 point) const
    {
        Drag(point * float(scalar));
        World::Frame(0.1f); // The others make way.
    }
    void LiftFrom(Vector2 point) const { Lift(point * float(scalar)); }

    int scalar;
};

std::string Describe(const UIElement& panel)
{
    std::string text;
    panel.VisitChildren([&](const UIElement& child) { text += fmt::format("{}{:g} ", child.GetName(), std::round(child.GetOffset().y)); });
    return text;
}

} // namespace

TEST(UIDragControlTest, FollowsTheFingerWithinItsParent)
{
    for (const bool isHD : {false, true}) {
        SCOPED_TRACE(isHD);
        const DragScreen ui(isHD);
        auto& control = ui.Add<UIDragControl>(ui.desk, {100, 40});
        control.SetDragZOffset(5);
        World::Frame(0.1f);

        ui.DragFrom(ui.middle, ui.middle + Vector2{30, 20});
        EXPECT_TRUE(IsNear(control.GetOffset(), {30, 20})) << control.GetOffset().x;
        EXPECT_EQ(control.GetZIndex(), 5);
        ui.DragTo({0, 0});
        EXPECT_TRUE(IsNear(control.GetOffset(), {-518, -300})) << control.GetOffset().x;
        ui.LiftFrom({0, 0});
        // Caught on its way back, it still finds to its place.
        control.OnClick({});
        control.OnRelease({});
        EXPECT_LT(control.GetOffset().x, -1);
        for (int i = 0; i < 6; ++i)
            World::Frame(0.1f);
        EXPECT_EQ(control.GetOffset(), Vector2());
        EXPECT_EQ(control.GetZIndex(), 0);

        control.SetDragAxis(UIDragControl::DragAxisType::Y);
        control.SetReleaseReset(false);
        ui.DragFrom(ui.middle, ui.middle + Vector2{30, 20});
        ui.LiftFrom(ui.middle + Vector2{30, 20});
        EXPECT_TRUE(IsNear(control.GetOffset(), {0, 20}));
    }
}

TEST(UIDragControlTest, PutsAStackInOrder)
{
    for (const bool isHD : {false, true}) {
        SCOPED_TRACE(isHD);
        const DragScreen ui(isHD);
        auto& stack = UIElement::Create<UIStackPanel>(&ui.desk);
        stack.SetDragToReorder(true);
        for (const char* name : {"A", "B", "C", "D"}) {
            auto& control = UIElement::Create<UIDragControl>(&stack);
            control.SetName(name);
            control.SetHeight(50);
        }
        int reordered = 0;
        stack.onReordered.Add(Bind([&] { ++reordered; }));
        World::Frame(0.1f);

        ui.DragFrom({500, 125}, {500, 70});
        EXPECT_EQ(Describe(stack), "A0 B50 C-55 D0 ") << "Only past the middle of B.";
        ui.DragTo({500, 20});
        EXPECT_EQ(Describe(stack), "A50 B50 C-100 D0 ");
        ui.LiftFrom({500, 20});
        EXPECT_EQ(reordered, 1);
        for (int i = 0; i < 6; ++i)
            World::Frame(0.1f);
        EXPECT_EQ(Describe(stack), "C0 A0 B0 D0 ");
        EXPECT_EQ(stack.GetChildren()[0]->GetRenderOffset().y, 0);

        ui.DragFrom({500, 25}, {500, 30});
        ui.LiftFrom({500, 30});
        EXPECT_EQ(reordered, 1) << "It was let go at its own place.";
    }
}
