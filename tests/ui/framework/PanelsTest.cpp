/*
 * Checks where panels put their children, and that the list of children follows what is done to
 * it. PanelOf builds an interface with one panel and fills it with Probe elements named A, B, C
 * and so on. A test changes properties and calls Layout, which runs a frame and writes the
 * resulting rectangles as text to compare. Panel sizes are in layout units, which count double on
 * the HD screen, while the contents of a Probe and the rectangles are in scaled units.
 */
#include "engine/World.h"
#include "tests/ui/framework/Probe.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/framework/panels/UIDockPanel.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/panels/UITabPanel.h"
#include "ui/framework/panels/UIUniformGrid.h"
#include "ui/framework/panels/UIWrapPanel.h"

using enum UIGridUnitType;
using enum UIElement::VisibilityType;

namespace
{

/// An interface with one panel of a given size, in layout units.
template<class T>
struct PanelOf : Interface {
    // The Interface base is built first, because the panel needs its root as a parent. With isHD a
    // panel of 200 x 300 becomes 400 x 600 in the rectangles.
    explicit PanelOf(Size size, std::initializer_list<Size> contents = {}, bool isHD = false)
        : Interface(isHD ? 1920 : 1280, isHD ? 1080 : 720), panel(UIElement::Create<T>(root))
    {
        panel.SetWidth(size.width);
        panel.SetHeight(size.height);
        for (const Size content : contents)
            Add(content);
    }

    Probe& Add(Size content)
    {
        auto& probe = UIElement::Create<Probe>(&panel);
        probe.content = content;
        // The name comes from the number of children after adding: the first child gives 'A' + 1 -
        // 1. It stays with the probe when the order changes.
        probe.SetName(std::string(1, char('A' + panel.GetChildren().size() - 1)));
        return probe;
    }
    // Counts in the present order of the children, so the same number can mean another child after
    // a move or a removal.
    UIElement& operator[](std::size_t number) { return *panel.GetChildren()[number]; }

    /// The rectangles that the panel gives its children: "A 0,0 20x10".
    std::string Layout()
    {
        // Changes to properties show in the rectangles only after a frame. A collapsed child is
        // listed too, and may still show the rectangle of an earlier layout.
        World::Frame(0.1f);
        std::string text;
        panel.VisitChildren([&](const UIElement& child) {
            const Rect rect = child.GetFinalRect();
            text +=
                fmt::format("{}{} {:g},{:g} {:g}x{:g}", text.empty() ? "" : "  ", child.GetName(), rect.x, rect.y, rect.width, rect.height);
        });
        return text;
    }

    T& panel;
};

std::string NamesOf(const UIElement& panel)
{
    std::string names;
    panel.VisitChildren([&](const UIElement& child) { names += child.GetName(); });
    return names;
}

} // namespace

// ---- The list of children

TEST(UIPanelTest, KeepsItsChildrenInOrder)
{
    PanelOf<UIStackPanel> ui({200, 200}, {{1, 1}, {1, 1}, {1, 1}});
    auto& d = UIElement::Create<Probe>();
    d.SetName("D");
    d.SetScale({2, 2});
    // D has no parent at first and is moved within the panel afterwards. The index counts among
    // the other children: 2 puts D behind A and B. Both -1 and numbers past the end put it last.
    for (const auto& [index, wanted] : {std::pair(0, "DABC"), {2, "ABDC"}, {4, "ABCD"}, {-1, "ABCD"}, {9, "ABCD"}}) {
        ui.panel.InsertChild(index, &d);
        EXPECT_EQ(NamesOf(ui.panel), wanted) << index;
    }
    EXPECT_EQ(d.GetTransform().GetLocalScale().x, 2);

    // Each entry is the old index of the child that comes to that place: 3, 2, 0, 1 turns ABCD
    // into DCAB.
    ui.panel.ReOrderChildren(std::array{3, 2, 0, 1});
    EXPECT_EQ(NamesOf(ui.panel), "DCAB");
    ui.panel.ReOrderChildren(std::array{1, 0});
    EXPECT_EQ(NamesOf(ui.panel), "DCAB") << "An order for other children";

    ui.panel.RemoveChild(&d);
    EXPECT_EQ(NamesOf(ui.panel), "CAB");
    ui.panel.DestroyChildElements();
    EXPECT_EQ(ui.Layout(), "");
}

TEST(UIPanelTest, FollowsTheHierarchy)
{
    PanelOf<UIStackPanel> ui({200, 200}, {{1, 1}, {1, 1}, {1, 1}});
    auto& inner = UIElement::Create<UIStackPanel>(&ui.panel);
    inner.SetName("I");
    // The hierarchy is changed through the transform, not through the panel, and both lists of
    // children have to follow.
    ui[0].GetTransform().SetParent(&inner.GetTransform());
    SceneObject::Create("N", &ui.panel.GetTransform()).AddComponent<Probe>();
    ui.panel.InvalidateRecursive(UIElement::InvalidateFlags::Measure, true);
    EXPECT_EQ(NamesOf(ui.panel), "BCIN");
    EXPECT_EQ(NamesOf(inner), "A");

    const SceneObject& copy = World::CopyTemplate(ui.panel.GetSceneObject());
    EXPECT_EQ(NamesOf(copy.RequireComponent<UIStackPanel>()), "BCIN");

    World::Destroy(&ui[0].GetSceneObject());
    World::Frame(0.1f);
    EXPECT_EQ(ui.panel.GetChildren().size(), 3);
    ui.panel.ReOrderChildren(std::array{2, 0, 1});
    EXPECT_EQ(NamesOf(ui.panel), "NCI");
}

// ---- Canvas, stack, wrap, uniform grid, dock

TEST(UICanvasTest, PlacesChildrenByTheirOffsets)
{
    for (const bool isHD : {false, true}) {
        PanelOf<UICanvas> ui({250, 100}, {{100, 20}, {100, 20}}, isHD);
        ui[0].SetOffsetXY({10, 5});
        ui[1].SetOffsetXY({10, 5});
        ui[1].SetHorizontalOffset(UIElement::HorizontalOffsetType::Right);
        ui[1].SetVerticalOffset(UIElement::VerticalOffsetType::Bottom);
        // B is placed from the far edges: 250 - 10 - 100 = 140 and 100 - 5 - 20 = 75. In HD the
        // panel is 500 x 200 and these offsets double, which gives 500 - 20 - 100 = 380 and 200 -
        // 10 - 20 = 170. The left and top offsets of A stay 10 and 5.
        EXPECT_EQ(ui.Layout(), isHD ? "A 10,5 100x20  B 380,170 100x20" : "A 10,5 100x20  B 140,75 100x20");
        // A margin counts from the first layout on.
        ui[0].SetMargin({3, 0, 0, 0});
        World::Frame(0.1f);
        // The offset of 10 plus the margin, which is 3 units or 6 in HD.
        EXPECT_EQ(ui[0].GetRenderOffset().x, isHD ? 16 : 13);
    }
}

TEST(UIStackPanelTest, StacksWithinTheLimitsOfEachChild)
{
    PanelOf<UIStackPanel> ui({200, 300}, {{10, 30}, {250, 40}, {10, 60}, {10, 10}, {10, 10}}, true);
    ui[2].SetMaxHeight(20);
    ui[2].SetMaxWidth(300);
    ui[3].SetVisibility(Collapsed);
    ui[3].SetMinHeight(5);
    // In HD the panel is 400 wide. The maximum height of C, which lies along the stack, doubles to
    // 40, while its maximum width across the stack stays 300. D is collapsed but still takes its
    // minimum height of 5, doubled to 10, so E starts at 120.
    EXPECT_EQ(ui.Layout(), "A 0,0 400x30  B 0,30 400x40  C 0,70 300x40  D 0,110 400x10  E 0,120 400x10");
    ui.panel.SetOrientation(UIStackPanel::OrientationType::Horizontal);
    // Now the height lies across the stack, so C is limited to 20 without doubling. D has no
    // minimum width and takes no room: E starts at 270 as well.
    EXPECT_EQ(ui.Layout(), "A 0,0 10x600  B 10,0 250x600  C 260,0 10x20  D 270,0 0x600  E 270,0 10x600");
}

TEST(UIWrapPanelTest, BreaksLinesWhereTheyAreFull)
{
    PanelOf<UIWrapPanel> ui({100, 100}, {{40, 10}, {40, 20}, {40, 10}, {150, 5}, {10, 10}});
    // NAN leaves the height to the contents, so that the desired height below shows the sum of the
    // lines.
    ui.panel.SetHeight(NAN);
    ui.panel.SetVerticalAlignment(UIElement::VerticalAlignmentType::Top);
    // A and B fill 80 of 100, so C starts a new line below the higher of the two. D is cut from
    // 150 to 100 and has a line to itself. The lines add up to 20 + 10 + 5 + 10 = 45.
    EXPECT_EQ(ui.Layout(), "A 0,0 40x20  B 40,0 40x20  C 0,20 40x10  D 0,30 100x5  E 0,35 10x10");
    EXPECT_EQ(ui.panel.GetDesiredSize().height, 45);

    ui.panel.SetItemWidth(50);
    EXPECT_EQ(ui.Layout(), "A 0,0 50x20  B 50,0 50x20  C 0,20 50x10  D 50,20 50x10  E 0,30 50x10");
    ui.panel.SetOrientation(UIWrapPanel::OrientationType::Vertical);
    ui.panel.SetHeight(25);
    // A and B would need 30 of the 25 units, and so would B and C, so each starts a column. C, D
    // and E need exactly 10 + 5 + 10 = 25 and still fit.
    EXPECT_EQ(ui.Layout(), "A 0,0 50x10  B 50,0 50x20  C 100,0 50x10  D 100,10 50x5  E 100,15 50x10");
}

TEST(UIUniformGridTest, MakesAsManyCellsAsItNeeds)
{
    const auto contents = {Size{1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}};
    {
        PanelOf<UIUniformGrid> ui({300, 90}, contents);
        ui.panel.SetFirstColumn(2); // There is no such column.
        EXPECT_EQ(ui.Layout(), "A 0,0 100x30  B 100,0 100x30  C 200,0 100x30  D 0,30 100x30  E 100,30 100x30");
        // Without given numbers the grid is square: 2 x 2 cells are too few for five children, so
        // it takes 3 x 3.
        EXPECT_EQ(ui.panel.GetRows(), 3);
        EXPECT_EQ(ui.panel.GetColumns(), 3);
        EXPECT_EQ(ui.panel.GetFirstColumn(), 0);
    }
    PanelOf<UIUniformGrid> ui({300, 90}, contents);
    ui.panel.SetColumns(3);
    ui.panel.SetFirstColumn(1);
    ui[1].SetVisibility(Collapsed);
    // One skipped cell and four visible children need 5 cells, hence two rows of 45. The collapsed
    // B gets the rectangle of the next free cell without using it up, so C has the same one.
    EXPECT_EQ(ui.Layout(), "A 100,0 100x45  B 200,0 100x45  C 200,0 100x45  D 0,45 100x45  E 100,45 100x45");

    // A stored layout may bring any numbers.
    constexpr int most = std::numeric_limits<int>::max();
    // In the last case the skipped cells and the four visible children together exceed the range
    // of an int. They still have to come out as two rows.
    for (const auto& [rows, columns, first, counts] :
         {std::tuple{most, 0, 0, std::pair{most, 1}}, {0, most, 0, {1, most}}, {0, most, most - 1, {2, most}}}) {
        ui.panel.SetRows(rows);
        ui.panel.SetColumns(columns);
        ui.panel.SetFirstColumn(first);
        ui.Layout();
        EXPECT_EQ(std::pair(ui.panel.GetRows(), ui.panel.GetColumns()), counts);
    }
}

TEST(UIDockPanelTest, GivesEachChildASideOfWhatIsLeft)
{
    using enum UIDockType;
    PanelOf<UIDockPanel> ui({200, 100}, {{50, 10}, {10, 30}, {20, 10}, {10, 20}, {10, 10}});
    for (std::size_t i = 0; const UIDockType side : {Left, Top, Right, Bottom, Left})
        ui[i++].SetDock(side);
    // Each child takes its side from what the earlier ones left: after A, B is 200 - 50 = 150
    // wide. E is the last and fills the rest, 130 x 50, although it is docked to the left.
    EXPECT_EQ(ui.Layout(), "A 0,0 50x100  B 50,0 150x30  C 180,30 20x70  D 50,80 130x20  E 50,30 130x50");
    ui.panel.SetLastChildFill(false);
    EXPECT_TRUE(ui.Layout().ends_with("  E 50,30 10x50")) << ui.Layout();
}

// ---- Grid

TEST(UIGridTest, SharesTheSpaceOut)
{
    struct Case {
        const char* name;
        std::vector<UIGridColumn> columns;
        float width;
        // Entry i belongs to column i + 1, since column 0 starts at 0.
        std::vector<float> wantedOffsets;
    };
    // The first child is 60 wide and stands in column 0, the second is 90 wide and covers columns 0 and 1.
    for (const Case& each : {
             // By weight, the 400 left beside the fixed column split 1 to 3. The large cell lacks
             // 90 - 60 = 30, which two automatic columns share: 60 + 15 = 75, then 75 + 15 = 90.
             // The limited star stops at 70, and the others get 430 / 2 = 215 each, so the third
             // starts at 285. Negative and NAN weights count as 0. In the last case the minimums
             // of 100, 40 and 20 hold although they exceed 150.
             Case{"by weight", {{{Pixel, 100}}, {{Star, 1}}, {{Star, 3}}}, 500, {100, 200}},
             Case{"automatic and the rest", {{{Auto}}, {{Star, 1}}}, 500, {60}},
             Case{"a large cell widens automatic columns", {{{Auto}}, {{Auto}}, {{Star}}}, 500, {75, 90}},
             Case{"what a star may not have goes to the others", {{{Star}, 0, 70}, {{Star}}, {{Star}}}, 500, {70, 285}},
             Case{"weight 0", {{{Star, 0}}, {{Star, 1}}, {{Pixel, 10}}}, 500, {0, 490}},
             Case{"no weight that makes sense", {{{Star, -1}}, {{Star, 1}}, {{Star, NAN}}}, 500, {0, 500}},
             Case{"not enough", {{{Pixel, 100}, 100}, {{Auto}, 40}, {{Star}, 20}}, 150, {100, 140}},
         }) {
        SCOPED_TRACE(each.name);
        PanelOf<UIGrid> ui({each.width, 100}, {{60, 10}, {90, 10}});
        ui[1].SetColumnSpan(2);
        ui.panel.SetColumnDefinitions(each.columns);
        World::Frame(0.1f);
        for (int i = 0; i < int(each.wantedOffsets.size()); ++i)
            EXPECT_FLOAT_EQ(ui.panel.CellOffset(0, i + 1).x, each.wantedOffsets[std::size_t(i)]) << i;
        EXPECT_EQ(ui.panel.CellOffset(0, 0), Vector2());
        // A column that doesn't exist gives the zero offset.
        EXPECT_EQ(ui.panel.CellOffset(0, 9), Vector2());
    }
}

TEST(UIGridTest, ScalesLengthsInHD)
{
    PanelOf<UIGrid> ui({500, 100}, {{1, 1}}, true);
    ui.panel.SetColumnDefinitions({{{Pixel, 100}}, {{Star}}});
    ui.panel.SetRowDefinitions({{{Auto}, 30}, {{Star}}});
    ui[0].SetColumn(1);
    ui[0].SetRow(1);
    // In HD the panel is 1000 x 200, the fixed column 200, and the empty automatic row keeps its
    // minimum of 30, doubled to 60. CellOffset below answers in layout units, so it gives half of
    // 200 and 60.
    EXPECT_EQ(ui.Layout(), "A 200,60 800x140");
    EXPECT_EQ(ui.panel.CellOffset(1, 1), Vector2(100, 30));
}

TEST(UIGridTest, PutsChildrenIntoTheirCells)
{
    PanelOf<UIGrid> ui({300, 200}, {{10, 10}, {20, 30}, {30, 10}});
    EXPECT_EQ(ui.Layout(), "A 0,0 300x200  B 0,0 300x200  C 0,0 300x200");
    EXPECT_EQ(ui.panel.GetColumnDefinitions().size(), 1) << "Who changes the definitions expects to find one.";

    ui.panel.SetColumnDefinitions({{{Pixel, 100}}, {{Star}}});
    ui.panel.SetRowDefinitions({{{Auto}}, {{Auto}}, {{Star}}});
    ui[1].SetRow(1);
    ui[1].SetColumn(1);
    ui[2].SetRow(9); // Beyond the last one
    ui[2].SetColumnSpan(9);
    // Row 9 counts as the last row, and the span ends at the last column. C gets what the
    // automatic rows leave: 200 - 10 - 30 = 160.
    EXPECT_EQ(ui.Layout(), "A 0,0 100x10  B 100,10 200x30  C 0,40 300x160");
    ui[1].SetContributeToMeasure(false);
    // B no longer counts for its row, which shrinks to 0, so C moves up by 30 and grows by as
    // much.
    EXPECT_EQ(ui.Layout(), "A 0,0 100x10  B 100,10 200x0  C 0,10 300x190");
    ui.panel.ReOrderChildren(std::array{1, 0, 2});
    EXPECT_EQ(ui.Layout(), "B 100,10 200x0  A 0,0 100x10  C 0,10 300x190");
}

TEST(UIGridTest, IsAsLargeAsItsStarsNeedWhereSpaceHasNoEnd)
{
    // A stack sets no limit to the height of its children, so the star rows have no space to
    // share. Each is as high as its content, 20 and 40, in spite of equal weights.
    PanelOf<UIStackPanel> ui({300, 200});
    auto& grid = UIElement::Create<UIGrid>(&ui.panel);
    grid.SetRowDefinitions({{{Star, 1}}, {{Star, 1}}});
    for (const std::uint16_t row : {0, 1}) {
        auto& probe = UIElement::Create<Probe>(&grid);
        probe.content = {10, 20.f + 20 * row};
        probe.SetRow(row);
    }
    World::Frame(0.1f);
    EXPECT_EQ(grid.GetDesiredSize(), Size(10, 60));
    EXPECT_EQ(grid.CellOffset(1, 0).y, 20);
}

// ---- Tabs

TEST(UITabPanelTest, FillsItsRowsEvenly)
{
    PanelOf<UITabPanel> ui({300, 100}, {{100, 20}, {100, 20}, {100, 20}, {100, 20}});
    // Three headers would fit into a row, but four are split into two and two, each stretched to
    // 300 / 2 = 150. The first row stands below the second; with the tabs at the bottom the rows
    // change places.
    EXPECT_EQ(ui.Layout(), "A 0,20 150x20  B 150,20 150x20  C 0,0 150x20  D 150,0 150x20");
    ui.panel.SetTabAlignment(UIDockType::Bottom);
    EXPECT_EQ(ui.Layout(), "A 0,0 150x20  B 150,0 150x20  C 0,20 150x20  D 150,20 150x20");
    ui[1].SetVisibility(Collapsed);
    // Without B the other three fit into one row. B keeps its rectangle from the layout before.
    EXPECT_EQ(ui.Layout(), "A 0,0 100x20  B 150,0 150x20  C 100,0 100x20  D 200,0 100x20");
    ui.panel.SetTabAlignment(UIDockType::Left);
    EXPECT_EQ(ui.Layout(), "A 0,0 300x20  B 150,0 150x20  C 0,20 300x20  D 0,40 300x20");
}

TEST(UITabPanelTest, StandsHeadersOfAnySize)
{
    // Without a width, wider than the panel, and as many as there are rows.
    for (const float wide : {0.f, 50.f, 400.f}) {
        SCOPED_TRACE(wide);
        PanelOf<UITabPanel> ui({300, 100}, {{0, 20}, {wide, 20}, {0, 20}, {290, 20}, {wide, 20}, {0, 20}, {200, 20}, {10, 20}});
        World::Frame(0.1f);
        ui.panel.VisitChildren([](const UIElement& child) {
            const Rect rect = child.GetFinalRect();
            // Holds for the header of 400 too, which is wider than the panel. The 0.01 leaves room
            // for rounding, and a NaN would fail the comparisons.
            EXPECT_TRUE(rect.x >= 0 && rect.width >= 0 && rect.GetRight() <= 300.01f) << child.GetName();
        });
    }
}
