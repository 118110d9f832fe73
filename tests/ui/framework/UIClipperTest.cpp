/*
 * Lays out a sheet in a clipping window, runs frames and measures how much of the sheet is left,
 * then hands quads and polygons straight to the clipping functions. The sheet works out its
 * visible area when its mesh is built, so each test changes the tree first, runs a frame and only
 * then reads the area. Areas serve as the measure because they stay the same however the remaining
 * shape is split into triangles. The tests that call the clipper directly also look at the
 * vertices and texture coordinates it returns.
 */
#include "engine/World.h"
#include "tests/ui/framework/Interface.h"

using enum UIClipper::ClipStatus;
using enum UIClipper::ClipMethod;

namespace
{

/// The sum of the triangles. They run clockwise, as front faces do: those that don't count as less than nothing.
float ComputeArea(const UIClipper::Clipped& mesh)
{
    // Collects twice the area, as the cross product of two edges gives a parallelogram. With y
    // upwards a clockwise triangle has a negative z, hence the subtraction: (0, 0), (0, 10), (10,
    // 10) gives -100, so twice becomes 100 and the result 50.
    float twice = 0;
    for (std::size_t i = 0; i < mesh.triangles.size(); i += 3) {
        const auto corner = [&](std::size_t number) { return mesh.vertices[std::size_t(mesh.triangles[i + number])]; };
        twice -= Cross(corner(1) - corner(0), corner(2) - corner(0)).z;
    }
    return twice / 2;
}

/// Remembers how much of it can be seen, in its own units.
class Sheet final : public UIElement
{
    REFLECTED_OBJECT(Sheet)

public:
    float visible = 0;

protected:
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override
    {
        const Size size = GetRenderSize();
        // Right for None and Total. Only a partly clipped sheet goes on to have its remaining
        // shape cut out and measured.
        visible = status == Total ? 0 : size.width * size.height;
        if (status != Partial)
            return;
        // The rectangle is laid round the pivot, which is the origin of the sheet's own space: a
        // pivot of (0.5, 0.5) and a size of 100 x 100 give -50 to 50 both ways.
        const Rect rect{-GetPivot().x * size.width, -GetPivot().y * size.height, size.width, size.height};
        std::array<Vector3, 4> corners{
            {{rect.x, -rect.y, 0}, {rect.GetRight(), -rect.y, 0}, {rect.GetRight(), -rect.GetTop(), 0}, {rect.x, -rect.GetTop(), 0}}};
        // The skew works with y upwards, so the corners were negated for it. The clipper takes y
        // downwards, so they are turned back afterwards; leaving out either step would shear the
        // sheet the wrong way.
        SkewVertices(GetSkew(), corners);
        std::array<Vector2, 4> quad;
        std::ranges::transform(corners, quad.begin(), [](Vector3 corner) { return Vector2{corner.x, -corner.y}; });
        // The window's polygon is brought into the sheet's space rather than the other way round,
        // so the area comes out in units of the sheet, whatever scale it is shown at.
        visible =
            ComputeArea(UIClipper::ClipVertices(quad, {}, UIClipper::ConvertClipPolygonToClipSpace(*this, UIClipper::GetClipPolygon())));
    }
};
DESCRIBE(Sheet, UIElement){};

/// A sheet of 100 x 100 that fills a window in the middle of the screen.
struct SheetInWindow : Interface {
    SheetInWindow() : window(UIElement::Create<UIDecorator>(root)), sheet(UIElement::Create<Sheet>(&window))
    {
        window.SetWidth(100);
        window.SetHeight(100);
        window.SetClipContents(true);
    }

    // The window has to be declared before the sheet: members are initialised in this order, and
    // the sheet is created as a child of the window.
    UIDecorator& window;
    Sheet& sheet;
};

} // namespace

TEST(UIClipperTest, ShowsOnlyWhatLiesInTheWindow)
{
    struct Case {
        const char* name;
        UIClipper::ClipStatus status;
        float visible;
        void (*change)(SheetInWindow& ui);
    };
    // Unless a case changes it, the sheet covers the window exactly. An offset of 40 leaves 60 x
    // 100, one of (-80, 80) leaves 20 x 20, and 101 puts it one unit past the edge. Twice as
    // large, it shows 50 x 50 of its own units. Turned by 45 degrees, it loses four corners of
    // about 429 each, which leaves 8284.
    const Case cases[] = {
        {"fits", None, 10000, [](SheetInWindow&) {}},
        {"sticks out", Partial, 6000, [](SheetInWindow& ui) { ui.sheet.SetOffset({40, 0}); }},
        {"at a corner", Partial, 400, [](SheetInWindow& ui) { ui.sheet.SetOffset({-80, 80}); }},
        {"outside", Total, 0, [](SheetInWindow& ui) { ui.sheet.SetOffset({0, -101}); }},
        {"not clipped", None, 10000,
         [](SheetInWindow& ui) {
             ui.sheet.SetOffset({40, 0});
             ui.window.SetClipContents(false);
         }},
        {"within borders", Partial, 80 * 60,
         [](SheetInWindow& ui) {
             ui.window.SetClipToInside(true);
             // The borders take 5 + 15 from the width and 10 + 30 from the height, which leaves 80
             // x 60.
             ui.window.SetBorder({5, 15, 10, 30});
         }},
        {"enlarged", Partial, 2500, [](SheetInWindow& ui) { ui.sheet.SetScale({2, 2}); }},
        {"in a small tree", Partial, 6000,
         [](SheetInWindow& ui) {
             // Root and window shrink the sheet and its clip area alike, so in the sheet's own
             // units 60 x 100 remain.
             ui.sheet.SetOffset({40, 0});
             ui.root->SetScale({0.5f, 0.5f});
             ui.window.SetScale({0.5f, 0.5f});
         }},
        {"upside down", None, 10000, [](SheetInWindow& ui) { ui.sheet.SetAngle(180); }},
        {"on its corner", Partial, 8284, [](SheetInWindow& ui) { ui.sheet.SetAngle(45); }},
        {"skewed later", Partial, 9500,
         [](SheetInWindow& ui) {
             // The first frame builds the sheet unskewed, so the skew must bring about a new mesh
             // by itself. It moves the upper edge by 10 and the lower one by -10, and two
             // triangles of 10 x 50 / 2 stick out: 10000 - 500.
             World::Frame(0.1f);
             ui.sheet.SetSkew({20, 0});
         }},
        {"turned window", Partial, 6000,
         [](SheetInWindow& ui) {
             // The sheet turns along with the window it is in, so the two overlap as in the
             // upright case.
             ui.sheet.SetOffset({40, 0});
             ui.window.SetAngle(30);
             ui.window.SetClipMethod(Complex);
         }},
        {"beyond the corner of a turned window", Total, 0,
         [](SheetInWindow& ui) {
             // One unit past the edge along the window's own axes. Upright boxes round the two
             // would still overlap, so this needs the real shape of the window.
             ui.sheet.SetOffset({101, 20});
             ui.window.SetAngle(45);
             ui.window.SetClipMethod(Complex);
         }},
        {"turned window within an upright one", Partial, 8284,
         [](SheetInWindow& ui) {
             auto& inner = UIElement::Create<UIDecorator>();
             // The sheet leaves the window before the inner decorator enters it. A decorator keeps
             // one child, so the other order would cost the sheet.
             inner.AddChild(&ui.sheet);
             ui.window.AddChild(&inner);
             inner.SetClipContents(true);
             inner.SetClipMethod(Complex);
             inner.SetAngle(45);
         }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        SheetInWindow ui;
        each.change(ui);
        World::Frame(0.1f);
        EXPECT_EQ(ui.sheet.GetActiveClipStatus(), each.status);
        EXPECT_NEAR(ui.sheet.visible, each.visible, 40); // Turned things are cut to a tenth of a unit.
        // Clipping is asked for through static calls, so a window has to take its area back once
        // its content is done; otherwise it would still apply to what comes next.
        EXPECT_FALSE(UIClipper::NeedsClipping());
    }
}

TEST(UIClipperTest, FollowsWhatMoves)
{
    SheetInWindow ui;
    World::Frame(0.1f);
    // This decorator doesn't clip. It stands between window and sheet, so that the sheet has to
    // notice changes further up that never touch its own settings.
    auto& frame = UIElement::Create<UIDecorator>();
    frame.AddChild(&ui.sheet);
    ui.window.AddChild(&frame);
    World::Frame(0.1f);
    frame.SetOffset({50, 0});
    World::Frame(0.1f);
    EXPECT_FLOAT_EQ(ui.sheet.visible, 5000);
    // The sheet now spans -50 to 150 from the middle of the window and fills its 100 x 100, which
    // are 50 x 50 in its own units.
    frame.SetScale({2, 2});
    World::Frame(0.1f);
    EXPECT_FLOAT_EQ(ui.sheet.visible, 2500);
    // Frame and sheet widen along with the window. The 200 x 100 shown are 100 x 50 in units of
    // the sheet.
    ui.window.SetWidth(200);
    World::Frame(0.1f);
    EXPECT_FLOAT_EQ(ui.sheet.visible, 5000);
}

TEST(UIClipperTest, WhatGrowsFromNothingIsClippedFromTheStart)
{
    SheetInWindow ui;
    ui.sheet.SetOffset({40, 0});
    // At scale zero the window is a single point, and no area can be converted back from it. The
    // first frame at full size must therefore work everything out afresh.
    ui.window.SetScale({0, 0});
    World::Frame(0.1f);
    ui.window.SetScale({1, 1});
    World::Frame(0.1f);
    EXPECT_FLOAT_EQ(ui.sheet.visible, 6000);
}

TEST(UIClipperTest, CutsPicturesWithTheirQuads)
{
    struct Case {
        const char* name;
        std::array<Vector2, 4> quad, uvs;
        std::vector<std::pair<Vector2, Vector2>> wanted; ///< vertices, y upwards, and their uvs, v upwards
    };
    // The lower half is cut off.
    const std::array<Vector2, 4> area{{{-100, -100}, {100, -100}, {100, 10}, {-100, 10}}};
    // The cut at y = 10 halves the edges of 20, so new corners get the mean of the uvs at both
    // ends: between (0, 0.5) and (1, 0.5) that is (0.5, 0.5). Inputs count y and v downwards,
    // results upwards, so v becomes 1 - v.
    const Case cases[] = {
        {"upright",
         {{{0, 0}, {10, 0}, {10, 20}, {0, 20}}},
         {{{0, 0}, {0.5f, 0}, {0.5f, 1}, {0, 1}}},
         {{{0, 0}, {0, 1}}, {{10, 0}, {0.5f, 1}}, {{10, -10}, {0.5f, 0.5f}}, {{0, -10}, {0, 0.5f}}}},
        {"lying in its texture",
         {{{0, 0}, {10, 0}, {10, 20}, {0, 20}}},
         {{{0, 0}, {0, 0.5f}, {1, 0.5f}, {1, 0}}},
         {{{0, 0}, {0, 1}}, {{10, 0}, {0, 0.5f}}, {{10, -10}, {0.5f, 0.5f}}, {{0, -10}, {0.5f, 1}}}},
        {"counterclockwise",
         {{{0, 0}, {0, 20}, {10, 20}, {10, 0}}},
         {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}},
         {{{0, 0}, {0, 1}}, {{0, -10}, {0.5f, 1}}, {{10, -10}, {0.5f, 0}}, {{10, 0}, {0, 0}}}},
        {"slanted",
         {{{4, 0}, {14, 0}, {10, 20}, {0, 20}}},
         {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}},
         {{{4, 0}, {0, 1}}, {{14, 0}, {1, 1}}, {{12, -10}, {1, 0.5f}}, {{2, -10}, {0, 0.5f}}}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        const UIClipper::Clipped cut = UIClipper::ClipVertices(each.quad, each.uvs, area);
        ASSERT_EQ(cut.vertices.size(), each.wanted.size());
        for (const auto& [vertex, uv] : each.wanted) {
            // Corners are looked up by position, so the test doesn't depend on which one comes
            // first. The index found also picks the uv, as both lists run in parallel.
            const auto found = std::ranges::find_if(cut.vertices, [&](Vector3 other) { return IsNear(Vector2{other.x, other.y}, vertex); });
            ASSERT_NE(found, cut.vertices.end());
            EXPECT_TRUE(IsNear(cut.uvs[std::size_t(found - cut.vertices.begin())], uv));
        }
    }
    EXPECT_TRUE(UIClipper::ClipVertices(cases[0].quad, cases[0].uvs, {}).triangles.empty());
    // Only 0.0005 of its height reaches into the area, too little to be worth a triangle.
    const std::array<Vector2, 4> sliver{{{0, 9.9995f}, {10, 9.9995f}, {10, 20}, {0, 20}}};
    EXPECT_TRUE(UIClipper::ClipVertices(sliver, {}, area).triangles.empty());
}

TEST(UIClipperTest, CutsAnyPolygon)
{
    // A bar of 50 x 10 with three teeth below it, each 10 wide and 30 long.
    const std::vector<Vector2> comb{{0, 0},   {50, 0},  {50, 40}, {40, 40}, {40, 10}, {30, 10},
                                    {30, 40}, {20, 40}, {20, 10}, {10, 10}, {10, 40}, {0, 40}};
    const auto cut = [&](float top, float bottom) {
        const Rect uvs{0, 0, 1, 1};
        const std::array<Vector2, 4> area{{{-10, top}, {60, top}, {60, bottom}, {-10, bottom}}};
        return UIClipper::ClipVerticesNonQuad(comb, {0, 0, 50, 40}, &uvs, area);
    };
    EXPECT_FLOAT_EQ(ComputeArea(cut(-5, 50)), 50 * 10 + 3 * 10 * 30);
    // Between 5 and 20 lie 5 units of the bar and 10 of each tooth: 250 + 300.
    EXPECT_FLOAT_EQ(ComputeArea(cut(5, 20)), 50 * 5 + 3 * 10 * 10);
    EXPECT_TRUE(cut(20, 30).vertices.empty()); // Three pieces are none.
    const UIClipper::Clipped upper = cut(-5, 8);
    // The uvs span the whole 50 x 40 also where the shape is cut: 8 units down, y is -8 and v is 1
    // - 8 / 40 = 0.8.
    for (std::size_t i = 0; i < upper.vertices.size(); ++i)
        EXPECT_TRUE(IsNear(upper.uvs[i], Vector2{upper.vertices[i].x / 50, 1 + upper.vertices[i].y / 40}));
}
