#include "tests/support/HUDPictures.h"
#include "ai/brain/AIBrain.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "flow/menus/MenuController.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "platform/SettingsManager.h"
#include "tests/support/MissionTest.h"
#include "timeline/TimelineController.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/HealthHUD.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/UIElementCollection_InGame.h"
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

    /// How much the edges have changed the picture, on average, while the player has so much health.
    static float MeasureEdges(float health, Color ground)
    {
        Camera& camera = *MenuController::MainUICamera();
        camera.backgroundColor = ground;
        const auto draw = [&](float time) {
            MenuMode_InGame::Get()->Elements().timelineHit->SetLocalTime(time);
            DrawFrame();
            return camera.target->ReadPixels().pixels;
        };
        const auto unhurt = draw(1);
        const auto hurt = draw(health);
        std::int64_t sum = 0;
        for (std::size_t i = 0; i < hurt.size(); ++i)
            sum += std::abs(hurt[i] - unhurt[i]);
        return float(sum) / float(hurt.size());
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

/// Nothing else shows him how long he will live.
TEST_F(HUDPicturesTest, EachLostPartOfHisHealthShowsMore)
{
    ASSERT_TRUE(Play());
    Camera& camera = *MenuController::MainUICamera();
    for (Camera* other : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
        other->SetEnabled(other == &camera);
    camera.clearFlags = Camera::ClearFlags::SolidColor;
    const Ref<RenderTexture> target = std::exchange(camera.target, &World::CreateAsset<RenderTexture>(320, 180));
    for (const bool withBlood : {true, false}) {
        SettingsManager::Instance()->SetShowBlood(withBlood);
        DrawFrame(); // The player, who is well, hides them.
        HealthHUD().Show(&MenuMode_InGame::Get()->Elements(), 0.5f);
        for (const Color ground : {Color{0, 0, 0, 1}, {0.4f, 0.35f, 0.3f, 1}, {0.7f, 0.85f, 1, 1}}) { // Through the scope, and by day.
            float before = 0.1f;
            for (const float health : {0.8f, 0.65f, 0.5f, 0.35f, 0.2f, 0.1f, 0.f}) {
                const float now = MeasureEdges(health, ground);
                EXPECT_GT(now, before * 1.2f) << withBlood << ", " << ground.b << ", " << health;
                before = now;
            }
        }
    }
    camera.target = target;
}

} // namespace
