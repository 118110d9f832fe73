/*
 * Checks bars, sliders, countdowns, statistic rows and the energy cost panel by what they show and
 * how they answer touches. A test makes a WidgetScreen first, puts a widget on it with Make, sets
 * its state and reads shares, texts or colours back from its elements. Animations need
 * World::Frame to move on, so a frame must run before their results are read. Touches go through
 * WidgetScreen and depend on the order of press, drag and lift.
 */
#include "server/ServerClock.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/GridShares.h"
#include "ui/widgets/options/XUICountdown.h"
#include "ui/widgets/options/XUIPanelEnergyCost.h"
#include "ui/widgets/options/XUIPanelStatistic.h"
#include "ui/widgets/options/XUIProgressBar.h"
#include "ui/widgets/options/XUISliderHelper.h"

namespace
{

// The first column is the filled part, so its width is the share on show: 0.25 for 2.5 in a range
// of 0 to 10.
float GetFirstShare(const UIGrid* grid)
{
    return grid->GetColumnDefinitions().at(0).width.value;
}

} // namespace

TEST(XUIProgressBarTest, ShowsValuesOfAnyRange)
{
    WidgetScreen ui;
    auto& bar = ui.Make<XUIProgressBar>("ProgressBar");
    struct Case {
        double min, max, value;
        float share;
        const char* text;
    };
    // The cases share one bar, so their order counts: 3 to 3 is no range, which gives a share of 0
    // and leaves the text 4 / 4 of the case before. A range may run backwards, and a value beyond
    // it is limited, as 9 becomes 4.
    for (const Case& each :
         {Case{0, 10, 2.5f, 0.25f, "2.5 / 10"}, Case{10, 0, 5, 0.5f, "5 / 0"}, Case{0, 4, 9, 1, "4 / 4"}, Case{3, 3, 3, 0, "4 / 4"},
          Case{0, 4000, 1999, 0.49975f, "1,999 / 4,000"}, Case{0, 50'000'000, 12'345'678, 0.24691356f, "12,345,678 / 50,000,000"}}) {
        SCOPED_TRACE(each.text);
        bar.SetRange(each.min, each.max);
        bar.SetValue(each.value);
        World::Frame(0.1f);
        EXPECT_FLOAT_EQ(GetFirstShare(bar.uiGridValueLayout), each.share);
        EXPECT_EQ(bar.uiTextBlockValue->GetText(), each.text);
    }
    // 0 of 0 must give a share of 0, not NaN.
    ShowProgress(bar.uiGridValueLayout, 0, 0);
    EXPECT_EQ(GetFirstShare(bar.uiGridValueLayout), 0);
}

TEST(XUISliderHelperTest, PuckAndBarKeepTheirOrder)
{
    WidgetScreen ui;
    auto& slider = ui.Make<XUISliderHelper>("Slider");
    slider.Populate({.rangeMin = 10, .rangeMax = 50, .valueFormat = "<VALUE>/<RANGE>"});
    // Relative values count from the minimum, so 10 is 20 in absolute terms. The next call then
    // changes nothing and returns false. The bar follows the puck, as the two are linked unless
    // the setup says otherwise.
    EXPECT_TRUE(slider.SetPuckRelative(10));
    EXPECT_FALSE(slider.SetPuckAbsolute(20));
    EXPECT_EQ(slider.GetBarAbsolute(), 20);
    EXPECT_EQ(slider.uiTextBlockValue->GetText(), "20/50");

    // Unlinked but limited, the puck can't pass the bar: 80 is cut to 60, and lowering the bar to
    // 30 pulls the puck along.
    slider.Populate({.linked = false, .limited = true});
    slider.SetBarAbsolute(60);
    slider.SetPuckAbsolute(80);
    EXPECT_EQ(slider.GetPuckAbsolute(), 60);
    slider.SetBarAbsolute(30);
    EXPECT_EQ(slider.GetPuckAbsolute(), 30);

    slider.Populate({.rangeMin = 5, .rangeMax = 5});
    slider.SetPuckAbsolute(7);
    EXPECT_EQ(slider.GetPuckAbsolute(), 5);
    EXPECT_EQ(GetFirstShare(slider.uiGridLayoutPuck), 0) << "Not NaN, which would stay in the layout.";
}

TEST(XUISliderHelperTest, ADragBelongsToItsTouch)
{
    WidgetScreen ui;
    auto& slider = ui.Make<XUISliderHelper>("Slider");
    // Starts, values and ends go into one string, so that their order is checked as well.
    std::string heard;
    slider.Populate({.onChangeDel = Bind([&] { heard += std::to_string(slider.GetPuckAbsolute()) + " "; })});
    slider.SetDragHandlers(Bind([&] { heard += "start "; }), Bind([&] { heard += "end "; }));
    const Rect track = WidgetScreen::GetPlace(*slider.uiGridLayoutPuck);
    const float y = track.GetCenter().y;
    WidgetScreen::Press({track.x + track.width * 0.25f, y});
    WidgetScreen::Drag({track.x + track.width * 0.5f, y});
    // Moving in y alone leaves the value, so 50 is heard once. Beyond the track the value stops at
    // 100, and the lift far to the left ends the drag without moving the puck.
    WidgetScreen::Drag({track.x + track.width * 0.5f, y + 3});
    WidgetScreen::Drag({track.x + track.width + 500, y});
    WidgetScreen::Lift({track.x - 500, y});
    EXPECT_EQ(heard, "start 25 50 100 end ");

    heard.clear();
    WidgetScreen::Press({track.x + track.width * 0.25f, y});
    // Hiding the slider ends its drag at once. When it shows again, the finger that is still down
    // mustn't take hold of it any more, nor may a second finger elsewhere wake the old drag.
    slider.GetSceneObject().SetActive(false);
    EXPECT_EQ(std::exchange(heard, ""), "start 25 end ");
    slider.GetSceneObject().SetActive(true);
    WidgetScreen::Drag({track.x + track.width * 0.75f, y});
    WidgetScreen::Press({10, 10}, 2);
    EXPECT_EQ(heard, "");

    // Both fingers are lifted so that the next press begins a new drag.
    WidgetScreen::Lift({10, 10}, 2);
    WidgetScreen::Lift({10, 10});
    WidgetScreen::Press({track.x + track.width * 0.75f, y});
    UIManager::PushBlockControlEvents(); // As when a dialog opens.
    // This lift comes while control events are blocked. The drag must end all the same, at the
    // latest in the next frame, or the slider would stay held.
    WidgetScreen::Lift({track.x + track.width * 0.75f, y});
    UIManager::PopBlockControlEvents();
    World::Frame(0.1f);
    EXPECT_EQ(heard, "start 75 end ");
}

TEST(XUICountdownTest, ChangesOnceASecondAndTellsWhenItIsOver)
{
    WidgetScreen ui;
    auto& countdown = ui.Make<XUICountdown>("Countdown");
    const auto& text = countdown.GetSceneObject().RequireComponent<UITextBlock>();
    TextManager::Load({{"TX_TIME_RemainingShort_Secs", "<SECS>s"}, {"left", "<TIME> left"}}, "en");
    using namespace std::chrono_literals;
    int ends = 0;
    // Seconds are rounded up: 2.9 show as 3s, and 0s comes only when the time is over.
    XUICountdown::Setup setup{.key = "left", .end = ServerTime(ServerClock::GetServerTime() + 2900ms), .soon = 2s};
    setup.colourEndingSoon = UIPalette::cR;
    setup.done = Bind([&] { ++ends; });
    countdown.Show(setup);
    // Show writes the first text at once, without a frame.
    std::vector<std::string> shown{text.GetText()};
    EXPECT_EQ(text.GetFontColour(), UIPalette::cW);
    const DateTime start = ServerClock::GetServerTime();
    // The countdown follows the server's clock, so this is moved along with the frames. The 100
    // steps of 100 ms go on far beyond the end, which would reveal a second call of done.
    for (int i = 0; i < 100; ++i) {
        ServerClock::SetServerTime(start + i * 100ms);
        World::Frame(0.1f);
        if (text.GetText() != shown.back())
            shown.push_back(text.GetText());
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"3s left", "2s left", "1s left", "0s left"}));
    EXPECT_EQ(text.GetFontColour(), UIPalette::cR);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(countdown.IsRunning());
}

TEST(XUIPanelStatisticTest, ItsHeightGoesOnFromThePresentOne)
{
    WidgetScreen ui;
    auto& row = ui.Make<XUIPanelStatistic>("Statistic");
    const UIElement& element = *row.GetButtonElement();
    EXPECT_EQ(element.GetHeight(), 40);
    row.Collapse(false);
    // The height changes evenly, 40 in 0.2 seconds: 0.1 seconds take it from 40 to 20, the next
    // 0.05 to 10.
    World::Frame(0.1f);
    EXPECT_NEAR(element.GetHeight(), 20, 0.01f);
    row.Expand(false);
    World::Frame(0.05f);
    EXPECT_NEAR(element.GetHeight(), 10, 0.01f) << "It isn't collapsed yet.";
    // With true as its second argument Expand turns a running collapse round. It goes on from the
    // present 10, so 0.05 seconds bring it to 20 without a jump.
    row.Expand(false, true);
    World::Frame(0.05f);
    EXPECT_NEAR(element.GetHeight(), 20, 0.01f);
    World::Frame(1);
    EXPECT_EQ(element.GetHeight(), 40);

    // With a default height of 0 there is no way to go, and the height must still come out as 0.
    row.defaultHeight = 0;
    row.Collapse(false);
    World::Frame(0.1f);
    EXPECT_EQ(element.GetHeight(), 0);
    row.defaultHeight = 40;
    // Without a duration the height is set in the call itself, with no frame between.
    row.sizeAnimDuration = 0;
    row.Expand(false, true);
    EXPECT_EQ(element.GetHeight(), 40);
}

TEST(XUIPanelStatisticTest, ItsColoursTellItsState)
{
    WidgetScreen ui;
    auto& row = ui.Make<XUIPanelStatistic>("Statistic");
    const auto outline = [&] { return row.uiBorderTitleOutlines.at(0)->GetVertexColour(); };
    row.ShowState(XUIPanelStatistic::State::Required);
    EXPECT_NEAR(outline().r, UIPalette::cR.r, 0.01f);
    // Dimming halves the colour but not its opacity.
    row.ShowDimmed(true);
    EXPECT_NEAR(outline().r, UIPalette::cR.r / 2, 0.01f);
    EXPECT_NEAR(outline().a, 0.99f, 0.001f);
    row.StartFlash();
    World::Frame(0.01f);
    EXPECT_GT(outline().g, 0.9f);
    // These frames make 1.25 seconds, enough for the flash to end. It must return to the dimmed
    // colour, not to the full one.
    for (int i = 0; i < 5; ++i)
        World::Frame(0.25f);
    EXPECT_NEAR(outline().r, UIPalette::cR.r / 2, 0.01f);

    // Progress 3 lights the blocks 0 to 2, so the two checks stand on either side of the border.
    row.ShowProgress(3);
    EXPECT_NEAR(row.uiImageProgressBlocks.at(2)->GetVertexColour().r, UIPalette::cBN.r, 0.01f);
    EXPECT_NEAR(row.uiImageProgressBlocks.at(3)->GetVertexColour().r, UIPalette::cGyM.r, 0.01f);
    // A delta without text hides its element.
    row.ShowDelta("", true);
    EXPECT_EQ(row.uiElementDelta->GetVisibility(), UIElement::VisibilityType::Hidden);
}

TEST(XUIPanelEnergyCostTest, LightsWhatIsSpentAndTellsTheWholeCost)
{
    WidgetScreen ui;
    auto& panel = ui.Make<XUIPanelEnergyCost>("EnergyCost");
    std::vector<std::int32_t> chosen;
    XUIPanelEnergyCost::Setup setup{.usage = XUIPanelEnergyCost::Usage::Event,
                                    .spend = 2,
                                    .minimumCost = 1,
                                    .onClickCost = Bind([&](std::int32_t cost) { chosen.push_back(cost); })};
    // A lit button has a white image. With 2 to spend that holds for the first two, not for the
    // third.
    const auto isLit = [](const Ref<XUIButtonHelper>& button) { return button->GetImage()->GetVertexColour() == Color::white; };
    panel.Populate(setup);
    World::Frame(0.1f);
    EXPECT_TRUE(isLit(panel.buttonCost1) && isLit(panel.buttonCost2) && !isLit(panel.buttonCost3));
    WidgetScreen::Touch(*panel.buttonCost3);
    EXPECT_EQ(chosen, std::vector{3});

    setup.minimumCost = 0; // As an offer makes of 1.
    // Without a choice the first button alone remains to tell the cost, as text without its image.
    setup.allowChoice = false;
    panel.Populate(setup);
    World::Frame(0.1f);
    EXPECT_EQ(panel.buttonCost1->GetUITextBlock()->GetVisibility(), UIElement::VisibilityType::Visible);
    EXPECT_EQ(panel.buttonCost1->GetImage()->GetVisibility(), UIElement::VisibilityType::Collapsed);
    EXPECT_EQ(panel.buttonCost2->GetVisibility(), UIElement::VisibilityType::Hidden);
    // A disabled panel mustn't report touches, so the 3 from before stays the only entry.
    setup.isEnabled = false;
    panel.Populate(setup);
    WidgetScreen::Touch(*panel.buttonCost1);
    EXPECT_EQ(chosen.size(), 1u);
}
