/*
 * Checks where the map's cameras stand, by numbers worked out beforehand. One test gives a
 * controller a point to look at and reads the camera's place and direction, the other sets an
 * animator to a moment and reads its place after one frame.
 */
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "frontend/map/MapCameraAnimator.h"
#include "frontend/map/XUITouchController.h"

namespace
{

// Each failure prints the actual place, as the distance alone wouldn't tell which axis is off.
void ExpectNear(Vector3 actual, Vector3 expected)
{
    EXPECT_LT(Distance(actual, expected), 0.001f) << actual.x << " " << actual.y << " " << actual.z;
}

TEST(MapCamerasTest, TheMapIsSeenFromAboveAndNeverBeyondItsEdge)
{
    World::Reset();
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    auto& controller = SceneObject::Create("Controller").AddComponent<XUITouchController>();
    controller.camHeight = 1;
    controller.UpdateMapCamera(camera, {0, 0, 6});
    // The camera looks down at 50 degrees from 10 away: 10 * 0.76604 = 7.6604 above the point, and
    // 6 + 10 * 0.64279 = 12.4279 along z.
    ExpectNear(camera.GetTransform().GetPosition(), {0, 7.6604f, 12.4279f});
    ExpectNear(camera.GetTransform().GetForward(), {0, -0.76604f, -0.64279f});
    controller.camHeight = 0;
    controller.UpdateMapCamera(camera, {9, 1, -3});
    // At height 0 the distance is 15, so 11.4907 up and 9.6418 back. The point itself is held at
    // the edge: x goes from 9 to 4 and z from -3 to 2.5, while y stays 1.
    ExpectNear(camera.GetTransform().GetPosition(), {4, 1 + 11.4907f, 2.5f + 9.6418f});
}

TEST(MapCamerasTest, AnAnimationLeadsTheCameraFromStopToStop)
{
    struct Case {
        MapCameraAnimator::AnimTypes type;
        float time;
        Vector3 expected;
    };
    using enum MapCameraAnimator::AnimTypes;
    const Vector3 start(1, 2, -3), end(11, 22, -33);
    // Zoom1 at 1.5 is halfway from (11, 2, -7) to the end, hence y 12 and z -20. At 0 and at 2
    // it's at the start. The enumerator World hides the class of that name here, so the class
    // needs its leading colons.
    for (const Case& each :
         {Case{Zoom1, 1.5f, {11, 12, -20}}, Case{Zoom1, 2, start}, Case{Zoom1, 0, start}, Case{Zoom2, 2.25f, {3.5f, 22, -7}},
          Case{World, 4.5f, {6, 32, -9}}, Case{World, 7.5f, {11, 22, -21}}, Case{World, 8, start}}) {
        ::World::Reset();
        auto& animator = SceneObject::Create("Camera").AddComponent<MapCameraAnimator>();
        animator.animType = each.type;
        animator.StartPos = start;
        animator.Zoom1 = -7;
        animator.Zoom2 = -9;
        animator.GetTransform().SetLocalPosition(start);
        ::World::Frame(0.02f);
        animator.SetEndPos(end);
        // Set right before the frame, so that the place belongs to this moment and not to the time
        // that has passed since the animation began.
        animator.animationTime = each.time;
        ::World::Frame(0.02f);
        ExpectNear(animator.GetTransform().GetLocalPosition(), each.expected);
    }
}

} // namespace
