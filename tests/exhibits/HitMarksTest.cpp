#include "exhibits/missions/HitMarks.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/graphics/Camera.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMeshSpawner.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"

namespace
{

class HitMarksTest : public MissionTest
{
};

TEST_F(HitMarksTest, PointToWhoHasFired)
{
    ASSERT_TRUE(Play());
    Run(1);
    AIBrain& player = *PlayerController::GetActivePlayer()->GetAIBrain();
    AIBrain& guard = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
        if (brain != &player) {
            brain->brainActive = false; // Nobody fires or walks by himself.
            brain->KillPathSpeed();
        }
    const Transform& eye = (*UIMeshSpawner::gameCamera)->GetTransform();
    const UIImage& mark = *World::FindObject<HitMarks>()->GetSceneObject().GetComponentInChildren<UIImage>(true);
    const auto isShown = [&] {
        World::Frame(0.01f);
        World::Frame(0.01f);
        return mark.GetVisibility() == UIElement::VisibilityType::Visible;
    };
    const auto fire = [&](float damage) {
        const auto hit = std::make_shared<HitInfo>();
        hit->damage = damage;
        player.HitBrain(*hit, &guard);
    };
    EXPECT_FALSE(isShown());
    fire(1);
    const struct {
        Vector3 way; ///< to the right, up and ahead
        float angle;
    } cases[] = {{{10, 0, 1}, 90}, {{-10, 0, 1}, -90}, {{0, 3, 10}, 0}, {{0, -3, 10}, 180}, {{0.01f, 3, -10}, 180}, {{5, 0, -5}, 135}};
    for (const auto& [way, angle] : cases) {
        guard.GetTransform().SetPosition(eye.GetPosition() + eye.GetRotation() * way);
        EXPECT_TRUE(isShown());
        EXPECT_NEAR(DeltaAngle(angle, mark.GetAngle()), 0, 2) << way.x << " " << way.z;
    }
    Run(2.5f);
    EXPECT_FALSE(isShown()) << "It has faded.";

    MenuMode_InGame::Get()->SetHUDVisibility(false);
    fire(1);
    EXPECT_FALSE(isShown());
    fire(1'000'000);
    EXPECT_TRUE(isShown()) << "Who has lost sees who it was, without the HUD.";
    guard.SetHealth(0);
    EXPECT_FALSE(isShown());
}

} // namespace
