/*
 * Checks panels that pass on touches, a strip whose details fade, rows that follow a list of
 * items, and a scroller that keeps one item selected. The panels and the strip are made from their
 * layouts, while the scroller's elements are put together by Selector, with widths that make each
 * expected position easy to work out. Rows and scrolling settle over several frames, so the tests
 * let time pass before they check what is left or where it has stopped.
 */
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "ui/widgets/panels/ListedRows.h"
#include "ui/widgets/panels/XUIHeaderStrip.h"
#include "ui/widgets/panels/XUIPanelTypeA.h"
#include "ui/widgets/panels/XUIPanelTypeC.h"
#include "ui/widgets/panels/XUIPanelTypeD.h"
#include "ui/widgets/panels/XUISelectFirstScrollHelper.h"

using VisibilityType = UIElement::VisibilityType;

TEST(PanelsTest, TellWhichOneWasTouched)
{
    WidgetScreen ui;
    auto& panel = ui.Make<XUIPanelTypeA>("PanelTypeA");
    panel.InstallEventHandlers();
    WidgetScreen::Touch(panel); // Nobody listens yet.
    std::string heard;
    panel.SetUserDataID("first");
    panel.SetEventHandler(Bind([&](const std::string& id) { heard += id; }));
    WidgetScreen::Touch(panel);
    EXPECT_EQ(heard, "first");

    panel.ShowSelected(true);
    EXPECT_EQ(panel.GetUI().GetZIndex(), 5);
    EXPECT_EQ(panel.uiTextBlockHeader->GetFontColour(), UIPalette::cBN);
    // The header is taken away, so both PopulateHeader and Reset have to do without it.
    panel.uiTextBlockHeader = nullptr;
    panel.PopulateHeader("Title", true);
    panel.Reset();
    EXPECT_EQ(panel.GetUI().GetZIndex(), 0);
    // Reset has also dropped the handler, so the text doesn't grow.
    WidgetScreen::Touch(panel);
    EXPECT_EQ(heard, "first");
}

TEST(PanelsTest, StarsBecomeAPadlock)
{
    WidgetScreen ui;
    auto& panel = ui.Make<XUIPanelTypeD>("PanelTypeD");
    std::string heard;
    panel.SetUserDataID({"region", "mission"});
    panel.SetEventHandler(Bind([&](const XUIPanelTypeD::UserData& ids) { heard += ids.at(1); }));
    // Writes one word for each star image, its sprite or a dash when it isn't visible, and then
    // touches the panel. The second id follows if the touch was passed on.
    const auto describe = [&] {
        std::string stars;
        for (const Ref<UIImage>& star : panel.uiImagesStars)
            stars += star->GetVisibility() == VisibilityType::Visible ? star->GetAtlasSprite() + " " : "- ";
        WidgetScreen::Touch(panel);
        return stars + std::exchange(heard, "");
    };
    panel.Populate("Open", "", 2, UIPalette::cY, true);
    EXPECT_EQ(describe(), "Star Star - mission");
    panel.Populate("Closed", "", 2, UIPalette::cY, false);
    // A closed panel shows no stars though it has two. The third image becomes the padlock, and
    // the touch isn't passed on.
    EXPECT_EQ(describe(), "- - Lock ");
    // The image that was the padlock has to be hidden again, not left over from the closed state.
    panel.Populate("New", "", 0, UIPalette::cY, true);
    EXPECT_EQ(describe(), "- - - mission");
}

TEST(XUIHeaderStripTest, DetailsAppear)
{
    WidgetScreen ui;
    auto& strip = ui.Make<XUIHeaderStrip>("HeaderStrip");
    EXPECT_EQ(strip.uiTextBlockType->GetVisibility(), VisibilityType::Collapsed);
    EXPECT_EQ(strip.buttonMenu->GetVisibility(), VisibilityType::Collapsed);
    int clicks = 0;
    strip.ShowMenu(Bind([&] { ++clicks; }));
    World::Frame(0.1f);
    WidgetScreen::Touch(*strip.buttonMenu);
    EXPECT_EQ(clicks, 1);
    strip.ShowPrestigeImage(3);
    EXPECT_EQ(strip.uiTextBlockPrestige->GetText(), "3");
    // A prestige of 0 means that there is none to show, so its grid gives up its room.
    strip.ShowPrestigeImage(0);
    EXPECT_EQ(strip.uiGridImage3->GetVisibility(), VisibilityType::Collapsed);

    strip.AlphaOutDetails();
    // Half the alpha after 0.075 seconds makes a fade of 0.15, so the next 0.1 seconds lead past
    // its end.
    strip.FadeInDetails(true);
    World::Frame(0.075f);
    EXPECT_FLOAT_EQ(strip.GetColourType().a, 0.5f);
    World::Frame(0.1f);
    EXPECT_EQ(strip.GetColourImage1().a, 1);
    strip.AlphaOutDetails();
    // A fade still running would raise the alpha again in this frame.
    World::Frame(0.1f);
    EXPECT_EQ(strip.GetColourName().a, 0) << "It has ended";
}

TEST(ListedRowsTest, RowsFollowTheirItems)
{
    WidgetScreen ui;
    auto& list = UIElement::Create<UIStackPanel>(&ui.desk);
    // The heading is a child that the rows don't own. It has to stay first and outlast every
    // change, and it is the dash in the texts below.
    auto& heading = UIElement::Create<UIGrid>(&list);
    const SceneObject& prefab = *Assets::Load<SceneObject>("templates/widgets/OptionText.json");
    ListedRows rows;
    // Each letter is an item and also its own key, by which a row is found again. The result is
    // read back from the children of the list, so it shows their real order.
    const auto show = [&](const std::string& names) {
        rows.Show<XUIOptionPanelText>(
            names, list, prefab, [](char name) { return std::string(1, name); },
            [](XUIOptionPanelText& row, char name) { row.uiTextBlockName->SetText(std::string(1, name)); });
        std::string shown;
        for (const Ref<UIElement>& child : list.GetChildren())
            shown += child == &heading ? "-" : child->GetSceneObject().RequireComponent<XUIOptionPanelText>().uiTextBlockName->GetText();
        return shown;
    };
    EXPECT_EQ(show("abc"), "-abc");
    // The reference becomes false once the row is destroyed, which tells a row that was kept from
    // one that was made anew.
    const Ref<XUIOptionPanelText> b = &rows.GetRow<XUIOptionPanelText>(1);
    World::Frame(0.1f);
    EXPECT_EQ(show("dcba"), "-dcba");
    // The item moved from place 1 to 2 and took its row along.
    EXPECT_EQ(&rows.GetRow<XUIOptionPanelText>(2), b);
    list.GetSceneObject().SetActive(false);
    // The same key twice needs two rows. One of them is the old row, which still exists
    // afterwards.
    EXPECT_EQ(show("ebb"), "-ebb") << "Though nobody sees them";
    list.GetSceneObject().SetActive(true);
    World::Frame(0.1f);
    EXPECT_TRUE(b);
    // The rows without items leave the list at once, but are destroyed only in the frame that
    // follows.
    EXPECT_EQ(show("fe"), "-fe");
    World::Frame(0.1f);
    EXPECT_FALSE(b);
    EXPECT_EQ(show(""), "-");
}

namespace
{

/// Five items, each 100 wide, in a window of 300.
struct Selector : WidgetScreen {
    // The window is set by its member initialiser before this body runs, so it can be the parent
    // here. The pointers are set only in the body.
    explicit Selector(bool clamps)
    {
        viewer = &UIElement::Create<UIScrollViewer>(&window);
        viewer->SetVerticalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Disabled);
        viewer->SetHorizontalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Hidden);
        auto& grid = UIElement::Create<UIGrid>(viewer);
        grid.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
        // The items fill the first column and the second begins with no width. The items alone can
        // be scrolled by no more than 500 - 300 = 200.
        grid.SetColumnDefinitions({{.width = {UIGridUnitType::Auto, 0}}, {.width = {UIGridUnitType::Pixel, 0}}});
        auto& stack = UIElement::Create<UIStackPanel>(&grid);
        stack.SetOrientation(UIStackPanel::OrientationType::Horizontal);
        for (int i = 0; i < 5; ++i)
            Add<UIGrid>(stack, {100, 50});
        helper = &window.GetSceneObject().AddComponent<XUISelectFirstScrollHelper>();
        helper->isVertical = false;
        helper->clampSelectionToOrigin = clamps;
        helper->uiScrollViewer = viewer;
        helper->uiStackPanel = &stack;
        helper->uiGridLayout = &grid;
        helper->uiBorderFaderRightBottom = fader = &UIElement::Create<UIBorder>(&window);
    }
    // Runs five seconds, enough for scrolling and fading to come to rest, and rounds away what
    // little is left.
    float GetPlace() const
    {
        for (int i = 0; i < 100; ++i)
            World::Frame(0.05f);
        return std::round(viewer->GetScrollPosition().x);
    }

    UIScrollViewer* viewer;
    XUISelectFirstScrollHelper* helper;
    UIBorder* fader;
    UIGrid& window = Add<UIGrid>(desk, {300, 50});
};

} // namespace

TEST(XUISelectFirstScrollHelperTest, CentresTheSelectedItem)
{
    Selector ui(false);
    ui.helper->Initialise({"a", "b", "c", "d", "e"}, {}, "c");
    // The middle of "c" is at 250 and half the window is 150, which leaves 100.
    EXPECT_EQ(ui.GetPlace(), 100);
    EXPECT_TRUE(ui.helper->IsLeftOrRight("b"));
    EXPECT_FLOAT_EQ(ui.fader->GetVertexColour().a, 1);
    // An unknown id changes neither the selection nor the place.
    ui.helper->SelectItem("none");
    EXPECT_EQ(ui.GetPlace(), 100);
    EXPECT_EQ(ui.helper->GetSelectedItem(), "c");
    ui.helper->SelectItem("e");
    // Centring "e" would need 450 - 150 = 300, but the content ends at 200. Nothing lies further
    // right then, so the fader disappears.
    EXPECT_EQ(ui.GetPlace(), 200);
    EXPECT_NEAR(ui.fader->GetVertexColour().a, 0, 0.01f);
    ui.helper->SelectItem("c");
    ui.window.SetWidth(200);
    // The selection is centred anew without another call: 250 - 100 = 150.
    EXPECT_EQ(ui.GetPlace(), 150) << "The window has become smaller";
    // "c" is the second item now, with its middle at 150, and half the window is still 100.
    ui.helper->Initialise({"a", "c", "d", "e", "f"}, {}, ui.helper->GetSelectedItem());
    EXPECT_EQ(ui.GetPlace(), 50);
    EXPECT_EQ(ui.helper->GetSelectedItem(), "c");
}

TEST(XUISelectFirstScrollHelperTest, TellsWhatComesToRestAtTheBeginning)
{
    Selector ui(true);
    std::string heard;
    // The handler selects what it has just been told, as a screen might do. That must not call it
    // again.
    ui.helper->Initialise({"a", "b", "c", "d", "e"}, Bind([&](const std::string& id) {
                              heard += id;
                              ui.helper->SelectItem(id);
                          }),
                          "e");
    // The fifth item begins at 400, further than the content alone would allow. The first
    // selection isn't told to the handler.
    EXPECT_EQ(ui.GetPlace(), 400) << "Also the last one gets there";
    EXPECT_EQ(heard, "");
    // 140 is nearer to "b" at 100 than to "c" at 200.
    ui.viewer->SetTargetPosition({140, 0}, true);
    EXPECT_EQ(ui.GetPlace(), 100);
    EXPECT_EQ(heard, "b");
    // 60 is nearer to 100 than to 0, so "b" stays selected and isn't told a second time.
    ui.viewer->SetTargetPosition({60, 0}, true);
    EXPECT_EQ(ui.GetPlace(), 100) << "It snaps back";
    EXPECT_EQ(heard, "b");
}
