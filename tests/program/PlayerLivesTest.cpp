/*
 * Plays a mission and uses two gadgets in turn, checking what the player holds, what he has left
 * and whether he can shoot afterwards. For each gadget a key press should light up its HUD button,
 * put the rifle back in his hand within a few seconds and cost one item. The helpers read the
 * active player through static calls, so they work only while a mission runs. Simulated time
 * passes only through Run, Press and World::Frame.
 */
#include "ai/brain/AIBrain.h"
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"

namespace
{

class PlayerLivesTest : public MissionTest
{
protected:
    static PlayerController& GetPlayer() { return *PlayerController::GetActivePlayer(); }
    // An empty hand gives an empty string, so the loop below can print it at moments when no
    // weapon is held.
    static std::string GetWeaponID() { return GetPlayer().GetWeapon() ? GetPlayer().GetWeapon()->GetBaseID() : ""; }
    static bool Fires()
    {
        // Read before the press, because the result is a comparison: with 30 rounds, only 29
        // afterwards counts as a shot. The player must hold a weapon here.
        const int clip = GetPlayer().GetWeapon()->ACLoadInfo().clip;
        Press(KeyCode::Mouse0);
        Run(0.1f);
        return GetPlayer().GetWeapon()->ACLoadInfo().clip == clip - 1;
    }
    static void Shot(const char* name)
    {
        World::Frame(0.01f);
        Files::Replace(std::string("/tmp/p2d/") + name + ".png", RenderTexture::ReadScreen().EncodePng());
    }
};

TEST_F(PlayerLivesTest, TakesAGadgetInHisHandAndHasHisRifleAgain)
{
    ASSERT_TRUE(Play());
    Run(1.5f);
    GetPlayer().GetAIBrain()->SetFullHealth(100'000, 100'000);
    for (const auto& [key, gadget, type, commodity] :
         {std::tuple(KeyCode::Alpha1, "weaponGadgetScanner", PowerUpType::Scanner, "commodityScanner"),
          std::tuple(KeyCode::Alpha3, "weaponGadgetSlowMo", PowerUpType::SlowMo, "commoditySlowMo")}) {
        SCOPED_TRACE(gadget);
        // Taken before the key press, so the later check for count - 1 proves that exactly one
        // item was spent.
        const std::int64_t count = ProfileManager::Instance()->Commodity(commodity);
        const XUIInGamePowerUpButton& button = *GameHUDManager::Instance()->GetPowerupButton(type);
        Press(key);
        EXPECT_TRUE(button.InUse());
        // Sixteen steps of 0.2 make 3.2 seconds, after which the rifle must be back.
        for (int i = 0; i < 16; ++i) {
            Run(0.2f);
            // With SHOTS set, one picture is taken after the fifth step, a second after the key
            // press.
            if (i == 4 && getenv("SHOTS")) {
                if (!Window::IsOpen())
                    Window::Open("Test", 1280, 720, Window::Place::Offscreen);
                Shot(fmt::format("{}{:02}", gadget, i).c_str());
            }
            const Vector3 p = GetPlayer().GetTransform().GetPosition(), e = PlayerController::GetMainCamera()->GetTransform().GetPosition(), f = PlayerController::GetMainCamera()->GetTransform().GetForward();
            std::cout << p.x << "," << p.y << "," << p.z << " eye " << e.x << "," << e.y << "," << e.z << " f " << f.x << "," << f.y << " pitch " << GetPlayer().GetAimAngles().second << "\n";
            std::cout << i << " " << GetWeaponID() << " " << button.HasTimer() << "\n";
        }
        EXPECT_EQ(GetWeaponID(), "weaponRifle");
        Run(6);
        EXPECT_EQ(ProfileManager::Instance()->Commodity(commodity), count - 1);
        EXPECT_TRUE(Fires());
        Run(2);
    }
}

} // namespace
