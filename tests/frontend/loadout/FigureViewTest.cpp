/*
 * Sends made-up touches to a FigureView frame by frame and checks how far it turns, how closely it
 * looks and how it tilts. Press, Lift, Run and Swipe go through Frame, which delivers the touches,
 * runs the world for one frame and then updates the view, in that order. The view keeps its state
 * from one step to the next, so a test that goes through several cases calls Reset before each.
 */
#include "frontend/loadout/FigureView.h"

#include "tests/ui/framework/TouchScreen.h"
#include "ui/widgets/motion/FloatHUDBase.h"

namespace
{

/// A figure fills a screen of 1136 by 640 pixels.
class FigureViewTest : public testing::Test, protected TouchScreen
{
protected:
    struct Finger {
        int id;
        Vector2 point; ///< from the upper left corner
        TouchPhase phase = TouchPhase::Moved;
    };
    void Frame(float seconds, std::initializer_list<Finger> fingers = {}, bool readsTouches = true)
    {
        // Touches count y from the bottom of the screen: a finger 100 pixels below the upper edge
        // is sent with y = 540.
        for (const Finger& finger : fingers)
            Input::Send(Touch{.fingerId = finger.id, .position = {finger.point.x, 640 - finger.point.y}, .phase = finger.phase});
        World::Frame(seconds);
        view.Update(readsTouches);
    }
    void Press(Vector2 point, int id = 1)
    {
        Frame(1e-6f, {{id, point, TouchPhase::Began}});
        Frame(1e-6f, {{id, point}}); // The way to the first movement doesn't count.
    }
    void Lift(Vector2 point, int id = 1) { Frame(1e-6f, {{id, point, TouchPhase::Ended}}); }
    void Run(float seconds, float frame = 1 / 60.f, bool readsTouches = true)
    {
        for (int i = 0; i < std::lround(seconds / frame); ++i)
            Frame(frame, {}, readsTouches);
    }
    /// To the right, over half the screen in a quarter of a second.
    void Swipe(float frame = 1 / 60.f)
    {
        Press({284, 320});
        // The first 11 pixels go by in a microsecond, so the timed frames cover exactly 568
        // pixels, from 295 to 863: in 5 frames of a twentieth of a second or in 30 of a 120th.
        Frame(1e-6f, {{1, {295, 320}}});
        const int frames = int(std::lround(0.25f / frame));
        for (int i = 1; i <= frames; ++i)
            Frame(frame, {{1, {295 + 568.f * float(i) / float(frames), 320}}});
        Lift({863, 320});
    }

    /// How far it has turned, in degrees.
    float GetWay() const { return view.GetTurn() > 180 ? 540 - view.GetTurn() : 180 - view.GetTurn(); }

    FigureView view;
};

TEST_F(FigureViewTest, ASwipeTurnsItAsFarInShortFramesAsInLongOnes)
{
    for (const float frame : {1 / 120.f, 1 / 60.f, 1 / 20.f}) {
        SCOPED_TRACE(frame);
        view.Reset();
        Swipe(frame);
        // The turn starts at 180, falls, and goes on from 360 once it passes 0. After 250 degrees
        // it stands at 290, and GetWay gives 540 - 290 = 250.
        const float afterSwipe = GetWay();
        Run(0.5f, frame);
        // Half a second is 30 sixtieths, and 0.95 to the power of 30 is 0.2146: that share of the
        // remaining way must still lie ahead, whatever the length of the frames.
        EXPECT_NEAR(250 - GetWay(), (250 - afterSwipe) * 0.2146f, 0.1f) << "Each sixtieth of a second it loses a twentieth.";
        Run(4, frame);
        EXPECT_NEAR(GetWay(), 250, 0.1f);
    }
}

TEST_F(FigureViewTest, BehindADialogItSlowsDownAndStops)
{
    Swipe();
    Run(4, 1 / 60.f, false);
    EXPECT_NEAR(GetWay(), 250, 0.1f);
    // This finger comes down while touches aren't read. It must not take hold of the figure later
    // either, when the view reads touches again and the finger is still moving.
    Frame(0.02f, {{1, {284, 320}, TouchPhase::Began}}, false);
    for (const float x : {400.f, 600.f, 800.f})
        Frame(0.02f, {{1, {x, 320}}}, false);
    Frame(0.02f, {{1, {900, 320}}});
    Run(0.5f);
    EXPECT_NEAR(GetWay(), 250, 0.1f) << "That finger was for the dialog.";
}

TEST_F(FigureViewTest, AFingerOnAButtonIsForTheButtonButMarkersLetItTurnTheFigure)
{
    Key& button = Add<Key>(desk, {200, 100});
    const auto drag = [&] {
        view.Reset();
        Press(middle);
        for (const float x : {580.f, 620.f, 680.f})
            Frame(0.02f, {{1, {x, 320}}});
        const bool wasDragging = view.IsDragging();
        Lift({680, 320});
        // A second without fingers gives any leftover momentum time to show, so a turn of exactly
        // 180 proves that nothing of the drag was taken.
        Run(1);
        return wasDragging;
    };
    World::Frame(0.1f);
    EXPECT_FALSE(drag());
    EXPECT_EQ(view.GetTurn(), 180);
    button.GetSceneObject().AddComponent<FloatHUDBase>();
    EXPECT_TRUE(drag());
    EXPECT_NE(view.GetTurn(), 180);
}

TEST_F(FigureViewTest, TwoFingersEnlargeItAndTheCloserHeLooksTheFurtherHeCanTilt)
{
    struct Case {
        float from, to; ///< the distance of the fingers
        float fieldOfView, lowest, highest;
    };
    // The field of view starts at 15 and is divided by how much the distance grows: 15 / 1.5 = 10.
    // The other two cases would give 0.75 and 300, and stop at the limits 8 and 35. The limits of
    // the tilt run evenly between those ends: at 10 it is 25/27 of the way from 35 to 8, so the
    // lowest is -4 - 10 * 25/27 = -13.26 and the highest -4 + 11 * 25/27 = 6.19.
    for (const Case& each : {Case{100, 150, 10, -13.26f, 6.19f}, Case{20, 400, 8, -14, 7}, Case{400, 20, 35, -4, -4}}) {
        SCOPED_TRACE(each.fieldOfView);
        view.Reset();
        Press({568 - each.from / 2, 320}, 1);
        Press({568 + each.from / 2, 320}, 2);
        Frame(0.02f, {{1, {568 - each.to / 2, 320}}, {2, {568 + each.to / 2, 320}}});
        Run(4);
        Lift({568 - each.to / 2, 320}, 1);
        Lift({568 + each.to / 2, 320}, 2);
        EXPECT_FALSE(view.WasTapped());
        Run(0.5f);
        EXPECT_NEAR(view.GetFraming().fieldOfView, each.fieldOfView, 0.1f);
        EXPECT_EQ(GetWay(), 0) << "It doesn't whirl about when the fingers leave one after another.";
        for (const float limit : {each.lowest, each.highest}) {
            // Dragging down lowers the tilt, dragging up raises it. Four drags of 600 pixels push
            // against the limit, so the result doesn't depend on where the tilt began.
            const float way = limit == each.lowest ? 600 : -600;
            for (int i = 0; i < 4; ++i) {
                Press({100, 320 - way / 2});
                Frame(0.02f, {{1, {100, 320 - way / 3}}});
                Frame(0.02f, {{1, {100, 320 + way / 2}}});
                Lift({100, 320 + way / 2});
                Run(0.5f);
            }
            EXPECT_NEAR(view.GetFraming().tilt, limit, 0.1f);
        }
    }
}

TEST_F(FigureViewTest, ItGlidesToACloseUpUndisturbed)
{
    view.SetFraming(FigureView::FindCloseUp("helmet"), FigureView::Pace::Gliding);
    Run(0.5f);
    EXPECT_NEAR(view.GetFraming().fieldOfView, 13, 0.1f) << "Half the way from 15.";
    // The swipe begins in the middle of the glide. It must neither stop the glide nor leave a turn
    // behind, so the way is 0 at the end.
    Swipe();
    Run(0.5f);
    EXPECT_FALSE(view.IsGliding());
    EXPECT_EQ(view.GetFraming().tilt, -11.14f);
    EXPECT_EQ(view.GetFraming().closeness, 1);
    EXPECT_EQ(GetWay(), 0);
    Press({284, 320});
    Lift({284, 320});
    EXPECT_TRUE(view.WasTapped());
    Run(0.1f);
    EXPECT_FALSE(view.WasTapped());
}

} // namespace
