#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/MenuMode_InGame.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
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
        constexpr float reaction = 0.4f; // in seconds
        float seen = 0;
        for (float time = 0; time < 240 && !GetMission().MissionEndRequested(); time += frame) {
            const std::optional<Vector3> target = FindAim();
            seen = target ? seen + frame : 0;
            const std::optional<Vector2> way = target ? std::optional(GetWay(*target)) : std::nullopt;
            if (way)
                means.turn(*way);
            const bool shoots = way && std::hypot(way->x, way->y) < 6 && seen > reaction;
            if (shoots)
                means.fire(true);
            World::Frame(frame);
            if (shoots)
                means.fire(false);
        }
    }
    /// The chest nearest to the middle of his picture, of an enemy who isn't behind anything.
    static std::optional<Vector3> FindAim()
    {
        const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
        std::optional<Vector3> best;
        float least = 180;
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
            if (!brain->GetSceneObject().IsActive() || brain->IsDead() || !brain->IsEnemy(true, false))
                continue;
            const Vector3 chest = brain->OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
            const Vector3 way = Normalize(chest - eye.GetPosition());
            const float angle = AngleBetween(eye.GetForward(), way);
            const auto hit = Physics::Cast({eye.GetPosition() + way * 2, way}, 100); // His own figure stands around his eye.
            if (angle < least && hit && hit->collider->GetSceneObject().GetComponentInParent<AIBrain>() == brain) {
                least = angle;
                best = chest;
            }
        }
        return best;
    }
    /// How far it is from the middle of his picture, in pixels.
    static Vector2 GetWay(Vector3 target)
    {
        const Vector3 place = PlayerController::GetMainCamera()->WorldToViewport(target);
        return place.z > 0 ? Vector2{(place.x - 0.5f) * 1280, (place.y - 0.5f) * 720} : Vector2{300, 0};
    }
    /// A part of it, as nobody turns at once.
    static Vector2 GetStep(Vector2 way) { return way * std::min(0.6f, 100 / std::max(std::hypot(way.x, way.y), 1.f)); }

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
    Fight({.turn = [](Vector2 way) { Input::Send(MouseMove{{}, GetStep(way)}); },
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
                   thumb = thumb ? *thumb + GetStep(way) * 0.2f : middle; // It moves more than the mouse does.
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
