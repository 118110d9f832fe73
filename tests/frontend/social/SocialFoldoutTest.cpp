/*
 * Drives the social fold-out in the running program by touches, keys and direct calls: over
 * several screens, with its badge, the ways it closes, where lessons point, a page that fails, and
 * screen changes at awkward moments. The tests call Open() first, which starts the program, waits
 * for the map and puts SocialTestPage in place of the friends and inbox pages. That page waits for
 * a request, so page changes take time and are awaited with AwaitPage. The fixture's tabs are
 * steered and observed through two shared counters.
 */
#include "engine/graphics/Camera.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.h"
#include "server/RequestHandle.h"
#include "tests/frontend/social/FoldoutPages.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

/// Asks the server something before it shows.
class SocialTestPage final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(SocialTestPage)

public:
    // The request is acknowledged before the page fails, so a failure leaves no unanswered request
    // behind. The exception goes through the task to whoever awaits it.
    Task<> PopulateAsync() override
    {
        const auto request = SendRequest("GetCards");
        co_await request;
        request->Acknowledge();
        if (fails)
            throw std::runtime_error("There is nothing to show.");
    }
    void Update() override { ++updates; }

    static inline bool fails = false;
    static inline int updates = 0;
};

DESCRIBE(SocialTestPage, XUIPanelPageBase){};

namespace
{

using enum SocialPage;

// Both stand outside the fixture because the tabs' functions capture nothing. They outlive a test,
// so the fixture's constructor sets them back.
int friendNews = 0;
int dialogs = 0;

/// With pages for friends and post, and news in a dialog.
class SocialFoldoutTest : public ProgramTest
{
protected:
    SocialFoldoutTest()
    {
        friendNews = 2;
        dialogs = 0;
        SocialTestPage::fails = false;
    }

    // Not part of the constructor, because ASSERT_TRUE returns from a void function. Such a return
    // ends only Open(), not the test that called it.
    void Open()
    {
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        for (const SocialPage page : {Friends, Inbox})
            SetFoldoutPage<SocialTestPage>(page);
        Run(0.1f);
    }

    static MenuOverlay_SocialFoldout& GetFoldout() { return *MenuOverlay_SocialFoldout::GetInstance(); }
    static const XUIButtonHelper& GetTab() { return *GetFoldout().buttonChat; }
    static void TouchTab(SocialPage page) { Touch(GetFoldout().menuUI->GetTab(page)->GetSceneObject()); }
    static bool AwaitPage(SocialPage page)
    {
        // Both must hold: the fold-out has reached the page, and nothing is awaited from the
        // server any more.
        return AwaitThat([=] { return !UIHelper::IsWaitingForServer() && MenuOverlay_SocialFoldout::GetPage() == page; });
    }
    /// The cameras of screen and world, in the order in which they were enabled.
    static std::vector<std::string> GetCameras()
    {
        std::vector<std::string> names;
        for (const Camera* camera : Camera::GetEnabled())
            names.push_back(camera->GetSceneObject().GetName());
        // Sorted, so that two lists are equal whenever the same cameras are on, in whatever order
        // they were enabled.
        std::ranges::sort(names);
        return names;
    }

    const SocialTab friends{Friends,
                            {.title = "TX_MENU_Cards", .sprite = "Friends", .count = [] { return UINotifyCounts{.alert = friendNews}; }}};
    const SocialTab post{Inbox, {.title = "TX_MENU_Range", .sprite = "Inbox"}};
    // A tab with an open function of its own calls that and leaves the current page as it is.
    const SocialTab news{News, {.title = "TX_MENU_Dialogs", .sprite = "News", .open = [] { ++dialogs; }}};
    const SocialTab rewards{DailyRewards, {.title = "TX_MENU_Back", .sprite = "Calendar"}}; // In place of one that may have news.
};

TEST_F(SocialFoldoutTest, OpensOverEachScreenAndGivesItBack)
{
    Open();
    for (const MenuModes mode : {MenuModes::map, MenuModes::armory, MenuModes::loadout}) {
        MenuController::TransitionToMode(mode);
        ASSERT_TRUE(AwaitMode(mode));
        Run(1);
        // Taken before the fold-out opens and compared after it has closed, so a camera left off
        // or a back button left showing would be noticed.
        const std::vector<std::string> cameras = GetCameras();
        const MenuOverlay_TopStrip& strip = *MenuOverlay_TopStrip::GetInstance();
        const bool hasBackButton = strip.buttonBack->GetVisibility() == UIElement::VisibilityType::Visible;

        Touch(GetTab().GetSceneObject());
        Run(0.3f);
        ASSERT_TRUE(MenuOverlay_SocialFoldout::IsOpen());
        TouchTab(Friends);
        ASSERT_TRUE(AwaitPage(Friends));
        Run(0.3f);
        // While a page is open, the camera of the main interface is off.
        EXPECT_EQ(std::ranges::count(GetCameras(), "uiCameraMain"), 0);
        EXPECT_GT(SocialTestPage::updates, 0);
        TouchTab(Inbox);
        ASSERT_TRUE(AwaitPage(Inbox));
        TouchTab(News);
        // The exchange also sets the counter back for the next screen.
        EXPECT_EQ(std::exchange(dialogs, 0), 1);
        EXPECT_EQ(MenuOverlay_SocialFoldout::GetPage(), Inbox);
        // Three ways to close it, one for each screen: Escape on the map, the strip's back button
        // in the armory, and the fold-out's own tab in the loadout.
        if (mode == MenuModes::map)
            Press(KeyCode::Escape);
        else
            Touch(mode == MenuModes::armory ? strip.buttonBack->GetSceneObject() : GetTab().GetSceneObject());
        Run(0.3f);
        EXPECT_FALSE(MenuOverlay_SocialFoldout::IsOpen());
        EXPECT_EQ(MenuController::GetMode(), mode);
        EXPECT_EQ(GetCameras(), cameras);
        EXPECT_EQ(strip.buttonBack->GetVisibility() == UIElement::VisibilityType::Visible, hasBackButton);
    }
}

TEST_F(SocialFoldoutTest, BadgesTellWhatIsNew)
{
    Open();
    // Lessons whose names start with "daily" count as not done, which keeps the rewards from
    // lighting the badge. It then depends on friendNews.
    LessonServices::isLessonDone = Bind([](std::string_view lesson) { return !lesson.starts_with("daily"); }); // Rewards wait, too.
    const auto isShown = [] { return GetTab().GetNotifyIcon()->uiElementContent->GetSceneObject().IsActive(); };
    Run(1);
    EXPECT_TRUE(isShown());
    friendNews = 0;
    // Has the tabs ask their count functions again, now that friendNews has changed.
    SocialTab::Recount();
    Run(2); // It fades.
    EXPECT_FALSE(isShown());
}

TEST_F(SocialFoldoutTest, ClosesWithWhateverTakesItsPlace)
{
    Open();
    const auto open = [] {
        MenuOverlay_SocialFoldout::ShowChatWindow(None);
        Run(0.3f);
        ASSERT_TRUE(MenuOverlay_SocialFoldout::IsOpen());
    };
    open();
    ShopServices::shopOpened->Broadcast("shopOpened");
    // Checked without running a frame, so the fold-out has to close within the broadcast itself.
    // The same goes for SetOverlayEnabled below.
    EXPECT_FALSE(MenuOverlay_SocialFoldout::IsOpen());
    open();
    GetFoldout().SetOverlayEnabled(false);
    EXPECT_FALSE(MenuOverlay_SocialFoldout::IsOpen());
    Run(0.1f);
    open();
    Touch(GetFoldout().buttonCancel->GetSceneObject());
    EXPECT_FALSE(MenuOverlay_SocialFoldout::IsOpen());
}

// The targets of lessons wander as the fold-out opens: from the button at the side to the cartel
// tab, then to an entry on the cartel page. The clanList target has no element while the fold-out
// is closed.
TEST_F(SocialFoldoutTest, LessonsLeadToTheCartels)
{
    Open();
    const auto find = [](const char* id) { return TutorialTarget::Find(id).element; };
    EXPECT_EQ(find("sideTab"), GetTab().GetUI());
    EXPECT_EQ(find("clanList"), nullptr) << "That is for who is there already.";
    Touch(GetTab().GetSceneObject());
    Run(0.5f);
    const UIElement* cartels = GetFoldout().menuUI->GetTab(Cartel);
    for (const char* id : {"sideTab", "joinClan"})
        EXPECT_EQ(find(id), cartels) << id;
    // With another page open, clanList leads to the tab as well, since that is the way to the
    // list.
    TouchTab(Inbox);
    ASSERT_TRUE(AwaitPage(Inbox));
    for (const char* id : {"sideTab", "joinClan", "clanList"})
        EXPECT_EQ(find(id), cartels) << id;
    TouchTab(Cartel);
    ASSERT_TRUE(AwaitPage(Cartel));
    // The entry may come later than the page, so it is awaited before the targets are compared
    // with it.
    ASSERT_TRUE(AwaitThat([&] { return find("joinClan") != nullptr; }));
    for (const char* id : {"sideTab", "clanList"})
        EXPECT_EQ(find(id), find("joinClan")) << id;
    EXPECT_NE(find("joinClan"), cartels) << "It's the first that he can join.";
}

TEST_F(SocialFoldoutTest, APageThatCantBeFilledLeavesTheMenu)
{
    Open();
    // Set before the page is shown, so that its PopulateAsync throws once the answer is there. The
    // fold-out then goes back to None but stays open, with the menu at full width and the main
    // camera on again.
    SocialTestPage::fails = true;
    MenuOverlay_SocialFoldout::ShowChatWindow(Friends);
    ASSERT_TRUE(AwaitPage(None));
    Run(0.3f);
    EXPECT_TRUE(MenuOverlay_SocialFoldout::IsOpen());
    EXPECT_TRUE(GetFoldout().menuUI->IsFullWidth());
    EXPECT_EQ(std::ranges::count(GetCameras(), "uiCameraMain"), 1);
}

TEST_F(SocialFoldoutTest, NothingStaysOfItWhenScreensChangeMeanwhile)
{
    Open();
    // A scene object has one transform, so this counts the objects and shows what a change has
    // left behind.
    const auto countObjects = [] { return World::FindAllLoaded<Transform>().size(); };
    std::map<MenuModes, std::pair<std::size_t, std::vector<std::string>>> before;
    // The program starts on the map, so moments 0 to 3 go to armory, map, armory, map and record
    // what belongs to each screen, the second visit replacing the first. From moment 4 on, the
    // fold-out is open when the change begins, and the same numbers must come out.
    for (int moment = 0; moment < 30; ++moment) {
        SCOPED_TRACE(moment);
        const MenuModes next = MenuController::GetMode() == MenuModes::map ? MenuModes::armory : MenuModes::map;
        if (moment >= 4) {
            // At moments 10 and 20 one GetCards request gets lost. Neither number is divisible by
            // three, so Friends is opened, whose page sends that request.
            if (moment % 10 == 0)
                SetFaults(R"({"faults": [{"message": "GetCards", "failure": "RequestLost", "times": 1}]})");
            // The page fills when the change begins, and somebody tries again later and later.
            MenuOverlay_SocialFoldout::ShowChatWindow(moment % 3 ? Friends : None);
            EXPECT_TRUE(MenuOverlay_SocialFoldout::IsOpen());
            // Between 0 and 0.08 seconds, so that the change meets the page at different stages of
            // filling.
            Run(0.02f * static_cast<float>(moment % 5));
        }
        MenuController::TransitionToMode(next);
        EXPECT_FALSE(MenuOverlay_SocialFoldout::IsOpen());
        if (moment >= 4) {
            // From 0.12 seconds at moment 4 to 0.87 at moment 29, so that the inbox is asked for
            // at many points of the change.
            Run(0.03f * static_cast<float>(moment));
            MenuOverlay_SocialFoldout::ShowChatWindow(Inbox);
        }
        ASSERT_TRUE(AwaitThat([=] { return MenuController::GetMode() == next && !MenuController::IsLeavingScreen(); }));
        // Opened in the new screen and hidden after 0.02 seconds, when its page may still be
        // filling.
        MenuOverlay_SocialFoldout::ShowChatWindow(Inbox);
        Run(0.02f);
        MenuOverlay_SocialFoldout::HideChatWindow();
        ASSERT_TRUE(AwaitMode(next));
        // What is on its way out gets a second to go before the objects are counted.
        Run(1);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        const std::pair now(countObjects(), GetCameras());
        if (moment < 4)
            before[next] = now;
        else
            EXPECT_EQ(now, before.at(next));
    }
}

} // namespace
