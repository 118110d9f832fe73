/*
 * Opens tooltips and popup menus over the map of the running program and checks where they stand,
 * what they say and how they close. Positions are given as fractions of the screen and compared
 * with the rectangles of the elements on it. Dialogs take a moment to open and close, so the tests
 * run 0.3 s or so before they look. A choice travels from a touch to an option's callback, and to
 * the coroutine that waits for the answer.
 */
#include "engine/Log.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "exhibits/menus/DialogExamples.h"
#include "flow/menus/MenuController.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// Tooltips and menus on the first screen.
class SmallDialogsTest : public ProgramTest
{
protected:
    SmallDialogsTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    // Puts the cutouts back, as they are shared by the whole process, and holds each test to a log
    // without errors. The log is a member and still exists while this body runs.
    ~SmallDialogsTest() override
    {
        Screen::cutouts = {};
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
    }

    // Null when no tooltip is open, which is how the tests tell that it has closed.
    static ModalDialog_ToolTip* FindTip() { return World::FindObject<ModalDialog_ToolTip>(); }
    static ModalDialog_PopupMenu* FindMenu() { return World::FindObject<ModalDialog_PopupMenu>(); }

    const LogCapture log;
};

TEST_F(SmallDialogsTest, ATooltipStandsBesideItsPlaceAndPointsThere)
{
    using enum DialogLayout;
    struct Case {
        Vector2 point;
        DialogLayout layout;
    };
    // The points at 0.04 and 0.97 lie so near the edge that a box centred on them might not fit.
    // It has to stay on the screen and still point at its place.
    for (const Case& each :
         {Case{{0.5f, 0.1f}, BelowItem}, Case{{0.5f, 0.9f}, AboveItem}, Case{{0.1f, 0.5f}, RightItem}, Case{{0.9f, 0.5f}, LeftItem},
          Case{{0.04f, 0.1f}, BelowItem}, Case{{0.97f, 0.9f}, AboveItem}, Case{{0.5f, 0.5f}, OnItem}}) {
        SCOPED_TRACE(fmt::format("{} {}", each.point.x, each.point.y));
        ModalDialog_ToolTip* tip = ModalDialog_ToolTip::Show({.atPosition = each.point, .texts = {"One line"}, .layout = each.layout});
        Run(0.3f);
        const Size screen = tip->uiElementBox->GetRoot()->GetRenderSize();
        const Rect box = UIHelper::GetRegionRect(*tip->uiElementBox);
        const Vector2 target{each.point.x * screen.width, each.point.y * screen.height};
        // Half a unit is allowed on each side for rounding.
        EXPECT_TRUE(box.x >= -0.5f && box.y >= -0.5f && box.GetRight() <= screen.width + 0.5f && box.GetTop() <= screen.height + 0.5f);
        // Only the OnItem layout may cover its place.
        EXPECT_EQ(box.Contains(target), each.layout == OnItem);
        // The tab sits on the side that faces the place, so a box below it shows the tab above.
        // OnItem is in none of the pairs, and so all four tabs must be hidden for it.
        for (const auto& [tab, layout] : {std::pair(tip->uiElementTabAbove, BelowItem), std::pair(tip->uiElementTabBelow, AboveItem),
                                          std::pair(tip->uiElementTabLeft, RightItem), std::pair(tip->uiElementTabRight, LeftItem)}) {
            ASSERT_EQ(tab->GetVisibility() == UIElement::VisibilityType::Visible, layout == each.layout);
            if (layout == each.layout) {
                const Vector2 way = UIHelper::GetRegionRect(*tab).GetCenter() - target;
                // The limit is 16 units of the layout, scaled like the interface.
                EXPECT_LT(std::hypot(way.x, way.y), 16 * UIManager::GetDefinitionScalar());
            }
        }
        Press(KeyCode::Escape);
        Run(0.3f);
        EXPECT_FALSE(FindTip());
    }

    // The place is at the left edge, behind a cutout 100 pixels wide, so the box must begin where
    // the cutout ends. The pixels are converted to the root's size: with a root half as wide as
    // the screen, that would be 50.
    Screen::cutouts.left = 100;
    const ModalDialog_ToolTip* tip = ModalDialog_ToolTip::Show({.atPosition = {0, 0.5f}, .texts = {"One line"}});
    Run(0.3f);
    EXPECT_NEAR(UIHelper::GetRegionRect(*tip->uiElementBox).x,
                100 * tip->uiElementBox->GetRoot()->GetRenderSize().width / float(Screen::width), 1);
    Touch(tip->uiElementBox->GetSceneObject());
    Run(0.3f);
    EXPECT_FALSE(FindTip());
}

TEST_F(SmallDialogsTest, ATooltipShowsItsLinesUntilThereAreNone)
{
    int closed = 0;
    const Callback<void()> close = Bind([&] { ++closed; });
    // Without lines there's no tooltip and the result is null, but the close callback is still
    // called, at once.
    EXPECT_FALSE(ModalDialog_ToolTip::Show({.closeDelegate = close}));
    EXPECT_EQ(closed, 1);

    std::vector<std::string> texts{"first", "second"};
    // The update callback reads the local vector by reference, so changing texts below changes
    // what the open tooltip shows.
    const ModalDialog_ToolTip* tip = ModalDialog_ToolTip::Show({.texts = texts,
                                                                .sprites = {"<C:R>Energy"},
                                                                .reclaimSpriteColumn = true,
                                                                .updateDelegate = Bind([&] { return texts; }),
                                                                .closeDelegate = close});
    Run(0.3f);
    const auto left = [&](std::size_t line) { return UIHelper::GetRegionRect(*tip->uiTextBlockLines.at(line)).x; };
    EXPECT_EQ(tip->uiImageLines.at(0)->GetAtlasSprite(), "Energy");
    // The colour tag is cut from the sprite's name and tints the picture instead.
    EXPECT_NE(tip->uiImageLines.at(0)->GetVertexColour(), Color::white);
    // With the sprite column reclaimed, a line without a picture starts further left.
    EXPECT_GT(left(0), left(1) + 20) << "The second line has no picture.";
    texts = {"changed"};
    Run(0.1f);
    EXPECT_EQ(tip->uiTextBlockLines.at(0)->GetText(), "changed");
    // The block of the second line is kept but takes up no room.
    EXPECT_EQ(tip->uiTextBlockLines.at(1)->GetVisibility(), UIElement::VisibilityType::Collapsed);
    EXPECT_EQ(closed, 1);
    // An update without lines closes the tooltip, and the callback is heard a second time.
    texts.clear();
    Run(0.3f);
    EXPECT_FALSE(FindTip());
    EXPECT_EQ(closed, 2);
}

TEST_F(SmallDialogsTest, AMenuCallsTheOptionThatWasChosen)
{
    std::string heard;
    // The coroutine uses what this lambda has captured, so the lambda must outlive the tasks
    // started from it. That's why it has a name and isn't written in the call.
    const auto open = [&](int count) -> Task<> {
        ModalDialog_PopupMenu::Payload menu{.atPosition = {0.5f, 0.5f}, .title = "Mila"};
        // The option's callback holds i by value, since the loop is over by the time it's called.
        for (int i = 0; i < count; ++i)
            menu.optionList.push_back({std::to_string(i), Bind([&heard, i] { heard += fmt::format("action {} ", i); })});
        const auto answer = co_await ModalDialog_PopupMenu::Choose(menu);
        heard += answer ? fmt::format("answer {} ", *answer) : "nothing ";
    };
    struct Case {
        int count;
        std::size_t columns, rows;
    };
    // Up to seven options stand in one column, more in two. Nine need five rows, the last of them
    // half full.
    for (const Case& each : {Case{7, 1, 7}, Case{8, 2, 4}, Case{9, 2, 5}}) {
        World::StartTask(open(each.count));
        Run(0.3f);
        const UIGrid& grid = *FindMenu()->uiGridOptionsLayout;
        EXPECT_EQ(grid.GetColumnDefinitions().size(), each.columns);
        EXPECT_EQ(grid.GetRowDefinitions().size(), each.rows);
        const UIElement& last = *grid.GetChildren().back();
        const UIElement& first = *grid.GetChildren().front();
        // The first touch decides and the one after it is ignored. With seven options that's
        // number 6, and the waiting coroutine hears its answer before the option's action is
        // called.
        Touch(last.GetSceneObject());
        Touch(first.GetSceneObject()); // Too late.
        Run(0.3f);
        EXPECT_FALSE(FindMenu());
        EXPECT_EQ(std::exchange(heard, ""), fmt::format("answer {0} action {0} ", each.count - 1));
    }
    // Just 0.03 s after opening, a touch on an option isn't accepted yet, so Escape closes the
    // menu without an answer.
    World::StartTask(open(2));
    World::Frame(0.01f);
    World::Frame(0.01f);
    World::Frame(0.01f);
    Touch(FindMenu()->uiGridOptionsLayout->GetChildren()[0]->GetSceneObject()); // Too early.
    Run(0.3f);
    Press(KeyCode::Escape);
    Run(0.3f);
    EXPECT_EQ(std::exchange(heard, ""), "nothing ");
    // Without options the answer comes within StartTask, and no menu appears.
    World::StartTask(open(0));
    EXPECT_EQ(heard, "nothing ");
    EXPECT_FALSE(FindMenu());
}

TEST_F(SmallDialogsTest, AMenuLeavesTheLightToItsElement)
{
    const SceneObject& button = *World::FindSceneObject("Element: Region Bar");
    ShowDialogExamples(button.RequireComponent<UIElement>());
    Run(0.3f);
    ASSERT_TRUE(FindMenu());
    // The common fader would darken the element too. The menu brings a grid of its own that leaves
    // one cell open.
    EXPECT_FALSE(MenuController::Instance()->GetUIHelper()->FaderActive());
    const UIGrid& fader = *FindMenu()->uiGridSelectiveFader;
    const float scale = UIManager::GetDefinitionScalar();
    const Rect dark = UIHelper::GetRegionRect(fader);
    const Rect light = UIHelper::GetRegionRect(button.RequireComponent<UIElement>());
    EXPECT_NEAR(dark.x, 0, 0.5f);
    EXPECT_NEAR(dark.y, 0, 0.5f);
    EXPECT_NEAR(dark.width, fader.GetRoot()->GetRenderSize().width, 1);
    // The offsets of the cells are in layout units, and the scale turns them into those of the
    // rectangles. The open cell must match the element's left, lower and upper bounds to within
    // one unit.
    EXPECT_NEAR(dark.x + fader.CellOffset(2, 1).x * scale, light.x, 1);
    EXPECT_NEAR(dark.y + fader.CellOffset(2, 1).y * scale, light.y, 1);
    EXPECT_NEAR(dark.y + fader.CellOffset(3, 2).y * scale, light.GetTop(), 1);

    Touch(FindMenu()->uiGridOptionsLayout->GetChildren()[0]->GetSceneObject());
    Run(0.3f);
    EXPECT_TRUE(FindTip());
    // The leading colons choose the engine's struct, as Touch alone is the fixture's function
    // here. The position is in a corner, well away from the tooltip.
    Input::Send(::Touch{.fingerId = 1, .position = {5, 5}, .phase = TouchPhase::Began});
    Run(0.3f);
    EXPECT_FALSE(FindTip()) << "A touch beside it closes it.";
}

TEST_F(SmallDialogsTest, AListOfLinksStaysUntilOneLeadsSomewhere)
{
    // A failed ASSERT leaves this lambda but not the test, which goes on with the next option.
    const auto touchOption = [](std::string_view text) {
        ASSERT_TRUE(FindMenu());
        for (const UIElement* option : FindMenu()->uiGridOptionsLayout->GetChildren())
            if (option->GetSceneObject().GetComponentInChildren<UITextBlock>()->GetText() == text)
                return Touch(option->GetSceneObject());
        FAIL() << text;
    };
    ShowDialogExamples(World::FindSceneObject("Element: Region Bar")->RequireComponent<UIElement>());
    Run(0.3f);
    // The first option opens the list of links. The next two lead nowhere, and each following
    // round needs the menu to be still open to find its text.
    for (const char* option : {"Links", "GOTO:NOWHERE", "GOTO:SHOP:NOTHING", "GOTO:SHOP:CASH"}) {
        touchOption(option);
        Run(0.5f);
    }
    EXPECT_TRUE(AwaitThat([] { return MenuOverlay_ShopFoldout::GetPage() == StoreType::Cash; }));
    EXPECT_FALSE(FindMenu());

    CustomLinkHandler handler;
    int responses = 0;
    // The same kind of link without a menu: the response must have come once by the time Init
    // returns.
    handler.Init("GOTO:CAMPAIGN:SELECT", nullptr, Bind([&](LinkResponse) { ++responses; }));
    EXPECT_EQ(responses, 1);
    EXPECT_TRUE(AwaitMode(MenuModes::map));
}

} // namespace
