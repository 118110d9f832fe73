/*
 * Checks pictures of the profile dialog, of two tabs of the friends page and of a board. Both
 * tests start on the map with a fresh server and let everything come to rest before a picture is
 * taken. Whatever would differ from one run to the next is removed first: open requests are
 * accepted, the top strip is hidden, and the board gets made-up places instead of the server's.
 */
#include "flow/menus/MenuController.h"
#include "frontend/boards/MenuMode_Leaderboard.h"
#include "frontend/boards/XUIBoardEntries.h"
#include "frontend/boards/XUIBoardWinner.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/friends/page/XUIPanelSocialFoldout_Friends.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

namespace
{

class FriendsPicturesTest : public ScreenPictureTest
{
protected:
    FriendsPicturesTest() : ScreenPictureTest(false)
    {
        RestartServer(); // The made-up players come with it.
        Start();
        AwaitMode(MenuModes::map);
    }
};

// Waits for the server first and for the movement afterwards, since an answer can set off new
// movement. The 300 frames of 0.02 seconds are six seconds of the game's time.
void Rest()
{
    AwaitThat([] { return !UIHelper::IsWaitingForServer() && ServerDataManager::Instance()->RequestsInQueue() == 0; });
    for (int i = 0; i < 300; ++i) // Until the figure stands still.
        World::Frame(0.02f);
}

} // namespace

TEST_F(FriendsPicturesTest, AProfileAndTheFriends)
{
    World::StartTask(ModalDialog_ProfileView::ShowPlayer(MetaID("madeupFreya")));
    // The dialog comes some frames after the task has started, and its figure later still, hence
    // two waits. The first also guards the dereference below.
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_ProfileView>() != nullptr; }));
    auto& dialog = *World::FindObject<ModalDialog_ProfileView>();
    ASSERT_TRUE(AwaitThat([&] { return dialog.playerUI->GetFigure().IsShown(); }));
    Rest();
    ExpectPictures("frontend/profiles/Profile");
    Press(KeyCode::Escape);
    Rest();
    MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Friends);
    Rest();
    // Goes over a copy, because an accepted request can replace the list while the loop still
    // runs.
    for (const MetaCashFriend& each : std::vector((*cashFriendData)->cashFriends))
        World::StartTask(FriendManager::Instance()->AcceptFriend(each.profileID)); // How long ago he has asked is always another time.
    Rest();
    using Tab = XUIPanelSocialFoldout_Friends::ActiveTab;
    for (const auto& [page, name] : {std::pair(Tab::Friends, "Friends"), std::pair(Tab::Share, "Share")}) {
        World::FindObject<XUIPanelSocialFoldout_Friends>()->SelectTab(page);
        Rest();
        ExpectPictures(fmt::format("frontend/friends/{}", name));
    }
}

TEST_F(FriendsPicturesTest, ABoardWithItsLastWinner)
{
    MenuController::TransitionToMode(MenuModes::leaderboard);
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
    // The server's own answer has to be in before the made-up places are shown, or it could
    // replace them.
    Rest();
    MetaLB page{.rank = 58};
    // The head follows from the value, so it's the same in each run: 412 gives 1 + 0 = 1, 365
    // gives 1 + 1 = 2 and 351 gives 1 + 3 = 4.
    const auto add = [](std::vector<MetaLBSlot>& slots, const char* name, std::int64_t value, MetaID id) {
        slots.push_back(
            {.name = {name}, .profileID = std::move(id), .league = 2, .headPack = 1 + value % 4, .weapon = "weaponRifle", .value = value});
    };
    for (const auto& [name, value] : {std::pair("Ines", 412), std::pair("Jun", 380), std::pair("Kofi", 365), std::pair("Signe", 351)})
        add(page.topN, name, value, MetaID(name));
    // This place carries the player's own ID, unlike those at the top.
    add(page.aroundUs, "Mila", 24, ProfileManager::Instance()->GetAnalID());
    const UIElementCollection_Leaderboard& screen = MenuController::RawLogicMode<MenuMode_Leaderboard>()->Elements();
    screen.entries->Show(&page, {.commodityType = "commodityTrophy"});
    // The winner is Jun, who is second in the list, so the picture shows that the two needn't
    // agree.
    screen.winner->Show({.slots = {page.topN[1]}, .commodity = "commodityTrophy", .prompt = "Winner", .crown = "miscCrown_0"});
    MenuOverlay_TopStrip::GetInstance()->Hide(); // It tells how much time is left.
    ASSERT_TRUE(AwaitThat([&] { return screen.winner->GetFigure().IsShown(); }));
    Rest();
    ExpectPictures("frontend/boards/Board");
}
