/*
 * Plays through the friends page, the boards and the profile dialog with a running server, by
 * touches, keys and direct calls, and checks what the player would find. A test becomes somebody
 * with Play, which keeps a folder for each name, so that a second Play with the same name brings
 * the same player back. It then acts, lets Rest wait for the server, and compares; before Rest,
 * the screen may still show the state from before the answer. SetFaults makes the server decline,
 * lose or delay chosen messages, or sets its clock ahead.
 */
#include "analytics/AnalyticsDataManager.h"
#include "analytics/ZubAdjustManager.h"
#include "cards/HeroExperience.h"
#include "core/EventManager.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "frontend/arena/MenuMode_ArenaMission.h"
#include "frontend/boards/MenuMode_Leaderboard.h"
#include "frontend/boards/XUIBoardEntries.h"
#include "frontend/boards/XUIBoardWinner.h"
#include "frontend/boards/XUIPanelLeaderboard.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/friends/FriendGifts.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/friends/page/XUIPageFriends.h"
#include "frontend/friends/page/XUIPageRewards.h"
#include "frontend/friends/page/XUIPanelFriendItem.h"
#include "frontend/friends/page/XUIPanelSocialFoldout_Friends.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/social/PlayerMenu.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tests/support/ProgramTest.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

namespace
{

using Status = FriendManager::Status;
using Tab = XUIPanelSocialFoldout_Friends::ActiveTab;

/// Two players, who take turns on this device.
class FriendsPlayTest : public ProgramTest
{
protected:
    FriendsPlayTest() { RestartServer(); } // The made-up players come with it.
    // Play has moved the folder to that of one player, so it's put back for what comes after the
    // test.
    ~FriendsPlayTest() override { Files::persistentFolder = folder.path; }

    void Play(const char* name)
    {
        // Before the first Play nothing runs yet. Later the running program has to end before the
        // folder changes, or it could write one player's data into the folder of the other.
        if (MenuController::GetMode() != MenuModes::undefined)
            BeginAnew();
        Files::persistentFolder = folder.path / name;
        std::filesystem::create_directories(Files::persistentFolder);
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Rest();
    }
    // The time after the last answer lets the screen take it in and finish short movements. A test
    // calls this between an action and the look at its result.
    static void Rest()
    {
        AwaitThat([] { return !UIHelper::IsWaitingForServer() && ServerDataManager::Instance()->RequestsInQueue() == 0; });
        Run(0.4f);
    }
    static const MetaID& GetPlayer() { return ProfileManager::Instance()->GetAnalID(); }
    static const UIElementCollection_Leaderboard& GetBoard() { return MenuController::RawLogicMode<MenuMode_Leaderboard>()->Elements(); }

    // Can be called whether the foldout is open or not, and again for another tab. The page is
    // looked up after the first wait, as it may not exist right after the call that opens it, and
    // the second wait is for what the tab asks for.
    static XUIPanelSocialFoldout_Friends& OpenFriends(Tab tab)
    {
        if (!MenuOverlay_SocialFoldout::IsOpen())
            MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Friends);
        Rest();
        auto& page = *World::FindObject<XUIPanelSocialFoldout_Friends>();
        page.SelectTab(tab);
        Rest();
        return page;
    }
    // Gives null if no active row shows the player. Inactive rows are passed over, since they can
    // still carry the ID of somebody who isn't on the screen.
    static XUIPanelFriendItem* FindRow(const MetaID& player)
    {
        for (XUIPanelFriendItem* row : World::FindAllLoaded<XUIPanelFriendItem>())
            if (row->GetSceneObject().IsActive() && row->GetProfileID() == player)
                return row;
        return nullptr;
    }
    static bool IsShown(const XUIButtonHelper& button) { return button.GetVisibility() == UIElement::VisibilityType::Visible; }
    static void CloseDialogs()
    {
        // One dialog can lie upon another, so Escape is pressed until none is left. The limit of
        // 20 turns a dialog that won't close into a failed expectation instead of an endless loop.
        for (int i = 0; i < 20 && UIRoot::IsModalActive(); ++i) {
            Press(KeyCode::Escape);
            Run(0.4f);
        }
        EXPECT_FALSE(UIRoot::IsModalActive());
    }
};

} // namespace

TEST_F(FriendsPlayTest, TwoPlayersMeetOnABoardAndSendGifts)
{
    Play("Two");
    const MetaID two = GetPlayer();
    // Earned before the other player looks, so that the board he fetches already has this player
    // at its top.
    const auto earn = SendRequest("DebugAddReward", {.s = CardMessage::Texts{"commodityCash:9000"}});
    Await(*earn);

    Play("One");
    const MetaID one = GetPlayer();
    // Set before the transition, so that the screen starts with it and the touches below have to
    // lead to another category.
    MenuMode_Leaderboard::activeCategory = LeaderboardCategory::Cartel; // It has fewer boards.
    MenuController::TransitionToMode(MenuModes::leaderboard);
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
    // Both buttons are looked up before the first touch, so the second must still be valid once
    // the category has changed. The wait comes before each touch because the touch before it may
    // have sent a request.
    for (const auto& button : {GetBoard().buttonCategories[0], GetBoard().buttonBoards[1]}) {
        Rest();
        Touch(button->GetSceneObject());
    }
    Rest();
    ASSERT_TRUE(GetBoard().buttonBoards[1]->IsHighlighted());
    // The loop below reads rows 0 to 2, and row 0 is touched later.
    ASSERT_GT(GetBoard().entries->GetCount(), 3U);
    XUIPanelLeaderboardEntryItem& first = GetBoard().entries->GetRow(0);
    EXPECT_EQ(first.GetPlace().slot.profileID, two);
    for (std::size_t i = 0; i < 3; ++i) {
        const MetaLBSlot& slot = GetBoard().entries->GetRow(i).GetPlace().slot;
        // The level is worked out from the experience and must agree with the level sent beside
        // it. It wouldn't if the experience counted from the start of the current level.
        EXPECT_EQ(GetXPProgress(slot.xp).level, slot.level) << "His experience is that of all levels.";
    }
    EXPECT_TRUE(GetBoard().winner->GetSlot()) << "The last season's winner.";
    ASSERT_TRUE(AwaitThat([] { return GetBoard().winner->GetFigure().IsShown(); }));
    // A touch on a row puts its player in the winner's place, from where his profile can be
    // opened.
    Touch(first.buttonPanel->GetSceneObject());
    EXPECT_EQ(GetBoard().winner->GetSlot()->profileID, two);
    Rest();
    Touch(GetBoard().winner->buttonProfile->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_ProfileView>() != nullptr; }));
    auto* dialog = World::FindObject<ModalDialog_ProfileView>();
    ASSERT_TRUE(AwaitThat([&] { return dialog->playerUI->GetFigure().IsShown(); }));
    EXPECT_FALSE(IsShown(*dialog->playerUI->buttonMenu)) << "Only he himself can get another name.";
    Rest();
    const float turn = dialog->playerUI->GetFigure().GetView().GetTurn();
    // One touch in eleven parts: it begins at 0, moves from 1 to 9 and ends at 10, 200 pixels
    // further right. Each part gets a frame of its own, so that the movement between them is seen.
    for (int i = 0; i <= 10; ++i) {
        const TouchPhase phase = i == 0 ? TouchPhase::Began : i == 10 ? TouchPhase::Ended : TouchPhase::Moved;
        Input::Send(::Touch{.fingerId = 1, .position = {Screen::width * 0.4f + float(i) * 20, Screen::height * 0.4f}, .phase = phase});
        World::Frame(0.02f);
    }
    EXPECT_GT(std::abs(dialog->playerUI->GetFigure().GetView().GetTurn() - turn), 3) << "A finger turns him.";
    Touch(dialog->playerUI->buttonViews[0]->GetSceneObject());
    ASSERT_TRUE(dialog->playerUI->buttonViews[0]->IsHighlighted());
    // Another view is loaded first, and just then can its turn be compared with the one from
    // before the finger moved.
    ASSERT_TRUE(AwaitThat([&] { return dialog->playerUI->GetFigure().IsShown(); }));
    EXPECT_GT(std::abs(dialog->playerUI->GetFigure().GetView().GetTurn() - turn), 3) << "He stays so in another view.";
    CloseDialogs();
    // The listener holds a share of the counter, so the counter is still there if the event comes
    // after the test's body has ended.
    const auto invitations = std::make_shared<int>();
    EventManager::AddListener("OnInviteFriendComplete", Bind([invitations](Component*, EventArguments*) { ++*invitations; }));
    // The action is kept by itself, so that it can be called twice without opening the menu again.
    const Callback<void()> invite = ListPlayerMenu({.player = two}).at(0).action;
    invite();
    invite(); // He has pressed it twice.
    Rest();
    EXPECT_EQ(*invitations, 0) << "He has yet to read that it was sent.";
    CloseDialogs();
    // The event waits for the notice to be closed: the count is 0 while it's open and 1
    // afterwards.
    EXPECT_TRUE(AwaitThat([&] { return *invitations == 1; }));

    Play("Two");
    OpenFriends(Tab::Friends);
    ASSERT_TRUE(FindRow(one));
    // Without candidates the loop below would check nothing. Not each of them needs a row, so
    // those without one are skipped.
    ASSERT_FALSE(FriendManager::Instance()->GetCandidates().empty());
    for (const MetaFriendCandidate& other : FriendManager::Instance()->GetCandidates())
        if (const XUIPanelFriendItem* row = FindRow(other.profileID)) {
            EXPECT_EQ(row->playerInfoUI->uiTextBlockLevel->GetText(), ToText(other.level));
        }
    // The other one has already asked, so adding him accepts his request, and they are friends at
    // once.
    Touch(FindRow(one)->buttonAdd->GetSceneObject());
    Rest();
    EXPECT_EQ(FriendManager::Instance()->GetFriendStatus(one), Status::GameFriend);
    OpenFriends(Tab::Rewards);
    // Kept across the sending, to see that the list is updated in place and not built anew.
    XUIPanelFriendItem* row = FindRow(one);
    ASSERT_TRUE(row && IsShown(*row->buttonAction));
    Touch(row->buttonAction->GetSceneObject());
    // The second touch comes before the server has answered the first. Whether it sent another
    // gift shows at the end, when the receiver collects.
    Touch(row->buttonAction->GetSceneObject());
    Rest();
    EXPECT_EQ(FindRow(one), row) << "Rows stay.";
    EXPECT_FALSE(IsShown(*row->buttonAction)) << "Not before two minutes are over.";

    Play("One");
    // Read before collecting, since the test is about what is added: 20 for one gift.
    const std::int64_t cash = ProfileManager::Instance()->Cash();
    XUIPanelSocialFoldout_Friends& page = OpenFriends(Tab::Rewards);
    Touch(page.pageRewards->buttonAction->GetSceneObject());
    Rest();
    EXPECT_EQ(ProfileManager::Instance()->Cash(), cash + 20) << "One came, although the button was pressed twice.";
}

TEST_F(FriendsPlayTest, TheListComesAfterABootThatCutItsRequestOff)
{
    // Listens from before the start, so that messages of both boots are in it.
    const LogCapture log;
    Play("One");
    OpenFriends(Tab::Friends);
    // The answer is held back for long enough that the restart comes in between. It happens once,
    // so the request of the next boot isn't held up.
    SetFaults(R"({"faults": [{"message": "CFInfoQ", "delay": 8, "times": 1}]})");
    // No age is below a negative duration, so the check has to ask the server even for a list just
    // fetched.
    MetaConstsManager::metaConsts->friendsCacheDuration = -1; // The list is old.
    World::StartTask(FriendManager::Instance()->ValidateFriendCache());
    // One frame for the task to get its request on the way before the restart cuts it off.
    World::Frame(0.01f);
    MenuController::ForceRestart();
    // The map of the old boot is still the current mode for a while and would satisfy the next
    // wait. The profile's end tells that the old boot is over; the limit is 20 seconds of the
    // game's time.
    for (int frame = 0; frame < 2000 && ProfileManager::ProfileValid(); ++frame)
        World::Frame(0.01f);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    OpenFriends(Tab::Friends);
    EXPECT_TRUE(*cashFriendData);
    EXPECT_FALSE(log.Has("it should leave the event")) << "The page of the boot before.";
}

TEST_F(FriendsPlayTest, AWeekLaterTheWinnerStandsBesideTheBoard)
{
    Play("Two");
    const MetaID two = GetPlayer();
    // Has to come before the clock is changed, so that it counts for the week that will then be
    // the last one.
    const auto earn = SendRequest("DebugAddReward", {.s = CardMessage::Texts{"commodityCash:900000"}});
    Await(*earn);
    // Seven days of 86,400 seconds, so whichever day it is, the server is in the next week.
    SetFaults(R"({"secondsAhead": 604800})");
    Play("One");
    MenuController::TransitionToMode(MenuModes::leaderboard);
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
    MenuController::RawLogicMode<MenuMode_Leaderboard>()->ShowBoard(1);
    Rest();
    ASSERT_TRUE(GetBoard().winner->GetSlot());
    EXPECT_EQ(GetBoard().winner->GetSlot()->profileID, two);
    EXPECT_TRUE(AwaitThat([] { return GetBoard().winner->GetFigure().IsShown(); }));
    // The winner's 900,000 belong to last week, so a row with as much would come from the old
    // board.
    for (std::size_t i = 0; i < GetBoard().entries->GetCount(); ++i)
        EXPECT_LT(GetBoard().entries->GetRow(i).GetPlace().slot.value, 900000) << "This week is new.";

    XUIBoardWinner& winner = *GetBoard().winner;
    const XUIBoardWinner::Setup millers{.slots = {{.cartelName = {"Millers"}}}, .category = LeaderboardCategory::Cartel};
    winner.Show(millers);
    EXPECT_TRUE(AwaitThat([&] { return winner.timelineCartel->IsEndPaused(); }));
    // The same cartel again, and no frame in between: the timeline has reached its end once and
    // must already have left it when it's checked.
    winner.Show(millers);
    EXPECT_FALSE(winner.timelineCartel->IsEndPaused()) << "Each emblem comes in anew.";
}

TEST_F(FriendsPlayTest, APanelLeadsToTheBoardsFromAnyScreen)
{
    Play("One");
    // Made below the top strip, thus outside the boards' own screen, which it must open by itself.
    auto& panel = Widget::Make<XUIPanelLeaderboard>(*Assets::Load<SceneObject>("templates/boards/Panel.json"),
                                                    MenuOverlay_TopStrip::GetInstance()->GetTransform());
    // Calls the handler directly, so it doesn't matter where the panel lies or what covers it.
    panel.button->XUIButtonOnClick(*panel.button->GetUIButton());
    EXPECT_TRUE(AwaitMode(MenuModes::leaderboard));
}

TEST_F(FriendsPlayTest, WhoWasInvitedIsKnownAsSoonAsTheDeviceTells)
{
    Play("One");
    const MetaID one = GetPlayer();
    // The link is made by the one who invites. The other player gets it later as the label of a
    // click.
    const auto link = RequestCFCreateLink();
    Await(*link);
    Play("Two");
    // Lets the first look for an invitation pass without a result, so that the test covers a label
    // that arrives late and has to be noticed by a later look.
    Run(12); // He has looked already.
    AnalyticsDataManager::UpdateAdjustProperties({.clickLabel = link->returnParam});
    Run(12);
    Rest();
    OpenFriends(Tab::Friends);
    // A friend by link, unlike the one above who became a friend by accepting a request.
    EXPECT_EQ(FriendManager::Instance()->GetFriendStatus(one), Status::LinkFriend);
    EXPECT_EQ(Preferences::GetText("FriendManager:PIID"), "");
}

TEST_F(FriendsPlayTest, WhatTheServerDeclinesIsLookedUpAgain)
{
    Play("One");
    ASSERT_FALSE((*cashFriendData)->cashFriends.empty());
    SetFaults(R"({"faults": [{"message": "CFAccept", "error": "GracefulFail:He has changed his mind", "times": 1}]})");
    // Holds the old list. While it's held, its address can't be used for another, so the
    // comparison below tells a newly fetched list from the old one even if both have the same
    // friends.
    const auto known = *cashFriendData;
    const auto task = World::StartTask(FriendManager::Instance()->AcceptFriend(known->cashFriends.front().profileID));
    Await(task);
    // The task itself succeeds, and that the server said no is its result.
    EXPECT_EQ(*task.GetResult(), Outcome::Declined);
    EXPECT_TRUE(AwaitThat([&] { return *cashFriendData != known; }));

    SetFaults(R"({"faults": [{"message": "LBsQ", "error": "GracefulFail:Later"}]})");
    MenuController::TransitionToMode(MenuModes::leaderboard);
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
    // The board's request has to be answered before the text can tell a failed fetch from an empty
    // board.
    Rest();
    EXPECT_EQ(GetBoard().uiTextBlockBoardPrompt->GetText(), TextManager::Msg("TX_LEADERBOARD_NotFetched")) << "not that nobody has points";
}

TEST_F(FriendsPlayTest, WhoHasNobodyToSendToFindsOthers)
{
    Play("One");
    // Goes over a copy, because each removal can replace the list. The wait in the loop lets one
    // removal end before the next begins.
    for (const MetaCashFriend& each : std::vector((*cashFriendData)->cashFriends)) {
        World::StartTask(FriendManager::Instance()->RemoveFriend(each.profileID));
        Rest();
    }
    XUIPanelSocialFoldout_Friends& page = OpenFriends(Tab::Rewards);
    Touch(page.pageRewards->buttonAddFriends->GetSceneObject());
    // Time for the change of tab and for the list to scroll.
    Run(1);
    EXPECT_EQ(page.GetTab(), Tab::Friends);
    // Both places are measured in the same way, so equal values of y mean that the candidates
    // begin where the visible part of the list does.
    const Rect place = UIUtility::CalculateRenderRect(*page.pageFriends->uiElementCandidates, false);
    const Rect list = UIUtility::CalculateRenderRect(*page.pageFriends->uiScrollViewer, false);
    EXPECT_NEAR(place.y, list.y, 5) << "They are at the top of what he sees.";
}

TEST_F(FriendsPlayTest, TextsHaveTheirColours)
{
    Play("One");
    // The texts are replaced before a page is opened, so each page takes the marked ones from the
    // start.
    for (const char* key :
         {"Friends_TabContent_GameTitle", "Friends_TabContent_GameInfo", "Friends_TabContent_LinkTitle", "AddFriends_MainContent_Info",
          "AddFriends_MainContent_Info2", "FriendItem_Request", "FriendItem_RequestReceived", "FriendItem_AcceptAndSend", "FriendItem_Send",
          "FriendItem_LastGifted_Value", "Rewards_TabContent_Gifts_Remaining"})
        TextManager::Append(TextManager::Texts{{fmt::format("TX_FRIENDS_{}", key), "<C:Y>Yellow"}});
    for (const Tab tab : {Tab::Share, Tab::Friends, Tab::Rewards}) {
        std::string texts;
        for (const UITextBlock* each : OpenFriends(tab).GetSceneObject().GetComponentsInChildren<UITextBlock>())
            texts += each->GetText();
        // Two checks that need each other. The raw text also contains >Yellow, so finding it
        // proves just that such a text is on the page; that <C: is gone proves that the mark was
        // turned into a colour.
        EXPECT_NE(texts.find(">Yellow"), std::string::npos);
        EXPECT_EQ(texts.find("<C:"), std::string::npos) << texts;
    }
}

TEST_F(FriendsPlayTest, RowsDoNothingAboutNobodyOrHimself)
{
    Play("One");
    const MetaID other = (*cashFriendData)->cashFriends.front().profileID;
    // Just an accepted friend gets a row among the gifts, so the test waits for that before it
    // looks for the row.
    Await(World::StartTask(FriendManager::Instance()->AcceptFriend(other)));
    OpenFriends(Tab::Rewards);
    ASSERT_TRUE(FindRow(other));
    XUIPanelFriendItem& row = *FindRow(other);
    // Fills the real row with a friend who has no ID. The button still shows, so the touch reaches
    // the code that has to refuse him.
    row.PopulateForGift({.gConnected = true, .counter = 1});
    Run(0.1f);
    ASSERT_TRUE(IsShown(*row.buttonAction));
    const std::int32_t left = GetSendsLeft();
    Touch(row.buttonAction->GetSceneObject());
    Rest();
    EXPECT_EQ(GetSendsLeft(), left);
    // As a candidate, the player himself gets no button to begin with.
    row.PopulateForCandidate({.profileID = GetPlayer()});
    EXPECT_FALSE(IsShown(*row.buttonAction));
}

TEST_F(FriendsPlayTest, WhoIsFasterThanTheServerSeesWhatHeAskedForLast)
{
    Play("One");
    MenuController::TransitionToMode(MenuModes::leaderboard);
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
    Rest();
    auto& screen = *MenuController::RawLogicMode<MenuMode_Leaderboard>();
    const std::array players{MetaID("madeupFreya"), MetaID("madeupAda"), MetaID("madeupBruno")};
    // Counts transforms and meshes, so that a scene object or a mesh left behind by a request that
    // was overtaken shows as a difference.
    const auto countObjects = [] { return std::pair(World::FindAllLoaded<Transform>().size(), World::FindAllLoaded<Mesh>().size()); };
    std::pair<std::size_t, std::size_t> before;
    for (int round = 0; round < 6; ++round) {
        SCOPED_TRACE(round);
        // Rounds 0 and 1 go without faults. Rounds 2 and 4 lose one question for a profile, rounds
        // 3 and 5 have one for the boards declined.
        if (round >= 2)
            SetFaults(round % 2 ? R"({"faults": [{"message": "LBsQ", "error": "GracefulFail:Busy", "times": 1}]})"
                                : R"({"faults": [{"message": "ProfilePeek", "failure": "RequestLost", "times": 1}]})");
        screen.Refresh();
        // Changes category and board faster than answers come. The pauses are 0, 0.02, 0.04 and
        // 0.06 seconds in turn, so some answers arrive between two choices and others after
        // several.
        for (int i = 0; i < 9; ++i) {
            screen.ShowCategory(i % 3 ? LeaderboardCategory::Personal : LeaderboardCategory::Cartel);
            screen.ShowBoard(static_cast<std::size_t>(i % 2));
            Run(0.02f * static_cast<float>(i % 4));
        }
        // The last choice, which has to win over each answer still on its way. A late one for
        // another board would bring rows with another commodity.
        screen.ShowCategory(LeaderboardCategory::Personal);
        screen.ShowBoard(1);
        Rest();
        CloseDialogs();
        EXPECT_FALSE(screen.IsLoading());
        for (std::size_t i = 0; i < GetBoard().entries->GetCount(); ++i)
            EXPECT_EQ(GetBoard().entries->GetRow(i).GetPlace().commodityType, "commodityCash");

        for (int i = 0; i < 9; ++i) {
            World::StartTask(ModalDialog_ProfileView::ShowPlayer(players[static_cast<std::size_t>(i % 3)]));
            Run(0.02f * static_cast<float>(i % 4));
            // A dialog may or may not be there yet. If it is, the handlers of its views are called
            // one after the other, so that figures are asked for and dropped at once.
            if (auto* dialog = World::FindObject<ModalDialog_ProfileView>())
                for (XUIButtonSecondaryA* view : dialog->playerUI->buttonViews)
                    (view->GetButton().GetEventHandler())(*view->GetButton().GetSceneObject().GetComponent<UIControl>());
        }
        Rest();
        // The last of the nine has i = 8, and 8 % 3 = 2 is Bruno. No dialog at all is accepted in
        // even rounds, where his question may be the lost one.
        if (const auto* dialog = World::FindObject<ModalDialog_ProfileView>())
            EXPECT_EQ(dialog->playerUI->playerInfoUI->GetPlayerName(), "Bruno");
        else
            EXPECT_EQ(round % 2, 0) << "The last question was lost.";
        CloseDialogs();
        Run(1);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        // Rounds 0 to 2 each set the count anew, so rounds 3 to 5 are compared with the count
        // after round 2.
        if (round < 3) // Something is loaded for each kind of failure.
            before = countObjects();
        else
            EXPECT_EQ(countObjects(), before);
    }
}

TEST_F(FriendsPlayTest, AnEventsBoardShowsWhatPlacesBring)
{
    Play("One");
    const auto events = LeaderboardManager::Instance()->GetActiveEvents();
    int withRewards = 0;
    for (const LiveEvent& event : events) {
        SCOPED_TRACE(event->code);
        // The event goes along with the transition, and the screen then shows its board in place
        // of the usual ones.
        MenuController::TransitionToMode(MenuModes::leaderboard, EventRequest{.event = event});
        ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
        Rest();
        const bool hasTable = LeaderboardManager::Instance()->GetRewardTable(event->rewardTable) != nullptr;
        // Adds 1 for an event with a table. The check after the loop makes sure that there was at
        // least one, or the rewards would never have been seen.
        withRewards += hasTable;
        const auto isShown = [](const UIElement& element) { return element.GetVisibility() == UIElement::VisibilityType::Visible; };
        EXPECT_EQ(isShown(*GetBoard().uiElementRewards), hasTable);
        EXPECT_FALSE(isShown(*GetBoard().uiElementBoards));
        for (std::size_t i = 0; i < GetBoard().entries->GetCount(); ++i) {
            const XUIPanelLeaderboardEntryItem& row = GetBoard().entries->GetRow(i);
            EXPECT_EQ(row.GetPlace().eventType, event->type);
            // The sprite's name must belong to an atlas, or the row would have no picture for its
            // commodity.
            EXPECT_TRUE(UIAtlas::FindWithSprite(row.imageCommodity->GetImage()->GetAtlasSprite()));
        }
        // Leaves the boards between two events, so each event is opened from outside and not from
        // the board of the one before.
        MenuController::TransitionToMode(MenuModes::map);
        ASSERT_TRUE(AwaitMode(MenuModes::map));
    }
    EXPECT_GT(withRewards, 0);

    // The projection reads the type through the pointer that each event is, so the search needs no
    // lambda.
    const auto showcase = std::ranges::find(events, LeaderboardEventType::Arena, &EventItem::type);
    ASSERT_NE(showcase, events.end());
    MenuController::TransitionToMode(MenuModes::arenaMission, MetaID((*showcase)->code));
    ASSERT_TRUE(AwaitMode(MenuModes::arenaMission));
    Rest();
    auto* arena = MenuController::RawLogicMode<MenuMode_ArenaMission>()->GetElements();
    // The cast relies on the mode just awaited, whose elements are of this type.
    Touch(static_cast<UIElementCollection_ArenaMission*>(arena)->buttonRanking->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
    EXPECT_EQ(GetBoard().uiElementBoards->GetVisibility(), UIElement::VisibilityType::Collapsed) << "The arena leads to its event's.";
}
