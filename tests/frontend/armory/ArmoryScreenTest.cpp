#include "frontend/armory/MenuMode_Armory.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "flow/menus/MenuController.h"
#include "missions/play/MissionInstance.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

/// The player looks at his weapons.
class ArmoryScreenTest : public MissionTest
{
protected:
    static MenuMode_Armory& GetScreen() { return *MenuMode_Armory::GetInstance(); }
    static void Shot(const std::string& name)
    {
        auto& target = World::CreateAsset<RenderTexture>(Screen::width, Screen::height);
        for (Camera* camera : Camera::GetEnabled())
            camera->target = &target;
        World::Frame(0);
        Files::Replace("/tmp/armshot/" + name + ".png", target.ReadPixels().EncodePng());
        for (Camera* camera : Camera::GetEnabled())
            camera->target = nullptr;
    }

    const LogCapture log;
};

TEST_F(ArmoryScreenTest, Pictures)
{
    if (!Window::IsOpen())
        Window::Open("Test", 160, 96, Window::Place::Offscreen);
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Shot("map");
    Touch("Button: Weapons");
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    Run(2);
    Shot("whole");
    for (const char* part : {"barrel", "sights", "magsize", "grip", "ammo"}) {
        GetScreen().ShowPart(part);
        Run(3);
        Shot(part);
    }
    GetScreen().ShowAfterMission();
    Run(2);
    Shot("after");
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
