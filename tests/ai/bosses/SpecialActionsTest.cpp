// Traits of single enemies.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/brain/BehaviourText.h"
#include "content/GameAssetManager.h"
#include "data/DataTable.h"
#include "engine/graphics/Renderer.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/support/ScenarioLevel.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/weapons/HitInfo.h"

namespace
{

// Fixture for enemies with one special action each. The member figures is declared ahead of
// scenario and so is constructed first, before MakeScenarioLevel runs, although the constructor's
// list names scenario alone.
class SpecialActionsTest : public testing::Test
{
protected:
    SpecialActionsTest() : scenario(MakeScenarioLevel())
    {
        GameAssetManager& assets = *GameAssetManager::Instance();
        assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
        // Each asset that the manager names for a guard is awaited here, so that loading is over
        // before a test spawns one.
        for (const std::string& look : EnemyManager::Instance()->AllEnemyAssets("guard", 1, ""))
            SampleFigures::Await(*assets.GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll)->Load());
    }
    /// A guard who does that, at the marker "Nest_container", and a controller named "Nest" with a spawn point for others.
    AIBrain& Spawn(std::string_view actions) const
    {
        // The actions go to the end of a common preset, and an empty string leaves a plain guard.
        // The preset is in place before the spawn node below is created.
        AIBehaviourData::presets.Set({{"guard", fmt::format("addcomponent_charcontroller sethealth hit {}", actions)}});
        scenario.LoadScenario(ScenarioData::Read(R"({
            "spawnPoints": [
                {"markupID": "Nest_container", "spawnDeckID": "deckSetYard", "spawnCardID": "guard"},
                {"markupID": "Hole", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "autoSpawn": false, "spawnType": 1}],
            "spawnControllers": [{"markupID": "Nest", "spawnNodeNames": ["Hole"], "spawnDelays": [0], "startActive": false}]})",
                                                 "test"),
                              nullptr, 0);
        // The list is read in the order of the JSON: 0 is "Nest_container" and 1 is "Hole", which
        // doesn't spawn by itself.
        scenario.spawnList.at(0)->CreateSpawnNode();
        // One frame of 0.1 s passes before the brain is asked for. Tests that count time have to
        // include it.
        World::Frame(0.1f);
        return *scenario.spawnList.at(0)->GetBrain();
    }

    const SampleFigures figures;
    ScenarioManager& scenario;
};

} // namespace

TEST_F(SpecialActionsTest, ANestWakesItsControllerAndTakesItAlong)
{
    // The controller starts inactive, and the nest is to wake it after 1 s.
    AIBrain& nest = Spawn("spawncontroller:controllerActivateTime=1");
    SMk_SpawnController& controller = *scenario.spawnControllerList.at(0);
    SMk_Spawn& hole = *scenario.spawnList.at(1);
    const SceneObject& marker = controller.MarkUpVal()->GetSceneObject();
    EXPECT_FALSE(marker.IsActive());
    // Counting starts at 1 for the frame that Spawn has run already. With 0.1 s a frame, 1 s takes
    // about ten frames, and the check below admits 10 to 12. The limit of 20 ends the loop if the
    // marker stays inactive.
    int frames = 1;
    for (; frames < 20 && !marker.IsActive(); ++frames)
        World::Frame(0.1f);
    EXPECT_NEAR(frames, 11, 1);
    controller.SMk_Update();
    EXPECT_EQ(hole.NumberActiveBrains(), 1);
    // The nest has to die before the guard from the hole does. That guard's death leaves the place
    // empty, and the ten updates that follow would fill it again if the controller were still at
    // work.
    nest.KillMe();
    World::Frame(0.1f);
    hole.GetFirstSpawnedBrain()->DieOf(*std::make_shared<HitInfo>());
    for (int i = 0; i < 10; ++i) {
        World::Frame(0.1f);
        controller.SMk_Update();
    }
    EXPECT_EQ(hole.NumberActiveBrains(), 0) << "Nobody comes out of a dead nest.";
}

TEST_F(SpecialActionsTest, ABeaconPutsTheLivingToSleep)
{
    AIBrain& brain = Spawn("memzap");
    brain.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
    // Sends the message straight to the action and returns the state that the brain has
    // afterwards. The state carries over from call to call, so the message that changes nothing is
    // tried first.
    const auto receive = [&brain](std::string_view message) {
        brain.FindAIAction("memzap")->ReceiveBeaconMessage(message);
        return brain.BrainStatus()->currentState;
    };
    EXPECT_EQ(receive("MEMZAP"), AIStatus::Alert);
    EXPECT_EQ(receive("MEMZAPZ"), AIStatus::Asleep);
}

TEST_F(SpecialActionsTest, OneOfTwoPartsOfTheSkinShows)
{
    // The first pass, without the action, is the comparison: both parts show. The second must hide
    // one of them, whichever it is.
    for (const bool isSwapped : {false, true}) {
        const AIBrain& brain = Spawn(isSwapped ? "skinswapanimate:partAName=Head:partBName=Body" : "");
        // Other renderers of the skin don't count, nor do disabled ones.
        const auto isShown = [](const Renderer* renderer) {
            const std::string& name = renderer->GetName();
            return renderer->IsEnabled() && (name.find("Head") != name.npos || name.find("Body") != name.npos);
        };
        EXPECT_EQ(std::ranges::count_if(brain.GetSkin()->Renderers(), isShown), isSwapped ? 1 : 2);
    }
}
