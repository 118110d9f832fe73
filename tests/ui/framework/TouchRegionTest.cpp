/*
 * Checks how regions of the screen pick up fingers, keep them and let them go. The tests send
 * touches through TouchScreen, which runs a frame for each, and then call Update on the regions,
 * whose state changes with these calls. Regions share the fingers: one that a region has taken is
 * not offered to the next, so the order of the updates decides who gets it.
 */
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/input/UIHelperTouchDetectRegion.h"

namespace
{

/// Its element covers 100 x 40 units from the upper left corner of the screen.
struct RegionScreen : TouchScreen {
    // Add places the element in the middle of the desk; the alignments move it to the corner. The
    // frame gives it its rectangle before a region asks for it.
    RegionScreen() : element(Add<UIDecorator>(desk, {100, 40}))
    {
        element.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
        element.SetVerticalAlignment(UIElement::VerticalAlignmentType::Top);
        World::Frame(0.1f);
    }

    UIDecorator& element;
};

std::string Describe(const UIHelperTouchDetectRegion& region)
{
    return fmt::format("{}{}{}", region.TouchPressed() ? "pressed " : "", region.TouchHeld() ? "held " : "",
                       region.TouchReleased() ? "released " : "");
}

} // namespace

TEST(TouchRegionTest, IsALittleLargerThanItsElement)
{
    const RegionScreen ui;
    UIHelperTouchDetectRegion region(&ui.element);
    EXPECT_EQ(region.RegionRect(), (Rect{0, 0, 100, 40}));
    EXPECT_TRUE(region.ContainsPosition({-9, 20}));
    EXPECT_FALSE(region.ContainsPosition({-11, 20}));
    region.SetValidArea({0.5f, 0, 0.5f, 1});
    // The valid area is now the right half, from x = 50. The margin has shrunk with it: 4 units
    // outside still count, 6 don't, whereas 9 did for the whole element.
    EXPECT_TRUE(region.ContainsPosition({46, 43}));
    EXPECT_FALSE(region.ContainsPosition({44, 20}));
    region.SetTolerance(1);
    EXPECT_FALSE(region.ContainsPosition({46, 20}));
}

TEST(TouchRegionTest, KeepsTheFingerThatBeganThere)
{
    const RegionScreen ui;
    // Two regions compete for the same element, and the one without an element stands for the
    // whole screen.
    UIHelperTouchDetectRegion first(&ui.element), second(&ui.element), screen(nullptr);
    const auto update = [&] {
        for (auto* region : {&first, &second, &screen})
            region->Update();
    };
    const auto send = [&](TouchPhase phase, Vector2 point, int finger) {
        ui.Send(phase, point, finger);
        update();
    };
    send(TouchPhase::Began, {50, 20}, 1);
    EXPECT_EQ(Describe(first), "pressed held ");
    EXPECT_EQ(Describe(second) + Describe(screen), "");
    send(TouchPhase::Began, {500, 200}, 2);
    EXPECT_EQ(Describe(first), "held ");
    EXPECT_EQ(Describe(second), "");
    EXPECT_EQ(Describe(screen), "pressed held ");
    // Without an element the position is in screen pixels from the bottom: 640 - 200 = 440.
    EXPECT_EQ(screen.TouchPosition(), Vector2(500, 440));
    send(TouchPhase::Moved, {70, 20}, 1); // The way to the first movement doesn't count.
    send(TouchPhase::Moved, {320, 60}, 1);
    // The first movement jumped from 50 to 70, and these 20 units stay subtracted: 320 - 20 = 300.
    // The finger is far outside the element by now but still belongs to the region.
    EXPECT_NEAR(Distance(first.TouchPosition(), {300, 60}), 0, 0.01f);
    send(TouchPhase::Ended, {50, 20}, 1);
    EXPECT_EQ(Describe(first), "released ");
    update();
    World::Frame(0.1f);
    update();
    EXPECT_EQ(Describe(first), "");

    send(TouchPhase::Began, {50, 20}, 1);
    first.Disable();
    first.Update();
    EXPECT_EQ(Describe(first), "");
    screen.ForceTouchReleased();
    EXPECT_EQ(Describe(screen), "held released ");
    World::Frame(0.1f);
    // No Update runs here. The release shows in the frame of the call and the next one, then ends
    // by itself.
    EXPECT_EQ(Describe(screen), "held released ");
    World::Frame(0.1f);
    EXPECT_EQ(Describe(screen), "held ");

    World::DestroyImmediate(&ui.element.GetSceneObject());
    send(TouchPhase::Began, {50, 20}, 3);
    EXPECT_EQ(Describe(second), "") << "Without its element it isn't the whole screen.";
}

TEST(TouchRegionTest, FollowsManyFingers)
{
    const RegionScreen ui;
    UIHelperMultiTouchDetectRegion region(&ui.element);
    const auto send = [&](TouchPhase phase, Vector2 point, int finger) {
        ui.Send(phase, point, finger);
        region.Update();
    };
    send(TouchPhase::Began, {10, 20}, 1);
    send(TouchPhase::Began, {20, 20}, 2);
    send(TouchPhase::Began, {500, 20}, 3);
    ASSERT_EQ(region.NumTouches(), 2);
    EXPECT_FALSE(region.TouchPressed(0));
    EXPECT_NEAR(region.TouchPosition(1).x, 20, 0.01f);
    send(TouchPhase::Ended, {10, 20}, 1);
    // Finger 3 began outside and isn't counted. When finger 1 goes, finger 2 moves from index 1 to
    // 0.
    ASSERT_EQ(region.NumTouches(), 1);
    EXPECT_NEAR(region.TouchPosition(0).x, 20, 0.01f);
    send(TouchPhase::Began, {30, 20}, 4);
    ASSERT_EQ(region.NumTouches(), 2);
    EXPECT_TRUE(region.TouchPressed(0));
    // Finger 4 takes the front place that finger 1 left, so finger 2 is at index 1 again. An index
    // therefore doesn't identify a finger across updates.
    EXPECT_NEAR(region.TouchPosition(0).x, 30, 0.01f);
    EXPECT_NEAR(region.TouchPosition(1).x, 20, 0.01f);
    // An index past the last finger gives false.
    EXPECT_FALSE(region.TouchHeld(2));
    region.Disable();
    EXPECT_EQ(region.NumTouches(), 0);
}
