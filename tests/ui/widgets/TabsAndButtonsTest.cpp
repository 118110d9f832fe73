/*
 * Checks the tab bar, the ribbon of buttons and a secondary button by touching them and reading
 * back colours, widths and order. Each test builds its own screen, sets the widget up with ids and
 * a handler, and runs frames so that layout and animation catch up before the next touch or check.
 * The ids differ from the positions on purpose, so a mix-up of the two would show.
 */
#include "flow/menus/MenuControllerAssets.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonRibbon.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/options/XUITabBar.h"

namespace
{

struct TabScreen : WidgetScreen {
    TabScreen()
    {
        World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
        auto& grid = UIElement::Create<UIGrid>(&desk);
        grid.SetHeight(48);
        // The bar works on the grid that it is a component of, so the grid has to be there first.
        bar = &grid.GetSceneObject().AddComponent<XUITabBar>();
    }

    XUITabBar* bar;
};

} // namespace

TEST(XUITabBarTest, TouchesChooseTheTab)
{
    TabScreen ui;
    std::string heard;
    // The names go by position and not by id: "three" belongs to id 9.
    ui.bar->buttonNames = {"one", "", "three"};
    ui.bar->Setup({7, 8, 9}, XUITabButton::Style::Primary, Bind([&](int id) { heard += std::to_string(id); }));
    EXPECT_EQ(ui.bar->GetActiveTabID(), -1);
    ui.bar->SelectTab(7, true);
    // The buttons need a frame of layout, or the touches below would have no places to aim at.
    World::Frame(0.1f);
    const auto touch = [&](int id) { WidgetScreen::Touch(*ui.bar->GetTabButtonUI(id)); };
    touch(9);
    touch(9);
    // The 7 comes from SelectTab and the 9 from the first touch; touching the active tab again
    // tells nothing.
    EXPECT_EQ(heard, "79");
    EXPECT_GT(ui.bar->GetTabButtonUI(9)->GetZIndex(), ui.bar->GetTabButtonUI(7)->GetZIndex());
    // With margins of -1 the button reaches beyond its own cell, so it matters which one lies in
    // front.
    EXPECT_EQ(ui.bar->GetTabButtonUI(8)->GetMargin(), (RectOffset{-1, -1, 0, 0}));

    const auto& held = ui.bar->GetTabButtonUI(8)->GetSceneObject().RequireComponent<XUITabButton>();
    // A held button comes to the front even though it isn't the active tab.
    WidgetScreen::Press(WidgetScreen::GetPlace(held).GetCenter());
    EXPECT_EQ(held.GetUIButton().GetZIndex(), 2);
    // Lifting elsewhere is no click: the button goes back and 9 stays active.
    WidgetScreen::Lift({10, 600});
    EXPECT_EQ(held.GetUIButton().GetZIndex(), 0);
    EXPECT_EQ(ui.bar->GetActiveTabID(), 9);

    // Setting the visibility takes the active state from the tab, even if it was visible before.
    // Selecting 9 is then a change again and is told.
    ui.bar->SetTabButtonVisibility(9, UIElement::VisibilityType::Visible);
    ui.bar->SelectTab(9, false);
    EXPECT_EQ(heard, "799") << "It wasn't active any more.";
    // 1 is a position here but no id, and an unknown id counts as hidden.
    EXPECT_EQ(ui.bar->GetTabButtonVisibility(1), UIElement::VisibilityType::Hidden);
}

TEST(XUIButtonRibbonTest, OneButtonIsWider)
{
    WidgetScreen ui;
    auto& grid = UIElement::Create<UIGrid>(&ui.desk);
    grid.SetColumnDefinitions(std::vector<UIGridColumn>(3));
    grid.SetHeight(96);
    auto& ribbon = grid.GetSceneObject().AddComponent<XUIButtonRibbon>();
    std::vector<XUIButtonRibbonItem*> items;
    int clicked = -1;
    for (int i = 0; i < 3; ++i) {
        items.push_back(
            &Widget::Make<XUIButtonRibbonItem>(*Assets::Load<SceneObject>("templates/widgets/RibbonItem.json"), grid.GetTransform()));
        items.back()->GetUI().SetColumn(std::uint16_t(i));
        ribbon.AddButton(i + 10, *items.back(), Bind([&](int id) { clicked = id; }));
    }
    const auto widths = [&] {
        std::vector<float> found;
        for (const UIGridColumn& column : grid.GetColumnDefinitions())
            found.push_back(column.width.value);
        return found;
    };
    // The chosen column is 1.5 wide and the others 1.
    ribbon.SelectButton(10);
    World::Frame(0.01f);
    EXPECT_EQ(widths(), (std::vector{1.5f, 1.f, 1.f})) << "The first time it's there at once.";
    ribbon.SelectButton(12);
    // Halfway through the change: one column has gone from 1.5 to 1.25 and the other from 1 to
    // 1.25, so all of it takes 0.125 seconds.
    World::Frame(0.0625f);
    EXPECT_EQ(widths(), (std::vector{1.25f, 1.f, 1.25f}));
    // An id that no button has stops the movement where it is; even a whole second changes nothing
    // more.
    ribbon.SelectButton(99);
    World::Frame(1);
    EXPECT_EQ(widths(), (std::vector{1.25f, 1.f, 1.25f}));
    // Choosing 12 again goes on from the widths that were left, not from the start.
    ribbon.SelectButton(12);
    World::Frame(1);
    EXPECT_EQ(widths(), (std::vector{1.f, 1.f, 1.5f}));

    // The widths have just changed, so the layout needs a frame before the button's centre is
    // read.
    World::Frame(0.01f);
    WidgetScreen::Touch(*items[1]);
    // The exchange resets the id, so the next check can tell a second click from this one.
    EXPECT_EQ(std::exchange(clicked, -1), 11);
    items[1]->DisableButton();
    WidgetScreen::Touch(*items[1]);
    EXPECT_EQ(clicked, -1);
}

TEST(XUIButtonSecondaryATest, ItsLookTellsItsState)
{
    WidgetScreen ui;
    auto& button = ui.Make<XUIButtonSecondaryA>("SecondaryButton");
    const auto border = [&] { return CastTo<UIBorder>(button.colouredElementsBorders.at(0).Get())->GetVertexColour(); };
    const Color usual = border();
    button.ShowHighlighted(true);
    EXPECT_NE(border(), usual);
    // The button is still highlighted here, so this also shows which of the two states wins.
    button.ShowDisabled(true);
    EXPECT_NEAR(border().b, usual.b / 2, 0.01f) << "That counts more.";

    button.SetUserDataString("second", 1);
    // The other indices give empty strings, even -1 and 5, so the sum is just the one that was
    // set.
    EXPECT_EQ(button.GetUserDataString(0) + button.GetUserDataString(1) + button.GetUserDataString(5) + button.GetUserDataString(-1),
              "second");

    // The column's width follows from the height of the button, so the layout has to run before it
    // is right.
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_EQ(button.uiGridLayout->GetColumnDefinitions()[0].width.value, 64) << "The icon's place is square.";
    EXPECT_EQ(button.uiElementProgress->GetVisibility(), UIElement::VisibilityType::Collapsed);
    // The progress stays collapsed until a value is given.
    button.ShowProgress(0.25f);
    EXPECT_EQ(button.uiImageProgressFG->GetFillAmount(), 0.25f);
}
