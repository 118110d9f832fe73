/*
 * Starts the whole game against the test's server and goes through the daily dialogs by touches
 * and keys, as a player would. The server's files, its faults and its clock decide what comes, and
 * the player's cards tell what has really been paid. Data files are written first, then BeginAnew
 * and Start boot the game with them. Helpers look up dialogs afresh in the world, because a boot
 * or a touch can end the one that was there. The tests cover the usual course, midnight in several
 * situations, and servers that decline or lose messages.
 */
#include "frontend/daily/DailyRewards.h"

#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/ModalDialog_FullScreenCard.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/daily/ModalDialog_DailyRewardChoice.h"
#include "frontend/daily/ModalDialog_DailyRewards.h"
#include "frontend/daily/XUIPanelDayReward.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// He has won some missions, and opens the game again.
class DailyRewardsTest : public ScreenPictureTest
{
protected:
    DailyRewardsTest() : ScreenPictureTest(false)
    {
        SetScreen(1136, 640);
        const std::filesystem::path newPlayer = serverFolder.path / "content/server/NewPlayer.json";
        std::string player = Files::Read(newPlayer).value();
        // The new text goes right behind the opening brace and ends in a comma, so the player's
        // object must have at least one more member after it.
        player.insert(player.find('{') + 1,
                      R"("missionStats": {"mdeRifle": {"Hash": "mdeRifle", "StageData": {"1": {"o": 1}, "2": {"o": 1}, "3": {"o": 1}}}},)");
        Files::ReplaceInCache(newPlayer, player);
        std::string settings = Files::Read(serverFolder.path / "content/data/TweakG_WW500061.JSON").value();
        // If the setting isn't there word for word, find gives npos and replace throws, so the
        // tests stop here instead of running with one calendar too few.
        settings.replace(settings.find(onlyLogin), onlyLogin.size(), "");
        WriteDataFile("TweakG_WW500061.JSON", settings);
        // Both switches are set before Start, since the calendar belongs to the first things that
        // the game shows.
        TutorialManager::enableTutorial = true;
        comeDailyRewardsFirst = true;
        Start();
    }

    /// Until the calendar is there, and the player can touch it.
    static ModalDialog_DailyRewards* AwaitCalendar()
    {
        // A dialog that exists may still be inactive or wait for an answer, and a touch would then
        // be lost. The result is null if it doesn't come, so callers assert it before they use it.
        const bool hasCome = AwaitThat([] {
            const auto* dialog = World::FindObject<ModalDialog_DailyRewards>();
            return dialog && dialog->GetSceneObject().IsActive() && !UIHelper::IsWaitingForServer();
        });
        Run(0.5f);
        return hasCome ? World::FindObject<ModalDialog_DailyRewards>() : nullptr;
    }
    // Inside this class the name hides other functions called Press, which is why keys are pressed
    // with ProgramTest::Press.
    static void Press(const ModalDialog_DailyRewards& dialog) { Touch(dialog.buttonCollect->GetSceneObject()); }
    /// Looks at whatever comes, until that is so.
    static bool GoThrough(const std::function<bool()>& isSo)
    {
        // The question comes after the step, so a pack may be turned or an item dismissed even
        // though the condition holds already.
        return AwaitThat([&] {
            if (auto* packs = World::FindObject<ModalDialog_CardReward_V2>())
                packs->ForceNextCard();
            else if (auto* item = World::FindObject<ModalDialog_NewItem>())
                item->DoAndroidBackButton();
            return isSo();
        });
    }
    // Touching a card opens it in full screen, and leaving that with Escape settles the choice, so
    // tests then just wait for the dialog to go. A failed ASSERT leaves this helper but not the
    // test that called it.
    static void Choose(std::size_t index)
    {
        ASSERT_TRUE(GoThrough([] { return World::FindObject<ModalDialog_DailyRewardChoice>() != nullptr; }));
        Run(1);
        const auto cards = World::FindObject<ModalDialog_DailyRewardChoice>()->GetSceneObject().GetComponentsInChildren<XUIMiniCard>();
        ASSERT_GT(cards.size(), index);
        Touch(cards[index]->GetSceneObject());
        ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_FullScreenCard>() != nullptr; }));
        Run(0.5f);
        ProgramTest::Press(KeyCode::Escape);
    }
    /// Presses whatever there is, until that is so. What he can leave he tries for a while.
    static bool GoOn(const std::function<bool()>& isSo)
    {
        // Counts the turns in which the calendar could have been closed. During the first 30 he
        // keeps trying to collect, as a declined request may succeed the next time. From the 31st
        // on he presses the close button.
        int refusals = 0;
        return GoThrough([&] {
            if (isSo())
                return true;
            if (UIHelper::IsWaitingForServer()) { // For ten seconds if a reply is lost.
                World::Frame(0.1f);
                return false;
            }
            // The branches go from the topmost dialog down: a message, the card in full screen,
            // the choice, then the calendar. In another order the touches would go to something
            // that is covered.
            if (ModalDialog_GenericConfirmation::IsActive()) { // The server has declined.
                ProgramTest::Press(KeyCode::Escape);
                Run(0.6f);
            } else if (World::FindObject<ModalDialog_FullScreenCard>()) {
                ProgramTest::Press(KeyCode::Escape);
            } else if (const auto* choice = World::FindObject<ModalDialog_DailyRewardChoice>()) {
                if (const auto* card = choice->GetSceneObject().GetComponentInChildren<XUIMiniCard>())
                    Touch(card->GetSceneObject());
            } else if (const Ref<ModalDialog_DailyRewards> dialog = World::FindObject<ModalDialog_DailyRewards>();
                       dialog && dialog->GetSceneObject().IsActive()) {
                const bool canLeave = dialog->buttonClose->GetVisibility() == UIElement::VisibilityType::Visible;
                const bool leaves = canLeave && ++refusals > 30;
                for (int i = 0; i < 2 && dialog; ++i)
                    Touch(leaves ? dialog->buttonClose->GetSceneObject() : dialog->buttonCollect->GetSceneObject());
            } else {
                ModalDialogPrefabBase::OnExitUI(); // An offer may follow.
            }
            return isSo();
        });
    }
    /// Of an event that begins today.
    static DailyCalendar MakeCalendar(const std::string& id, const std::string& cost)
    {
        // The server's time rounded down to whole days, so that the event's first day is the
        // present one in the server's eyes.
        const std::chrono::year_month_day today = std::chrono::floor<std::chrono::days>(ServerClock::GetServerTime());
        // One week of rewards. The price is given for the first day alone.
        const DailyEventRecord event{.id = id,
                                     .date = fmt::format("{}-{}-{}", int(today.year()), unsigned(today.month()), unsigned(today.day())),
                                     .reward = std::vector<std::string>(7, "commodityCash:100"),
                                     .cost = {cost}};
        return DailyCalendar(DailyPlan::OfEvent(event).value());
    }

    /// New players have the login's calendar before that of an event. Here they have both.
    static constexpr std::string_view onlyLogin = R"("dailyLoginBlocksEventStartDate": "1-1-2020",)";
    // The card's amount is the number of login days collected so far, so a day that was paid twice
    // would show here.
    static std::int64_t CountLogins() { return ProfileManager::Instance()->Commodity("miscDailyLogin"); }
};

} // namespace

TEST_F(DailyRewardsTest, TheGameBeginsWithThem)
{
    auto* dialog = AwaitCalendar();
    ASSERT_TRUE(dialog);
    EXPECT_EQ(*currentMenuMode, MenuModes::booted);
    EXPECT_NE(dialog->buttonClose->GetVisibility(), UIElement::VisibilityType::Visible) << "What costs nothing is collected.";
    // Whatever moves is switched off, and the days are put at their normal size with their
    // timelines stopped. Otherwise each run would give another picture.
    for (SceneObject* moving :
         {dialog->bkgndParent.Get(), &dialog->uiElementFigure->GetSceneObject(), &dialog->finalReward->GetSceneObject()})
        moving->SetActive(false);
    for (const Ref<XUIPanelDayReward>& day : dialog->dayRewards) {
        day->SetEnabled(false);
        day->card->GetUIElementScaler()->SetScale(Vector2::one);
        day->card->StopTimeline();
    }
    ExpectPictures("frontend/daily/Calendar");
    for (const Ref<XUIPanelDayReward>& day : dialog->dayRewards)
        day->SetEnabled(true);
    // Sets the size again after the pictures, so that the touches that follow meet the layout they
    // are meant for.
    SetScreen(1136, 640);
    Run(0.1f);

    // The second press must not collect again: the count of logins is still 1 further down.
    Press(*dialog);
    Press(*dialog);
    ASSERT_TRUE(GoThrough([] { return World::FindObject<ModalDialog_DailyRewardChoice>() != nullptr; }));
    dialog->uiElementContentRoot->SetVisibility(UIElement::VisibilityType::Hidden); // What is behind it moves.
    Run(1);
    ExpectPictures("frontend/daily/Choice");
    dialog->uiElementContentRoot->SetVisibility(UIElement::VisibilityType::Visible);
    SetScreen(1136, 640);
    Run(0.1f);
    Choose(1);
    ASSERT_TRUE(AwaitThat([] { return !World::FindObject<ModalDialog_DailyRewardChoice>(); }));
    EXPECT_EQ(CountLogins(), 1);
    // On the first day he chooses what he gets on the second. The list therefore has one entry
    // after one login.
    EXPECT_EQ(ProfileManager::Instance()->FindCard("miscDailyLogin")->rewards, std::vector<std::string>{"commodityCash:150"});
    Run(1);

    const std::string title = dialog->uiTextBlockTitle->GetText();
    Press(*dialog); // Now it says OK, and the event follows.
    Run(0.5f);
    EXPECT_NE(dialog->uiTextBlockTitle->GetText(), title);
    Press(*dialog);
    EXPECT_TRUE(GoOn([] { return MenuController::GetMode() == MenuModes::map; }));
    // With true the list holds calendars that have something to collect, with false also those
    // that are done for today. After both rewards it's empty in one case and has two entries in
    // the other.
    EXPECT_TRUE(GetDailyCalendars(true).empty());
    EXPECT_EQ(GetDailyCalendars(false).size(), 2U);
    // Puts back in memory the setting that the constructor has cut from the file. One of the two
    // calendars then drops out.
    MetaConstsManager::metaConsts->dailyLoginBlocksEventStartDate = "1-1-2020";
    EXPECT_EQ(GetDailyCalendars(false).size(), 1U);

    SetFaults(R"({"secondsAhead": 172800})"); // Two days later.
    BeginAnew();
    Start();
    dialog = AwaitCalendar();
    ASSERT_TRUE(dialog);
    const std::vector<DailyCalendar> calendars = GetDailyCalendars(true);
    ASSERT_EQ(calendars.size(), 2U);
    // After two days away the login goes on with its second reward, day 1, as if no time had been
    // lost. The event's second day has passed for good.
    EXPECT_EQ(calendars[0].GetDayToCollect(), 1) << "The login's waits for him.";
    EXPECT_EQ(calendars[1].GetState(0), DailyCalendar::RewardState::Collected);
    EXPECT_EQ(calendars[1].GetState(1), DailyCalendar::RewardState::Missed);
}

/// The game isn't closed in between.
TEST_F(DailyRewardsTest, WhoPlaysOnAfterMidnightHasTheNewDay)
{
    WriteDataFile("DailyEvents.JSON", "[]"); // Some of their days ask for an advert.
    // The raid begins two days from now at this hour. It's therefore not live on the first day,
    // and it is after the jump of two days.
    WriteDataFile("LBEvents.JSON", R"([{"Code": "raid", "Type": "RaidBoss", "Cat": "Cartel", "pinIndex": 6, "FID": "commodityRBPoints",
                                        "Date": "<date+2d>", "StartHour": "<hour+2d>", "Days": 4, "PreviewDays": 1}])");
    // Two days, for example, are 172800 seconds. The game isn't booted, so it has to notice the
    // new time while it runs.
    const auto letDaysPass = [this](int days) { SetFaults(fmt::format(R"({{"secondsAhead": {}}})", days * 86'400)); };
    BeginAnew();
    Start();
    const auto isOnMap = [] { return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive(); };
    // Also ends with true when the calendar comes up on the way, so the caller has to check which
    // of the two has happened. It changes the mode once no dialog is open, and until then it
    // closes what is in the way.
    const auto goTo = [](MenuModes mode) {
        return AwaitThat([=] {
            if (MenuController::GetMode() == mode || World::FindObject<ModalDialog_DailyRewards>())
                return true;
            ModalDialogPrefabBase::OnExitUI(); // Offers and news of the map.
            if (!World::FindObject<ModalDialogPrefabBase>())
                MenuController::TransitionToMode(mode);
            return false;
        });
    };
    ASSERT_TRUE(GoOn(isOnMap));
    ASSERT_EQ(CountLogins(), 1);
    const std::int64_t firstDay = ChallengeManager::Instance()->GetDay();
    // An event may be found while it's still being announced, so its phase has to be live as well.
    const auto isRaidOn = [] {
        const LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::RaidBoss, true);
        return event && GetPhase(*event).state == EventItem::ActiveState::Live;
    };
    EXPECT_FALSE(isRaidOn());
    ASSERT_TRUE(goTo(MenuModes::armory));
    ASSERT_TRUE(goTo(MenuModes::map));
    EXPECT_FALSE(World::FindObject<ModalDialog_DailyRewards>()) << "He has had today's.";

    // The day changes while he is in the armory. A calendar is then due, but its dialog has to
    // wait until he is back on the map.
    ASSERT_TRUE(goTo(MenuModes::armory));
    letDaysPass(2);
    ASSERT_TRUE(AwaitThat([] { return !GetDailyCalendars(true).empty(); }, 1)) << "The server tells the time.";
    Run(1);
    EXPECT_FALSE(World::FindObject<ModalDialog_DailyRewards>()) << "Not while he does something else.";
    ASSERT_TRUE(goTo(MenuModes::map));
    ASSERT_TRUE(AwaitCalendar());
    ASSERT_TRUE(GoOn(isOnMap));
    EXPECT_EQ(CountLogins(), 2);
    EXPECT_TRUE(isRaidOn());
    EXPECT_TRUE(AwaitThat([=] { return ChallengeManager::Instance()->GetDay() > firstDay; }, 0.1f));
}

TEST_F(DailyRewardsTest, WhoChoosesAtMidnightSeesWhatTheButtonTakes)
{
    WriteDataFile("DailyEvents.JSON", "[]");
    BeginAnew();
    Start();
    const ModalDialog_DailyRewards* dialog = AwaitCalendar();
    ASSERT_TRUE(dialog);
    Press(*dialog);
    ASSERT_TRUE(GoThrough([] { return World::FindObject<ModalDialog_DailyRewardChoice>() != nullptr; }));
    // Midnight passes while the choice is open. The game's own clock is moved along with the
    // server's, so that it needn't wait for an answer to learn of it.
    SetFaults(R"({"secondsAhead": 86400})");
    ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(1));
    Choose(0);
    ASSERT_TRUE(AwaitThat([] { return !World::FindObject<ModalDialog_DailyRewardChoice>(); }));
    Run(2);
    EXPECT_TRUE(dialog->uiElementCollectButtonHighlight->GetIsVisibleInHierarchy()) << "It collects the new day, so it mustn't say \"OK\".";
}

TEST_F(DailyRewardsTest, NobodyIsHeldWhenTheServerFails)
{
    // Each of the three messages is declined once and accepted after that, so the boots below meet
    // one failure after the other.
    SetFaults(R"({"faults": [{"message": "DailyReward", "error": "GracefulFail:Not now", "times": 1},
                             {"message": "PickDailyReward", "error": "GracefulFail:Not now", "times": 1},
                             {"message": "DailyEvent", "error": "GracefulFail:Not now", "times": 1}]})");
    auto* dialog = AwaitCalendar();
    ASSERT_TRUE(dialog);
    Press(*dialog);
    // The calendar has no close button while its reward is free. After the refusal it must show
    // one, or he couldn't get any further.
    ASSERT_TRUE(AwaitThat([&] { return dialog->buttonClose->GetVisibility() == UIElement::VisibilityType::Visible; }));
    EXPECT_EQ(CountLogins(), 0);

    BeginAnew(); // With the dialog open.
    Start();
    dialog = AwaitCalendar();
    ASSERT_TRUE(dialog);
    // This time the reward is paid and the choice is what the server declines. The choice dialog
    // then has to offer its own close button.
    Press(*dialog);
    Choose(0);
    ASSERT_TRUE(AwaitThat([] {
        const auto* choice = World::FindObject<ModalDialog_DailyRewardChoice>();
        return choice && choice->uiButtonHeaderClose->GetVisibility() == UIElement::VisibilityType::Visible;
    }));
    Run(0.2f);

    BeginAnew(); // With the other one.
    Start();
    dialog = AwaitCalendar();
    ASSERT_TRUE(dialog);
    // The login was paid before the boot although his choice failed, so the calendar that comes
    // now is the event's.
    EXPECT_EQ(CountLogins(), 1);
    Press(*dialog); // The event's, which is declined.
    ASSERT_TRUE(AwaitThat([&] { return dialog->buttonClose->GetVisibility() == UIElement::VisibilityType::Visible; }));
    EXPECT_TRUE(ModalDialog_GenericConfirmation::IsActive()) << "He is told.";
    Run(0.5f);
    ProgramTest::Press(KeyCode::Escape);
    Run(0.6f);
    Touch(dialog->buttonClose->GetSceneObject());
    EXPECT_TRUE(GoOn([] { return MenuController::GetMode() == MenuModes::map; }));
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    EXPECT_EQ(CountLogins(), 1);

    // Two events, whose day he hasn't got yet.
    MetaConstsManager::metaConsts->enableVideoAd = true;
    MetaConstsManager::metaConsts->availableAdDelay = 1;
    // No advert can be shown from here on, so a day that costs one can't be collected.
    ShopServices::getAdvertState = Bind([](std::string_view) { return AdvertState::Missing; });
    World::StartTask(ShowDailyRewards({MakeCalendar("advert", "ADVERT"), MakeCalendar("free", "")}, false));
    Run(2);
    dialog = World::FindObject<ModalDialog_DailyRewards>();
    ASSERT_TRUE(dialog);
    const auto& collect = dialog->buttonCollect->GetSceneObject().RequireComponent<XUIButtonHelper>();
    EXPECT_FALSE(collect.IsEnabled()) << "There is no advert.";
    // The same dialog goes on to the second calendar, so the reference to its button stays good.
    // The button has to be enabled again and must not keep the state of the first.
    Touch(dialog->buttonClose->GetSceneObject());
    Run(0.5f);
    EXPECT_TRUE(collect.IsEnabled()) << "This one costs nothing, and there is no other way out.";
}

/// He presses everything twice. Each day something else fails, and the game boots anew while another dialog is open.
TEST_F(DailyRewardsTest, EachDayIsPaidOnceWhateverFails)
{
    // The number of days equals the number of faults, and the dialogs are indexed by the same day,
    // so both lists must have the same length.
    constexpr std::array faults{R"("failure": "ReplyLost")", R"("error": "GracefulFail:Not now")", R"("failure": "RequestLost")",
                                R"("failure": "CutOff")"};
    constexpr std::array<std::string_view, 3> messages{"DailyReward", "PickDailyReward", "DailyEvent"};
    const std::array<std::function<bool()>, 4> dialogs{[] { return World::FindObject<ModalDialog_CardReward_V2>() != nullptr; },
                                                       [] { return World::FindObject<ModalDialog_DailyRewardChoice>() != nullptr; },
                                                       [] { return World::FindObject<ModalDialog_FullScreenCard>() != nullptr; },
                                                       [] { return World::FindObject<ModalDialog_DailyRewards>() != nullptr; }};
    // The event began three days ago, so the four days of the test are its days 3 to 6 and all lie
    // within its seven rewards. Day 4, the second of the test, costs cash.
    WriteDataFile("DailyEvents.JSON", R"([{"id": "lanternDays", "date": "<date-3d>", "cost": ["", "", "", "", "commodityCash:50"],
                                           "reward": ["commodityCash:1", "commodityCash:2", "commodityCash:3", "commodityCash:4",
                                                      "commodityCash:5", "commodityCash:6", "commodityCash:7"]}])");
    for (std::size_t day = 0; day < faults.size(); ++day) {
        SCOPED_TRACE(day);
        // The faults move on by one message each day. On day 3 DailyReward gets the fourth fault,
        // PickDailyReward the first and DailyEvent the second, because (3 + 2) % 4 is 1.
        std::string list;
        for (std::size_t i = 0; i < messages.size(); ++i)
            list +=
                fmt::format(R"({}{{"message": "{}", "times": 1, {}}})", i > 0 ? ", " : "", messages[i], faults[(day + i) % faults.size()]);
        SetFaults(fmt::format(R"({{"secondsAhead": {}, "faults": [{}]}})", day * 86'400, list));
        BeginAnew();
        Start();
        // Stops as soon as the dialog of this day is open and boots the game there. What was begun
        // must then be finished after the second start, without being paid again.
        ASSERT_TRUE(GoOn(dialogs[day]));
        BeginAnew();
        Start();
        ASSERT_TRUE(GoOn([] { return MenuController::GetMode() == MenuModes::map; }));
        Run(1);
        EXPECT_FALSE(UIHelper::IsWaitingForServer() || World::FindObject<ModalDialog_DailyRewards>());
        EXPECT_EQ(CountLogins(), static_cast<std::int64_t>(day) + 1);
    }
    // One entry for each day played: none is lost and none is there twice.
    EXPECT_EQ(ProfileManager::Instance()->FindCard("miscDailyEvent")->genericIntA.size(), faults.size());
}
