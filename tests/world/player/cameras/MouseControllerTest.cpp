/*
 * Steers a free-flying camera by two fingers, by the mouse and by keys, and checks how far it
 * turns and moves. Touches and keys go through the global Input and take effect in World::Frame,
 * while the mouse position is handed over directly by UpdateMouseExternal.
 */
#include "world/player/cameras/MouseController.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/input/Input.h"

namespace
{

class MouseControllerTest : public testing::Test
{
protected:
    MouseControllerTest()
    {
        World::Reset();
        flight = &SceneObject::Create("camera").AddComponent<MouseController>();
        World::Frame(0);
    }
    // Input outlives the test, so the W key that is held below would otherwise still be down in
    // the next one.
    ~MouseControllerTest() override { Input::ReleaseAll(); }

    static void Touch(TouchPhase phase, Vector2 first, Vector2 second)
    {
        // Both fingers are sent before the frame, so that it sees them move together. The :: is
        // needed because this method hides the type of the same name.
        Input::Send(::Touch{.fingerId = 1, .position = first, .phase = phase});
        Input::Send(::Touch{.fingerId = 2, .position = second, .phase = phase});
        World::Frame(0.02f);
    }
    Vector3 GetEuler() const { return flight->GetTransform().GetLocalRotation().GetEuler(); }

    Ref<MouseController> flight;
};

TEST_F(MouseControllerTest, TwoFingersTurnAndMoveIt)
{
    Touch(TouchPhase::Began, {100, 100}, {200, 100});
    // Thirty steps of 3 pixels are 90 pixels, or 30 degrees, of which the lagging turn has done
    // about 20.5. The fingers keep their distance of 100, so nothing moves.
    for (int i = 1; i <= 30; ++i)
        Touch(TouchPhase::Moved, {100 - 3.f * float(i), 100}, {200 - 3.f * float(i), 100});
    EXPECT_NEAR(GetEuler().y, 20.5f, 1) << "A degree for three pixels, a little late.";
    EXPECT_EQ(flight->GetTransform().GetPosition(), Vector3::zero);

    // Now the fingers part by 8 pixels a frame around a fixed middle, which moves the camera
    // forward. Five frames of at most ten metres give the limit of 50.
    for (int i = 1; i <= 5; ++i)
        Touch(TouchPhase::Moved, {10 - 4.f * float(i), 100}, {110 + 4.f * float(i), 100});
    const Vector3 place = flight->GetTransform().GetPosition();
    EXPECT_GT(Dot(place, flight->GetTransform().GetForward()), 30);
    EXPECT_LE(Length(place), 50.01f) << "Ten metres in a frame are the most.";
    Touch(TouchPhase::Ended, {0, 100}, {130, 100});
    World::Frame(0.02f);
    const Vector3 end = flight->GetTransform().GetPosition();
    World::Frame(0.02f);
    EXPECT_EQ(flight->GetTransform().GetPosition(), end);
}

TEST_F(MouseControllerTest, TheMouseTurnsItAndKeysMoveIt)
{
    // With false it doesn't turn, but the position is remembered: from 500 to 530 are 30 pixels,
    // hence the 10 degrees below. Downwards, 4500 pixels are cut off at 60 degrees.
    flight->UpdateMouseExternal({500, 500, 0}, false);
    EXPECT_EQ(GetEuler(), Vector3::zero);
    for (int i = 0; i < 40; ++i)
        flight->UpdateMouseExternal({530, 5000, 0}, true);
    EXPECT_NEAR(GetEuler().y, 10, 0.1f);
    EXPECT_NEAR(GetEuler().x, 60, 0.1f) << "It never looks straight down.";

    Input::Send(KeyChange{KeyCode::W, true});
    // Each round lasts one second, in 10 or 50 frames, and must cover keySpeed. The mouse stays
    // where it is, so the path is straight and its length can be measured from end to end.
    for (const int frameRate : {10, 50}) {
        const Vector3 start = flight->GetTransform().GetPosition();
        for (int frame = 0; frame < frameRate; ++frame) {
            World::Frame(1 / float(frameRate));
            flight->UpdateMouseExternal({530, 5000, 0}, true);
        }
        EXPECT_NEAR(Distance(flight->GetTransform().GetPosition(), start), flight->keySpeed, 0.1f);
    }
}

} // namespace
