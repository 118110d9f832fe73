/*
 * Drives UIScrollViewer with touches, wheel turns and calls, and checks where its content comes to
 * rest, who gets the touch and what is drawn. A test typically builds a TouchScreen, adds a window
 * with AddViewer and content with AddStack, and lets a frame pass, because the range to scroll in
 * comes from the layout. Swipe or a setter then starts a motion, and Rest lets it end before the
 * final position is read. Scroll positions grow to the right in x, but fall below 0 towards the
 * bottom in y. The last test compares a rendered picture instead.
 */
#include "ui/framework/controls/UIScrollViewer.h"

#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"

using enum UIScrollViewer::ScrollBarVisibilityType;
using SnapLocation = UIScrollViewer::SnapLocationType;
using Orientation = UIStackPanel::OrientationType;

namespace
{

constexpr Vector2 middle = TouchScreen::middle;

/// A window in the middle of the screen.
UIScrollViewer& AddViewer(UIElement& parent, Size size)
{
    auto& viewer = TouchScreen::Add<UIScrollViewer>(parent, size);
    // Hidden bars take no room and draw nothing, but the content still scrolls; Disabled would
    // stop that axis.
    viewer.SetHorizontalScrollBarVisibility(Hidden);
    viewer.SetVerticalScrollBarVisibility(Hidden);
    return viewer;
}

/// A stack in the window, with that many elements of the same size.
template<class T = UIDecorator>
UIStackPanel& AddStack(UIScrollViewer& viewer, Orientation orientation, int count, Size size)
{
    auto& stack = UIElement::Create<UIStackPanel>(&viewer);
    stack.SetOrientation(orientation);
    for (int i = 0; i < count; ++i)
        TouchScreen::Add<T>(stack, size);
    return stack;
}

/// Has the sprites "Track", 8 pixels wide and 16 high, and "Knob", 4 × 4.
UIAtlas& MakeAtlas()
{
    auto& atlas = World::CreateAsset<UIAtlas>();
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    // 16 × 16 pixels of 4 bytes are the 1024 bytes. The two UV rectangles below belong to the
    // sprites in the order they were added: half of the width is 8 pixels for the Track, and a
    // quarter each way is 4 × 4 for the Knob.
    material.SetTexture("_MainTex",
                        &World::CreateAsset<Texture2D>(Image{.width = 16, .height = 16, .pixels = std::vector<std::uint8_t>(1024, 255)}));
    atlas.GetLODInfoSD().material = &material;
    atlas.AddNewSprite("Track");
    atlas.AddNewSprite("Knob");
    atlas.GetLODInfoSD().spriteUVs = {{.right = 0.5f}, {.left = 0.5f, .right = 0.75f, .bottom = 0.25f}};
    return atlas;
}

/// What the viewer draws: the rectangles, y downwards from its upper left corner.
std::vector<Rect> GetDrawn(const UIScrollViewer& viewer)
{
    std::vector<Rect> drawn;
    const auto* filter = viewer.GetSceneObject().GetComponent<MeshFilter>();
    const auto vertices = filter && filter->mesh ? filter->mesh->GetVertices() : std::span<const Vector3>();
    // Vertices count from the middle of the viewer with y upwards, so half of its size is added
    // and y is turned round.
    const Vector2 corner{viewer.GetRenderSize().width / 2, viewer.GetRenderSize().height / 2};
    // A rectangle is four vertices, of which the first and the third are opposite corners. A
    // viewer without a mesh gives an empty list.
    for (std::size_t i = 0; i + 3 < vertices.size(); i += 4)
        drawn.push_back(
            Rect::FromCorners(corner + Vector2{vertices[i].x, -vertices[i].y}, corner + Vector2{vertices[i + 2].x, -vertices[i + 2].y}));
    return drawn;
}

/// Moves the finger in as many frames of a sixtieth of a second.
void Swipe(Vector2 from, Vector2 to, int frames)
{
    const auto send = [](TouchPhase phase, Vector2 point) {
        Input::Send(Touch{.fingerId = 1, .position = {point.x, float(Screen::height) - point.y}, .phase = phase});
        World::Frame(1 / 60.f);
    };
    send(TouchPhase::Began, from);
    // The first movement is at the starting point, so 120 units in 12 frames make 13 reports, ten
    // units apart. The number of frames must not be 0, as this would divide 0 by 0.
    for (int i = 0; i <= frames; ++i)
        send(TouchPhase::Moved, Lerp(from, to, float(i) / float(frames)));
    send(TouchPhase::Ended, to);
}

// Lets five seconds pass, 300 / 60, in which coasting, springing back and snapping come to their
// end. Tests call it before they look at a final position.
void Rest()
{
    for (int i = 0; i < 300; ++i)
        World::Frame(1 / 60.f);
}

} // namespace

TEST(UIScrollViewerTest, FollowsTheFingerCoastsAndSpringsBack)
{
    const TouchScreen ui;
    UIScrollViewer& viewer = AddViewer(ui.desk, {200, 400});
    AddStack(viewer, Orientation::Vertical, 40, {200, 50});
    World::Frame(1 / 60.f);
    EXPECT_EQ(viewer.GetExtentSize(), Size(200, 2000));

    Swipe(middle, middle - Vector2{0, 120}, 12);
    EXPECT_NEAR(viewer.GetScrollPosition().y, -120 - 10, 0.1f) << "as fast as the finger was, from the moment it's lifted";
    EXPECT_TRUE(viewer.IsMoving());
    World::Frame(1 / 60.f);
    EXPECT_NEAR(viewer.GetScrollPosition().y, -130 - 9, 0.1f);
    Rest();
    // The lift added 10, the frame after it 9, and so on with nine tenths of the step before:
    // together 10 / (1 - 0.9) = 100.
    EXPECT_NEAR(viewer.GetScrollPosition().y, -120 - 100, 0.1f);
    EXPECT_FALSE(viewer.IsMoving());
    viewer.SetScrollPosition({});
    Swipe(middle, middle - Vector2{0, 120}, 12);
    World::Frame(0.5f);
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().y, -120 - 100, 0.1f) << "A long frame takes it no further.";

    viewer.SetTargetPosition({0, -1e6f}, true);
    // A target far beyond the end is held to it: 40 × 50 of content less the 400 of the window are
    // 1600.
    EXPECT_EQ(viewer.GetScrollPosition(), Vector2(0, -1600));
    ui.Press(middle + Vector2{0, 190});
    // The finger goes 490 past the end, but the content only 200, half of the window's 400.
    for (int i = 0; i < 5; ++i)
        ui.Drag(middle - Vector2{0, 300});
    EXPECT_NEAR(viewer.GetScrollPosition().y, -1800, 1) << "At most half of the window shows nothing.";
    ui.Lift(middle - Vector2{0, 300});
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().y, -1600, 0.1f);
}

TEST(UIScrollViewerTest, GoesWithTheWheelOfTheMouse)
{
    const TouchScreen ui;
    UIScrollViewer& outer = AddViewer(ui.desk, {400, 400});
    outer.SetVerticalScrollBarVisibility(Disabled);
    // The outer viewer will hold 200 + 400 units in a window of 400, so it can go 200 to the side;
    // the inner one holds 10 × 50 = 500 and can go 100 down.
    UIStackPanel& columns = AddStack(outer, Orientation::Horizontal, 0, {});
    UIScrollViewer& inner = AddViewer(columns, {200, 400});
    inner.SetHorizontalScrollBarVisibility(Disabled);
    AddStack<Key>(inner, Orientation::Vertical, 10, {200, 50});
    TouchScreen::Add<UIDecorator>(columns, {400, 400});
    World::Frame(1 / 60.f);
    const auto turn = [](Vector2 point, float notches) {
        Input::Send(MouseMove{.position = {point.x, float(Screen::height) - point.y}, .motion = {}});
        Input::Send(WheelTurn{notches});
        Rest();
    };
    const Vector2 left = middle - Vector2{100, 0}, right = middle + Vector2{100, 0};

    turn(left, -1);
    EXPECT_NEAR(inner.GetScrollPosition().y, -80, 0.5f);
    // One notch is 80 units. Five would be 400, but only 20 are left. The rest isn't passed on to
    // the outer viewer, which moves with the next turn, when the inner one is at its end from the
    // start.
    turn(left, -5);
    EXPECT_NEAR(inner.GetScrollPosition().y, -100, 0.5f) << "There is no more.";
    EXPECT_EQ(outer.GetScrollPosition().x, 0);
    turn(left, -1);
    EXPECT_NEAR(outer.GetScrollPosition().x, 80, 0.5f) << "What is around it goes on.";
    turn(right, 4);
    EXPECT_NEAR(outer.GetScrollPosition().x, 0, 0.5f);
    turn({5, 5}, -3);
    EXPECT_NEAR(inner.GetScrollPosition().y, -100, 0.5f);

    UIRoot::SetAllowedElements({&columns});
    turn(right, -1);
    EXPECT_NEAR(outer.GetScrollPosition().x, 0, 0.5f) << "A lesson shows something else.";
    // The restriction must go first, or it alone could hold up the wheel and the dialog would
    // prove nothing.
    UIRoot::SetAllowedElements({});
    auto& dialog = UIElement::Create<UIRoot>();
    dialog.SetCameraUI(ui.root->GetCameraUI());
    dialog.SetModal(true);
    TouchScreen::Add<UIDecorator>(dialog, {50, 50});
    World::Frame(1 / 60.f);
    turn(left, 3);
    EXPECT_NEAR(inner.GetScrollPosition().y, -100, 0.5f) << "A dialog lies over it.";
}

TEST(UIScrollViewerTest, TakesTouchesOverFromWhatItHolds)
{
    const TouchScreen ui;
    UIScrollViewer& viewer = AddViewer(ui.desk, {200, 400});
    // The key is 2000 high and fills the window wherever it's scrolled to, so a touch at the
    // middle meets it first.
    auto& key = dynamic_cast<Key&>(*AddStack<Key>(viewer, Orientation::Vertical, 1, {200, 2000}).GetChildren()[0]);
    World::Frame(1 / 60.f);
    EXPECT_TRUE(UIUtility::GetIsInScrollViewer(&key));
    EXPECT_FALSE(UIUtility::GetIsInScrollViewer(&ui.desk));
    ui.Tap(middle);
    EXPECT_EQ(key.TakeNotes(), "click drag release");
    Swipe(middle, middle - Vector2{0, 120}, 4);
    // The touch began on the key, and then the viewer took it over: the key gets a leave in place
    // of the release.
    EXPECT_EQ(key.TakeNotes(), "click drag leave");
    EXPECT_TRUE(viewer.IsMoving());
    ui.Press(middle);
    EXPECT_EQ(key.TakeNotes(), "click leave") << "A touch stops what moves, and presses nothing.";
    ui.Lift(middle);
    EXPECT_FALSE(viewer.IsMoving());

    viewer.SetHorizontalScrollBarVisibility(Disabled);
    // The viewer can't scroll sideways here, but takes a sideways touch from the key all the same,
    // unless it's told to ignore the tolerance of disabled axes: then the key gets its release.
    for (const bool ignores : {false, true}) {
        viewer.SetIgnoreDisabledScrollTolerance(ignores);
        Swipe(middle, middle + Vector2{50, 0}, 4);
        EXPECT_EQ(key.TakeNotes(), ignores ? "click drag release" : "click drag leave");
    }

    ui.Press(middle);
    ui.Drag(middle - Vector2{0, 50});
    EXPECT_TRUE(viewer.GetMouseCaptured());
    ui.root->ClearInput();
    World::Frame(0.1f);
    EXPECT_FALSE(viewer.HasFocus());
    ui.Lift(middle);
}

TEST(UIScrollViewerTest, TheViewerBehindItGetsWhatItCannotScroll)
{
    struct Case {
        Vector2 way;
        bool passThrough;
        Vector2 inner, outer; ///< how far they scroll
    };
    // From the beginning of the touch to the outer viewer's, ten units or more are lost.
    const Case cases[] = {{{-60, 20}, true, {0, 0}, {40, 0}}, {{-20, -60}, true, {0, -60}, {0, 0}}, {{-60, -20}, false, {0, -20}, {0, 0}}};
    // A touch goes to one viewer as a whole. If it's mostly sideways and may pass through, the
    // outer one gets it and scrolls by two of the three steps, 2 × 20 = 40. If it's mostly
    // vertical, the inner one has it. Without passing through the inner one keeps it too, and
    // scrolls on its own axis alone.
    for (const Case& each : cases) {
        SCOPED_TRACE(each.way.x);
        const TouchScreen ui;
        UIScrollViewer& outer = AddViewer(ui.desk, {400, 400});
        outer.SetVerticalScrollBarVisibility(Disabled);
        auto& row = AddStack(outer, Orientation::Horizontal, 0, {});
        UIScrollViewer& inner = AddViewer(row, {300, 400});
        inner.SetHorizontalScrollBarVisibility(Disabled);
        inner.SetDragPassThrough(each.passThrough);
        ui.Add<UIDecorator>(inner, {300, 1000});
        ui.Add<UIDecorator>(row, {800, 400});
        World::Frame(0.1f);
        ui.Press(middle);
        for (int i = 1; i <= 3; ++i)
            ui.Drag(middle + each.way * (float(i) / 3));
        EXPECT_NEAR(Distance(inner.GetScrollPosition(), each.inner), 0, 0.1f) << inner.GetScrollPosition().y;
        EXPECT_NEAR(Distance(outer.GetScrollPosition(), each.outer), 0, 0.1f) << outer.GetScrollPosition().x;
        EXPECT_EQ(inner.GetMouseCaptured(), each.outer == Vector2());
        ui.Lift(middle + each.way);
    }
}

TEST(UIScrollViewerTest, StaysWithinItsRangeAndLimits)
{
    constexpr Vector2 far{1e6f, 1e6f};
    struct Case {
        const char* name;
        void (*set)(UIScrollViewer& viewer);
        Vector2 first, last; ///< where it can go
    };
    // The content is 600 × 1000 in a window of 200 × 100, so x goes from 0 to 400 and y from 0
    // down to -900. The two vectors of a case are the upper left and lower right ends of its
    // range.
    const Case cases[] = {
        {"all of it", [](UIScrollViewer&) {}, {0, 0}, {400, -900}},
        {"top aligned", [](UIScrollViewer& viewer) { viewer.contentIsTopAligned = true; }, {0, 0}, {400, -900}},
        {"limits",
         [](UIScrollViewer& viewer) {
             // Sideways the limits are places in the content, from -50 to 500. The window's right
             // edge stops at 500, so the last position is 500 - 200 = 300.
             viewer.SetHorizontalLimitMin(-50);
             viewer.SetHorizontalLimitMax(500);
             // Unless the content is top aligned, vertical limits count from its lower edge. The
             // maximum of 900 cuts 1000 - 900 = 100 off the top, and the minimum of 200 is kept
             // from the bottom: -900 + 200 = -700.
             viewer.SetVerticalLimitMin(200);
             viewer.SetVerticalLimitMax(900);
         },
         {-50, -100},
         {400 - 100, -900 + 200}},
        {"limits from above",
         [](UIScrollViewer& viewer) {
             // Here they count from above, so the minimum is the larger number: 200 is the first
             // position and 800 - 100 = 700 the last.
             viewer.contentIsTopAligned = true;
             viewer.SetVerticalLimitMin(800);
             viewer.SetVerticalLimitMax(200);
         },
         {0, -200},
         {400, -700}},
        {"an axis is disabled", [](UIScrollViewer& viewer) { viewer.SetVerticalScrollBarVisibility(Disabled); }, {0, 0}, {400, 0}},
        {"another size",
         [](UIScrollViewer& viewer) {
             // The range comes from the given size in place of the content's: 700 - 200 = 500 and
             // 500 - 100 = 400.
             viewer.SetExtentSizeOverride({700, 500});
             viewer.SetExtentSizeOverrideValid(true);
         },
         {0, 0},
         {500, -400}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        const TouchScreen ui;
        UIScrollViewer& viewer = AddViewer(ui.desk, {200, 100});
        ui.Add<UIDecorator>(viewer, {600, 1000});
        World::Frame(0.1f);
        each.set(viewer);
        // Both targets lie far outside, so what comes back is the end of the range itself. There's
        // no frame between: the settings must count at once.
        viewer.SetTargetPosition({-far.x, far.y}, true);
        EXPECT_EQ(viewer.GetScrollPosition(), each.first) << viewer.GetScrollPosition().x << " " << viewer.GetScrollPosition().y;
        viewer.SetTargetPosition({far.x, -far.y}, true);
        EXPECT_EQ(viewer.GetScrollPosition(), each.last) << viewer.GetScrollPosition().x << " " << viewer.GetScrollPosition().y;
    }
}

TEST(UIScrollViewerTest, GoesWhereItIsTold)
{
    const TouchScreen ui;
    UIScrollViewer& viewer = AddViewer(ui.desk, {200, 100});
    auto& content = ui.Add<UIDecorator>(viewer, {600, 1000});
    World::Frame(1 / 60.f);
    // Gliding covers a tenth of what's left in each frame: 10 of 100, then 9 of 90.
    viewer.SetTargetPosition({0, -100}, false);
    World::Frame(1 / 60.f);
    EXPECT_NEAR(viewer.GetScrollPosition().y, -10, 0.01f);
    World::Frame(1 / 60.f);
    EXPECT_NEAR(viewer.GetScrollPosition().y, -19, 0.01f);
    // Puts the middle of an area of 50 × 20 in the middle of the window, without gliding: 300 -
    // (200 - 50) / 2 = 225 and -500 + (100 - 20) / 2 = -460.
    viewer.SetFocusPositionCentred({300, -500}, {50, 20});
    World::Frame(1 / 60.f);
    EXPECT_EQ(viewer.GetScrollPosition(), Vector2(225, -460));
    viewer.SetFocusPosition({0, 100}); // From there it glides back.
    World::Frame(1 / 60.f);
    EXPECT_NEAR(viewer.GetScrollPosition().y, 90, 0.01f);
    viewer.SetScrollPosition({30, -40});
    World::Frame(1 / 60.f);
    EXPECT_EQ(viewer.GetScrollPosition(), Vector2(30, -40));
    // Scrolling on moves the content left and up. The scroll position counts that as more in x but
    // less in y, hence the signs.
    EXPECT_EQ(content.GetRenderOffset(), Vector2(-30, -40));

    for (const float nothing : {NAN, INFINITY}) {
        // A call with one bad coordinate is dropped as a whole, so the good -50 beside it has no
        // effect either.
        viewer.SetTargetPosition({nothing, -50}, true);
        viewer.SetFocusPosition({nothing, nothing});
        viewer.SetScrollPosition({nothing, -40});
        World::Frame(1 / 60.f);
        EXPECT_EQ(viewer.GetScrollPosition(), Vector2(30, -40));
    }
}

TEST(UIScrollViewerTest, AFlickGoesOnThoughAFrameHadNoReportOfTheFinger)
{
    const TouchScreen ui;
    UIScrollViewer& viewer = AddViewer(ui.desk, {200, 400});
    AddStack(viewer, Orientation::Vertical, 40, {200, 50});
    World::Frame(1 / 60.f);
    const auto send = [](TouchPhase phase, float y) {
        Input::Send(Touch{.fingerId = 1, .position = {middle.x, y}, .phase = phase});
        World::Frame(1 / 60.f);
    };
    // After one silent frame the finger still counts as moving, but after ten, a sixth of a
    // second, it has stopped and nothing coasts.
    for (const int rest : {1, 10}) { // Frames between the last movement and the end of the touch.
        viewer.SetScrollPosition({});
        send(TouchPhase::Began, 200);
        for (int i = 0; i < 10; ++i)
            send(TouchPhase::Moved, 200 + 10 * float(i));
        for (int i = 0; i < rest; ++i)
            World::Frame(1 / 60.f);
        send(TouchPhase::Ended, 290);
        EXPECT_EQ(viewer.IsMoving(), rest == 1);
        Rest();
    }
}

TEST(UIScrollViewerTest, AListThatWasEmptiedBeginsAtItsStart)
{
    const TouchScreen ui;
    UIScrollViewer& viewer = AddViewer(ui.desk, {200, 400});
    UIStackPanel& stack = AddStack(viewer, Orientation::Vertical, 40, {200, 50});
    // Empties and fills the list with no frame between, so the layout doesn't see it empty.
    const auto fill = [&] {
        stack.DestroyChildElements();
        for (int i = 0; i < 40; ++i)
            TouchScreen::Add<UIDecorator>(stack, {200, 50});
    };
    World::Frame(1 / 60.f);
    viewer.SetTargetPosition({0, -1500}, true);
    Rest();
    fill();
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().y, -1500, 0.1f) << "Whoever fills it anew at once leaves it where it is.";
    stack.DestroyChildElements();
    // These frames do see the empty list: the position goes back to 0, and the new rows don't
    // restore it.
    Rest();
    fill();
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().y, 0, 0.1f);
}

TEST(UIScrollViewerTest, FollowsTheWindow)
{
    const TouchScreen ui;
    UIScrollViewer& list = AddViewer(ui.desk, {200, 400});
    const UIStackPanel& rows = AddStack(list, Orientation::Vertical, 50, {200, 50});
    auto& still = UIElement::Create<UIScrollViewer>(&ui.desk);
    still.SetHorizontalScrollBarVisibility(Disabled);
    still.SetVerticalScrollBarVisibility(Disabled);
    const auto& content = UIElement::Create<UIDecorator>(&still);
    World::Frame(0.1f);
    // 39 rows of 50 are 1950, so the row with index 39 stands at the upper edge.
    list.SetTargetPosition({0, -1950}, true);
    // From SD to HD and back. The rows double in height, and the position must double with them,
    // or another row would be at the edge.
    for (const int scale : {1, 2, 1}) {
        Screen::width = 1136 * scale;
        Screen::height = 640 * scale;
        World::Frame(0.1f);
        EXPECT_EQ(rows.GetChildren()[39]->GetRenderOffset().y + list.GetScrollPosition().y, 0) << "It still begins with the same row.";
        EXPECT_EQ(list.GetTargetPosition().y, -1950 * float(scale));
        World::Frame(0.1f);
        EXPECT_EQ(content.GetRenderSize(), (Size{1136 * float(scale), 640 * float(scale)}));
    }
}

TEST(UIScrollViewerTest, ScrollingChangesNothingElseOfTheLayout)
{
    const TouchScreen ui;
    UIScrollViewer& viewer = AddViewer(ui.desk, {200, 100});
    viewer.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    viewer.SetAtlas(&MakeAtlas());
    viewer.SetHorizontalBackground("Knob");
    viewer.SetHorizontalScrollBarVisibility(Visible);
    auto& content = ui.Add<UIDecorator>(viewer, {60, 1000});
    content.SetMargin({3, 5, 7, 9});
    World::Frame(0.1f);
    // The margins are 3 left, 5 right and 7 above. In width, 200 - 3 - 5 - 60 = 132 are left over,
    // and half of that, 66, centres the content. The 4 is the height of the horizontal bar, which
    // is above it.
    EXPECT_EQ(content.GetRenderOffset(), Vector2(3 + 66, 7 + 4));
    viewer.SetScrollPosition({0, -40});
    EXPECT_EQ(content.GetRenderOffset(), Vector2(3 + 66, 7 + 4 - 40));
    // A new layout must apply the scroll position once more from the bare place, and not on top of
    // the last result.
    viewer.InvalidateArrange();
    World::Frame(0.1f);
    EXPECT_EQ(content.GetRenderOffset(), Vector2(3 + 66, 7 + 4 - 40));
}

TEST(UIScrollViewerTest, ShowsBarsWhereTheyAreWanted)
{
    struct Case {
        const char* name;
        UIScrollViewer::ScrollBarVisibilityType horizontal, vertical;
        Size content;
        Size viewport; ///< of 200 × 100
        std::vector<Rect> drawn;
    };
    // The bars are 8 wide and 16 high. A slider is as long as the visible part of the content.
    const Rect across{0, 0, 192, 16}, down{192, 0, 8, 84};
    // A bar takes its 8 or 16 from the viewport, which leaves 200 - 8 = 192 and 100 - 16 = 84. A
    // slider is to its bar as the viewport is to the content: 192 × 192 / 400 = 92.16 and 84 × 84
    // / 400 = 17.64. Content smaller than the window gets a slider of full length.
    const Case cases[] = {
        {"hidden", Hidden, Hidden, {400, 400}, {200, 100}, {}},
        {"not needed", Auto, Auto, {200, 100}, {200, 100}, {}},
        {"both needed", Auto, Auto, {400, 400}, {192, 84}, {across, {0, 0, 92.16f, 4}, down, {196, 0, 4, 17.64f}}},
        {"too wide", Auto, Auto, {400, 50}, {200, 84}, {{0, 0, 200, 16}, {0, 0, 100, 4}}},
        {"too high", Disabled, Auto, {0, 200}, {192, 100}, {{192, 0, 8, 100}, {196, 0, 4, 50}}},
        {"always", Disabled, Visible, {0, 50}, {192, 100}, {{192, 0, 8, 100}, {196, 0, 4, 100}}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        const TouchScreen ui;
        UIScrollViewer& viewer = AddViewer(ui.desk, {200, 100});
        viewer.SetHorizontalScrollBarVisibility(each.horizontal);
        viewer.SetVerticalScrollBarVisibility(each.vertical);
        viewer.SetAtlas(&MakeAtlas());
        viewer.SetHorizontalBackground("Track");
        viewer.SetHorizontalSlider("Knob");
        viewer.SetVerticalBackground("Track");
        viewer.SetVerticalSlider("Knob");
        auto& content = ui.Add<UIDecorator>(viewer, each.content);
        World::Frame(0.1f);
        EXPECT_EQ(viewer.GetViewportSize(), each.viewport);
        const std::vector<Rect> drawn = GetDrawn(viewer);
        ASSERT_EQ(drawn.size(), each.drawn.size());
        for (std::size_t i = 0; i < drawn.size(); ++i)
            EXPECT_TRUE(IsNear(drawn[i].GetMinimum() / 100, each.drawn[i].GetMinimum() / 100) &&
                        IsNear(drawn[i].GetMaximum() / 100, each.drawn[i].GetMaximum() / 100))
                << i << ": " << drawn[i].x << " " << drawn[i].y << " " << drawn[i].width << " " << drawn[i].height;

        viewer.SetTargetPosition({1000, -1000}, true);
        World::Frame(0.1f);
        // At the end of the range the sliders touch the far ends of their bars, so each rectangle
        // reaches the right or lower edge of the viewport.
        for (const Rect& bar : GetDrawn(viewer))
            EXPECT_TRUE(bar.GetRight() > viewer.GetViewportSize().width - 0.1f || bar.GetTop() > viewer.GetViewportSize().height - 0.1f);
        content.SetWidth(10);
        content.SetHeight(10);
        World::Frame(0.1f);
        EXPECT_EQ(GetDrawn(viewer).empty(), each.horizontal != Visible && each.vertical != Visible) << "without bars that went away";
    }
}

TEST(UIScrollViewerTest, TurnsPages)
{
    const TouchScreen ui;
    UIScrollViewer& viewer = AddViewer(ui.desk, {200, 100});
    viewer.SetSnapLocation(SnapLocation::HorizontalLeft);
    viewer.SetSnapToNearestChild(true);
    viewer.SetDetectSwipeSnap(true);
    viewer.SetAtlas(&MakeAtlas());
    viewer.SetPageIndicator("Knob");
    // The children have no size of their own. SetPaginate gives each the size of the window, 3 ×
    // 200 = 600 in all, and without it they shrink to nothing, as the end of the test shows.
    auto& pages = AddStack(viewer, Orientation::Horizontal, 3, {NAN, NAN});
    pages.SetPaginate(true);
    World::Frame(0.1f);
    EXPECT_EQ(viewer.GetExtentSize(), Size(600, 100));
    EXPECT_EQ(pages.GetChildren()[2]->GetRenderOffset(), Vector2(400, 0));

    // A dot has four vertices, and the first tells its colour. The current page's dot has an alpha
    // of 0.5 and the others 0.25, doubled here to 1 and 0.5.
    const auto getDots = [&] {
        std::string dots;
        const auto colors = viewer.GetSceneObject().GetComponent<MeshFilter>()->mesh->GetColors();
        for (std::size_t i = 0; i < colors.size(); i += 4)
            dots += fmt::format("{:.2g} ", colors[i].a * 2);
        return dots;
    };
    EXPECT_EQ(getDots(), "1 0.5 0.5 ");
    // Three dots of 4, 8 apart, are centred at x 100, so the first begins at 98 - 8 = 90, and they
    // stand on the lower edge: 100 - 4 = 96.
    EXPECT_EQ(GetDrawn(viewer)[0], (Rect{90, 96, 4, 4}));
    Swipe(middle, middle - Vector2{60, 0}, 4);
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().x, 200, 0.5f);
    EXPECT_EQ(viewer.GetNearestChildElement(), pages.GetChildren()[1]);
    EXPECT_EQ(getDots(), "0.5 1 0.5 ");
    Swipe(middle, middle + Vector2{20, 0}, 4); // Too short.
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().x, 200, 0.5f);
    Swipe(middle, middle + Vector2{60, 0}, 4);
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().x, 0, 0.5f);

    ui.Press(middle);
    for (int i = 0; i < 10; ++i) // It rests there before it's lifted.
        ui.Drag(middle - Vector2{130, 0});
    ui.Lift(middle - Vector2{130, 0});
    Rest();
    // With no speed left the nearest page counts, and 130 is past the middle of the way to 200.
    EXPECT_NEAR(viewer.GetScrollPosition().x, 200, 0.5f);
    viewer.SetTargetPosition({0, 0}, false);
    Rest();
    EXPECT_NEAR(viewer.GetScrollPosition().x, 0, 0.5f) << "Code can turn them, too.";

    viewer.SetWidth(100);
    World::Frame(0.1f);
    EXPECT_EQ(viewer.GetExtentSize(), Size(300, 100)) << "Pages are as large as the window is now.";
    pages.SetPaginate(false);
    World::Frame(0.1f);
    EXPECT_EQ(viewer.GetExtentSize(), Size(0, 0));
}

TEST(UIScrollViewerTest, ComesToRestAtAChild)
{
    struct Case {
        SnapLocation location;
        float place; ///< of the content, where it comes to rest near 146
    };
    // Seven children of 50 in a window of 100.
    for (const Case& each : {Case{SnapLocation::VerticalTop, 150},
                             {SnapLocation::VerticalCenter, 125},
                             {SnapLocation::VerticalBottom, 150},
                             {SnapLocation::HorizontalLeft, 150},
                             {SnapLocation::HorizontalCenter, 125},
                             {SnapLocation::HorizontalRight, 150}}) {
        SCOPED_TRACE(static_cast<int>(each.location));
        // Relies on the vertical values coming first in the enumeration, with VerticalBottom as
        // their last.
        const bool isVertical = each.location <= SnapLocation::VerticalBottom;
        const TouchScreen ui;
        UIScrollViewer& viewer = AddViewer(ui.desk, {100, 100});
        viewer.SetSnapLocation(each.location);
        viewer.SetSnapToNearestChild(true);
        AddStack(viewer, isVertical ? Orientation::Vertical : Orientation::Horizontal, 7, {50, 50});
        World::Frame(1 / 60.f);
        // 90 in 16 frames are 5.625 a frame, and coasting adds ten times that: 90 + 56.25 =
        // 146.25. The nearest place to snap wins: edges lie at multiples of 50, which gives 150,
        // but centred children at 75, 125 or 175, which gives 125.
        Swipe(middle + Vector2{45, 45}, middle + (isVertical ? Vector2{45, -45} : Vector2{-45, 45}), 16);
        Rest();
        const Vector2 position = viewer.GetScrollPosition();
        EXPECT_NEAR(isVertical ? -position.y : position.x, each.place, 0.5f);
    }
}

/// Quick swipes, of 90 pixels in a tenth of a second, over children of 50 in a window of 100.
TEST(UIScrollViewerTest, ASwipeTurnsPagesByWhereTheySnap)
{
    struct Case {
        SnapLocation location;
        bool paginate;
        float first, second; ///< where the content comes to rest after a swipe each
    };
    const Case cases[] = {
        {SnapLocation::HorizontalLeft, true, 100, 200},
        {SnapLocation::HorizontalCenter, false, 25, 75},
        {SnapLocation::VerticalTop, false, 350, 700}, // Upwards it turns as many as it's quick, and coasts.
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.location));
        const bool isVertical = each.location <= SnapLocation::VerticalBottom;
        const TouchScreen ui;
        UIScrollViewer& viewer = AddViewer(ui.desk, {100, 100});
        viewer.SetSnapLocation(each.location);
        viewer.SetSnapToNearestChild(true);
        viewer.SetDetectSwipeSnap(true);
        AddStack(viewer, isVertical ? Orientation::Vertical : Orientation::Horizontal, 40, {50, 50}).SetPaginate(each.paginate);
        World::Frame(1 / 60.f);
        for (const float place : {each.first, each.second}) {
            // 18 a frame would coast to 90 + 180 = 270, so the rests at 100 and at 25 come from
            // turning one page or child at a time.
            Swipe(middle + Vector2{45, 45}, middle + (isVertical ? Vector2{45, -45} : Vector2{-45, 45}), 5);
            Rest();
            const Vector2 position = viewer.GetScrollPosition();
            EXPECT_NEAR(isVertical ? -position.y : position.x, place, 0.5f);
        }
    }
}

using UIScrollViewerPictureTest = PictureTest;

/// A list with its bar, the same turned, and the second of three pages.
TEST_F(UIScrollViewerPictureTest, ShowsWhatIsInItsWindow)
{
    UIManager::Create();
    auto& canvas = UIElement::Create<UICanvas>(&UIElement::Create<UIRoot>());
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.orthographic = true;
    // Makes one unit one pixel, and with the place below the upper left corner of the picture is
    // the origin.
    camera.orthographicSize = height / 2.f;
    camera.GetTransform().SetLocalPosition({width / 2.f, -height / 2.f, -100});
    for (int i = 0; i < 3; ++i) {
        UIScrollViewer& viewer = AddViewer(canvas, {44, 60});
        viewer.SetOffsetXY({float(6 + 52 * i), 18});
        viewer.SetAtlas(&MakeAtlas());
        viewer.SetVerticalSlider("Knob");
        viewer.SetPageIndicator("Knob");
        viewer.SetPageIndicatorAdjust(3);
        auto& stack = AddStack<UIBorder>(viewer, i < 2 ? Orientation::Vertical : Orientation::Horizontal, i < 2 ? 8 : 3, {NAN, 18});
        stack.VisitChildren([&, number = 0](UIElement& child) mutable {
            auto& border = dynamic_cast<UIBorder&>(child);
            border.SetFill(true);
            border.SetColour(number % 2 ? Color{0.9f, 0.3f, 0.2f, 1} : Color{0.2f, 0.4f, 0.8f, 1});
            if (i < 2)
                border.SetMargin({2, 2, 2, 2});
            ++number;
        });
        stack.SetPaginate(i == 2);
        if (i < 2)
            viewer.SetVerticalScrollBarVisibility(Visible);
        if (i == 1) {
            viewer.SetAngle(30);
            viewer.SetClipMethod(UIClipper::ClipMethod::Complex);
        }
        // Targets are held to the range of the content, which is known only after a layout, so a
        // frame must come first.
        World::Frame(0.1f);
        viewer.SetTargetPosition(i < 2 ? Vector2{0, -30} : Vector2{44, 0}, true);
    }
    ExpectFrame("ui/framework/ScrollViewers.png");
}
