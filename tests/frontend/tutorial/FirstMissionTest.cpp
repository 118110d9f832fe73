/*
 * Plays the first mission as a new player and checks which lesson shows, which HUD buttons are
 * visible and whether the game is paused at each step. A lesson is known by the end of the current
 * prompt's id, which the fixture's helpers poll while they send mouse and key input. In the first
 * test the lessons come as Aim, Zoom, Fire and SlowMo, and the last one holds the game until its
 * key is pressed. Other tests leave that path through the pause menu, by shooting early or by
 * starting without lessons. The last two drive the HUD and MissionLessons directly.
 */
#include "ai/brain/AIBrain.h"
#include "devtools/Sharpshooter.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/MenuOverlay_Tutorial.h"
#include "frontend/tutorial/MissionLessons.h"
#include "frontend/tutorial/TutorialManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "timeline/GameTimeManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/player/PowerUp.h"

namespace
{

/// A new player, by mouse and keys.
class FirstMissionTest : public MissionTest
{
protected:
    /// The end of the text's key, or empty.
    static std::string GetLesson()
    {
        // There is no prompt between lessons, so the empty string means that none is showing.
        const TutorialPrompt* prompt = LessonPrompts::Instance()->GetPrompt();
        // "TX_First" gives "First". Without an underscore rfind returns npos, which wraps to 0
        // when 1 is added, so the whole id is the answer.
        return prompt ? prompt->id.substr(prompt->id.rfind('_') + 1) : "";
    }
    // The default argument is evaluated where AwaitLesson is called, so the location passed on is
    // the test's line and not this helper's.
    static bool AwaitLesson(const std::string& lesson, std::source_location caller = std::source_location::current())
    {
        return AwaitThat([=] { return GetLesson() == lesson; }, 0.01f, caller);
    }
    static bool BeginAsNewPlayer()
    {
        // The flag has to be set before Start, so that the mission begins with its lessons on.
        TutorialManager::enableTutorial = true;
        Start();
        // The mode alone isn't enough: Current() is asked first, since GetMission() is of use only
        // once there is a mission, and its start is awaited too.
        return AwaitMode(MenuModes::inGame) && AwaitThat([] { return MissionManager::Current() && GetMission().missionStarted; });
    }
    /// By the mouse, until a lesson has seen it.
    static void AimAt(std::string_view point)
    {
        const AIBrain* target = ScenarioManager::Instance()->FindSpawnByMarkupID(point)->GetBrain();
        // The loop ends as soon as the lesson differs from this one, whichever comes next, so the
        // caller has to check which it is.
        const std::string lesson = GetLesson();
        AwaitThat([&] {
            // The bone is looked up again in each pass, so the aim follows a target that moves and
            // corrects what the last turn left over.
            const Vector3 chest = target->OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
            const Vector3 place = PlayerController::GetMainCamera()->WorldToViewport(chest);
            // The middle of the view is 0.5, 0.5, where no turn is sent. A chest at 0.75, 0.4
            // sends a move of 100, -22.5. The factors 400 and 225 keep the ratio of a 16:9
            // picture.
            Input::Send(MouseMove{{}, {(place.x - 0.5f) * 400, (place.y - 0.5f) * 225}});
            return GetLesson() != lesson;
        });
    }
    static void ZoomIn()
    {
        // The button is pressed again in each pass, as a single press may come before the lesson
        // listens. It is pressed at least once, even if the lesson isn't "Zoom".
        AwaitThat([] {
            Press(KeyCode::Mouse1);
            return GetLesson() != "Zoom";
        });
    }
    static bool IsSlow() { return GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoPowerTimeContextID) < 1; }

    // GoogleTest makes a new fixture for each test, so the capture begins before Start and its
    // error count covers the whole run of one test.
    const LogCapture log;
};

TEST_F(FirstMissionTest, LetsANewPlayerAimZoomFireAndSlowTime)
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    ASSERT_TRUE(BeginAsNewPlayer());
    EXPECT_EQ(GetMission().missionHash, "mdeFirst");
    ASSERT_TRUE(AwaitLesson("Aim"));
    // All three must be hidden: a single visible button makes the expression true.
    EXPECT_FALSE(hud.GetHUDFireVisible() || hud.GetHUDZoomVisible() || hud.GetPowerUpVisible(PowerUpType::SlowMo));
    AimAt("Lookout");
    EXPECT_EQ(GetLesson(), "Zoom");
    EXPECT_TRUE(hud.GetHUDZoomVisible() && !hud.GetHUDFireVisible());
    ZoomIn();
    EXPECT_EQ(GetLesson(), "Fire");
    EXPECT_TRUE(hud.GetHUDFireVisible());
    ShootEnemies(1);
    ASSERT_TRUE(AwaitLesson("SlowMo"));
    // The prompt's text is there before the pause and the HUD are checked, so they get a moment to
    // follow.
    Run(0.1f);
    EXPECT_TRUE(PauseManager::GamePaused() && hud.GetPowerUpVisible(PowerUpType::SlowMo) && !hud.GetHUDFireVisible());
    Press(KeyCode::Alpha3);
    Run(0.1f);
    EXPECT_EQ(GetLesson(), "");
    EXPECT_FALSE(PauseManager::GamePaused());
    EXPECT_TRUE(hud.GetHUDFireVisible());
    // The time scale is polled, as it needn't have dropped by the time the key press has been
    // handled.
    EXPECT_TRUE(AwaitThat(&IsSlow));
    // Read after slow motion has begun, so this is what remains after one use.
    EXPECT_EQ(ProfileManager::Instance()->Commodity("commoditySlowMo"), 3) << "The first one is a present.";
    // With the one shot in the Fire lesson these make three, which completes the mission.
    ShootEnemies(2);
    EXPECT_TRUE(GetMission().missionSuccess || AwaitThat([] { return GetMission().missionSuccess; }));
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
    EXPECT_TRUE(TutorialManager::Instance()->IsComplete("playRifle1"));
    // The message is only built when the check fails, and then there is at least one line, so
    // back() is valid. It shows the last line, which needn't be the error.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

/// Whoever presses the pause key amid a lesson can go on from there.
TEST_F(FirstMissionTest, APauseMenuIsAWayOutOfEachLesson)
{
    ASSERT_TRUE(BeginAsNewPlayer());
    ASSERT_TRUE(AwaitLesson("Aim"));
    AimAt("Lookout");
    ZoomIn();
    ShootEnemies(1);
    ASSERT_TRUE(AwaitLesson("SlowMo"));
    Run(0.1f);
    // The game is already paused by the lesson here, so the menu's pause comes on top of it.
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(GameHUDManager::Instance()->IsHUDVisible());
    // The second press closes the menu. The game must then run, although the lesson's own pause
    // was never answered by its key.
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(PauseManager::GamePaused());
    Press(KeyCode::Alpha3);
    EXPECT_TRUE(AwaitThat(&IsSlow));
    ShootEnemies(2);
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
}

TEST_F(FirstMissionTest, DoesntStopForWhoKnowsItAll)
{
    // Unlike BeginAsNewPlayer, this doesn't turn the lessons on.
    ASSERT_TRUE(Play("mdeFirst", "1"));
    for (int kills = 0; kills < 3; ++kills) {
        ShootEnemies(1);
        // After the first and second kill the game is watched for 15 steps of 0.2, which is 3
        // seconds, so a late lesson would be noticed. After the third the mission ends, so the HUD
        // isn't checked any more.
        for (int i = 0; i < 15 && kills < 2; ++i) {
            Run(0.2f);
            EXPECT_TRUE(GetLesson().empty() && !PauseManager::GamePaused() && GameHUDManager::Instance()->GetHUDFireVisible());
        }
    }
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
}

/// A menu of the pause gives him the whole HUD, so he may fire before he has learnt to aim.
TEST_F(FirstMissionTest, SkipsWhatThePlayerNoLongerNeeds)
{
    ASSERT_TRUE(BeginAsNewPlayer());
    ASSERT_TRUE(AwaitLesson("Aim"));
    // The kill comes during "Aim", so "Zoom" and "Fire" are passed over and the next lesson
    // awaited is "SlowMo".
    ShootEnemies(1);
    EXPECT_TRUE(AwaitThat([] { return GameHUDManager::Instance()->GetHUDFireVisible(); }));
    ASSERT_TRUE(AwaitLesson("SlowMo"));
    // An event of a lesson that was skipped must not replace the one that holds the game.
    GameHUDManager::Instance()->ProcessEvent("OnAimAtTarget");
    EXPECT_EQ(GetLesson(), "SlowMo") << "The game waits for that.";
    Press(KeyCode::Alpha3);
    Run(0.1f);
    EXPECT_FALSE(PauseManager::GamePaused());
}

/// They come a moment after the picture, in which he has the whole HUD.
TEST_F(FirstMissionTest, WhoShootsBeforeItsFirstWordsCanStillFire)
{
    // The shooter's clock and the polling use the same step, so that its aim keeps pace with the
    // game.
    constexpr float frame = 0.01f;
    ASSERT_TRUE(BeginAsNewPlayer());
    Sharpshooter shooter;
    // Without a reaction time the kill comes before the first prompt, which the check for an empty
    // lesson below confirms.
    shooter.reaction = 0;
    ASSERT_TRUE(AwaitThat(
        [&] {
            const Sharpshooter::Aim aim = shooter.Look(frame);
            Input::Send(MouseMove{{}, aim.turn});
            if (aim.fires)
                Press(KeyCode::Mouse0);
            return GetMission().numKills > 0;
        },
        frame));
    ASSERT_EQ(GetLesson(), "");
    ASSERT_TRUE(AwaitLesson("SlowMo"));
    Run(0.1f);
    Press(KeyCode::Alpha3);
    Run(0.1f);
    EXPECT_EQ(GetLesson(), "");
    EXPECT_TRUE(GameHUDManager::Instance()->GetHUDFireVisible() && GameHUDManager::Instance()->GetHUDZoomVisible());
}

/// The last lesson comes only after a moment, in which the mission may be over.
TEST_F(FirstMissionTest, DoesntStopWhoIsFasterThanItsLessons)
{
    ASSERT_TRUE(BeginAsNewPlayer());
    ASSERT_TRUE(AwaitLesson("Aim"));
    // All three fall while "SlowMo" is still to come, so it must neither pause the game nor show
    // once the mission is left.
    ShootEnemies(3);
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
    EXPECT_FALSE(PauseManager::GamePaused());
    EXPECT_EQ(GetLesson(), "");
}

TEST_F(FirstMissionTest, APowerUpGoesToItsLessonsPlaceAndBack)
{
    ASSERT_TRUE(Play());
    GameHUDManager& hud = *GameHUDManager::Instance();
    ASSERT_TRUE(AwaitThat([&] { return hud.IsHUDVisible(); }));
    // Runs a moment before measuring, so that a change of place has reached the layout.
    const auto getPlace = [&](PowerUpType type) {
        Run(0.1f);
        return UIHelper::GetScreenRect(hud.GetPowerupButton(type)->GetUI())->x;
    };
    const float usual = getPlace(PowerUpType::Scanner);
    ASSERT_TRUE(hud.BeginPowerUpLesson(PowerUpType::Scanner));
    EXPECT_GT(getPlace(PowerUpType::Scanner), usual);
    hud.EndPowerUpLesson();
    // The place must be exactly the same, not just close, or repeated lessons would make the
    // button drift.
    EXPECT_EQ(getPlace(PowerUpType::Scanner), usual);
}

TEST_F(FirstMissionTest, EachTouchBringsTheNextText)
{
    ASSERT_TRUE(Play());
    GameHUDManager& hud = *GameHUDManager::Instance();
    ASSERT_TRUE(AwaitThat([&] { return hud.IsHUDVisible(); }));
    int ends = 0;
    hud.Events().SetHandler("OnContinue", Bind([&ends] { ++ends; }));
    hud.Events().Enable("OnContinue", true);
    // The colons separate the texts, so the double one leaves an empty text after the first. That
    // makes four touches: First, the empty one, Second and Third.
    MissionLessons::Instance()->Show("TX_First::TX_Second:TX_Third");
    MissionLessons::Pause(true);
    for (const std::string text : {"First", "Second", "Third"}) {
        EXPECT_EQ(GetLesson(), text);
        // Two seconds pass without a touch, to show that the text and the pause don't end by
        // themselves.
        Run(2);
        EXPECT_TRUE(PauseManager::GamePaused());
        Touch("Element: HUD");
        EXPECT_NE(GetLesson(), text);
        if (text == "First")
            Touch("Element: HUD"); // There is nothing to read, which must not keep him.
    }
    Run(0.2f);
    // The event comes once for the whole sequence, not once for each text.
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(PauseManager::GamePaused() || hud.IsWaitingOnEvent("OnContinue"));

    const MenuOverlay_Tutorial& overlay = *MenuOverlay_Tutorial::GetInstance();
    for (const bool waits : {true, false}) {
        // The same strip is shown with and without a button tag, so the finger's visibility can
        // depend on nothing else.
        TextManager::Append(TextManager::Texts{{"TX_Strip", fmt::format("<Element:bottomStrip>{}Read this.", waits ? "<Btn:1>" : "")}});
        MissionLessons::Instance()->Show("TX_Strip");
        Run(2);
        EXPECT_TRUE(overlay.IsMessageShown() && overlay.GetTrackingElement());
        EXPECT_EQ(overlay.uiGridPointer->GetIsVisibleInHierarchy(), waits) << "The finger shows on the message's button.";
    }
}

} // namespace
