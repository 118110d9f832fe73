#include "ai/brain/AIBrain.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "flow/menus/MenuController.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tests/support/MissionTest.h"
#include "tests/support/PictureTest.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIMeshSpawner.h"
#include "world/player/PlayerController.h"

namespace
{

struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

/// The HUD without the level behind it, which never looks the same twice.
class HUDPicturesTest : public MissionTest
{
protected:
    HUDPicturesTest() { OpenWindow(); }
    ~HUDPicturesTest() override { SetScreen(1280, 720); }

    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }

    /// The player and an enemy are hit, another one is marked, and there are points for it.
    static void ShowHurt()
    {
        GameHUDManager& hud = *GameHUDManager::Instance();
        EnemyTagManager& tags = *EnemyTagManager::Instance();
        auto& eye = SceneObject::Create("Eye").AddComponent<Camera>(); // The player breathes.
        eye.SetEnabled(false);
        UIMeshSpawner::gameCamera = &eye;
        const auto meet = [&](Vector3 place) -> AIBrain& {
            AIBrain& guard = *tags.GetUntaggedEnemy(false);
            Transform& stand = SceneObject::Create("Stand").GetTransform(); // He never stands still.
            stand.SetPosition(place);
            hud.DetachEnemyHUD(guard);
            hud.AttachEnemyHUD(guard, stand, {});
            return guard;
        };
        PlayerController::GetActivePlayer()->GetAIBrain()->SetFullHealth(40, 100);
        tags.TagEnemy(meet({-30, 0, 5}));
        meet({-2, 0, 10}).SetFullHealth(60, 100);
        hud.ScoreMessages().AddMessage({1, 1, 10}, {.type = ScoreMessageHandler::MsgType::HeadShot, .points = 150});
    }
    /// On a small screen and on a large one, half as large.
    static void ExpectPictures(const std::string& name)
    {
        for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
            SCOPED_TRACE(fmt::format("{} {}", name, width));
            SetScreen(width, height);
            Run(0.1f);
            Camera& camera = *MenuController::MainUICamera();
            const Ref<RenderTexture> target = camera.target;
            const auto flags = std::exchange(camera.clearFlags, Camera::ClearFlags::SolidColor);
            camera.backgroundColor = {0.3f, 0.4f, 0.5f, 1};
            camera.target = &World::CreateAsset<RenderTexture>(width / 2, height / 2);
            (*UIMeshSpawner::gameCamera)->target = camera.target; // Points find their place by its pixels.
            DrawFrame();
            StoredPictures::ExpectPicture(camera.target->ReadPixels(), fmt::format("ui/hud/pictures/{}{}.png", name, height));
            camera.target = (*UIMeshSpawner::gameCamera)->target = target;
            camera.clearFlags = flags;
        }
    }
};

TEST_F(HUDPicturesTest, LooksRight)
{
    ASSERT_TRUE(Play());
    for (Camera* camera : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
        camera->SetEnabled(camera == MenuController::MainUICamera()); // Drawing takes long.
    Run(7);                                                           // Until what is announced at the start is gone.
    ExpectPictures("Play");
    TutorialManager::Instance()->SetMissionPrompt(
        TutorialPrompt{.message = "Hold your breath, and fire.", .targets = {"fire"}, .onContinue = Bind([] {})});
    Run(4);
    ExpectPictures("Lesson");
    TutorialManager::Instance()->SetMissionPrompt({});
    ShowHurt();
    ExpectPictures("Hurt");
    PlayerController::GetActivePlayer()->GetAIBrain()->SetFullHealth(100, 100);
    Press(KeyCode::Escape);
    Run(1);
    ExpectPictures("Paused");
    Press(KeyCode::Escape);
    Run(1);
    GameHUDManager::Instance()->ShowSnipedHUD("TX_ObjFail_Killed", false, false);
    Run(1.5f);
    ExpectPictures("Lost");
}

} // namespace
