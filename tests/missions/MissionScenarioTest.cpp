/*
 * Plays the mission four times in a row, leaves it halfway and checks that the level is dressed
 * alike in each play. The one test covers the player's start, the loaded looks, the barrel and the
 * gate, and compares the number of loaded objects between plays.
 */
#include "ai/brain/AIBrain.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"

namespace
{

/// What the first mission's scenario makes of its level.
class MissionScenarioTest : public MissionTest
{
protected:
    static bool GiveUp()
    {
        Press(KeyCode::Escape);
        Run(0.5f);
        Touch("Button: Quit");
        // Quitting leads to the armory, not to the map, so a second step goes home. If the armory
        // never comes up, the wait for the map is skipped.
        const bool hasLeft = AwaitMode(MenuModes::armory);
        MenuController::TransitionToHome();
        return hasLeft && AwaitMode(MenuModes::map);
    }

    const LogCapture log;
};

TEST_F(MissionScenarioTest, DressesTheYardEachTimeAnew)
{
    std::size_t objects = 0;
    for (int play = 0; play < 4; ++play) {
        ASSERT_TRUE(Play());
        EXPECT_TRUE(World::FindSceneObject("Pallets"));
        const auto& player = ScenarioManager::Instance()->playerSpawners.at(0);
        EXPECT_EQ(player->enemyIDs, std::vector<std::string>{"playerArmsFull"});
        EXPECT_TRUE(player->enabled);
        EXPECT_EQ(player->variantKey, "RegionMDE");
        // One reference in each play means that the play before has given its own back.
        for (const char* look : {"SK:guard_1", "SK:sniper_3"})
            EXPECT_EQ(GameAssetManager::Instance()->GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll)->LoadedRefs(), 1);

        const MarkUp* barrel = ScenarioManager::Instance()->GetDressingByName("Barrel")->MarkUpVal();
        EXPECT_EQ(barrel->GetTransform().GetChildren().size(), 1u);
        const auto gate = ScenarioManager::Instance()->GetInteractByName("Gate");
        ASSERT_TRUE(gate->timeline);
        const auto* grille = Helper::FindInChildren<Transform>(gate->interactObject, "Grille");
        EXPECT_NEAR(grille->GetLocalPosition().y, 0, 0.01f);
        // A second passes without the grille moving: the gate waits for the guard's death.
        Run(1);
        EXPECT_NEAR(grille->GetLocalPosition().y, 0, 0.01f);
        ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain()->KillMe();
        Run(4);
        EXPECT_GT(grille->GetLocalPosition().y, 1);

        ASSERT_TRUE(GiveUp());
        const std::size_t now = World::FindAllLoaded<Object>().size();
        // The first play is compared with itself and just sets the mark, as it may load what stays
        // loaded. Later plays must match the one before.
        EXPECT_EQ(now, play == 0 ? now : objects);
        objects = now;
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
