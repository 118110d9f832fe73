/*
 * Takes two pictures of the social fold-out: the menu with its tabs, and the fold-out with a plain
 * page. The tabs are members of the fixture, so they exist before the test runs and go with it.
 * For the first picture only the overlay's camera stays on; the others are turned on again before
 * the page is opened.
 */
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "tests/frontend/social/FoldoutPages.h"
#include "tests/support/ScreenPictureTest.h"

namespace
{

using enum SocialPage;

/// All tabs that there can be.
class SocialFoldoutPicturesTest : public ScreenPictureTest
{
    static UINotifyCounts CountTwo() { return {.alert = 2}; }

    const SocialTab cartel{Cartel, {.title = "Cartel", .sprite = "Cartel", .count = &CountTwo}};
    const SocialTab rewards{DailyRewards, {.title = "Daily rewards", .sprite = "Calendar", .shortTitle = "Rewards"}};
    const SocialTab friends{Friends, {.title = "Friends", .sprite = "Friends"}};
    const SocialTab chat{SocialPage::Global, {.title = "Global chat", .sprite = "Chat", .shortTitle = "Chat"}};
    const SocialTab inbox{Inbox, {.title = "Inbox", .sprite = "Inbox", .count = &CountTwo}};
    // The only tab here that is disabled, so that the picture shows that look, too.
    const SocialTab news{News, {.title = "News", .sprite = "News", .isEnabled = [] { return false; }}};
    const SocialTab talks{Private, {.title = "Private chats", .sprite = "Private", .shortTitle = "Private"}};
};

TEST_F(SocialFoldoutPicturesTest, MenuAndPageLookRight)
{
    Run(1);
    MenuOverlay_SocialFoldout::ShowChatWindow(None);
    Run(2);
    // A copy, since turning cameras on and off changes what GetEnabled() returns. The references
    // also tell whether a camera has gone before it is turned on again.
    const std::vector<Ref<Camera>> cameras(Camera::GetEnabled().begin(), Camera::GetEnabled().end());
    const Camera* overlay = MenuController::GetUICamera(MenuController::UICameraID::Overlay);
    for (const Ref<Camera>& camera : cameras) // What lies behind it moves.
        camera->SetEnabled(camera == overlay);
    ExpectPictures("frontend/social/Menu");
    for (const Ref<Camera>& camera : cameras)
        if (camera)
            camera->SetEnabled(true);

    MenuOverlay_SocialFoldout::HideChatWindow();
    SetFoldoutPage<XUIPanelPageBase>(SocialPage::Global);
    MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Global);
    Run(2);
    ExpectPictures("frontend/social/Page");
}

} // namespace
