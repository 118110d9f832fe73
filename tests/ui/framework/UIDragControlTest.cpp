/*
 * Drags controls about with simulated touches and checks where they, their neighbours and the
 * content of a scroll viewer end up. Every test runs once with one pixel to a layout unit and once
 * with two, since touches come in pixels while offsets are in layout units. Positions are written
 * in layout units and multiplied by the scalar on their way to the screen. A control takes several
 * frames to return after its release, so the tests let 0.6 seconds pass before they look for it at
 * its place.
 */
#include "ui/framework/controls/UIDragControl.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"

namespace
{

/// With two pixels in each layout unit, if it's an HD screen.
struct DragScreen : TouchScreen {
    explicit DragScreen(bool isHD) : scalar(isHD ? 2 : 1)
    {
        // The base has set up its screen by now, and the larger size has to be there before the
        // first frame lays anything out.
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

// Lists the children in their order in the panel, each with its rounded vertical offset, so that
// one text shows both a new order and who has made way.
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
        // The finger goes to the corner of the screen, but the control stays inside its parent:
        // (1136 - 100) / 2 = 518 and (640 - 40) / 2 = 300.
        EXPECT_TRUE(IsNear(control.GetOffset(), {-518, -300})) << control.GetOffset().x;
        ui.LiftFrom({0, 0});
        // Caught on its way back, it still finds to its place.
        control.OnClick({});
        control.OnRelease({});
        // It hasn't jumped home. The touch in between carries no drag, and the way back has to go
        // on after it.
        EXPECT_LT(control.GetOffset().x, -1);
        for (int i = 0; i < 6; ++i)
            World::Frame(0.1f);
        EXPECT_EQ(control.GetOffset(), Vector2());
        EXPECT_EQ(control.GetZIndex(), 0);

        control.SetDragAxis(UIDragControl::DragAxisType::Y);
        control.SetReleaseReset(false);
        ui.DragFrom(ui.middle, ui.middle + Vector2{30, 20});
        ui.LiftFrom(ui.middle + Vector2{30, 20});
        // Only the y of the drag counts on this axis, and without the reset the control stays
        // where it was let go.
        EXPECT_TRUE(IsNear(control.GetOffset(), {0, 20}));
        // Each push needs its pop, as the block is kept by the manager and not by this screen.
        UIManager::PushBlockControlEvents();
        ui.DragFrom(ui.middle, ui.middle + Vector2{0, 50});
        EXPECT_TRUE(IsNear(control.GetOffset(), {0, 20})) << "It never heard of the touch.";
        ui.LiftFrom(ui.middle);
        UIManager::PopBlockControlEvents();

        control.SetReleaseReset(true);
        ui.DragFrom(ui.middle, ui.middle + Vector2{0, 50});
        // The block begins in the middle of the drag, so the control gets the start of the touch
        // but not its release.
        UIManager::PushBlockControlEvents();
        ui.LiftFrom(ui.middle);
        for (int i = 0; i < 6; ++i)
            World::Frame(0.1f);
        EXPECT_EQ(control.GetOffset(), Vector2()) << "It returns, though it never heard of the end.";
        UIManager::PopBlockControlEvents();
    }
}

TEST(UIDragControlTest, PutsAStackInOrder)
{
    for (const bool isHD : {false, true}) {
        SCOPED_TRACE(isHD);
        const DragScreen ui(isHD);
        auto& stack = UIElement::Create<UIStackPanel>(&ui.desk);
        stack.SetDragToReorder(true);
        // Each is 50 high, so A starts at 0, B at 50, C at 100 and D at 150, with their middles at
        // 25, 75, 125 and 175.
        for (const char* name : {"A", "B", "C", "D"}) {
            auto& control = UIElement::Create<UIDragControl>(&stack);
            control.SetName(name);
            control.SetHeight(50);
        }
        int reordered = 0;
        stack.onReordered.Add(Bind([&] { ++reordered; }));
        World::Frame(0.1f);

        // C is caught at its middle, which goes to 70: past the 75 of B, which moves down by 50,
        // but not past the 25 of A.
        ui.DragFrom({500, 125}, {500, 70});
        EXPECT_EQ(Describe(stack), "A0 B50 C-55 D0 ") << "Only past the middle of B.";
        // The middle of C would be at 20, so A makes way too. The offset would be -105, but the
        // stack ends at -100.
        ui.DragTo({500, 20});
        EXPECT_EQ(Describe(stack), "A50 B50 C-100 D0 ");
        ui.LiftFrom({500, 20});
        EXPECT_EQ(reordered, 1);
        for (int i = 0; i < 6; ++i)
            World::Frame(0.1f);
        // The offsets are back at zero because the order of the children itself has changed.
        EXPECT_EQ(Describe(stack), "C0 A0 B0 D0 ");
        EXPECT_EQ(stack.GetChildren()[0]->GetRenderOffset().y, 0);

        ui.DragFrom({500, 25}, {500, 30});
        ui.LiftFrom({500, 30});
        EXPECT_EQ(reordered, 1) << "It was let go at its own place.";
    }
}

TEST(UIDragControlTest, PushesTheContentOfAScrollViewer)
{
    struct Case {
        const char* name;
        Vector2 way;   ///< from the middle of the window
        Vector2 speed; ///< of the content, per second: half as deep is a quarter as fast
    };
    // The control is 100 wide in a window of 400, so it touches the edge at 150 from the middle,
    // where the full speed of 500 is reached. At 125 it is half way in from 100, and half squared
    // makes a quarter: 125. Further out it gets no faster. The content moves against the drag.
    const Case cases[] = {{"in the middle", {20, 20}, {0, 0}},
                          {"half way into the lower edge", {0, 125}, {0, -125}},
                          {"beyond the lower edge", {0, 300}, {0, -500}},
                          {"at the upper edge", {0, -150}, {0, 500}},
                          {"at the left edge", {-150, 0}, {500, 0}},
                          {"half way into the right edge", {125, 0}, {-125, 0}}};
    for (const bool isHD : {false, true}) {
        for (const Case& each : cases) {
            SCOPED_TRACE(fmt::format("{} {}", each.name, isHD));
            const DragScreen ui(isHD);
            auto& viewer = ui.Add<UIScrollViewer>(ui.desk, {400, 400});
            auto& content = ui.Add<Desk>(viewer, {2000, 2000});
            auto& control = ui.Add<UIDragControl>(content, {100, 100});
            World::Frame(0.1f);
            // The middle of the content: (2000 - 400) / 2 = 800, which leaves it room to move in
            // each direction.
            viewer.SetScrollPosition(Vector2{800, -800} * float(ui.scalar));
            World::Frame(0.1f);
            ui.Press(ui.middle * float(ui.scalar));
            const Vector2 before = content.GetRenderOffset();
            // No frame runs after this drag, so just one push of 0.1 seconds is measured. DragTo
            // would add a frame.
            ui.Drag((ui.middle + each.way) * float(ui.scalar));
            const Vector2 way = (content.GetRenderOffset() - before) / float(ui.scalar);
            EXPECT_NEAR(Distance(way, each.speed * 0.1f), 0, 0.1f) << way.x << " " << way.y;
            // What the content moves, the control has to make up for: pushed by -12.5, it needs an
            // offset of 137.5 to stay at 125.
            EXPECT_NEAR(Distance(control.GetOffset(), each.way - way), 0, 0.1f) << "It stays under the finger.";
            ui.LiftFrom(ui.middle + each.way);
        }
    }
}

TEST(UIDragControlTest, TellsWhereItIsInItsRange)
{
    for (const bool isHD : {false, true}) {
        SCOPED_TRACE(isHD);
        const DragScreen ui(isHD);
        auto& track = ui.Add<Desk>(ui.desk, {500, 100});
        auto& knob = ui.Add<UIDragControl>(track, {100, 100});
        knob.SetDragRootElement(&knob);
        World::Frame(0.1f);
        EXPECT_EQ(knob.GetNormalisedPosition(), Vector2(0.5f, 0)) << "It has no room to move vertically.";
        for (const float place : {0.25f, 1.f}) {
            knob.SetNormalisedPosition({place, 0.5f});
            EXPECT_EQ(knob.GetNormalisedPosition(), Vector2(place, 0));
            // The knob has 500 - 100 = 400 to move in, counted from the middle: 0.25 gives -100
            // and 1 gives 200.
            EXPECT_EQ(knob.GetOffset(), Vector2((place - 0.5f) * 400, 0));
        }
        // Now the range is the whole screen instead of the track. Half a knob from the edges of
        // 1136 x 640, the middle ends up at (50, 590).
        knob.SetConstrainToDragParent(false);
        knob.SetNormalisedPosition({0, 1});
        World::Frame(0.1f);
        EXPECT_TRUE(IsNear(UIRoot::ConvertWorldPointToControlPoint(*ui.root, knob.GetTransform().GetPosition()),
                           Vector2{50, 590} * float(ui.scalar)));
    }
}
