// A new player, from his first start to the end of the lessons.
#include <random>
#include <set>

#include "analytics/AnalyticsDataManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/store/offers/ModalDialog_DynamicOffer.h"
#include "frontend/tutorial/MenuOverlay_Tutorial.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionManager.h"
#include "player/AccountRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

// A simulated player who goes on step by step. GoOn touches what the finger points at, or falls
// back on DoTheObvious, and writes down in way where it has been, so that a failed check can print
// the whole path. The tests differ in how they disturb him: by defeats, by restarts at certain
// moments or by random input. Their loops have a limit on steps, so that a lesson that hangs ends
// in a failed check and not in an endless run.
class FirstLessonsTest : public MissionTest
{
protected:
    FirstLessonsTest()
    {
        TutorialManager::enableTutorial = true;
        // Writes down each lesson as it is consumed, for the test that wants none to come twice.
        // The cast is to a reference, so arguments of another type would throw.
        EventManager::AddListener("OnTutorialConsumed", Bind([this](Component*, EventArguments* arguments) {
                                      consumed.push_back(dynamic_cast<TutorialConsumedEventArgs&>(*arguments).Id);
                                  }));
    }

    static TutorialManager& GetLessons() { return *TutorialManager::Instance(); }
    /// What the finger points at, or null.
    static UIElement* GetFingerTarget()
    {
        const auto* overlay = MenuOverlay_Tutorial::GetInstance();
        return overlay ? overlay->GetTrackingElement() : nullptr;
    }
    // Between the load and the first shot there are moments with the right mode but no mission, or
    // with one that hasn't started. The order guards the pointer: Current is checked before it is
    // used.
    static bool IsPlaying()
    {
        return MenuController::GetMode() == MenuModes::inGame && MissionManager::Current() && MissionManager::Current()->missionStarted &&
               !ModalDialog_MissionComplete::IsShowing();
    }
    static std::string Join(const std::vector<std::string>& lines)
    {
        std::string text;
        for (const std::string& line : lines)
            text += line + "\n";
        return text;
    }
    // Serves as the identity of a place: the same lesson, menu mode and finger target give the
    // same text. GoOn compares these texts to notice a change, and one test uses them as keys for
    // where it has already been.
    static std::string Describe()
    {
        const UIElement* target = GetFingerTarget();
        return fmt::format("{} on {}, finger at {}", GetLessons().GetActiveTutorialID(), int(MenuController::GetMode()),
                           target ? target->GetName() : "nothing");
    }

    /// What everybody does where no lesson says anything: fight, read on, close what comes, begin what is loaded.
    static void DoTheObvious()
    {
        // The order of the cases counts. A dialog in front goes before the mission result, which
        // would otherwise be touched through it. Card rewards are dialogs too, so they are tried
        // before the general case that merely goes back. Shooting and the continue button have
        // their turn when no dialog is open.
        const UIRoot* front = UIRoot::GetTopActiveModalRoot();
        auto* dialog = front ? front->GetSceneObject().GetComponent<ModalDialogPrefabBase>() : nullptr;
        const SceneObject* begin = World::FindSceneObject("Button: Overlay Continue");
        if (const auto* result = World::FindObject<ModalDialog_MissionComplete>(); result && !dialog)
            Touch(result->buttonContinue->GetSceneObject());
        else if (auto* rewards = CastTo<ModalDialog_CardReward_V2>(dialog))
            rewards->ForceNextCard();
        else if (dialog)
            dialog->DoAndroidBackButton();
        else if (IsPlaying())
            ShootOnce();
        else if (begin && begin->IsActive() && begin->RequireComponent<XUIButtonHelper>().IsEnabled())
            Touch(*begin);
        else if (MenuController::GetMode() == MenuModes::storyBoard || MenuController::GetMode() == MenuModes::mugShotLineUp)
            Press(KeyCode::Escape);
    }

    /// In the game's time, in which the server answers at once.
    static void Wait(float seconds)
    {
        // Measured in unscaled time, so that slow motion or a paused game doesn't stretch the
        // wait.
        const auto end = Time::unscaledTime + seconds;
        AwaitThat([=] { return Time::unscaledTime >= end; }, 0.02f);
    }
    /// Half a second later he touches what the finger points at, and names himself where he can.
    void GoOn()
    {
        Wait(0.5f);
        // Notes a place only when it differs from the last entry. Standing at A for two steps,
        // going to B and back gives A, B, A, so a count of A tells how often he came there, not
        // how long he stayed.
        if (way.empty() || way.back() != Describe())
            way.push_back(Describe());
        const UIElement* target = GetFingerTarget();
        if (!target) {
            DoTheObvious();
            return;
        }
        Touch(target->GetSceneObject());
        // A text field needs more than the touch: the name is typed and confirmed with Return
        // within the same step.
        if (target->GetSceneObject().GetComponentInParent<XUITextEntry>()) {
            Input::Send(TypedText{"Zoë"});
            Press(KeyCode::Return);
        }
    }

    /// From wherever his way has led him. Offers may come on it.
    bool ReturnToMap()
    {
        // The armory is as good as the map here, because the transition home leads from there to
        // the map. After 50 steps it goes on anyway and leaves the verdict to the wait below.
        for (int step = 0; step < 50 && MenuController::GetMode() != MenuModes::armory && MenuController::GetMode() != MenuModes::map;
             ++step)
            GoOn();
        MenuController::TransitionToHome();
        // The condition also acts: whenever it is checked, it closes an offer that has opened. It
        // holds once the map is the mode and no transition is running, so that the caller can
        // begin a mission at once.
        return AwaitThat([] {
            if (auto* offer = ModalDialogPrefabBase::FindOpen<ModalDialog_DynamicOffer>())
                offer->DoAndroidBackButton();
            return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive();
        });
    }

    // The distribution includes both ends, hence the minus one: Choose(20) gives 0 to 19. The
    // count must be at least 1.
    int Choose(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    /// That can be seen.
    void TouchAnything()
    {
        // Collects buttons that are active, visible in their hierarchy and under a root with an
        // active camera. Whether the lock allows them isn't asked, so touches on forbidden buttons
        // are part of the trial.
        std::vector<SceneObject*> buttons;
        for (const UIButton* button : World::FindAllLoaded<UIButton>()) {
            const UIRoot* root = button->IsActiveAndEnabled() ? button->GetRoot() : nullptr;
            if (root && root->GetActiveCamera() && button->GetIsVisibleInHierarchy())
                buttons.push_back(&button->GetSceneObject());
        }
        // Without a button there is nothing to draw from, and Choose(0) would ask for a range from
        // 0 to -1.
        if (!buttons.empty())
            Touch(*buttons[static_cast<std::size_t>(Choose(static_cast<int>(buttons.size())))]);
    }

    std::vector<std::string> way; ///< what he came past
    std::vector<std::string> consumed;
    // A fixed seed, so that the same draws come in each run and a failure can be repeated.
    std::mt19937 random{73};
    const LogCapture log;
};

/// He does nothing of his own accord but shooting thieves, and what no lesson can tell: to close what dialogs show him.
TEST_F(FirstLessonsTest, WhoTouchesOnlyWhatTheFingerPointsAtLearnsAll)
{
    Start();
    ASSERT_TRUE(AwaitThat(&IsPlaying)) << "He begins in his first mission.";
    EXPECT_EQ(GetMission().missionHash, "mdeFirst");
    // Each step waits half a second, so 400 of them give him at least 200 seconds of game time.
    for (int step = 0; step < 400 && !GetLessons().IsComplete("buyWeapon"); ++step)
        GoOn();
    for (const char* lesson : {"playRifle1", "enterName", "playRifle2", "upgradeWeapon", "playRifle3", "buyWeapon"})
        EXPECT_TRUE(GetLessons().IsComplete(lesson)) << lesson << "\n" << Join(way);
    // Nine visits to a place are still accepted, the tenth fails. Entries in way are changes of
    // place, so a long fight counts once.
    for (const std::string& place : way)
        ASSERT_LT(std::ranges::count(way, place), 10) << place << ": it sends him to and fro.\n" << Join(way);
    // The message is put together only when the check fails, and then at least one line has been
    // logged, so back() has something to return.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

/// He loses first, and ends the game whenever a lesson has begun.
TEST_F(FirstLessonsTest, WhoLosesAndOftenStartsAnewLearnsAllToo)
{
    Start();
    ASSERT_TRUE(AwaitThat(&IsPlaying));
    // Losing the first mission brings up the restart lesson before any other, and the finger must
    // lead him back into the same mission.
    MissionManager::LoseMission({.text = "TX_MISSIONFAIL_PlayerKilled", .reason = "died"});
    ASSERT_TRUE(AwaitThat([] { return GetFingerTarget() != nullptr; })) << Describe();
    EXPECT_EQ(GetLessons().GetActiveTutorialID(), "restart");
    Touch(GetFingerTarget()->GetSceneObject());
    ASSERT_TRUE(AwaitThat(&IsPlaying)) << "He tries again.";
    EXPECT_EQ(GetMission().missionHash, "mdeFirst");

    // The empty name and "restart" are there from the beginning, so that neither having no lesson
    // nor the one just seen makes him start anew.
    std::set<std::string, std::less<>> begun{"", "restart"};
    for (int step = 0; step < 600 && !GetLessons().IsComplete("buyWeapon"); ++step) {
        GoOn();
        // The emplace succeeds the first time a lesson is active and not again. He therefore
        // starts anew once for each, and after that has the chance to finish it.
        if (begun.emplace(GetLessons().GetActiveTutorialID()).second) {
            Wait(1); // Until the server knows.
            way.emplace_back("He starts anew.");
            BeginAnew();
            Start();
            ASSERT_TRUE(AwaitThat(&MenuController::MenuRunning));
        }
    }
    for (const char* lesson : {"playRifle1", "enterName", "playRifle2", "upgradeWeapon", "playRifle3", "buyWeapon"})
        EXPECT_TRUE(GetLessons().IsComplete(lesson)) << lesson << "\n" << Join(way);
    // Shows that these lessons really were interrupted, since begun gains a name only where the
    // restart follows. For playRifle1 just the completion is asked, above.
    for (const char* lesson : {"enterName", "playRifle2", "upgradeWeapon", "playRifle3", "buyWeapon"})
        EXPECT_TRUE(begun.contains(lesson)) << lesson;
    // The checks above let the test run on after a failure. Here it stops, since the missions
    // below make no sense for a player who hasn't finished his lessons.
    ASSERT_FALSE(HasFailure());

    // From now on he finds his way. Once he has won the third mission, and no boss has anything to say, he is asked how he likes the game.
    for (const auto& [set, mission] : {std::pair("mdeRifle", "3"), {"mdeBoss", "1"}, {"mdeCash", "1"}}) {
        ASSERT_TRUE(ReturnToMap() && Play(set, mission));
        // Plays until the mission's screen is left, closing the result and the rewards on the way;
        // the next round then returns to the map from wherever that is.
        for (int step = 0; step < 100 && MenuController::GetMode() == MenuModes::inGame; ++step)
            GoOn();
    }
    for (int step = 0; step < 20 && !GetLessons().IsComplete("rateGame"); ++step)
        GoOn();
    EXPECT_TRUE(GetLessons().IsComplete("rateGame")) << Join(way);
}

TEST_F(FirstLessonsTest, EachDefeatTellsOfSomethingElseThatHelps)
{
    Start();
    // The order is the expected one: the first defeat brings "restart", the second
    // "defeatUpgrade", and so on. Touching the restart button at the end of a round begins the
    // mission that the next round loses.
    for (const char* lesson : {"restart", "defeatUpgrade", "defeatSlowMo", "defeatScanner"}) {
        ASSERT_TRUE(AwaitThat(&IsPlaying)) << lesson;
        MissionManager::LoseMission({.text = "TX_MISSIONFAIL_PlayerKilled", .reason = "died"});
        ASSERT_TRUE(AwaitThat([] { return MenuOverlay_Tutorial::GetInstance()->IsMessageShown(); })) << lesson;
        EXPECT_EQ(GetLessons().GetActiveTutorialID(), lesson);
        Wait(4); // He reads it.
        const XUIButtonHelper& restart = *World::FindObject<ModalDialog_MissionComplete>()->buttonRestart;
        const std::optional<Rect> message = UIHelper::GetScreenRect(*MenuOverlay_Tutorial::GetInstance()->uiGridMessage);
        // The message stays open while he has to touch the button, so it must not lie on it.
        EXPECT_FALSE(message->Overlaps(*UIHelper::GetScreenRect(*restart.GetUI()))) << lesson;
        Touch(restart.GetSceneObject());
    }
}

/// Once at each place that he comes to. No lesson is left in the end, and he is asked after the next mission.
TEST_F(FirstLessonsTest, WhereverHeEndsTheGameHeIsAskedForHisName)
{
    Start();
    ASSERT_TRUE(AwaitThat(&IsPlaying));
    std::set<std::string> places;
    for (int step = 0; step < 400 && !GetLessons().IsComplete("buyWeapon"); ++step) {
        GoOn();
        // A place he has been to before is simply played on. Only a new one leads to the restart
        // below, so he gets one step further each time he returns.
        if (!places.insert(Describe()).second)
            continue;
        Wait(1); // Until the server knows.
        way.emplace_back("He starts anew.");
        BeginAnew();
        Start();
        ASSERT_TRUE(AwaitThat(&MenuController::MenuRunning));
    }
    EXPECT_EQ(ProfileManager::Instance()->GetPlayerName(), "Recruit") << "He has always ended the game before that.";
    // The name was never entered, so winning one more mission must bring the question up again,
    // now that no other lesson stands in its way.
    ASSERT_TRUE(ReturnToMap() && Play("mdeRifle", "3"));
    for (int step = 0; step < 100 && !GetLessons().IsComplete("enterName"); ++step)
        GoOn();
    EXPECT_EQ(ProfileManager::Instance()->GetPlayerName(), "Zoë") << Join(way);
}

TEST_F(FirstLessonsTest, WhoPlayedBeforeThereWereLessonsSeesNone)
{
    // Plays and wins a mission with lessons off, which makes the profile that of an older player.
    // They are switched on before the new start, so that the program finds progress but no
    // finished lessons.
    TutorialManager::enableTutorial = false;
    ASSERT_TRUE(Play());
    ShootEnemies(5);
    ASSERT_NE(LeaveResult(), "");
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    TutorialManager::enableTutorial = true;
    BeginAnew();
    Start();
    // Closes what is open at each check, as an offer would otherwise keep the map from coming.
    ASSERT_TRUE(AwaitThat([] {
        ModalDialogPrefabBase::OnExitUI(); // An offer comes before the map.
        return MenuController::GetMode() == MenuModes::map;
    }));
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    for (const MenuModes screen : {MenuModes::armory, MenuModes::map}) {
        MenuController::TransitionToMode(screen);
        ASSERT_TRUE(AwaitThat([=] {
            ModalDialogPrefabBase::OnExitUI(); // Another one on the way back.
            return MenuController::GetMode() == screen;
        }));
        ASSERT_TRUE(AwaitMode(screen));
        // Gives a lesson time to begin; checked at once, the empty name would prove nothing.
        Wait(3);
        EXPECT_EQ(GetLessons().GetActiveTutorialID(), "");
    }
    // That none shows isn't enough: the stored data must also mark a lesson he never saw as done,
    // here rateGame.
    EXPECT_NE(AnalyticsDataManager::GetClientData(ClientDataIndex::Tutorial).find("rateGame:1|"), std::string::npos);
}

/// He touches anything, goes back, gives up and starts again, at any moment.
TEST_F(FirstLessonsTest, WhateverHeDoesNoLessonLocksHimIn)
{
    Start();
    ASSERT_TRUE(AwaitThat(&IsPlaying));
    for (int step = 0; step < 200; ++step) {
        SCOPED_TRACE(step);
        // Between 0 and 0.38 seconds, so that his input also falls into the middle of transitions.
        Wait(static_cast<float>(Choose(20)) * 0.02f);
        const UIElement* target = GetFingerTarget();
        // Taken before he acts, together with the target, so that the check describes the state he
        // finds.
        const auto allowed = UIRoot::GetAllowedElements();
        // He is locked in when there is a list and nothing on it can be seen and used. An empty
        // list allows everything, and a reference whose element is gone counts as no obstacle.
        EXPECT_TRUE(allowed.empty() || std::ranges::any_of(allowed,
                                                           [](const Ref<UIElement>& each) {
                                                               return !each ||
                                                                      (each->IsActiveAndEnabled() && each->GetIsVisibleInHierarchy());
                                                           }))
            << Describe();
        // Of 40 draws, 0 to 11 follow the finger; without one they fall to the obvious, as do 12
        // to 23. Then 24 to 31 touch any visible button, 32 to 35 press Escape, 36 and 37 lose a
        // running mission, and 39 restarts. A 38 does nothing, nor does a case whose condition
        // isn't met.
        const int choice = Choose(40);
        if (choice < 12 && target)
            Touch(target->GetSceneObject());
        else if (choice < 24)
            DoTheObvious();
        else if (choice < 32)
            TouchAnything();
        else if (choice < 36)
            Press(KeyCode::Escape);
        else if (choice < 38 && IsPlaying())
            MissionManager::LoseMission({.text = "TX_MISSIONFAIL_PlayerKilled", .reason = "died"});
        else if (choice == 39 && MenuController::MenuRunning())
            MenuController::ForceRestart();
    }
    // However the random steps have ended, the menus must come to rest again before the results
    // are looked at.
    ASSERT_TRUE(AwaitThat([] { return MenuController::MenuRunning() && !MenuController::IsLeavingScreen(); }));
    std::set<std::string> once;
    // The insert fails for a name that is already in the set, which means that the lesson was
    // consumed a second time. The set is then the list of what the server must know.
    for (const std::string& lesson : consumed)
        EXPECT_TRUE(once.insert(lesson).second) << lesson << " comes twice.";
    EXPECT_TRUE(AwaitThat([&] {
        const std::string stored = AnalyticsDataManager::GetClientData(ClientDataIndex::Tutorial);
        // The bar in front lets the first entry match like the rest, and keeps a name from
        // matching the end of a longer one: "|Name:1|" isn't found in "|enterName:1|". The data is
        // fetched anew at each check, as it may arrive late.
        return std::ranges::all_of(
            once, [&](const std::string& id) { return ("|" + stored).find(fmt::format("|{}:1|", id)) != std::string::npos; });
    })) << "The server knows all that are done.";
}

} // namespace
