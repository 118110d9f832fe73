/*
 * Goes through the story board when it ends with a question, for the player's name or for his
 * opinion of the game. Each test opens the board with a request, types or touches a button, and
 * waits for the mode or dialog that follows. The names are checked against the profile after the
 * server has answered, also when it refuses or its answer is lost. The last test needs no program
 * and checks how long feedback is cut.
 */
#include "analytics/SessionData.h"
#include "engine/Log.h"
#include "engine/input/Input.h"
#include "engine/platform/Application.h"
#include "engine/platform/MessageBox.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/missionflow/GameRating.h"
#include "frontend/missionflow/StoryRequest.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/ProgramTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

/// The story board that ends with a question.
class NamingTest : public ProgramTest
{
protected:
    NamingTest()
    {
        Start();
        // An ASSERT can't stand in a constructor, because it returns from the function it is in.
        // This one only notes the failure.
        EXPECT_TRUE(AwaitMenu());
    }
    static void GoToStory(std::any request)
    {
        MenuController::TransitionToMode(MenuModes::storyBoard, std::move(request));
        ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
        // The board needs a moment after its mode has begun before its buttons and its entry can
        // be used.
        Run(1.5f);
    }
    static XUITextEntry& GetEntry() { return World::FindSceneObject("Button: Edit Text")->RequireComponent<XUITextEntry>(); }
    static bool CanContinue() { return World::FindSceneObject("Button: Continue")->RequireComponent<XUIButtonHelper>().IsEnabled(); }
    // Leaves the entry open, as if he were still typing. Escape then gives up the text instead of
    // leaving the board.
    static void Type(std::string_view name)
    {
        Touch("Button: Edit Text");
        Input::Send(TypedText{std::string(name)});
        Run(0.1f);
    }
    static bool IsTold() { return ModalDialog_GenericConfirmation::IsActive(); }
};

TEST_F(NamingTest, OnlyANameThatOthersCanReadIsSent)
{
    GoToStory(LessonServices::beginNaming());
    EXPECT_FALSE(CanContinue());
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(IsTold()) << "He hasn't tried to go on.";
    // The button is disabled, but touching it still tells him that a name is needed.
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitThat(&IsTold));
    Run(0.5f);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([] { return !IsTold(); }));

    Type("Your name");
    EXPECT_FALSE(CanContinue()) << "That only tells him what to type.";
    Press(KeyCode::Escape);
    Run(0.1f);
    Type("Zoë");
    EXPECT_TRUE(CanContinue());
    Press(KeyCode::Escape); // He gives up typing, and sees an empty line.
    Run(0.1f);
    EXPECT_EQ(GetEntry().GetText(), "");
    EXPECT_FALSE(CanContinue());

    Type("Zoë");
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(ProfileManager::Instance()->GetPlayerName(), "Zoë");

    // The server gives one name for nothing. His lesson doesn't know that he has it, as after a sudden end.
    TutorialManager::enableTutorial = true;
    TutorialManager::Instance()->Reset("enterName");
    GoToStory(LessonServices::beginNaming());
    // There is no way around the question until the server has refused a name. After that, Cancel
    // lets him keep the one he has.
    EXPECT_FALSE(World::FindSceneObject("Button: Cancel")->RequireComponent<UIElement>().GetIsVisibleInHierarchy());
    Type("Zora");
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitThat(&IsTold));
    Run(0.5f);
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    EXPECT_EQ(MenuController::GetMode(), MenuModes::storyBoard);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([] { return !IsTold(); }));
    Run(0.5f);
    Touch("Button: Cancel");
    ASSERT_TRUE(AwaitMode(MenuModes::map)) << "He goes on under the name that he has.";
    EXPECT_EQ(ProfileManager::Instance()->GetPlayerName(), "Zoë");
    EXPECT_FALSE(TutorialManager::Instance()->IsComplete("enterName")) << "He is asked again.";
}

TEST_F(NamingTest, ALessonMayEndWithHisProfile)
{
    TutorialManager::enableTutorial = true;
    const auto reports = AnalyticsRecorder::Install();
    // The rates are worked out from the tuning only in InitSamplingRates, and beginNaming sends
    // its event at once. So both lines have to come before it.
    MetaConstsManager::metaConsts->analyticsEventSampling = {"Onboarding:100:*"};
    SessionData::InitSamplingRates();
    std::any story = LessonServices::beginNaming();
    ASSERT_TRUE(reports->Find("onboarding"));
    EXPECT_EQ(reports->Find("onboarding")->TryGet("action")->ToText(), "\"TX_STORY_enterName\"");
    GoToStory(std::move(story));
    TutorialManager::Instance()->StartTutorial("enterName"); // The map has ended it.
    TutorialManager::Instance()->RegisterAliasedKeys("gotoProfile=1");
    Type("Zora");
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitMode(MenuModes::profileView));
    const auto find = [] { return World::FindObject<ModalDialog_ProfileView>(); };
    // The profile comes from the server and its figure is loaded after that, so the mode alone
    // doesn't mean that it can be closed.
    ASSERT_TRUE(AwaitThat([&] { return find() && find()->playerUI->GetFigure().IsShown() && !UIHelper::IsWaitingForServer(); }));
    Run(0.5f);
    Touch(find()->playerUI->buttonClose->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::map)) << "And not back to the story.";

    SetFaults(R"({"faults": [{"message": "ProfilePeek", "error": "GracefulFail:Busy", "times": 1}]})");
    MenuController::TransitionToMode(MenuModes::profileView);
    // He is on the map when he asks for the profile. Without this pause the check would find the
    // map he came from and prove nothing.
    Run(0.5f);
    ASSERT_TRUE(AwaitMode(MenuModes::map)) << "It can't be had.";
}

TEST_F(NamingTest, ALostAnswerDoesNotCostHimHisName)
{
    constexpr int tryAgain = 1;
    GoToStory(LessonServices::beginNaming());
    Type("Zoë");
    // The server takes the name, but three times its answer doesn't arrive. Each new try sends a
    // name that is his by now, and that mustn't be refused like a second one.
    SetFaults(R"({"faults": [{"message": "ProfileRename", "failure": "ReplyLost", "times": 3}]})");
    Touch("Button: Continue");
    const auto isOver = [] { return MenuController::GetMode() == MenuModes::map; };
    while (!isOver()) {
        Press(KeyCode::Escape); // Nobody leaves while the server has his name.
        // Each round ends with the map, with the box that offers another try, or with a refusal,
        // which fails the test.
        ASSERT_TRUE(AwaitThat([&] { return isOver() || MessageBox::GetTop() || IsTold(); }));
        ASSERT_FALSE(IsTold()) << "The server has it already.";
        if (MessageBox::GetTop())
            MessageBox::Answer(tryAgain);
    }
    EXPECT_EQ(ProfileManager::Instance()->GetPlayerName(), "Zoë");
}

TEST_F(NamingTest, SomePlayersMayKeepTheNameThatIsThere)
{
    MetaConstsManager::metaConsts->exp13Data = MetaABTestString(JsonValue("Populated"));
    GoToStory(LessonServices::beginNaming());
    // A copy, because the entry goes away with the board. The name he is offered consists of at
    // least two words.
    const std::string name = GetEntry().GetText();
    EXPECT_NE(name.find(' '), std::string::npos);
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(ProfileManager::Instance()->GetPlayerName(), name);
}

TEST_F(NamingTest, HisOpinionOfTheGameGoesWhereItBelongs)
{
    const std::shared_ptr<AnalyticsRecorder> recorder = AnalyticsRecorder::Install();
    MetaConstsManager::metaConsts->appRateURL = "https://tolvo.example/rate";
    const struct {
        StoryType type;
        const char* button;
        const char* outcome;
        bool opensStore, asksForFeedback;
    } cases[] = {
        {StoryType::RateGame, "Button: Cancel", "\"RateGame:Cancel\"", false, false},
        {StoryType::RateGame, "Button: Continue", "\"RateGame:OK\"", true, false},
        {StoryType::RateGameBad, "Button: Continue", "\"RateGameBad:OK\"", false, true},
    };
    for (const auto& [type, button, outcome, opensStore, asksForFeedback] : cases) {
        SCOPED_TRACE(outcome);
        Application::lastOpened->clear();
        GoToStory(StoryRequest{.key = "TX_STORY_RateGame2", .type = type});
        Touch(button);
        // The second touch comes while the board is closing. It may not send the event again, as
        // the count below shows.
        Touch(button);
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        EXPECT_EQ(recorder->Find("rate_game")->TryGet("outcome")->ToText(), outcome);
        EXPECT_EQ(std::ranges::count(recorder->events, "rate_game", &AnalyticsRecorder::SentEvent::name), 1);
        EXPECT_EQ(!Application::lastOpened->empty(), opensStore);
        EXPECT_EQ(MessageBox::GetTop() != nullptr, asksForFeedback);
        // The recorder is shared by the cases, and each expects exactly one event.
        recorder->events.clear();
    }
    // Only the last case opens the box for feedback, so it is still there to be answered after the
    // loop.
    MessageBox::Answer(0);
    EXPECT_TRUE(AwaitThat([&] { return recorder->Find("zub_feedback_event") != nullptr; }));
}

TEST(GameRatingTest, FeedbackIsCutBetweenCharacters)
{
    // A limit of 0 means none. The length counts UTF-16 units: "ë" is one and "😀" two. So "a😀b"
    // cut at 2 leaves "a", as half of the picture can't stay, and cut at 3 leaves "a😀".
    const struct {
        const char* text;
        int limit;
        const char* expected;
    } cases[] = {{"Zoë", 0, "Zoë"}, {"Zoë", 3, "Zoë"}, {"Zoë!", 3, "Zoë"}, {"a😀b", 2, "a"}, {"a😀b", 3, "a😀"}, {"", 5, ""}};
    for (const auto& [text, limit, expected] : cases)
        EXPECT_EQ(GameRating::LimitFeedback(text, limit), expected) << text << " " << limit;
}

} // namespace
