/*
 * Boots the whole program against a local server folder and plays through the inbox and news by
 * touches, key presses and passing time. Results are read from the profile, the message counts and
 * the rows on screen. The post is written before Start, and the tests wait for the map before they
 * touch anything. BeginAnew and a second Start boot the game again while the server keeps its
 * state, which shows what is remembered. Faults make requests late, declined or lost.
 */
#include "engine/Files.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/social/inbox/XUIPanelInboxItem.h"
#include "frontend/social/news/BootNews.h"
#include "frontend/social/news/ModalDialog_NewsView.h"
#include "frontend/social/news/XUIPanelNews.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Group = MetaMessage::InBoxGroup;

/// A new player with the sample's post.
class InboxPlayTest : public ProgramTest
{
protected:
    InboxPlayTest()
    {
        // The server folder may already have this file, and without overwrite_existing the copy
        // would then fail. Tests with a post of their own replace the same file before Start.
        std::filesystem::copy_file("sample/server/Post.json", serverFolder.path / "content/server/Post.json",
                                   std::filesystem::copy_options::overwrite_existing);
        WriteDataFile("LBEvents.JSON", "[]"); // The money in his post counts for one, whose prize the map would tell him the next day.
    }

    // A failed ASSERT leaves just this helper, and the calling test goes on. The page being chosen
    // is not enough: the wait for the server must be over too before rows are looked up.
    static void OpenInbox()
    {
        MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Inbox);
        ASSERT_TRUE(AwaitThat([] { return MenuOverlay_SocialFoldout::GetPage() == SocialPage::Inbox && !UIHelper::IsWaitingForServer(); }));
        Run(0.2f);
    }
    /// Null if there is none.
    static XUIPanelInboxItem* FindRow(std::string_view title)
    {
        for (XUIPanelInboxItem* row : World::FindAllLoaded<XUIPanelInboxItem>())
            if (!row->GetSceneObject().IsTemplate() && row->GetSceneObject().IsActive() &&
                row->uiTextBlockTitle->GetText().find(title) != std::string::npos)
                return row;
        return nullptr;
    }
    static void CloseDialogs()
    {
        // Closing one dialog may bring up the next. The bound of 40 presses, 12 seconds at 0.3
        // each, keeps a dialog that won't close from hanging the test; the expectation below fails
        // instead.
        for (int i = 0; i < 40 && UIRoot::IsModalActive(); ++i) {
            Press(KeyCode::Escape);
            Run(0.3f);
        }
        EXPECT_FALSE(UIRoot::IsModalActive());
    }
    static std::int64_t Cash() { return ProfileManager::Instance()->Cash(); }
};

TEST_F(InboxPlayTest, PostIsReadAndCollected)
{
    // The same file is loaded before both starts, so the second run can find what the first has
    // stored there.
    Preferences::Load(folder.path / "Preferences");
    BootNews::isEnabled = true;
    ScreenSteps::wereRewardsShown = true;
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    EXPECT_FALSE(ModalDialog_NewsView::IsOpen()) << "He comes from his daily rewards.";
    // The first arrival at the map counted as coming from the rewards, which kept the news shut.
    // Going to the loadout and back makes a second arrival, and that one must open them.
    MenuController::TransitionToMode(MenuModes::loadout);
    ASSERT_TRUE(AwaitMode(MenuModes::loadout));
    MenuController::TransitionToPreviousMode();
    ASSERT_TRUE(AwaitThat(&ModalDialog_NewsView::IsOpen)) << "They open by themselves.";
    Run(1);
    EXPECT_TRUE(AwaitThat([] { return InboxManager::GetUnreadCount(Group::News) == 0; }))
        << "The first was read, and the others came before his time.";
    EXPECT_EQ(World::FindObject<XUIPanelNews>()->uiStackPanelItems->GetChildren().size(), 3U) << "One is for others.";
    Touch(World::FindObject<XUIPanelNews>()->buttonArticleAction->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    MenuController::TransitionToPreviousMode();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    EXPECT_FALSE(ModalDialog_NewsView::IsOpen());

    const InboxManager& inbox = *InboxManager::Instance();
    const std::int64_t unseen = inbox.GetUnseenCount(Group::Default) + inbox.GetUnseenCount(Group::Rewards);
    EXPECT_EQ(unseen, 3);
    EXPECT_EQ(SocialTab::Find(SocialPage::Inbox)->Count().alert, unseen);

    OpenInbox();
    // Kept to be compared after Welcome has been collected: the list must drop that row without
    // making this one anew.
    XUIPanelInboxItem* tomorrow = FindRow("day two");
    ASSERT_TRUE(tomorrow && FindRow("Welcome"));
    EXPECT_EQ(tomorrow->buttonPositive->GetVisibility(), UIElement::VisibilityType::Collapsed) << "It's too early.";
    const auto reports = AnalyticsRecorder::Install();
    Touch(FindRow("Welcome")->buttonPositive->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_CardReward_V2>() != nullptr; }));
    EXPECT_NE(reports->Find("receive_item")->TryGet("context")->ToText().find("Button: Positive"), std::string::npos);
    EXPECT_EQ(Cash(), 1500);
    Run(1);
    CloseDialogs();
    EXPECT_FALSE(FindRow("Welcome"));
    EXPECT_EQ(FindRow("day two"), tomorrow) << "Rows stay.";
    EXPECT_EQ(inbox.GetUnseenCount(Group::Rewards), 0);

    // 90000 seconds are 25 hours, one more than a day, so the present for the second day is due
    // after the new start.
    SetFaults(R"({"secondsAhead": 90000})");
    BeginAnew();
    Preferences::Load(folder.path / "Preferences");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(2);
    EXPECT_FALSE(ModalDialog_NewsView::IsOpen()) << "He has read them.";
    EXPECT_GE(InboxManager::Instance()->GetUnseenCount(Group::Rewards), 1) << "What he can collect now is new once more.";
    OpenInbox();
    ASSERT_TRUE(FindRow("day two"));
    Touch(FindRow("day two")->buttonPositive->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::Instance()->Hard() == 40; }));
    Run(1);
    CloseDialogs();
    // The wait has two conditions: the profile names a cartel, and the change of membership is
    // finished.
    Touch(FindRow("Owls")->buttonPositive->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::Instance()->GetProfile().cartelUID.Valid() && !OwnCartelChange::IsUnderWay(); }));
    Run(1.2f);
    EXPECT_FALSE(FindRow("Owls"));
    Touch(FindRow("rifle")->buttonPositive->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_FALSE(MenuOverlay_SocialFoldout::IsOpen());
}

TEST_F(InboxPlayTest, HowAMatchHasEndedHeHearsOnce)
{
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", R"([
        {"type": "MsgTypeNewText", "posted": "<time>",
         "texts": ["TX_INBOXMESSAGE_MatchOver_Title", "TX_INBOXMESSAGE_MatchOver_Lost", "TX_GENERIC_OK"]},
        {"type": "MsgTypeNewText", "posted": "<time>",
         "texts": ["TX_INBOXMESSAGE_FightLost_Title", "TX_INBOXMESSAGE_FightLost_Raid", "TX_GENERIC_OK"]}])");
    BootNews::isEnabled = true;
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    const auto countRead = [] {
        return std::ranges::count_if(InboxManager::Instance()->GetMessages(Group::Default), &MetaMessage::IsRead);
    };
    // The count has to grow with each closed dialog: one after the first Escape, two after the
    // second. If closing the first marked both messages, the wait in round one would fail.
    for (int told = 1; told <= 2; ++told) {
        ASSERT_TRUE(AwaitThat(&ModalDialog_GenericConfirmation::IsActive));
        Run(1);
        Press(KeyCode::Escape);
        ASSERT_TRUE(AwaitThat([&] { return countRead() == told; }));
    }

    BeginAnew();
    BootNews::isEnabled = true;
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(3);
    EXPECT_EQ(countRead(), 2);
    EXPECT_FALSE(ModalDialog_GenericConfirmation::IsActive());
}

TEST_F(InboxPlayTest, HowSeveralMatchesHaveEndedHeHearsAtOnce)
{
    // Three messages with the same title are to share one dialog that sums them up. One is won and
    // two are lost, hence the numbers expected at the end of its text.
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", R"([
        {"type": "MsgTypeNewText", "posted": "<time>", "texts": ["TX_INBOXMESSAGE_MatchOver_Title", "TX_INBOXMESSAGE_MatchOver_Lost"]},
        {"type": "MsgTypeNewText", "posted": "<time>", "texts": ["TX_INBOXMESSAGE_MatchOver_Title", "TX_INBOXMESSAGE_MatchOver_Won"]},
        {"type": "MsgTypeNewText", "posted": "<time>", "texts": ["TX_INBOXMESSAGE_MatchOver_Title", "TX_INBOXMESSAGE_MatchOver_Lost"]}])");
    BootNews::isEnabled = true;
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat(&ModalDialog_GenericConfirmation::IsActive));
    Run(1);
    const std::string text = ModalDialog_GenericConfirmation::GetInstance()->uiTextBlockPrompts[0]->GetText();
    EXPECT_TRUE(text.ends_with("Won: 1. Lost: 2.")) << text;
    Press(KeyCode::Escape);
    // The size is checked too, because all_of is true for an empty list. A single Escape must mark
    // all three as read.
    EXPECT_TRUE(AwaitThat([] {
        const std::vector<MetaMessage> post = InboxManager::Instance()->GetMessages(Group::Default);
        return post.size() == 3 && std::ranges::all_of(post, &MetaMessage::IsRead);
    }));
    Run(3);
    EXPECT_FALSE(ModalDialog_GenericConfirmation::IsActive());
}

TEST_F(InboxPlayTest, NewsThatNobodySawStayNew)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat([] { return InboxManager::Instance()->GetUnseenCount(Group::News) == 1; }));
    // The answer is held back by 0.5, and the screen is left after 0.1, so it arrives when nobody
    // can look at the news. They must not count as seen then.
    SetFaults(R"({"faults": [{"message": "PostBoxNum2", "delay": 0.5}]})");
    ModalDialog_NewsView::Show(false, true);
    Run(0.1f);
    ModalDialogPrefabBase::OnExitUI(); // As the game boots again, while they still wait for the server.
    ASSERT_TRUE(AwaitThat([] { return ServerDataManager::Instance()->RequestsInQueue() == 0 && !UIHelper::IsWaitingForServer(); }));
    Run(0.5f);
    EXPECT_FALSE(ModalDialog_NewsView::IsOpen());
    EXPECT_EQ(InboxManager::Instance()->GetUnseenCount(Group::News), 1);
}

/// The server has a message that is over, and declines what comes by itself.
TEST_F(InboxPlayTest, QuietTimesCostLittle)
{
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json",
                          R"([{"type": "MsgTypeAdvertCard", "posted": "<time-1d>", "texts": ["commodityCash:2"]},
                              {"type": "MsgTypeNewCard", "posted": "<time-2d>", "expires": "<time-1d>", "texts": ["Late"]}])");
    // What the game sends about these messages by itself is declined. It may not repeat that
    // without end: the last limit below allows two attempts in all, both kinds together.
    SetFaults(
        R"({"faults": [{"message": "ActionPost", "error": "GracefulFail:Gone"}, {"message": "DismissPost", "error": "GracefulFail:Gone"}]})");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(5);
    std::map<std::string, int> asked;
    RequestHandle::acknowledged->Add(Bind([&](RequestHandle& request) { ++asked[request.RequestID()]; }));
    // 1200 steps of half a second make ten minutes. Fewer than 40 requests in that time are at
    // most one in about 15 seconds.
    for (int i = 0; i < 1200; ++i)
        Run(0.5f);
    EXPECT_LT(asked["PostBoxNum2"], 40);
    EXPECT_LT(asked["PostBox2"], 3);
    EXPECT_LT(asked["ActionPost"] + asked["DismissPost"], 3);
}

/// While much goes wrong, he touches everything twice, and closes the window in between.
TEST_F(InboxPlayTest, NothingComesTwiceOrNever)
{
    constexpr int count = 24;
    std::string post;
    // Messages 0, 4 and so on up to 20 are requested cards worth 2 each, so these 6 bring 12
    // without a touch. The other 18 are presents of 1000 that must be collected by hand.
    for (int i = 0; i < count; ++i)
        post +=
            fmt::format("{}{}", i ? ", " : "",
                        i % 4 ? R"({"type": "MsgTypeNewCard", "posted": "<time>", "texts": ["Present"], "rewards": ["commodityCash:1000"]})"
                              : R"({"type": "MsgTypeRequestedCard", "posted": "<time>", "texts": ["commodityCash:2"]})");
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[" + post + "]");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat([] { return Cash() == 1000 + count / 4 * 2; })) << "Requested cards come by themselves.";
    const std::int64_t start = Cash();

    // If the reply is lost, the server may have paid already, and another try must not pay again.
    // If the request is lost, nothing was paid, and the present must remain to be collected.
    const char* faults[] = {R"("failure": "ReplyLost")", R"("failure": "RequestLost")", R"("error": "GracefulFail:Not now")",
                            R"("failure": "CutOff")"};
    for (int moment = 0; moment < 200 && !inboxStore->GetMessages(Group::Default).empty(); ++moment) {
        SCOPED_TRACE(moment);
        // The four faults take turns in every third round: rounds 0, 3, 6 and 9 use entries 0 to
        // 3, and round 12 starts over.
        if (moment % 3 == 0)
            SetFaults(fmt::format(R"({{"faults": [{{"message": "ActionPost", "times": 1, {}}}]}})", faults[moment / 3 % 4]));
        if (moment % 20 == 19) {
            BeginAnew();
            Start();
            ASSERT_TRUE(AwaitMode(MenuModes::map));
        }
        OpenInbox();
        if (XUIPanelInboxItem* row = FindRow("Present")) {
            // The first touch may remove the row together with its button, so a Ref is held and
            // tested before the second touch.
            const Ref<SceneObject> button = &row->buttonPositive->GetSceneObject();
            Touch(*button);
            if (button && button->IsActive())
                Touch(*button);
        }
        // Between 0 and 0.35 seconds, depending on the round, so that closing the window meets
        // requests at different stages.
        Run(0.05f * static_cast<float>(moment % 8));
        MenuOverlay_SocialFoldout::HideChatWindow();
        ASSERT_TRUE(AwaitThat([] { return ServerDataManager::Instance()->RequestsInQueue() == 0 && !UIHelper::IsWaitingForServer(); }));
        Run(0.5f);
        CloseDialogs();
        EXPECT_EQ((Cash() - start) % 1000, 0);
    }
    EXPECT_TRUE(inboxStore->GetMessages(Group::Default).empty());
    // 6 times 3 presents of 1000 make 18000. Less would mean that one was lost, more that one was
    // paid twice.
    EXPECT_EQ(Cash() - start, count / 4 * 3 * 1000);
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
}

} // namespace
