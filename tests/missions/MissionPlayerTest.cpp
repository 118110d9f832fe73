/*
 * Plays a mission through the player's own controls and checks what follows: the rounds in his
 * clip, the mission's counters, the sights, the cameras and the mouse pointer. Play() has to
 * succeed before the helpers are used, since they dereference the active player and what he holds.
 * AimAt turns him, Press gives the key, and Run lets time pass so that the effect can be read.
 */
#include "ai/brain/AIBrain.h"
#include "engine/graphics/Camera.h"
#include "flow/sessions/MissionCriteria.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "timeline/GameTimeManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_Player.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

class MissionPlayerTest : public MissionTest
{
protected:
    static PlayerController& GetPlayer() { return *PlayerController::GetActivePlayer(); }
    /// As if he had turned there himself. What is left of the way follows with the next call, as his eye moves with him.
    static void AimAt(Vector3 target)
    {
        PlayerController& player = GetPlayer();
        // Turns a world direction into pitch (x) and yaw (y) as seen from the player's own
        // rotation. The remainder brings both into -180 to 180, so 350 becomes -10.
        const auto getAngles = [&](Vector3 direction) {
            const Vector3 angles = (Inverse(player.GetTransform().GetRotation()) * Quaternion::LookRotation(direction)).GetEuler();
            return Vector2{std::remainder(angles.x, 360.f), std::remainder(angles.y, 360.f)};
        };
        const Ray ray = *player.GetAimRay();
        const Vector2 wanted = getAngles(target - ray.origin);
        // Equal limits leave one yaw between them, so centring lands on the wanted angle.
        player.SetAimAngleLimits(wanted.y, wanted.y, -1);
        player.CentreYawAngle();
        // Pitch is corrected by the difference between the wanted direction and the present ray,
        // since the aim angle and the ray's angle needn't be equal. With an aim pitch of 5, a ray
        // at 3 and a target at 10, the new pitch is 5 + 10 - 3 = 12.
        player.SetInitialAimPitch(player.GetAimAngles().second + wanted.x - getAngles(ray.direction).x);
    }
    static AIAction_Player& GetControls() { return *GetPlayer().GetAIBrain()->FindAction<AIAction_Player>(); }
    static int CountShots() { return GetPlayer().GetWeapon()->ACLoadInfo().clip; }
};

TEST_F(MissionPlayerTest, HeStandsAtStartWithHisRifleAndShootsAGuard)
{
    ASSERT_TRUE(Play());
    Run(1);
    ASSERT_TRUE(PlayerController::GetActivePlayer());
    PlayerController& player = GetPlayer();
    player.GetAIBrain()->SetFullHealth(100'000, 100'000); // They fire back.
    EXPECT_LT(Distance(player.GetTransform().GetPosition(), {0, 4, -17.7f}), 0.01f);
    ASSERT_TRUE(player.GetWeapon());
    EXPECT_EQ(player.GetWeapon()->GetBaseID(), "weaponRifle");

    // Whatever he turns to is in the middle of the same frame's picture.
    AIBrain& guard = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    const auto getChest = [&] { return guard.OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition(); };
    for (int i = 0; i < 3; ++i) {
        AimAt(getChest());
        Run(0.05f);
    }
    // In viewport coordinates 0.5 is the middle, so the chest may be off by a twentieth of the
    // picture.
    const Vector3 middle = player.GetMainCamera()->WorldToViewport(getChest());
    EXPECT_NEAR(middle.x, 0.5f, 0.05f);
    EXPECT_NEAR(middle.y, 0.5f, 0.05f);

    const int full = CountShots();
    // Asks the controls directly whether a shot may start. This takes no round by itself: after
    // the key press the clip is down by exactly one.
    EXPECT_TRUE(GetControls().OnClickFire(true, true).canStart);
    Press(KeyCode::Mouse0);
    Run(0.1f);
    EXPECT_EQ(CountShots(), full - 1);
    EXPECT_EQ(GetMission().numShots, 1);
    EXPECT_FALSE(GetControls().OnClickFire(true, true).canStart) << "The bolt moves.";
    // Passes are counted, not shots, so a press while the bolt still moves costs just a pass. The
    // bound is 100 passes of 0.3 seconds, about 30 seconds of play.
    for (int i = 0; i < 100 && !guard.IsDead(); ++i) { // Who hears him takes cover: he comes from behind.
        player.GetTransform().SetPosition(guard.GetTransform().GetPosition() + Vector3{0, 0, 2.2f});
        AimAt(getChest());
        Press(KeyCode::Mouse0);
        Run(0.3f);
    }
    EXPECT_TRUE(guard.IsDead());

    // Empties the clip. numShots runs from the start of the mission, so the shots at the guard
    // count towards the 20 too.
    while (CountShots() > 0 && GetMission().numShots < 20) {
        Press(KeyCode::Mouse0);
        Run(0.3f);
    }
    Run(0.5f);
    EXPECT_FALSE(GetControls().OnClickFire(true, true).canStart) << "He reloads.";
    // Waits by the weapon's own reload time with a second to spare, so other stats don't break the
    // test.
    Run(player.GetWeapon()->GetWeaponStats()->reloadTime + 1);
    EXPECT_EQ(GetMission().numReloads, 1);
    EXPECT_GT(CountShots(), 0);
}

TEST_F(MissionPlayerTest, TheSliderTellsWhetherAShotIsFromTheHip)
{
    ASSERT_TRUE(Play());
    GetPlayer().GetAIBrain()->SetFullHealth(100'000, 100'000);
    Run(1);
    // Shared with the handler, so the counter stays valid even if the HUD keeps the handler after
    // the test has ended.
    const auto hipShots = std::make_shared<int>(0);
    GameHUDManager& hud = *GameHUDManager::Instance();
    hud.Events().SetHandler("OnHipFire", Bind([hipShots] { ++*hipShots; }));
    hud.Events().Enable("OnHipFire", true);
    HUD_ZoomSlider& slider = *hud.HUDZoomSlider();
    slider.SetValue(100);
    ASSERT_TRUE(GetControls().OnClickFire(true, true).canStart);
    EXPECT_EQ(*hipShots, 0) << "The sights are about to come up.";
    slider.SetValue(0);
    Run(3);
    Press(KeyCode::Mouse1);
    ASSERT_TRUE(AwaitThat([] { return GetPlayer().sightsZoomBlend == 1; }));
    // The sights are fully up here, yet the slider at 0 makes it a shot from the hip: the slider
    // decides, not the blend.
    slider.SetValue(0);
    ASSERT_TRUE(GetControls().OnClickFire(true, true).canStart);
    EXPECT_EQ(*hipShots, 1) << "They are about to go down.";
}

TEST_F(MissionPlayerTest, TheCameraFollowsHisLastShot)
{
    ASSERT_TRUE(Play());
    Run(1);
    PlayerController& player = GetPlayer();
    player.GetAIBrain()->SetFullHealth(100'000, 100'000);
    // Four kills are entered beforehand, so the guard's is the fifth, and his fall ends the
    // mission.
    GetMission().objectives.AddToCriteria(std::array{MissionCriteria::Entry{.state = "enemyKills", .amount = 4}});

    AIBrain& guard = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    guard.SetFullHealth(1, 1);
    const auto isShown = [] { return CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile); };
    const Transform& hold = *player.GetAnimBone(AnimBoneID::RightProp);
    Vector3 held;
    for (int i = 0; i < 40 && !isShown(); ++i) {
        player.GetTransform().SetPosition(guard.GetTransform().GetPosition() + Vector3{0, 0, 6});
        AimAt(guard.OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition());
        // Taken before the key press, so after the loop it holds the hand's place at the shot that
        // brought up the camera.
        held = hold.GetPosition();
        Press(KeyCode::Mouse0);
        Run(0.3f);
    }
    ASSERT_TRUE(isShown());
    EXPECT_LT(Distance(hold.GetPosition(), held), 0.05f) << "One sees him as he stood when he fired.";
    EXPECT_FALSE(guard.IsDead()) << "The shot still flies.";
    Run(5);
    EXPECT_TRUE(guard.IsDead());
    EXPECT_TRUE(GetMission().MissionEndRequested());
    EXPECT_TRUE(GetMission().missionSuccess);

    ASSERT_TRUE(AwaitThat(&ModalDialog_MissionComplete::IsShowing));
    Run(1);
    const auto getTime = [] { return GameTimeManager::Instance()->TimeScale(GameTimeManager::globalTimeContextID); };
    EXPECT_TRUE(isShown());
    EXPECT_EQ(getTime(), 0) << "He sees the hit beside the result.";
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete: 200 Mission"));
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(getTime(), 1);
}

TEST_F(MissionPlayerTest, AimsAgainAfterAKillCameraThatDoesntEndTheMission)
{
    ASSERT_TRUE(Play());
    Run(1);
    ASSERT_TRUE(PlayerController::GetActivePlayer());
    GetPlayer().GetAIBrain()->SetFullHealth(100'000, 100'000);
    const PlatformInputManager& controls = *PlatformInputManager::Instance();
    ASSERT_FALSE(controls.GetMousePointerVisible());
    // Called directly and without a projectile, so the camera comes and goes while the mission
    // continues.
    GameHUDManager::Instance()->OnShowProjectileCamera(nullptr, nullptr);
    Run(0.1f);
    EXPECT_TRUE(controls.GetMousePointerVisible()) << "He may skip it.";
    GameHUDManager::Instance()->OnHideProjectileCamera();
    Run(0.1f);
    EXPECT_FALSE(controls.GetMousePointerVisible());
    const int full = CountShots();
    Press(KeyCode::Mouse0);
    Run(0.1f);
    EXPECT_EQ(CountShots(), full - 1);
}

} // namespace
