#include "devtools/Sharpshooter.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/MenuMode_InGame.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

constexpr float frame = 1 / 30.f; // in seconds

/// The first mission with what a player has in his hands.
class MissionByHandTest : public MissionTest
{
protected:
    /// How he turns, by so many pixels, and fires in one frame.
    struct Means {
        std::function<void(Vector2)> turn;
        std::function<void(bool)> fire; ///< true as the frame begins, false as it ends
    };

    /// Plays until it's decided, as somebody who shoots whom he sees, a moment after he has seen him.
    static void Fight(const Means& means)
    {
        Sharpshooter shooter;
        for (float time = 0; time < 240 && !GetMission().MissionEndRequested(); time += frame) {
            const Sharpshooter::Aim aim = shooter.Look(frame);
            means.turn(aim.turn);
            if (aim.fires)
                means.fire(true);
            World::Frame(frame);
            if (aim.fires)
                means.fire(false);
        }
    }

    // ---- Fingers

    static void Put(int finger, Vector2 position, TouchPhase phase)
    {
        Input::Send(::Touch{.fingerId = finger, .position = position, .phase = phase});
    }
    /// The menus are left by a finger, so the mission expects fingers, too.
    static bool PlayByTouch()
    {
        if (*currentMenuMode == MenuModes::undefined)
            Start();
        if (!AwaitMenu())
            return false;
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            Put(1, {640, 5}, phase);
            World::Frame(frame);
        }
        return Play() && PlatformInputManager::Instance()->UsingTouchControls();
    }
};

TEST_F(MissionByHandTest, WhoShootsWhomHeSeesWins)
{
    ASSERT_TRUE(Play());
    Fight({.turn = [](Vector2 way) { Input::Send(MouseMove{{}, way}); },
           .fire = [](bool begins) { Input::Send(KeyChange{KeyCode::Mouse0, begins}); }});
    EXPECT_TRUE(GetMission().missionSuccess) << GetMission().numKills;
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
}

/// One after the other, with fingers alone.
TEST_F(MissionByHandTest, IsWonLostAndGivenUpByTouch)
{
    ASSERT_TRUE(PlayByTouch());
    const Vector2 middle{640, 360};
    std::optional<Vector2> thumb; // Of the hand that aims.
    const UIElement& fire = *MenuMode_InGame::Get()->Elements().uiButtonFireRegion;
    const Vector3 button = fire.GetRoot()->GetActiveCamera()->WorldToScreen(fire.GetTransform().GetPosition());
    Fight({.turn =
               [&](Vector2 way) {
                   if (thumb && Distance(*thumb, middle) > 250) { // It has come to the edge, and reaches back.
                       Put(2, *thumb, TouchPhase::Ended);
                       thumb.reset();
                       return;
                   }
                   const TouchPhase phase = thumb ? TouchPhase::Moved : TouchPhase::Began;
                   thumb = thumb ? *thumb + way * 0.2f : middle; // It moves more than the mouse does.
                   Put(2, *thumb, phase);
               },
           .fire = [&](bool begins) { Put(3, {button.x, button.y}, begins ? TouchPhase::Began : TouchPhase::Ended); }});
    EXPECT_TRUE(GetMission().missionSuccess) << GetMission().numKills;
    if (thumb)
        Put(2, *thumb, TouchPhase::Ended);
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));

    ASSERT_TRUE(PlayByTouch());
    Fight({.turn = [](Vector2) {}, .fire = [](bool) {}}); // Who only lies there is found in the end.
    EXPECT_TRUE(GetMission().MissionEndRequested() && !GetMission().missionSuccess);
    EXPECT_TRUE(LeaveResult().starts_with("Mission failed"));

    ASSERT_TRUE(PlayByTouch());
    Touch("Button: Pause");
    Run(0.5f);
    Touch("Button: Quit");
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_EQ(MissionManager::MissionUserStageData("mdeRifle", "1")->quits, 1);
}

} // namespace
