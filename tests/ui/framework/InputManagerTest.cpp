/*
 * Checks how raw touches become the fingers that the interface sees. Tests send touches and keys
 * to Input, and World::Frame() lets the InputManager take them in, so each result shows after a
 * frame. A lifted finger is still there for one frame, as ended, and gone in the next. Positions,
 * speeds, claims on fingers, the second finger made with Alt and the screen's orientation are
 * looked at in turn.
 */
#include "ui/framework/input/InputManager.h"

#include "engine/World.h"

using Zub::InputManager;

namespace
{

class InputManagerTest : public testing::Test
{
protected:
    InputManagerTest()
    {
        World::Reset();
        // The size must be right before the manager is created. The mirrored positions below are
        // reckoned from 1280 by 720.
        ResetScreen();
        InputManager::Create();
    }
    ~InputManagerTest() override { ResetScreen(); }

    /// Tests with a window of their own leave its size behind.
    static void ResetScreen()
    {
        Screen::width = 1280;
        Screen::height = 720;
        Screen::orientation = ScreenOrientation::Unknown;
    }

    static void Send(int finger, TouchPhase phase, Vector2 position)
    {
        Input::Send(Touch{.fingerId = finger, .position = position, .phase = phase});
    }
};

} // namespace

TEST_F(InputManagerTest, FollowsAFingerWithoutAJump)
{
    struct Step {
        TouchPhase phase;
        float sent, position, speed;
    };
    // The first move of 12 doesn't shift the finger but is kept as an offset, so 130 becomes 130 -
    // 12 = 118. The speed follows the raw touch: 12 / 0.1 = 120, then 18 / 0.1 = 180.
    for (const Step& step : {Step{TouchPhase::Began, 100, 100, 0}, Step{TouchPhase::Moved, 112, 100, 120},
                             Step{TouchPhase::Moved, 130, 118, 180}, Step{TouchPhase::Ended, 130, 118, 0}}) {
        SCOPED_TRACE(step.sent);
        Send(5, step.phase, {step.sent, 100});
        World::Frame(0.1f);
        EXPECT_EQ(InputManager::FingerID(0), 5);
        EXPECT_EQ(InputManager::TouchPosition(0), (Vector2{step.position, 100}));
        EXPECT_NEAR(InputManager::TouchVelocity(0).x, step.speed, 0.01f);
        EXPECT_EQ(InputManager::TouchStartPosition(), (Vector2{100, 100}));
    }
    EXPECT_TRUE(InputManager::TouchEnded(0));
    World::Frame(0.1f);
    EXPECT_EQ(InputManager::TouchCount(), 0);
    EXPECT_EQ(InputManager::FingerID(0), -1);
    EXPECT_FALSE(InputManager::TouchActive(0) || InputManager::TouchEnded(0));
}

TEST_F(InputManagerTest, AQuickFingerCountsOnASlowDevice)
{
    Send(5, TouchPhase::Began, {100, 100});
    World::Frame(0.2f);
    Send(5, TouchPhase::Moved, {500, 100});
    World::Frame(0.2f);
    // Were the whole first move kept as an offset, the finger would still stand at 100. At most 40
    // of the 400 may be lost.
    EXPECT_NEAR(InputManager::TouchPosition(0).x, 500, 40);
    EXPECT_EQ(InputManager::TouchPosition(0).y, 100);
}

TEST_F(InputManagerTest, AFingerBelongsToWhoClaimedItUntilItIsLifted)
{
    Send(1, TouchPhase::Began, {100, 100});
    Send(2, TouchPhase::Began, {300, 200});
    World::Frame(0.1f);
    EXPECT_EQ(InputManager::AverageTouchPosition(), (Vector2{200, 150}));
    // Claims go by the finger's ID, not its index, which changes below.
    InputManager::LogUsedFingerID(2);
    Send(1, TouchPhase::Ended, {100, 100});
    World::Frame(0.1f);
    // The first frame reports finger 1 as ended and the second removes it, so finger 2 moves up
    // from index 1 to 0 and keeps its claim.
    World::Frame(0.1f);
    EXPECT_EQ(InputManager::FingerIndex(2), 0);
    EXPECT_TRUE(InputManager::GetIsUsedFingerID(2));
    EXPECT_FALSE(InputManager::GetIsUsedFingerID(1));

    // The finger begins anew although it was never lifted, and that frees it from its claim.
    InputManager::ForceReactivateTouches();
    World::Frame(0.1f);
    EXPECT_TRUE(InputManager::TouchBegan(0));
    EXPECT_FALSE(InputManager::GetIsUsedFingerID(2));
    InputManager::LogUsedFingerID(2);
    // A canceled touch gives up its claim just as a lifted one does, within the same frame.
    Send(2, TouchPhase::Canceled, {300, 200});
    World::Frame(0.1f);
    EXPECT_FALSE(InputManager::GetIsUsedFingerID(2));
}

TEST_F(InputManagerTest, AFingerThatWasForgottenStaysWhereItIs)
{
    Send(1, TouchPhase::Began, {100, 100});
    World::Frame(0.1f);
    // Pausing makes the manager forget its fingers. The next move comes without a beginning, so
    // the finger appears where it is, with no offset and without counting as begun.
    World::SetPaused(true);
    World::SetPaused(false);
    Send(1, TouchPhase::Moved, {150, 100});
    World::Frame(0.1f);
    EXPECT_EQ(InputManager::TouchPosition(0), (Vector2{150, 100}));
    EXPECT_FALSE(InputManager::TouchBegan(0));
}

TEST_F(InputManagerTest, AnAltKeyAddsAFingerOppositeToTheMouse)
{
    Input::Send(KeyChange{KeyCode::LeftAlt, true});
    Send(Touch::mouse, TouchPhase::Began, {400, 300});
    World::Frame(0.1f);
    ASSERT_EQ(InputManager::TouchCount(), 2);
    // The second finger is the mouse mirrored at the screen's centre: 1280 - 400 = 880 and 720 -
    // 300 = 420.
    EXPECT_EQ(InputManager::TouchPosition(1), (Vector2{880, 420}));
    EXPECT_TRUE(InputManager::TouchBegan(1));
    Send(Touch::mouse, TouchPhase::Moved, {500, 300});
    // Dividing the distance by this time would give no usable speed, so the speed has to be zero
    // while the positions still follow.
    World::Frame(0); // A frame of no length.
    EXPECT_EQ(InputManager::TouchPosition(0), (Vector2{500, 300}));
    EXPECT_EQ(InputManager::TouchPosition(1), (Vector2{780, 420}));
    EXPECT_EQ(InputManager::TouchVelocity(0), Vector2::zero);
    // Releasing the key lifts the mirrored finger, and the mouse's own stays.
    Input::Send(KeyChange{KeyCode::LeftAlt, false});
    World::Frame(0.1f);
    EXPECT_TRUE(InputManager::TouchEnded(1));
    World::Frame(0.1f);
    EXPECT_EQ(InputManager::TouchCount(), 1);
}

TEST_F(InputManagerTest, TheOrientationAgreesWithTheScreen)
{
    using enum ScreenOrientation;
    struct Case {
        int width, height;
        ScreenOrientation reported, wanted;
    };
    // The order matters. A reported orientation that contradicts the screen's shape is ignored and
    // the last fitting one stays, so the third case keeps LandscapeRight from the second. Without
    // one that fits, the shape decides.
    for (const Case& each : {Case{1280, 720, Unknown, LandscapeLeft}, Case{1280, 720, LandscapeRight, LandscapeRight},
                             Case{1280, 720, Portrait, LandscapeRight}, Case{720, 1280, Unknown, Portrait},
                             Case{720, 1280, PortraitUpsideDown, PortraitUpsideDown}}) {
        Screen::width = each.width;
        Screen::height = each.height;
        Screen::orientation = each.reported;
        World::Frame(0.1f);
        EXPECT_EQ(InputManager::Orientation(), each.wanted);
    }
}
