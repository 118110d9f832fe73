/*
 * Populates the option rows, touches them as a player would and checks both what they show and
 * what their callbacks hear. A row keeps the value it was populated with beside the present one:
 * GetHasChanged compares them, Revert goes back and Bake accepts the present one. The callbacks
 * append to a string, so a wrong order or one call too many shows up as well. The text row has no
 * value to change and is tested for its touches alone.
 */
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIOptionPanelCyclic.h"
#include "ui/widgets/options/XUIOptionPanelRadioButton.h"
#include "ui/widgets/options/XUIOptionPanelSlider.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"
#include "ui/widgets/options/XUISliderHelper.h"

using VisibilityType = UIElement::VisibilityType;

TEST(OptionRowsTest, ArrowsLeadThroughTheValues)
{
    WidgetScreen ui;
    auto& row = ui.Make<XUIOptionPanelCyclic>("OptionCyclic");
    row.InstallEventHandlers();
    std::string heard;
    XUIOptionPanelCyclic::Setup setup{
        .list = {"a", "b", "c"}, .displayList = {"A", "B", "C"}, .onChange = Bind([&](int index) { heard += std::to_string(index); })};
    row.Populate(0, setup);
    World::Frame(0.1f);
    for (int i = 0; i < 2; ++i)
        WidgetScreen::Touch(*row.buttonPrev);
    // Backwards from 0 the row wraps to 2 and then goes to 1. Taking the text out lets the next
    // check see only later calls.
    EXPECT_EQ(std::exchange(heard, ""), "21");
    EXPECT_TRUE(row.GetHasChanged());
    EXPECT_EQ(row.GetActiveInList() + row.uiTextBlockOption->GetText(), "bB");
    row.Revert();
    EXPECT_EQ(row.GetActiveIndex(), 0);

    setup.isCyclic = false;
    row.Populate(1, setup);
    for (int i = 0; i < 3; ++i)
        WidgetScreen::Touch(*row.buttonNext);
    // From 1 the row reaches 2 and stays there, so two of the three touches tell nothing. Neither
    // Revert nor the second Populate called back either, or their index would be in the text too.
    EXPECT_EQ(std::exchange(heard, ""), "2");
    EXPECT_FALSE(row.buttonNext->IsEnabled());
    // The present value becomes the one that later changes are compared with.
    row.Bake();
    EXPECT_FALSE(row.GetHasChanged());

    // An index of -1 stands for no choice, and both the value and its text are empty.
    row.Populate(-1, setup);
    EXPECT_EQ(row.GetActiveInList() + row.uiTextBlockOption->GetText(), "");
    // With a single value neither arrow has anywhere to lead. The display list is left out here.
    row.Populate(0, {.list = {"only"}});
    EXPECT_FALSE(row.buttonPrev->IsEnabled() || row.buttonNext->IsEnabled());
}

TEST(OptionRowsTest, OneOfTheButtonsIsChosen)
{
    WidgetScreen ui;
    auto& row = ui.Make<XUIOptionPanelRadioButton>("OptionRadioButton");
    std::string chosen;
    row.Populate("", {"low", "middle", "high"}, "low", Bind([&](const std::string& value) { chosen = value; }));
    row.InstallEventHandlers();
    World::Frame(0.1f);
    // The chosen button is known by its text colour, so the checks compare the colours of two
    // buttons and need no fixed value.
    const auto colour = [&](int index) {
        return Helper::FindInChildren<UITextBlock>(row.buttonList.at(std::size_t(index)), "TextBlock: 1")->GetFontColour();
    };
    EXPECT_NE(colour(0), colour(2));
    WidgetScreen::Touch(*row.buttonList.at(2));
    EXPECT_EQ(chosen, "high");
    // The old choice has to lose its colour, or the first button would still differ from the
    // second, which was never chosen.
    EXPECT_EQ(colour(0), colour(1));
    EXPECT_NE(colour(0), colour(2));
    // The row has more buttons than the three values. The spare one is collapsed, not just hidden,
    // and the others share the width evenly.
    EXPECT_EQ(row.buttonList.at(3)->GetVisibility(), VisibilityType::Collapsed);
    EXPECT_NEAR(WidgetScreen::GetPlace(*row.buttonList.at(0)).width, WidgetScreen::GetPlace(*row.buttonList.at(2)).width, 1);
}

TEST(OptionRowsTest, ASliderStandsForHundredths)
{
    WidgetScreen ui;
    auto& row = ui.Make<XUIOptionPanelSlider>("OptionSlider");
    float heard = 0;
    row.Populate("Volume", 0.5f, {.onChange = Bind([&](float value) { heard = value; })});
    EXPECT_EQ(row.slider->GetPuckAbsolute(), 50);
    World::Frame(0.1f);
    const Rect track = WidgetScreen::GetPlace(*row.slider->uiGridLayoutPuck);
    // The puck runs from 0 to 100 and the value from 0 to 1, so a tap at 73 hundredths of the
    // track is heard as 0.73.
    WidgetScreen::Tap({track.x + track.width * 0.73f, track.GetCenter().y});
    EXPECT_FLOAT_EQ(heard, 0.73f);
    EXPECT_TRUE(row.GetHasChanged());
    row.Revert();
    EXPECT_EQ(row.slider->GetPuckAbsolute(), 50);
}

TEST(OptionRowsTest, ASwitchTellsItsStateOrItself)
{
    WidgetScreen ui;
    auto& row = ui.Make<XUIOptionPanelToggle>("OptionToggle");
    row.InstallEventHandlers();
    std::string heard;
    row.Populate("Sound", false, Bind([&](bool isOn) { heard += isOn ? "on " : "off "; }));
    EXPECT_EQ(row.buttonInfo->GetVisibility(), VisibilityType::Collapsed);
    World::Frame(0.1f);
    WidgetScreen::Touch(*row.buttonToggle);
    EXPECT_EQ(row.uiImageOption->GetAtlasSprite(), "MET_ToggleSwitch_On");
    // The new handler gets the row itself and takes the place of the first, which would have added
    // "off " at the next touch. The row starts from true now, so that touch counts as a change.
    row.PopulateEx(true, Bind([&](XUIOptionPanelToggle& self) { heard += self.GetHasChanged() ? "row " : ""; }));
    // The info button, collapsed until now, needs an action to appear.
    row.SetInfoAction(Bind([&] { heard += "info "; }));
    World::Frame(0.1f);
    WidgetScreen::Touch(*row.buttonToggle);
    WidgetScreen::Touch(*row.buttonInfo);
    EXPECT_EQ(heard, "on row info ");
    row.RemoveEventHandlers();
    WidgetScreen::Touch(*row.buttonToggle);
    EXPECT_EQ(heard, "on row info ");
}

TEST(OptionRowsTest, ATextCanBeTouchedAndDeleted)
{
    WidgetScreen ui;
    auto& row = ui.Make<XUIOptionPanelText>("OptionText");
    row.Populate("Mila", "muted");
    row.PopulateIcon("");
    EXPECT_EQ(row.uiImageIcon->GetVisibility(), VisibilityType::Collapsed);
    std::string heard;
    // The name is captured by value because the handler outlives this call; the text it appends to
    // lives as long as the test.
    const auto note = [&](const char* name) { return Bind([&heard, name](XUIOptionPanelText&) { heard += name; }); };
    row.EnablePanelButton(note("panel "));
    row.EnableDeleteButton(note("delete "));
    World::Frame(0.1f);
    // With both handlers set, a touch on the delete button must not count as one on the panel too.
    WidgetScreen::Touch(*row.buttonDelete);
    WidgetScreen::Touch(*row.uiTextBlockName);
    EXPECT_EQ(heard, "delete panel ");
    // An empty handler takes the button away again.
    row.EnableDeleteButton({});
    EXPECT_EQ(row.buttonDelete->GetVisibility(), VisibilityType::Collapsed);
}
