/*
 * Checks that cameras draw into the place of their element, straight onto the screen or through a
 * texture, and that helper components follow a camera. The viewport writes its results into the
 * camera itself, such as its pixel rectangle, target, scale and enabled state, so the tests change
 * the viewport and then read the camera back. The last test compares a rendered frame with a
 * stored picture.
 */
#include "ui/framework/viewport/UIViewport.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/binding/UIValueBinding.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/framework/viewport/UICameraFollowers.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/framework/viewport/UIViewportOffset.h"

namespace
{

Camera& AddCamera(Vector3 position = {})
{
    auto& camera = SceneObject::Create("View").AddComponent<Camera>();
    camera.GetTransform().SetLocalPosition(position);
    return camera;
}

} // namespace

TEST(UIViewportTest, ShowsTheSameWhereverItIs)
{
    const TouchScreen ui;
    auto& viewport = ui.Add<UIViewport>(ui.desk, {200, 100});
    Camera& camera = AddCamera();
    viewport.SetViewCameras({&camera, nullptr});
    World::Frame(0.1f);
    const Vector3 inMiddle = camera.WorldToScreen({0, 0, 5});
    const Vector3 aside = camera.WorldToScreen({1, 0.5f, 5});
    EXPECT_NEAR(Distance(inMiddle, {568, 320, 5}), 0, 0.1f);
    // At a distance of 5 the view covers 5 * 1.732 = 8.66 units over its 100 pixels, so half a
    // unit is about 5.77 pixels. The sideways step is a whole unit and so twice as long.
    EXPECT_NEAR(aside.y - inMiddle.y, 100 * 0.5f / (5 * std::sqrt(3.f)), 0.1f) << "60 degrees: the tangent of the whole angle";
    EXPECT_NEAR(aside.x - inMiddle.x, 2 * (aside.y - inMiddle.y), 0.1f);

    // Each offset pushes part of the view over an edge: at -520 it spans -52 to 148 across. The
    // rest must be cropped, not squeezed, so a point moves by exactly the offset. Offsets count
    // downwards and screen points upwards, hence the minus.
    for (const Vector2 offset : {Vector2{-520, 0}, {520, 0}, {0, -300}, {0, 300}, {-520, 300}}) {
        viewport.SetOffset(offset);
        World::Frame(0.1f);
        EXPECT_NEAR(Distance(camera.WorldToScreen({1, 0.5f, 5}), aside + Vector3{offset.x, -offset.y, 0}), 0, 0.1f) << offset.x;
    }
    viewport.SetOffset({-700, 0}); // All of it is beside the screen.
    World::Frame(0.1f);
    EXPECT_EQ(camera.GetPixelRect().width, 0);
    viewport.SetOffset({});
    viewport.SetVisibility(UIElement::VisibilityType::Hidden);
    World::Frame(0.1f);
    EXPECT_EQ(camera.GetPixelRect().width, 0);
}

TEST(UIViewportTest, SwitchesItsCamerasToThePicture)
{
    const TouchScreen ui;
    auto& viewport = ui.Add<UIViewport>(ui.desk, {200, 100});
    Camera& camera = AddCamera();
    viewport.SetViewCameras({&camera});
    viewport.SetTextureSize(64);
    viewport.SetRenderMode(UIViewport::RenderModeType::RenderTexture);
    viewport.SetFitToAspect(true);
    World::Frame(0.1f);
    EXPECT_FALSE(camera.IsEnabled());
    ASSERT_TRUE(camera.target);
    EXPECT_EQ(camera.target->GetWidth(), 64);
    // The element's aspect is 200 / 100 = 2, which over 1.78 gives a scale of about 1.124.
    EXPECT_NEAR(camera.GetTransform().GetLocalScale().x, 2 / 1.78f, 0.001f);
    Camera& later = AddCamera();
    viewport.SetViewCameras({&camera, &later});
    EXPECT_FALSE(later.IsEnabled()) << "It would also draw over the screen.";
    viewport.SetFitToAspect(false);
    viewport.SetRenderMode(UIViewport::RenderModeType::Camera);
    World::Frame(0.1f);
    EXPECT_TRUE(camera.IsEnabled());
    EXPECT_FALSE(camera.target);
    EXPECT_EQ(camera.GetTransform().GetLocalScale(), Vector3::one);
}

TEST(UIViewport3DTest, LocksItsCameraToTheElement)
{
    using enum UIViewport3D::CameraLockType;
    struct Case {
        UIViewport3D::CameraLockType lock;
        bool orthographic;
        float angle, distance, size; ///< of the camera afterwards
    };
    // Half the element's height is 100. With the distance kept at 400, the angle becomes 2 *
    // atan(100 / 400) = 28.07 degrees; with the angle kept at 60, the distance becomes 100 /
    // tan(30) = 173.2. An orthographic camera stays at 400 and takes the 100 as its size.
    for (const Case& each : {Case{Free, false, 60, 400, 5},
                             {LockToElement, false, 28.07f, 400, 5},
                             {LockToElementKeepFOV, false, 60, 173.2f, 5},
                             {LockToElementKeepFOV, true, 60, 400, 100}}) {
        const TouchScreen ui;
        auto& viewport = ui.Add<UIViewport3D>(ui.desk, {300, 200});
        Camera& camera = AddCamera({7, 7, -400});
        camera.orthographic = each.orthographic;
        viewport.SetViewCamera(&camera);
        viewport.SetCameraLock(each.lock);
        World::Frame(0.1f);
        EXPECT_NEAR(camera.fieldOfView, each.angle, 0.01f);
        EXPECT_NEAR(camera.GetTransform().GetPosition().z, -each.distance, 0.1f);
        EXPECT_EQ(camera.orthographicSize, each.size);
        EXPECT_EQ(camera.GetTransform().GetPosition().x, each.lock == Free ? 7 : 0);
        EXPECT_NEAR(Distance(camera.GetPixelRect().GetCenter(), ui.middle), 0, 0.1f);
    }
}

TEST(UIViewport3DTest, ACameraGivenLaterDrawsOnlyIntoThePicture)
{
    const TouchScreen ui;
    auto& viewport = ui.Add<UIViewport3D>(ui.desk, {200, 100});
    viewport.SetRenderMode(UIViewport3D::RenderModeType::RenderTexture);
    World::Frame(0.1f);
    Camera& camera = AddCamera();
    // No frame runs from here on, as both setters have to switch the camera at once.
    viewport.SetViewCamera(&camera);
    EXPECT_FALSE(camera.IsEnabled());
    viewport.SetRenderMode(UIViewport3D::RenderModeType::Camera);
    EXPECT_TRUE(camera.IsEnabled());
}

TEST(UIViewport3DTest, BindingsHearOfTheSizeOfItsPicture)
{
    const TouchScreen ui;
    auto& viewport = ui.Add<UIViewport3D>(ui.desk, {200, 100});
    int heard = 0;
    // Only a setter is given, and the binding isn't kept here because the viewport holds on to it.
    std::make_shared<UiValueBinding<int>>()->BindTo(&viewport, "RenderSize", Bind([&](int value) { heard = value; }), {});
    reflect::SetMember(viewport.GetType(), &viewport, "RenderSize", 256);
    EXPECT_EQ(heard, 256);
}

TEST(UIViewportOffsetTest, SlidesWhatIsHalfBesideTheScreen)
{
    World::Reset();
    Camera& camera = AddCamera();
    auto& slide = SceneObject::Create("Model").AddComponent<OffsetXInClippedViewport>();
    slide.camera = &camera;
    // The shift is 120 times the viewport's x, so -0.25 gives -30.
    for (const auto& [x, place] : {std::pair(0.f, 0.f), {-0.25f, -30.f}, {-1.f, -120.f}, {0.25f, 30.f}}) {
        camera.viewport = {x, 0, 1, 1};
        World::Frame(0.1f);
        EXPECT_NEAR(slide.GetTransform().GetLocalPosition().x, place, 0.01f) << x;
    }
    // An empty viewport has to bring the object back to 0 from the 30 of the last step, not shift
    // it by -60.
    camera.viewport = {-0.5f, 0, 0, 0};
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_EQ(slide.GetTransform().GetLocalPosition().x, 0);
}

TEST(UICameraFollowersTest, FollowCamerasAndObjects)
{
    World::Reset();
    Camera& map = AddCamera({3, 4, -10});
    map.orthographicSize = 8;
    map.cullingMask = 1 << 14;
    auto& copy = AddCamera();
    auto& follower = copy.GetSceneObject().AddComponent<UICopyCameraSettingsFromCamera>();
    // The follower gets no pointer to its source, only the name of a layer. The name is set after
    // the component was added, so switching it off and on lets it start again with the name known.
    follower.sourceLayer = "zubui_3D";
    follower.SetEnabled(false);
    follower.SetEnabled(true);
    auto& child = SceneObject::Create("Child", &map.GetTransform()).AddComponent<Camera>();
    child.GetSceneObject().AddComponent<UICopyCameraSettingsFromParent>();
    auto& marker = SceneObject::Create("Marker").AddComponent<WorldToUISpace>();
    marker.SetMapCamera(&map);
    marker.SetGoEffectRoot(&SceneObject::Create("Target"));
    marker.GetGoEffectRoot()->GetTransform().SetLocalPosition({3, 4, 0});
    World::Frame(0.1f);
    EXPECT_TRUE(copy.orthographic);
    EXPECT_EQ(copy.orthographicSize, 8);
    EXPECT_EQ(copy.GetTransform().GetPosition(), Vector3(3, 4, -10));
    EXPECT_EQ(child.orthographicSize, 8);
    // The target at (3, 4, 0) seen from the map's camera at (3, 4, -10) is at (0, 0, 10).
    EXPECT_NEAR(Distance(marker.GetTransform().GetLocalPosition(), {0, 0, 10}), 0, 0.01f);
    map.SetEnabled(false);
    World::Frame(0.1f);
    EXPECT_FALSE(child.IsEnabled());
}

using UIViewportPictureTest = PictureTest;

/// A red square in the upper right quarter of the view: on the screen; as a picture, clipped and turned; and as one that was kept.
TEST_F(UIViewportPictureTest, ShowsWhatTheCameraSees)
{
    UIManager::Create();
    auto& root = UIElement::Create<UIRoot>();
    auto& screen = SceneObject::Create("Screen").AddComponent<Camera>();
    // The screen's camera sees layer 0 alone and the viewports' cameras layer 1 alone, so the
    // model shows up only inside the viewports.
    screen.cullingMask = 1;
    root.SetCameraUI(&screen);
    auto& canvas = UIElement::Create<UICanvas>(&root);

    auto& square = World::CreateAsset<Mesh>();
    // One corner lies at the origin, which the cameras face, so the square extends up and to the
    // right from the middle of the view.
    square.SetVertices(std::array<Vector3, 4>{{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}});
    square.SetTriangles(std::array{0, 1, 2, 0, 2, 3});
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/DiffuseSolid"));
    material.SetColor("_TintColor", {0.5f, 0, 0, 0.5f});
    SceneObject& model = SceneObject::Create("Model");
    model.SetLayer(1);
    model.AddComponent<MeshFilter>().mesh = &square;
    model.AddComponent<MeshRenderer>().SetMaterial(&material);

    for (int i = 0; i < 3; ++i) {
        Camera& camera = AddCamera({0, 0, -2});
        camera.cullingMask = 1 << 1;
        camera.backgroundColor = {0.1f, 0.3f, 0.6f, 1};
        camera.depth = 1;
        auto& window = TouchScreen::Add<UIDecorator>(canvas, {300, 300});
        window.SetOffsetXY({float(50 + 370 * i), 170});
        // Only the middle window clips, as its picture is turned and the corners would stick out.
        window.SetClipContents(i == 1);
        window.SetClipMethod(UIClipper::ClipMethod::Complex);
        auto& viewport = TouchScreen::Add<UIViewport3D>(window, {300, 300});
        viewport.SetViewCamera(&camera);
        if (i > 0)
            viewport.SetRenderMode(UIViewport3D::RenderModeType::RenderTexture);
        if (i == 1)
            viewport.SetAngle(30);
        if (i == 2)
            viewport.SetOneShotRenderMode(UIViewport3D::OneShotRenderModeType::Capture);
    }
    // The third viewport has to capture its picture while the tint is still red, so these frames
    // come before the change of colour.
    World::Frame(0.1f);
    World::Frame(0.1f);
    material.SetColor("_TintColor", {0.5f, 0.5f, 0, 0.5f}); // The kept picture stays red.
    ExpectFrame("ui/framework/Viewports.png");
}
