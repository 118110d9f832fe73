/*
 * Drives two onboarding dialogs by touch and keyboard and checks what they leave behind: a name in
 * the profile, a completed lesson, the control settings. The fixture brings the program to the
 * map, and the tests then open the dialogs themselves. Game time passes only through calls such as
 * Run and AwaitThat, so one of them stands between an input and a check that depends on later
 * frames.
 */
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "frontend/tutorial/ModalDialog_OnboardingControlOptions.h"
#include "frontend/tutorial/ModalDialog_Tutorial.h"
#include "frontend/tutorial/TutorialManager.h"
#include "platform/SettingsManager.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

class ConversationTest : public ProgramTest
{
protected:
    ConversationTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        TutorialManager::enableTutorial = true;
    }
    static TutorialManager& GetLessons() { return *TutorialManager::Instance(); }
};

TEST_F(ConversationTest, GoesLineByLineUntilThePlayerHasAName)
{
    int ends = 0;
    const Callback<void()> onFinished = Bind([&ends] { ++ends; });
    EXPECT_FALSE(ModalDialog_Tutorial::StartTutorialConversation("", onFinished));
    // An empty text opens nothing but still calls back, once. The exchange sets the count to 0
    // again, so that the 1 expected at the end belongs to the real conversation alone.
    EXPECT_EQ(std::exchange(ends, 0), 1);

    GetLessons().StartTutorial("enterName");
    ASSERT_TRUE(ModalDialog_Tutorial::StartTutorialConversation("Good evening.<BR><BR>Who are you?", onFinished));
    Run(1);
    const auto& dialog = *World::FindObject<ModalDialog_Tutorial>();
    // Two breaks in a row make an empty line of their own, which takes a touch like the others.
    // The last line isn't touched away, as it waits for the name.
    for (const char* line : {"Good evening.", "", "Who are you?"}) {
        EXPECT_EQ(dialog.uiTextBlockDialogDesc->GetText(), line);
        if (std::string_view(line) != "Who are you?")
            Touch(dialog.buttonOK->GetSceneObject());
    }
    EXPECT_FALSE(dialog.buttonOK->IsEnabled());
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat(&ModalDialog_GenericConfirmation::IsActive)) << "He is told what is missing.";
    Run(0.5f);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([] { return !ModalDialog_GenericConfirmation::IsActive(); }));

    GetLessons().StartTutorial("buyWeapon"); // As something else has happened meanwhile.
    Touch(dialog.buttonEditText->GetSceneObject());
    Input::Send(TypedText{"Zoë"});
    Run(0.1f);
    EXPECT_TRUE(dialog.buttonOK->IsEnabled());
    Touch(dialog.buttonOK->GetSceneObject());
    // The second touch comes before the dialog has been seen to close. It must not finish the
    // conversation twice, so ends is still 1 below.
    Touch(dialog.buttonOK->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return !ModalDialog_Tutorial::IsActive(); }));
    EXPECT_EQ(ProfileManager::Instance()->GetPlayerName(), "Zoë");
    EXPECT_EQ(ends, 1);
    // The conversation completes the lesson that was active when it opened, not the one that is
    // active when it closes.
    EXPECT_TRUE(GetLessons().IsComplete("enterName"));
    EXPECT_FALSE(GetLessons().IsComplete("buyWeapon"));
}

TEST_F(ConversationTest, ThePlayerChoosesWithWhichHandHeFires)
{
    using Dialog = ModalDialog_OnboardingControlOptions;
    SettingsManager& settings = *SettingsManager::Instance();
    const struct {
        // The order matters, since the settings carry over: left sets the flip, the back key must
        // leave it at true, and right clears it.
        Ref<XUIButtonHelper> Dialog::* button; ///< null for the back key
        bool isFlipped;
    } cases[] = {{&Dialog::buttonLeft, true}, {nullptr, true}, {&Dialog::buttonRight, false}};
    for (const auto& [button, isFlipped] : cases) {
        // On before either button and off before the back key. It has to be off after all three,
        // so the buttons must clear it and the back key must not set it.
        settings.SetFlipZoomControl(button != nullptr);
        const TaskHandle asking = World::StartTask([]() -> Task<> { co_await Dialog::Ask(); }());
        Run(1);
        const auto* dialog = World::FindObject<Dialog>();
        ASSERT_TRUE(dialog);
        if (button)
            Touch((dialog->*button)->GetSceneObject());
        else
            Press(KeyCode::Escape);
        Run(1);
        EXPECT_FALSE(asking.IsRunning());
        EXPECT_EQ(settings.GetFlipControls(), isFlipped);
        EXPECT_FALSE(settings.GetFlipZoomControl());
    }
}

} // namespace
