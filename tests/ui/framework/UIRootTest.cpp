/*
 * Checks how a UIRoot gets its size, scale, depth and layer from the screen, its camera and its
 * settings, and how its tree is laid out in a frame. Changes made to elements take effect when
 * World::Frame runs the layout, so the tests change something, let a frame pass and read the
 * render sizes or transforms. Restless and Watcher disturb that cycle on purpose, one from within
 * the arranging and one from the calls around it. The last tests cover bindings by name and roots
 * that a UICamera carries along.
 */
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "tests/ui/framework/Probe.h"
#include "ui/framework/element/UIBinding.h"
#include "ui/framework/element/UILayer.h"
#include "ui/framework/root/UICamera.h"
#include "ui/framework/view/UICollisionPlane.h"

namespace
{

Camera& GiveCamera(UIRoot& root)
{
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    root.SetCameraUI(&camera);
    return camera;
}

/// Wants to be measured again when it's arranged, as some panels do.
class Restless final : public UIElement
{
    REFLECTED_OBJECT(Restless)

public:
    int left = 0; ///< how often

protected:
    Size ArrangeOverride(Size size) override
    {
        // The counter bounds the new measuring, so the layout comes to rest after that many
        // rounds.
        if (left > 0) {
            --left;
            InvalidateMeasure();
        }
        return size;
    }
};
DESCRIBE(Restless, UIElement){};

/// Changes an element in each frame, and looks at it at the end.
class Watcher final : public Component
{
    REFLECTED_OBJECT(Watcher)

public:
    // The change comes before the layout of the frame and the look after it, so the width seen
    // must already be the new one.
    void EachFrame() override { element->SetWidth(element->GetWidth() + 1); }
    void EachFrameLate() override { seen = element->GetRenderSize().width; }

    Ref<UIElement> element;
    float seen = 0;
};
DESCRIBE(Watcher, Component){};

} // namespace

TEST(UIRootTest, FillsTheScreenOfItsCamera)
{
    struct Case {
        int width, height;
        Size wanted;
    };
    // SD has at least 1136 × 640 units and HD twice that; one side is kept and the other follows
    // the screen's shape. 1280 × 720 keeps the height, and the width is 640 × 1280 / 720 =
    // 1137.78. 1024 × 768 would be only 853 wide that way, so it keeps the width, and the height
    // is 1136 × 768 / 1024 = 852.
    for (const Case& each : {Case{1280, 720, {1137.7778f, 640}}, Case{1024, 768, {1136, 852}}, Case{720, 1280, {1136, 2019.5555f}},
                             Case{1920, 1080, {2275.5555f, 1280}}, Case{2048, 1536, {2272, 1704}}}) {
        SCOPED_TRACE(each.width);
        const Interface ui(each.width, each.height);
        World::Frame(0.1f); // It may get its camera later.
        World::Frame(0.1f);
        const Camera& camera = GiveCamera(*ui.root);
        World::Frame(0.1f);
        const Size size = ui.root->GetRenderSize();
        EXPECT_FLOAT_EQ(size.width, each.wanted.width);
        EXPECT_FLOAT_EQ(size.height, each.wanted.height);
        // Its corners are those of the screen.
        const Transform& transform = ui.root->GetTransform();
        // In the root y goes up from its centre, so this is the upper left corner, which on the
        // screen is at x 0 and y its full height.
        const Vector3 corner = camera.WorldToScreen(transform.TransformPoint({-size.width / 2, size.height / 2, 0}));
        EXPECT_NEAR(corner.x, 0, 0.01f);
        EXPECT_NEAR(corner.y, each.height, 0.01f);
    }
}

TEST(UIRootTest, FollowsTheScreen)
{
    const Interface ui;
    GiveCamera(*ui.root);
    auto& probe = UIElement::Create<Probe>(ui.root);
    probe.SetWidth(100);
    World::Frame(0.1f);
    Screen::width = 2048;
    Screen::height = 1536;
    World::Frame(0.1f);
    EXPECT_EQ(ui.root->GetRenderSize(), (Size{2272, 1704}));
    EXPECT_EQ(probe.GetRenderSize().width, 200);
    UIManager::forceLowDefinition = true;
    UIManager::CalculateDefinition();
    World::Frame(0.1f);
    EXPECT_EQ(ui.root->GetRenderSize(), (Size{1136, 852}));
    EXPECT_EQ(probe.GetRenderSize().width, 100);
}

TEST(UIRootTest, ShowsWhatChangedInTheSameFrame)
{
    const Interface ui;
    auto& watcher = SceneObject::Create("Watcher").AddComponent<Watcher>(); // Before any element.
    watcher.element = &UIElement::Create<Probe>(&UIElement::Create<UIRoot>());
    watcher.element->SetWidth(10);
    for (int frame = 1; frame < 4; ++frame) {
        World::Frame(0.1f);
        EXPECT_EQ(watcher.seen, 10 + frame);
    }
}

TEST(UIRootTest, KeepsTheOrderOfDepthInTheWorld)
{
    const Interface ui(1920, 1080);
    ui.root->SetIs3DUI(true);
    ui.root->SetZIndexScale(0.5f);
    auto& probe = UIElement::Create<Probe>(ui.root);
    const auto getDepth = [&] {
        World::Frame(0.1f);
        return -probe.GetTransform().GetLocalPosition().z;
    };
    probe.SetZIndex(3);
    // That's 3 × 0.5 × 2 for HD. The element's own scale, doubled below, has no part in it, and
    // with a Z index scale of 2 it's 3 × 2 × 2 = 12.
    EXPECT_EQ(getDepth(), 3);
    probe.SetScale({2, 2});
    EXPECT_EQ(getDepth(), 3);
    ui.root->SetZIndexScale(2);
    EXPECT_EQ(getDepth(), 12);
}

TEST(UIRootTest, GoesOnInTheNextFrameWithWhatArrangingChanges)
{
    const Interface ui;
    auto& restless = UIElement::Create<Restless>(ui.root);
    World::Frame(0.1f);
    restless.left = 5;
    restless.InvalidateArrange();
    World::Frame(0.1f);
    // One frame makes only so many layout passes. What is left waits for the following frames, so
    // an element that keeps asking can't hold up a frame for good.
    EXPECT_GT(restless.left, 0);
    for (int frame = 0; frame < 4; ++frame)
        World::Frame(0.1f);
    EXPECT_EQ(restless.left, 0);
}

TEST(UIRootTest, AModalOneStandsBeforeAllOthers)
{
    const Interface ui;
    ui.root->SetZIndex(10);
    auto& deep = UIElement::Create<UIDecorator>(ui.root);
    deep.SetZIndex(20);
    auto& ignored = UIElement::Create<Probe>(&deep);
    ignored.SetZIndex(100);
    ignored.SetExcludedFromModalZ(true);
    auto& dialog = UIElement::Create<UIRoot>();
    dialog.SetModal(true);
    // That's 10 for the root, 20 for the deep one and 2 more. The 100 of the ignored one is left
    // out, and once the whole root is excluded only the 2 remain.
    EXPECT_EQ(dialog.GetZIndex(), 32);
    dialog.SetModal(false);
    EXPECT_EQ(dialog.GetZIndex(), 0);
    ui.root->SetExcludeFromModalDepth(true);
    dialog.SetModal(true);
    EXPECT_EQ(dialog.GetZIndex(), 2);
    World::Frame(0.1f);
    const auto& plane = dialog.GetSceneObject().RequireComponent<UICollisionPlane>();
    EXPECT_EQ(plane.GetExtents(), (Vector2{2272, 1280}));
    dialog.SetPassthrough(true);
    EXPECT_FALSE(dialog.GetModal());
}

TEST(UIRootTest, KeepsItsSizeInTheWorld)
{
    const Interface ui;
    ui.root->SetDisplayMode(UIRoot::DisplayModeType::Perspective);
    // 1136 × 0.025 = 28.4 and 640 × 0.025 = 16. Setting the height to 8 halves the scale, and the
    // width follows.
    EXPECT_FLOAT_EQ(ui.root->GetWorldWidth(), 28.4f);
    EXPECT_FLOAT_EQ(ui.root->GetWorldHeight(), 16);
    EXPECT_FLOAT_EQ(ui.root->GetScale().x, 0.025f);
    ui.root->SetWorldHeight(8);
    EXPECT_FLOAT_EQ(ui.root->GetWorldWidth(), 14.2f);
    EXPECT_FLOAT_EQ(ui.root->GetScale().x, 0.0125f);

    ui.root->SetDisplayMode(UIRoot::DisplayModeType::Orthographic);
    ui.root->SetIs3DUI(true);
    for (const int height : {1080, 720}) { // HD has twice as many units.
        Screen::height = height;
        World::Frame(0.1f);
        EXPECT_EQ(ui.root->GetScale().x * UIManager::GetDefinitionScalar(), 1);
    }
}

TEST(UIRootTest, MovesItsObjectsToItsLayer)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>(ui.root);
    SceneObject& elsewhere = SceneObject::Create("Elsewhere", &probe.GetTransform());
    elsewhere.SetLayer(7);
    ui.root->SetLayer(5);
    EXPECT_EQ(probe.GetSceneObject().GetLayer(), 5);
    EXPECT_EQ(elsewhere.GetLayer(), 7);
    EXPECT_EQ(UIRoot::CalculateRootLayers(), 1 << 5);

    // What comes later, too, unless its layer has a purpose of its own.
    for (const auto& [layer, expected] : {std::pair(0, 5), {8, 5}, {23, 23}}) {
        auto& row = UIElement::Create<Probe>();
        row.GetSceneObject().SetLayer(layer);
        row.GetTransform().SetParent(&ui.root->GetTransform());
        ui.root->AddChild(&row);
        EXPECT_EQ(row.GetSceneObject().GetLayer(), expected);
    }
}

TEST(UIRootTest, PullsItsViewportOntoTheScreen)
{
    const Interface ui;
    Camera& camera = GiveCamera(*ui.root);
    ui.root->SetViewportClipAdjust(true);
    camera.viewport = {-0.25f, 0.75f, 0.5f, 0.5f};
    World::Frame(0.1f);
    // The viewport moves by 0.25 of the screen to the right and down, from -0.25 to 0 and from
    // 0.75 to 0.5, and keeps its size. That's half of its own 0.5, so the camera goes half of the
    // root's size further the same way.
    EXPECT_EQ(camera.viewport, (Rect{0, 0.5f, 0.5f, 0.5f}));
    const Vector3 place = camera.GetTransform().GetLocalPosition();
    const Size size = ui.root->GetRenderSize();
    EXPECT_FLOAT_EQ(place.x, size.width / 2 + size.width / 2);
    EXPECT_FLOAT_EQ(place.y, -size.height / 2 - size.height / 2);
    World::Frame(0.1f);
    // The shift must neither grow nor get lost when the update runs again with a viewport that's
    // already pulled in.
    ui.root->ForceUpdate();
    World::Frame(0.1f);
    EXPECT_EQ(camera.GetTransform().GetLocalPosition(), place);
}

TEST(UIRootTest, FindsElementsByTheirNames)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>(ui.root);
    auto& layer = UIElement::Create<UILayer>();
    SceneObject& object = SceneObject::CreateTemplate("Names");
    object.AddComponent<UIDecorator>();
    // One name may stand for several elements, which come back in the order of this list. Asking
    // for a type skips the others, here the probe.
    object.AddComponent<UIBinding>().bindings = {{"Title", &probe}, {"Other", &probe}, {"Title", &layer}};
    const Ref<SceneObject> copy = &World::Instantiate(object, &ui.root->GetTransform());
    EXPECT_EQ(ui.root->GetBinding("Title"), (std::vector<UIElement*>{&probe, &layer}));
    EXPECT_EQ(ui.root->GetFirstBinding<UILayer>("Title"), &layer);
    // Bindings end with the object that brought them, though the probe and the layer still live.
    World::DestroyImmediate(copy);
    EXPECT_EQ(ui.root->GetFirstBinding("Title"), nullptr);
}

TEST(UICameraTest, CarriesTreesBeforeIt)
{
    const Interface ui;
    SceneObject& screen = SceneObject::Create("Screen");
    ui.root->GetTransform().SetParent(&screen.GetTransform());
    auto& camera = SceneObject::Create("Camera").AddComponent<UICamera>();
    camera.GetTransform().SetPosition({100, 0, 0});
    camera.AttachUIRoot(*ui.root);
    camera.AttachUIRoot(*ui.root);
    ui.root->SetPivot({});
    World::Frame(0.1f);
    // With an empty pivot the root's place is half its size away from the camera's axis: 100 +
    // 1136 / 2 = 668 and 640 / 2 = 320, with 35 between them in depth.
    EXPECT_EQ(ui.root->GetTransform().GetPosition(), (Vector3{668, 320, 35}));
    camera.DetatchUIRoot(*ui.root);
    camera.DetatchUIRoot(*ui.root);
    EXPECT_EQ(screen.GetTransform().GetParent(), nullptr);
}
