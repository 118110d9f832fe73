/*
 * Checks that what the player sees, where he aims and where his shots go agree with each other, at
 * the hip as well as through the scope. Each test plays a level, feeds mouse and wheel events, and
 * measures angles between the main camera's direction and a target. Where the timing within a
 * frame matters, World::Frame is called once instead of Run, and a ShotListener registered with
 * the brain catches the target before the shot is fired.
 */
#include "ai/brain/AIBrain.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "tests/support/MissionTest.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeaponFire.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"
#include "world/weapons/AttackerWeaponEvents.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/looks/MuzzleFlash.h"

namespace
{

class PlayerViewTest : public MissionTest
{
protected:
    // Notches are sent one by one with time between them, so each is handled by itself: Turn(-3)
    // sends -1 three times. The final wait lets scope and zoom settle before anything is measured.
    static void Turn(int notches)
    {
        for (int i = 0; i < std::abs(notches); ++i) {
            Input::Send(WheelTurn{notches > 0 ? 1.f : -1.f});
            Run(0.02f);
        }
        Run(0.5f);
    }
};

/// Hears of each shot before it is fired.
class ShotListener final : public AIAction
{
    REFLECTED_OBJECT(ShotListener)

public:
    void UserEvent(std::string_view id, void* data) override
    {
        // The data comes without a type, and only this ID tells that the cast is valid. A later
        // shot overwrites the target of an earlier one.
        if (id == AIAction_AttackerWeaponFire::eventID_attackerWeaponPreFire)
            target = static_cast<const AttackerWeaponPreFireEvent*>(data)->fireTargetPos;
    }

    // Empty until the first shot, which lets a test tell "never fired" from any real position.
    std::optional<Vector3> target;
};
DESCRIBE(ShotListener, AIAction){.fields = {TRANSIENT_FIELD(target)}};

TEST_F(PlayerViewTest, AShotHitsWhatTheSameFrameShowsInItsMiddle)
{
    ASSERT_TRUE(Play());
    Run(2);
    PlayerController& player = *PlayerController::GetActivePlayer();
    player.GetAIBrain()->SetFullHealth(100'000, 100'000);
    const auto shots = std::make_shared<ShotListener>();
    ASSERT_TRUE(player.GetAIBrain()->RegisterAIAction(shots));
    Turn(1);
    const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
    const Vector3 before = eye.GetForward();
    // The turn and the press reach the same single frame. If the shot were aimed before the camera
    // had turned, it would go along the old view.
    Input::Send(MouseMove{{}, {200, 0}});
    Input::Send(KeyChange{KeyCode::Mouse0, true});
    World::Frame(1 / 60.f);
    Input::Send(KeyChange{KeyCode::Mouse0, false});
    ASSERT_TRUE(shots->target);
    const float scatter = player.GetWeapon()->GetWeaponStats()->weaponTypeSettings->shotAccuracyAngleADS;
    // The turn has to be clearly larger than the scatter, or a shot along the old view could pass
    // for one along the new.
    EXPECT_GT(AngleBetween(eye.GetForward(), before), 2 * scatter);
    EXPECT_LT(AngleBetween(eye.GetForward(), *shots->target - eye.GetPosition()), scatter + 0.01f);
}

TEST_F(PlayerViewTest, ThroughTheScopeOfARifleEachShotGoesWhereItsCrossIs)
{
    ASSERT_TRUE(Play());
    Run(2);
    PlayerController& player = *PlayerController::GetActivePlayer();
    player.GetAIBrain()->SetFullHealth(100'000, 100'000);
    // Scatter differs from shot to shot, so the worst of 30 targets is taken. No frame passes
    // meanwhile, so the ray is the same for all of them. He must have an aim ray, as it is
    // dereferenced unasked.
    const auto getWorstMiss = [&] {
        const Ray ray = *player.GetAimRay();
        float worst = 0;
        for (int i = 0; i < 30; ++i)
            worst = std::max(worst, AngleBetween(ray.direction, player.GetShotTargetPosition({}) - ray.origin));
        return worst;
    };
    // At 50 m, 0.15 degrees are about 0.13 m.
    constexpr float halfAChestFarAway = 0.15f; // in degrees: at 50 m
    EXPECT_GT(getWorstMiss(), halfAChestFarAway) << "From the hip he is less exact.";
    Turn(3);
    EXPECT_LT(getWorstMiss(), halfAChestFarAway);
}

TEST_F(PlayerViewTest, TheBeamOfHisShotStaysForAMomentAndThenFollowsHisAim)
{
    ASSERT_TRUE(Play());
    Run(2);
    PlayerController& player = *PlayerController::GetActivePlayer();
    player.GetAIBrain()->SetFullHealth(100'000, 100'000);
    auto* flash = player.GetWeapon()->GetSceneObject().GetComponentInChildren<MuzzleFlashControllerBase>(true);
    ASSERT_TRUE(flash);
    // The flash moves this object in place of its own target, so the test can read where the beam
    // ends.
    Transform& end = SceneObject::Create("end of the beam").GetTransform();
    flash->targetTransform = &end;
    flash->targetHoldTime = 0.5f;
    const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
    const auto getAngle = [&] { return AngleBetween(eye.GetForward(), end.GetPosition() - eye.GetPosition()); };
    Run(0.1f);
    EXPECT_LT(getAngle(), 1);

    Input::Send(KeyChange{KeyCode::Mouse0, true});
    World::Frame(1 / 60.f);
    Input::Send(KeyChange{KeyCode::Mouse0, false});
    Run(0.05f);
    const Vector3 shot = end.GetPosition();
    Input::Send(MouseMove{{}, {200, 0}});
    // About 0.27 has passed since the shot, less than the hold time of 0.5, so the end must not
    // have moved although he has turned away. After the next wait it is about 0.77, and the beam
    // follows him again.
    Run(0.2f);
    EXPECT_EQ(end.GetPosition(), shot);
    EXPECT_GT(getAngle(), 3);
    Run(0.5f);
    EXPECT_LT(getAngle(), 1);
}

TEST_F(PlayerViewTest, HeLooksAroundAndZoomsThroughHisScope)
{
    ASSERT_TRUE(Play());
    Run(2);
    const PlatformInputManager& input = *PlatformInputManager::Instance();
    PlayerController& player = *PlayerController::GetActivePlayer();
    const Camera& camera = *PlayerController::GetMainCamera();
    HUD_ZoomSlider& slider = *GameHUDManager::Instance()->HUDZoomSlider();
    WeaponController& rifle = *player.GetWeapon();
    const float least = rifle.GetWeaponStats()->opticalZoomMin, most = rifle.GetWeaponStats()->opticalZoomMax;

    EXPECT_FALSE(input.GetMousePointerVisible());
    const Vector3 before = camera.GetTransform().GetForward();
    Input::Send(MouseMove{{}, {60, 0}});
    World::Frame(1 / 60.f);
    EXPECT_GT(AngleBetween(camera.GetTransform().GetForward(), before), 0.5f) << "The picture of the same frame turns.";

    const float usual = camera.fieldOfView;
    // The first notch only raises the scope, which starts at the least zoom.
    Turn(1);
    EXPECT_EQ(player.sightsZoomBlend, 1);
    EXPECT_FLOAT_EQ(player.GetWeaponOpticalZoom(), least);
    EXPECT_LT(camera.fieldOfView, usual);
    EXPECT_TRUE(rifle.IsScopeOverlayVisible());
    EXPECT_FALSE(slider.uiZoomOverlayPicture->GetIsVisibleInHierarchy()) << "The rifle has a scope of its own.";
    // Twelve notches reach the greatest zoom, and ten lead back to the least. Surplus notches at
    // the top are not saved up, or he would still be two steps above it.
    Turn(12);
    EXPECT_FLOAT_EQ(player.GetWeaponOpticalZoom(), most);
    Turn(-10);
    EXPECT_FLOAT_EQ(player.GetWeaponOpticalZoom(), least);
    // At the least zoom one more notch down lowers the scope, and the field of view returns to its
    // old value.
    Turn(-1);
    EXPECT_EQ(player.sightsZoomBlend, 0);
    EXPECT_FLOAT_EQ(camera.fieldOfView, usual);
    EXPECT_FALSE(rifle.IsScopeOverlayVisible());

    // Two fingers, which skip a part of their way as he raises or lowers the scope.
    const auto pinch = [&](float scale) {
        player.UpdatePinchZoom(scale);
        return slider.GetValue();
    };
    // A tiny spread does nothing. At 1.4 the slider jumps to the least zoom, as there are no
    // values between zero and it; from there on it grows until it is held at the most.
    EXPECT_EQ(pinch(1.02f), 0);
    EXPECT_EQ(pinch(1.4f), least);
    EXPECT_GT(pinch(1.5f), least);
    EXPECT_EQ(pinch(10), most);
    EXPECT_EQ(pinch(0.1f), 0);
    // With the empty argument the gesture is over, and the slider must listen to other input
    // again.
    player.UpdatePinchZoom({});
    EXPECT_FALSE(slider.IsIgnoreInput());

    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_TRUE(input.GetMousePointerVisible());
}

} // namespace
