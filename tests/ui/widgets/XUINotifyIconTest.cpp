/*
 * Checks the small badge that shows a count or an exclamation mark. Show and Hide set it directly,
 * while Track lets it read counts from a function or follow an element in a scroll viewer. Fades
 * run on game time, so the tests run measured stretches of frames and read the alpha in between.
 */
#include "ui/widgets/XUINotifyIcon.h"

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

using Badge = XUINotifyIcon::Badge;

/// The badge of the sample.
struct BadgeScreen : TouchScreen {
    BadgeScreen()
    {
        Files::packageFolder = "sample";
        icon = &Widget::Make<XUINotifyIcon>(*Assets::Load<SceneObject>("templates/widgets/Badge.json"), desk.GetTransform());
        World::Frame(0.1f);
    }
    ~BadgeScreen()
    {
        Files::packageFolder.clear();
        // One test stops the time, and the scale is global, so the next test would stand still.
        Time::scale = 1;
    }
    bool IsShown() const { return icon->uiElementContent->GetSceneObject().IsActive(); }
    /// Long frames would count as shorter ones.
    static void Run(float seconds)
    {
        for (int i = 0; i < 10; ++i)
            World::Frame(seconds / 10);
    }
    float GetAlpha() const { return icon->uiImageMain->GetVertexColour().a; }
    const std::string& GetText() const { return icon->uiTextBlockMain->GetText(); }

    XUINotifyIcon* icon;
};

} // namespace

TEST(XUINotifyIconTest, ShowsOneSign)
{
    BadgeScreen ui;
    EXPECT_FALSE(ui.IsShown());
    struct Case {
        UINotifyCounts counts;
        std::string text;
        bool isRed;
    };
    // Infos and alerts are added up, 2 + 3 = 5, and an alert makes the badge red. 12 is too much
    // for a number and becomes "!", and so does a state that is set, whatever the count.
    for (const Case& each : std::initializer_list<Case>{{{.info = 7}, "7", false},
                                                        {{.info = 12}, "!", false},
                                                        {{.info = 2, .alert = 3}, "5", true},
                                                        {{.info = 2, .infoState = 1}, "!", false},
                                                        {{.info = 2, .infoState = 1, .alertState = 1}, "!", true}}) {
        ui.icon->Show(each.counts);
        EXPECT_EQ(ui.GetText(), each.text);
        EXPECT_EQ(ui.icon->uiImageMain->GetAtlasSprite(), each.isRed ? "HUD_Notify" : "HUD_Notify_Green");
        EXPECT_EQ(ui.icon->uiTextBlockMain->GetFontColour().r, each.isRed ? 1 : 0);
    }
    // With showAlways a count of 0 still shows, and even Hide has no effect. Showing 0 without it
    // lets the badge go.
    ui.icon->Show(0, Badge::Red, {.showAlways = true});
    ui.icon->Hide(true);
    EXPECT_TRUE(ui.IsShown());
    ui.icon->Show(0, Badge::Red, {});
    ui.Run(2);
    EXPECT_FALSE(ui.IsShown());
}

TEST(XUINotifyIconTest, FadesInAndOut)
{
    BadgeScreen ui;
    ui.icon->Show(3, Badge::Red, {.animateScale = true});
    ui.Run(0.2f);
    // Half after 0.2 seconds, so the fade in takes 0.4.
    EXPECT_NEAR(ui.GetAlpha(), 0.5f, 0.01f);
    // Hiding comes in the middle of the fade in. That runs to its end first, so the badge is fully
    // there 0.9 seconds later and half gone only after 1.2.
    ui.icon->Hide(false);
    EXPECT_EQ(ui.icon->uiImageMain->GetScale(), Vector2::one) << "It pulses no more.";
    ui.Run(0.9f);
    EXPECT_EQ(ui.GetAlpha(), 1);
    ui.Run(0.3f);
    EXPECT_NEAR(ui.GetAlpha(), 0.5f, 0.01f);
    ui.icon->Show(4, Badge::Red, {}); // It comes back.
    ui.Run(0.5f);
    EXPECT_EQ(ui.GetAlpha(), 1);
    // Long enough for the old hiding to have ended, which shows that the new Show has called it
    // off.
    ui.Run(2);
    EXPECT_TRUE(ui.IsShown());

    ui.desk.GetSceneObject().SetActive(false);
    ui.desk.GetSceneObject().SetActive(true);
    EXPECT_TRUE(ui.IsShown());
    // With the time stopped a fade would never end, so hiding and showing have to work at once.
    Time::scale = 0; // Nothing would end then.
    ui.icon->Hide(false);
    EXPECT_FALSE(ui.IsShown());
    ui.icon->Show(true, Badge::Green);
    EXPECT_EQ(ui.GetAlpha(), 1);
}

TEST(XUINotifyIconTest, FollowsCountsAndElements)
{
    BadgeScreen ui;
    std::optional<UINotifyCounts> counts{{.info = 1}};
    // The function is asked right away, so the text is there before any frame has run.
    ui.icon->Track(Bind([&] { return counts; }), XUINotifyIcon::Period::EverySecond);
    EXPECT_EQ(ui.GetText(), "1");
    counts->info = 2;
    // Just over the period of one second, so the function is asked again.
    ui.Run(1.1f);
    EXPECT_EQ(ui.GetText(), "2");
    // An empty function ends the tracking, so the counts don't interfere with the element below.
    ui.icon->Track(XUINotifyIcon::CountsFunction());

    auto& viewer = TouchScreen::Add<UIScrollViewer>(ui.desk, {400, 100});
    // The content is 1000 wide in a viewer of 400, so an element can lie beyond the visible edge.
    auto& wide = TouchScreen::Add<Desk>(viewer, {1000, 100});
    auto& element = TouchScreen::Add<Key>(wide, {100, 100});
    ui.icon->Track(&viewer, &element);
    World::Frame(0.1f);
    World::Frame(0.1f);
    const float width = ui.icon->uiElementContent->GetFinalRect().width;
    const float right = element.GetFinalRect().GetRight();
    // The badge ends at the element's right edge, but no further than the viewer's. A right edge
    // of 100 gives 100 - width, and one of 700 would give 400 - width.
    EXPECT_EQ(ui.icon->uiElementContent->GetOffsetX(), std::min(right, 400.f) - width);
}
