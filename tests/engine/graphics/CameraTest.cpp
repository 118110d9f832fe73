/*
 * Checks how a camera converts between world, viewport and screen, what its planes let through,
 * and which cameras are listed. Tests build their cameras with MakeCamera, whose fixed pose and
 * target size let the expected numbers be worked out by hand, and then change the settings they
 * are about.
 */
#include "engine/graphics/Camera.h"

#include "engine/World.h"
#include "engine/graphics/Texture.h"

namespace
{

class CameraTest : public testing::Test
{
protected:
    // The list of enabled cameras is shared by the whole process, so cameras of an earlier test
    // would show up in it.
    CameraTest() { World::Reset(); }

    /// At (1, 2, 3), looking along x, and drawing into the right half of a target of 400 x 100 pixels.
    static Camera& MakeCamera()
    {
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.GetTransform().SetPosition({1, 2, 3});
        camera.GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
        camera.target = &World::CreateAsset<RenderTexture>(400, 100);
        // These are fractions of the target: the picture is 200 x 100 pixels and starts at x =
        // 200.
        camera.viewport = {0.5f, 0, 0.5f, 1};
        return camera;
    }

    static void ExpectNear(Vector3 a, Vector3 b)
    {
        EXPECT_NEAR(a.x, b.x, 1e-3f);
        EXPECT_NEAR(a.y, b.y, 1e-3f);
        EXPECT_NEAR(a.z, b.z, 1e-3f);
    }
};

TEST_F(CameraTest, ConvertsPositions)
{
    // Each view is 20 metres high and 40 wide where the distance is 10. The camera's right is -z.
    Camera& perspective = MakeCamera();
    perspective.fieldOfView = 90;
    Camera& flat = MakeCamera();
    flat.orthographic = true;
    flat.orthographicSize = 10;
    Camera& custom = MakeCamera();
    custom.customProjection = Matrix4x4::Perspective(90, 2, 1, 50);
    for (const Camera* camera : {&perspective, &flat, &custom}) {
        // Seen from the camera, this is 10 ahead, 5 up and 10 to the left. So x is 0.5 - 10 / 40 =
        // 0.25 and y is 0.5 + 5 / 20 = 0.75, or 200 + 0.25 * 200 = 250 and 75 in pixels.
        const Vector3 world{11, 7, 13};
        ExpectNear(camera->WorldToViewport(world), {0.25f, 0.75f, 10});
        ExpectNear(camera->WorldToScreen(world), {250, 75, 10});
        ExpectNear(camera->ScreenToWorld({250, 75, 10}), world);
        const Ray ray = camera->ScreenToRay({250, 75});
        EXPECT_LT(Length(Cross(ray.direction, world - ray.origin)), 1e-3f) << "The ray misses the point.";
        // The cross product is also zero for a point behind the origin, so the sign is checked
        // too.
        EXPECT_GT(Dot(ray.direction, world - ray.origin), 0);
    }
    ExpectNear(flat.ScreenToRay({250, 75}).direction, {1, 0, 0});
}

TEST_F(CameraTest, BoundsItsView)
{
    const Camera& camera = MakeCamera();
    const auto isVisible = [&](Vector3 point) { return Bounds{point, {}}.IsVisible(camera.GetPlanes()); };
    EXPECT_TRUE(isVisible({11, 2, 3}));
    EXPECT_FALSE(isVisible({-9, 2, 3}));
    EXPECT_FALSE(isVisible({11, 20, 3}));
    EXPECT_FALSE(isVisible({1.1f, 2, 3})) << "This is nearer than the near end.";

    Camera& outside = MakeCamera();
    outside.viewport = {-0.25f, 0.5f, 0.5f, 1};
    // The rectangle is cut to the target: x from -100 to 100 becomes 0 to 100, and y from 50 to
    // 150 becomes 50 to 100.
    EXPECT_EQ(outside.GetPixelRect(), (Rect{0, 50, 100, 50}));
}

TEST_F(CameraTest, ListsEnabledCameras)
{
    Camera& last = MakeCamera();
    last.depth = 2;
    Camera& first = MakeCamera();
    Camera& main = MakeCamera();
    main.GetSceneObject().SetTag("MainCamera");
    Camera& disabled = MakeCamera();
    disabled.SetEnabled(false);
    // Greater depth comes later, and the two cameras of equal depth keep the order they were made
    // in.
    EXPECT_EQ(std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()), (std::vector{&first, &main, &last}));
    EXPECT_EQ(Camera::GetMain(), &main);
    main.GetSceneObject().SetActive(false);
    // Switching off the object is enough, though the camera component itself was not disabled.
    EXPECT_EQ(Camera::GetMain(), nullptr);
}

} // namespace
