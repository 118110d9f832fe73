/*
 * Checks the marks that show a player from where he has been hit. Attackers are placed around the
 * player's eye and hits are dealt by hand, so direction, damage and order are known. The test then
 * counts the visible marks and compares angles while attackers move, come close to each other or
 * stand in the sights, and after time, a hidden HUD, defeat and death.
 */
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
#include "world/characters/CharController.h"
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
    const auto find = [](const char* name) { return ScenarioManager::Instance()->FindSpawnByMarkupID(name)->GetBrain(); };
    ASSERT_TRUE(AwaitThat([&] { return find("Left"); }));
    AIBrain& player = *PlayerController::GetActivePlayer()->GetAIBrain();
    AIBrain& guard = *find("Guard");
    AIBrain& other = *find("Left");
    for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
        if (brain != &player) {
            brain->brainActive = false; // Nobody fires or walks by himself.
            brain->KillPathSpeed();
        }
    const Transform& eye = (*UIMeshSpawner::gameCamera)->GetTransform();
    // Includes inactive images, so the list stays complete while marks are hidden.
    const auto marks = World::FindObject<HitMarks>()->GetSceneObject().GetComponentsInChildren<UIImage>(true);
    const UIImage& mark = *marks.front();
    const auto countShown = [&] {
        // Two frames, so that moves and hits made just before have reached the marks.
        World::Frame(0.01f);
        World::Frame(0.01f);
        return std::ranges::count(marks, UIElement::VisibilityType::Visible, &UIImage::GetVisibility);
    };
    const auto isShown = [&] { return countShown() == 1; };
    const auto fire = [&](float damage, AIBrain& attacker) {
        const auto hit = std::make_shared<HitInfo>();
        hit->damage = damage;
        player.HitBrain(*hit, &attacker);
    };
    /// To the right of the player's eye, up and ahead, in metres.
    const auto place = [&](AIBrain& attacker, Vector3 way) {
        // Shifts the feet by what the shoulders lack to the wished point. If the shoulders are 1.4
        // above the feet, the feet end 1.4 below it.
        Transform& feet = attacker.GetTransform();
        feet.SetPosition(feet.GetPosition() + eye.GetPosition() + eye.GetRotation() * way -
                         attacker.OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition());
    };
    EXPECT_FALSE(isShown());
    fire(1, guard);
    // Angles run clockwise from the top: 90 is right, -90 left. Someone behind pulls the mark
    // downwards: {0.01, 3, -10} gives 180 although he is higher, and {5, 0, -5} gives 135.
    const struct {
        Vector3 way;
        float angle;
    } cases[] = {{{10, 0, 1}, 90}, {{-10, 0, 1}, -90}, {{0, 5, 10}, 0}, {{0, -5, 10}, 180}, {{0.01f, 3, -10}, 180}, {{5, 0, -5}, 135}};
    for (const auto& [way, angle] : cases) {
        place(guard, way);
        EXPECT_TRUE(isShown());
        // Compared by difference of angles, since -180 and 180 are the same direction.
        EXPECT_NEAR(DeltaAngle(angle, mark.GetAngle()), 0, 2) << way.x << " " << way.z;
    }
    fire(1, other);
    place(guard, {0, 5, 10});
    place(other, {2.5f, 5, 10}); // 27 degrees further
    EXPECT_EQ(countShown(), 1) << "Two would lie on each other.";
    EXPECT_NEAR(mark.GetAngle(), 27, 2) << "The newer hit's shows.";
    // About 63 degrees from the guard's 0, far enough for a mark each.
    place(other, {10, 5, 10});
    EXPECT_EQ(countShown(), 2);
    place(other, {0.5f, 0, 10});
    EXPECT_EQ(countShown(), 1) << "The player has him before his sights.";
    Run(2.5f);
    EXPECT_EQ(countShown(), 0) << "They have faded.";

    MenuMode_InGame::Get()->SetHUDVisibility(false);
    fire(1, guard);
    EXPECT_FALSE(isShown());
    fire(1'000'000, guard);
    EXPECT_TRUE(isShown()) << "Who has lost sees who it was, without the HUD.";
    // A dead attacker is no longer pointed at, even after the player's defeat.
    guard.SetHealth(0);
    EXPECT_FALSE(isShown());
}

} // namespace
