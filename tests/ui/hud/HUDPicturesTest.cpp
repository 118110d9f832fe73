#include "tests/support/HUDPictures.h"
#include "ai/brain/AIBrain.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "tests/support/MissionTest.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIMeshSpawner.h"
#include "world/player/PlayerController.h"

namespace
{

/// The HUD without the level behind it, which never looks the same twice.
class HUDPicturesTest : public MissionTest
{
protected:
    HUDPicturesTest() { OpenWindow(); }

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

    static void ExpectPictures(const std::string& name) { ExpectHUDPictures("ui/hud/pictures/" + name); }
};

TEST_F(HUDPicturesTest, LooksRight)
{
    ASSERT_TRUE(Play());
    for (Camera* camera : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
        camera->SetEnabled(camera == MenuController::MainUICamera()); // Drawing takes long.
    Run(7);                                                           // Until what is announced at the start is gone.
    ExpectPictures("Play");
    LessonPrompts::Instance()->SetMissionPrompt(
        TutorialPrompt{.message = "Hold your breath, and fire.", .targets = {"fire"}, .onContinue = Bind([] {})});
    Run(4);
    ExpectPictures("Lesson");
    LessonPrompts::Instance()->SetMissionPrompt({});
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
