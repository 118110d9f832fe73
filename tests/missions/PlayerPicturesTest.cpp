/*
 * Compares stored pictures of the player's arms and rifle at the hip, while he raises it, and at
 * the scope. Only the weapon camera is drawn, into a texture of its own.
 */
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "tests/support/MissionTest.h"
#include "tests/support/PictureTest.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"

namespace
{

// MissionTest is already the base of the fixture, so the comparison is borrowed from PictureTest
// through this struct, whose using declaration makes it public.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

/// His arms and his weapon without the level behind them, which never looks the same twice.
class PlayerPicturesTest : public MissionTest
{
protected:
    PlayerPicturesTest()
    {
        OpenWindow();
        Screen::width = 1280; // Other tests may have changed it.
        Screen::height = 720;
    }

    static void ExpectPicture(const std::string& name)
    {
        Camera& camera = *CameraManager::Instance()->GetCamera(CameraManager::cameraMainGameWeapon);
        // A solid background replaces whatever lies behind the weapon, and the old flags are put
        // back afterwards, since the game goes on with this camera between two pictures.
        const auto flags = std::exchange(camera.clearFlags, Camera::ClearFlags::SolidColor);
        camera.backgroundColor = {0.3f, 0.4f, 0.5f, 1};
        // Half of 1280 x 720 in both directions, so the shape of the picture stays the same. The
        // pixels must be read before the target is taken away again.
        camera.target = &World::CreateAsset<RenderTexture>(640, 360);
        camera.Render();
        StoredPictures::ExpectPicture(camera.target->ReadPixels(), fmt::format("world/player/pictures/{}.png", name));
        camera.target = nullptr;
        camera.clearFlags = flags;
    }
};

TEST_F(PlayerPicturesTest, HoldsHisRifleAtTheHipAndBeforeHisEye)
{
    ASSERT_TRUE(Play());
    Run(2);
    ExpectPicture("Hip");
    OpenWindow(true);
    Input::Send(WheelTurn{1});
    // Short enough to catch him in the middle of the movement; the further 0.2 and 0.8 let it come
    // to rest.
    Run(0.1f);
    ExpectPicture("Raises");
    Run(0.2f);
    OpenWindow();
    Run(0.8f);
    ExpectPicture("Scope");
    const int layer = PlayerController::GetActivePlayer()->GetWeapon()->GetSceneObject().GetLayer();
    const Camera* fromOutside = CameraManager::Instance()->GetCamera(CameraManager::cameraProjectile);
    ASSERT_TRUE(fromOutside);
    // The shift binds tighter than the &, so this picks the one bit of the weapon's layer: for
    // layer 8 a mask of 256 gives 1.
    EXPECT_TRUE(fromOutside->cullingMask >> layer & 1) << "After his last shot one sees him from outside.";
}

} // namespace
