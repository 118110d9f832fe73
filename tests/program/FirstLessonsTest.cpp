// A new player, from his first start to the end of the lessons.
#include <random>

#include "engine/Log.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/tutorial/MenuOverlay_Tutorial.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

// Plays through the lessons by looking at the tutorial's overlay about twice a second of game
// time. Where the finger shows, its target is touched, and otherwise DoTheObvious takes one step.
// A lesson that points at the wrong thing, or at nothing when it should, therefore appears as a
// run that stops making progress.
class FirstLessonsTest : public MissionTest
{
protected:
    FirstLessonsTest()
    {
        // Set before a test calls Start, so that the lessons are on when the game comes up.
        TutorialManager::enableTutorial = true;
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
    static bool IsPlaying()
    {
        // Current is asked for null before it is used, as there may be no mission yet. The final
        // dialog ends the playing although the mode may still be inGame.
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
    // One line for the state of things: the active lesson, the number of the menu mode and the
    // finger's target. The test compares such lines to notice a change.
    static std::string Describe()
    {
        const UIElement* target = GetFingerTarget();
        return fmt::format("{} on {}, finger at {}", GetLessons().GetActiveTutorialID(), int(MenuController::GetMode()),
                           target ? target->GetName() : "nothing");
    }

    /// What everybody does where no lesson says anything: fight, read on, close what comes, begin what is loaded.
    static void DoTheObvious()
    {
        const UIRoot* front = UIRoot::GetTopActiveModalRoot();
        auto* dialog = front ? front->GetSceneObject().GetComponent<ModalDialogPrefabBase>() : nullptr;
        const SceneObject* begin = World::FindSceneObject("Button: Overlay Continue");
        // One step for each call, and the order decides. What lies in front comes first: the two
        // dialogs that need more than the back key, then other dialogs. Only with none in front
        // does he shoot, touch the continue button once it is enabled, or leave a screen.
        if (ModalDialog_MissionComplete::IsShowing() && CastTo<ModalDialog_MissionComplete>(dialog))
            Touch(World::FindObject<ModalDialog_MissionComplete>()->buttonContinue->GetSceneObject());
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
        else if (MenuController::GetMode() == MenuModes::armory && !MenuController::IsLeavingScreen())
            MenuController::TransitionToHome();
    }

    std::vector<std::string> consumed;
    const LogCapture log;
};

/// He does nothing of his own accord but shooting thieves, and what no lesson can tell: to close what dialogs show him.
TEST_F(FirstLessonsTest, WhoTouchesOnlyWhatTheFingerPointsAtLearnsAll)
{
    Start();
    ASSERT_TRUE(AwaitThat(&IsPlaying)) << "He begins in his first mission.";
    EXPECT_EQ(GetMission().missionHash, "mdeFirst");
    std::vector<std::string> way;
    // At most 400 steps of half a second, so 200 seconds of game time besides what the touches
    // take. Without a limit a lesson that is stuck would keep the test running for good.
    for (int step = 0; step < 400 && !GetLessons().IsComplete("playRifle3"); ++step) {
        Run(0.5f);
        // Notes only changes, so the list stays short enough to read when a lesson is missing at
        // the end.
        if (way.empty() || way.back() != Describe()) {
            way.push_back(Describe());
            std::fprintf(stderr, "## %s\n", way.back().c_str());
        }
        if (const UIElement* target = GetFingerTarget()) {
            Touch(target->GetSceneObject());
            // Touching an entry isn't enough, as it waits for text. The typed name and Return
            // complete what the finger asked for.
            if (target->GetSceneObject().GetComponentInParent<XUITextEntry>()) {
                Input::Send(TypedText{"Zoë"});
                Press(KeyCode::Return);
            }
        } else {
            DoTheObvious();
        }
    }
    // A lesson that wasn't learned is reported with the whole way taken, whose last line tells
    // where it stopped.
    for (const char* lesson : {"playRifle1", "enterName", "playRifle2", "buyWeapon", "upgradeWeapon", "playRifle3"})
        EXPECT_TRUE(GetLessons().IsComplete(lesson)) << lesson << "\n" << Join(way);
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
