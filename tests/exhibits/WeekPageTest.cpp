/*
 * Follows the player's place on the week's page while he earns money and while a week passes.
 * Earn() books cash on the test server, Open() shows the page again, and FindPlace() reads the
 * highlighted row from it. Since FindPlace() uses the page without checking for it, Open() has to
 * succeed first.
 */
#include "exhibits/menus/WeekPage.h"

#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/social/foldout/SocialTab.h"
#include "server/RequestHandle.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

class WeekPageTest : public ScreenPictureTest
{
protected:
    WeekPageTest() : ScreenPictureTest(false)
    {
        RestartServer(); // The made-up players come with it.
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    /// The game hears of the server's clock when it starts.
    void BeginNextWeek()
    {
        // 604800 seconds are 7 * 24 * 3600, exactly one week.
        SetFaults(R"({"secondsAhead": 604800})");
        BeginAnew();
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    /// Where the player stands. 0 if he isn't there.
    static std::int32_t FindPlace()
    {
        for (const auto* row :
             World::FindObject<WeekPage>()->uiStackPanelPlaces->GetSceneObject().GetComponentsInChildren<XUIPanelLeaderboardEntryItem>())
            if (row->GetIsHighlighted())
                return row->GetPlace().position;
        return 0;
    }
    static bool Open()
    {
        // Closing the window first makes a second call show what has been earned since the first.
        MenuOverlay_SocialFoldout::HideChatWindow();
        MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Friends);
        return AwaitThat([] { return !UIHelper::IsWaitingForServer() && World::FindObject<WeekPage>(); });
    }
    static void Earn(const std::string& cash)
    {
        const auto request = SendRequest("DebugAddReward", {.s = CardMessage::Texts{"commodityCash:" + cash}});
        // The outcome is read once the answer has come, so the money is booked before a test opens
        // the page.
        Await(*request);
        EXPECT_EQ(request->Acknowledge(), Outcome::Done);
    }
};

} // namespace

TEST_F(WeekPageTest, ShowsWhatGoesOn)
{
    Earn("1");
    ASSERT_TRUE(Open());
    const std::int32_t before = FindPlace();
    // With 1 of cash he is on the list (not 0) but behind somebody (not 1), which leaves room to
    // climb.
    EXPECT_GT(before, 1);
    Earn("1000000");
    ASSERT_TRUE(Open());
    EXPECT_EQ(FindPlace(), 1);
    const WeekPage& page = *World::FindObject<WeekPage>();
    EXPECT_NE(page.uiTextBlockEvents->GetText(), "");
    EXPECT_FALSE(page.uiStackPanelCrowns->GetChildren().empty());

    BeginNextWeek();
    ASSERT_TRUE(Open());
    // In the new week he has earned nothing yet and so has no row. The season's list, opened by
    // the button below, still counts last week's money and has him first.
    EXPECT_EQ(FindPlace(), 0);
    Touch(World::FindObject<WeekPage>()->buttonSeason->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    EXPECT_EQ(FindPlace(), 1);
}
