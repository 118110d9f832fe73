/*
 * Drives spawn points, their controllers and player starts through scenarios read from JSON.
 * Loading a scenario makes the records; a point then makes figures with an AIBrain and keeps
 * account of them, and its SMk_Update carries out what takes time: delayed spawns, removals and
 * replacements. Figures may return to a pool and come out again for another point, so many tests
 * compare what a point believes with what is active in the world. The skins are loaded beforehand,
 * which lets a figure appear within the call that asks for it.
 */
#include "levelscript/markers/SMk_Spawn.h"

#include <fmt/ranges.h>

#include "ai/brain/AIBrain.h"
#include "ai/brain/BehaviourText.h"
#include "ai/character/AIAction_SetBrainProperties.h"
#include "content/GameAssetManager.h"
#include "data/DataTable.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "levelscript/messages/Messager.h"
#include "missions/EventServices.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/support/ScenarioLevel.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/weapons/HitInfo.h"

namespace
{

class SpawnTest : public testing::Test
{
protected:
    // Members are built in the order of their declaration, so the sample figures exist before the
    // level is made, and the log capture starts after both.
    SpawnTest() : scenario(MakeScenarioLevel())
    {
        GameAssetManager& assets = *GameAssetManager::Instance();
        assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
        // Waits for the looks a guard may have, so that the tests can check for a brain right
        // after spawning, without running frames.
        for (const std::string& look : EnemyManager::Instance()->AllEnemyAssets("guard", 1, ""))
            SampleFigures::Await(*assets.GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll)->Load());
    }

    void Load(std::string_view json) const { scenario.LoadScenario(ScenarioData::Read(json, "test"), nullptr, 0); }
    /// One with guards.
    std::shared_ptr<SMk_Spawn> LoadSpawn(std::string_view fields = R"("spawnType": 1)") const
    {
        // Double braces are fmt's way to write a single one. The extra fields come last on
        // purpose: a key given again there, such as spawnCardID, takes the place of the earlier
        // "guard".
        Load(fmt::format(
            R"({{"spawnPoints": [{{"markupID": "Camp", "markUpPos": {{"x": 3}}, "spawnDeckID": "deckSetYard", "spawnCardID": "guard", {}}}]}})",
            fields));
        return scenario.spawnList.at(0);
    }
    static std::string Join(const std::vector<std::string>& texts) { return fmt::format("{}", fmt::join(texts, " ")); }
    static int CountFigures()
    {
        int count = 0;
        // Loaded brains include figures that are switched off, for instance while they wait in the
        // pool, so just the active ones are counted.
        for (const AIBrain* brain : World::FindAllLoaded<AIBrain>())
            count += brain->GetSceneObject().IsActive();
        return count;
    }

    const SampleFigures figures;
    ScenarioManager& scenario;
    const LogCapture log;
};

TEST_F(SpawnTest, FigureAppearsWithABrainAtItsMarker)
{
    Load(R"({
        "spawnPoints": [{"markupID": "Camp", "markUpPos": {"x": 3}, "markupRot": {"y": 90}, "spawnDeckID": "deckSetYard", "spawnCardID": "guard"}],
        "emptyMarkUps": [{"markupID": "Lamp"}],
        "messages": [{"fromMarkupName": "Camp", "toMarkupName": "Lamp", "messageParams": "ON:SPAWNED->LEVEL_SLEEP"}]
    })");
    const auto& camp = scenario.spawnList.at(0);
    // A point that has not spawned yet has no brain but does not pass for dead.
    EXPECT_FALSE(camp->GetBrain() || camp->IsDead());
    camp->CreateSpawnNode();
    AIBrain* guard = camp->GetBrain();
    ASSERT_TRUE(guard);
    EXPECT_EQ(guard->MarkUpSpawner(), camp);
    // Point and figure know each other: the brain leads to its spawner, and the marker to the
    // figure's object.
    EXPECT_EQ(&guard->GetSceneObject(), camp->MarkUpVal()->markupObject);
    EXPECT_TRUE(guard->GetSceneObject().IsActive());
    EXPECT_TRUE(guard->GetName().starts_with("Camp_guard ")) << guard->GetName();
    EXPECT_EQ(guard->GetTransform().GetPosition(), Vector3(3, 0, 0));
    // Turned by 90 degrees about y, forward points along +x.
    EXPECT_NEAR(guard->GetTransform().GetForward().x, 1, 0.001f);
    EXPECT_EQ(camp->NumberActiveBrains(), 1);
    EXPECT_FALSE(scenario.GetEmptyByName("Lamp")->MarkUpVal()->GetSceneObject().IsActive()) << "The script hears of it.";
}

TEST_F(SpawnTest, SpawnsAsOftenAsItMay)
{
    // Four attempts are made for each row. Without a spawnType one succeeds, whatever spawnCount
    // says; type 1 ignores the count and allows all four; type 2 stops at the count of 2; an
    // unknown card gives none.
    const struct {
        const char* fields;
        int count;
    } cases[] = {{R"("spawnCount": 5)", 1},
                 {R"("spawnType": 1, "spawnCount": 1)", 4},
                 {R"("spawnType": 2, "spawnCount": 2)", 2},
                 {R"("spawnType": 1, "spawnCardID": "nobody")", 0}};
    for (const auto& [fields, count] : cases) {
        const auto spawn = LoadSpawn(fields);
        int spawned = 0;
        for (int i = 0; i < 4; ++i)
            spawned += spawn->Spawn(nullptr, "");
        EXPECT_EQ(spawned, count) << fields;
        // The successes reported must match the figures standing there. This holds because loading
        // the next row clears away the figures of the last; otherwise the second row would find 5,
        // not 4.
        EXPECT_EQ(CountFigures(), count) << fields;
    }
    Load("{}");
    EXPECT_EQ(CountFigures(), 0) << "The next scenario begins without them.";

    const auto hidden = LoadSpawn(R"("hiddenTargetID": "gold")");
    hidden->CreateSpawnNode();
    EXPECT_FALSE(hidden->GetBrain());
    // A point with a hiddenTargetID asks this callback first, and the same point spawns once the
    // answer is yes. The plus turns the lambda into a plain function pointer.
    EventServices::canSpawnHiddenTarget = Bind(+[](std::string_view id) { return id == "gold"; });
    hidden->CreateSpawnNode();
    ASSERT_TRUE(hidden->GetBrain());
    EXPECT_EQ(hidden->GetBrain()->hiddenTargetID, "gold");
    EXPECT_FALSE(LoadSpawn()->Spawn(nullptr, "unknown"));
}

TEST_F(SpawnTest, OverridesMayHaveALineForEachEnemy)
{
    // Lines are parted by # and begin with the enemy they are for. The name must match as a whole,
    // since "guard:" also occurs inside "eliteguard:". If no line fits, the figure gets no
    // override at all, not somebody else's.
    const struct {
        const char *override, *behaviour;
    } cases[] = {{"eliteguard:brain:tagID=elite#guard:brain:tagID=plain", "brain:tagID=plain"},
                 {"eliteguard:brain:tagID=elite#sniper:brain:tagID=plain", ""}};
    for (const auto& [override, behaviour] : cases) {
        const auto spawn = LoadSpawn(fmt::format(R"("aiOverride": "{}")", override));
        ASSERT_TRUE(spawn->Spawn(nullptr, ""));
        EXPECT_EQ(spawn->GetBrain()->ActionString(), behaviour);
    }
}

TEST_F(SpawnTest, KnowsWhatItsFiguresNeed)
{
    // The leading + adds to what the guard has: the weapon list names his own pistol as well as
    // the rifle, while the override list names just the rifle.
    const auto spawn = LoadSpawn(R"("aiOverride": "+brain:weaponID=weaponRifle:bulletSkinID=gold", "eqp": "torch", "envprop": "tent")");
    EXPECT_EQ(Join(spawn->GetEnemyIDs()), "guard");
    EXPECT_EQ(spawn->GetCardTypeAudioString(), "guard");
    EXPECT_EQ(Join(spawn->GetEnemyWeaponList()), "weaponGuardPistol weaponRifle");
    EXPECT_EQ(Join(spawn->GetAIOverrideWeaponList()), "weaponRifle");
    EXPECT_EQ(Join(spawn->GetAIOverrideBulletSkinList()), "gold");
    EXPECT_EQ(Join(spawn->GetEnemyEquipmentList()), "torch tent");
    ASSERT_TRUE(spawn->GetSpawnPointBrainProperties());
    EXPECT_EQ(spawn->GetSpawnPointBrainProperties()->weaponID, "weaponRifle");
    // The prefix is read ahead of the override, so its weapon comes first in the list. The field
    // may be changed after loading, as the list is made on request.
    spawn->aiOverridePrefix = "brain:weaponID=weaponShotgun";
    EXPECT_EQ(Join(spawn->GetAIOverrideWeaponList()), "weaponShotgun weaponRifle");
}

TEST_F(SpawnTest, RemovedFigureMayBeReplaced)
{
    AIBehaviourData::presets.Set({{"guard", "addcomponent_charcontroller sethealth"}});
    const auto spawn = LoadSpawn();
    spawn->Spawn(nullptr, "");
    const Ref<AIBrain> first = spawn->GetBrain();
    // The point lets go of the figure as soon as it is marked for the pool, but the replacement
    // waits for SMk_Update.
    first->SetReturnToPool(true);
    EXPECT_FALSE(spawn->GetBrain());
    spawn->SMk_Update();
    ASSERT_TRUE(spawn->GetBrain());
    EXPECT_NE(spawn->GetBrain(), first);

    spawn->Spawn(nullptr, "");
    EXPECT_EQ(spawn->NumberActiveBrains(), 2);
    EXPECT_NE(spawn->GetFirstSpawnedBrain(), spawn->GetLastSpawnedBrain());
    // This just orders the removal, so both still count until the updates have run. Unlike the
    // single figure above, these are not replaced.
    spawn->RemoveSpawnedBrains();
    EXPECT_EQ(spawn->NumberActiveBrains(), 2);
    spawn->SMk_Update();
    spawn->SMk_Update();
    World::Frame(0.1f);
    EXPECT_EQ(spawn->NumberActiveBrains(), 0);
}

TEST_F(SpawnTest, AFigureThatComesBackFromThePoolBelongsToItsNewPoint)
{
    AIBehaviourData::presets.Set({{"guard", "addcomponent_charcontroller sethealth"}});
    Load(R"({"spawnPoints": [
        {"markupID": "One", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "spawnType": 1},
        {"markupID": "Two", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "spawnType": 1}]})");
    SMk_Spawn &one = *scenario.spawnList.at(0), &two = *scenario.spawnList.at(1);
    // Spawns and runs a frame, so that the new figure has had its first update before it is looked
    // at.
    const auto spawn = [](SMk_Spawn& point) {
        point.Spawn(nullptr, "");
        World::Frame(0.1f);
        return point.GetBrain();
    };
    AIBrain* first = spawn(one);
    // The same figure passes from One to Two and back to One. Neither point may claim it while it
    // is in the pool, and a former owner must not claim it again when it comes out for the other.
    for (SMk_Spawn* point : {&two, &one}) {
        first->RemoveBrainAndRagdoll(); // As scripts do.
        World::Frame(0.1f);
        World::Frame(0.1f);
        EXPECT_FALSE(one.GetFirstSpawnedBrain() || two.GetFirstSpawnedBrain());
        // Without the same object coming back, the test would say nothing about reuse.
        ASSERT_EQ(spawn(*point), first) << "It comes from the pool.";
        EXPECT_EQ(point->NumberActiveBrains(), 1);
    }
    EXPECT_FALSE(two.GetFirstSpawnedBrain());
}

TEST_F(SpawnTest, ReleaseTakesAllFiguresBack)
{
    const auto spawn = LoadSpawn();
    SceneObject& truck = SceneObject::Create("Truck");
    truck.GetTransform().SetPosition({8, 0, 8});
    for (int i = 0; i < 3; ++i) {
        spawn->Spawn(nullptr, "");
        // Moved after the first figure, the point carries that one along and also places the next
        // two at the truck. Their position is exactly the truck's, so the marker's own x of 3 no
        // longer counts.
        if (i == 0)
            spawn->ParentTo(truck.GetTransform(), truck);
        EXPECT_EQ(spawn->GetBrain()->GetTransform().GetPosition(), truck.GetTransform().GetPosition());
    }
    // Leaves three kinds for the release: one dead, one alive with its PoolObject and one alive
    // without it.
    spawn->GetFirstSpawnedBrain()->DieOf(*std::make_shared<HitInfo>());
    EXPECT_EQ(spawn->NumberActiveBrains(), 2);
    World::DestroyImmediate(spawn->GetLastSpawnedBrain()->GetSceneObject().GetComponent<PoolObject>()); // Vehicles have none.
    spawn->DestroySpawnNode();
    EXPECT_EQ(CountFigures(), 0) << "The next picture shows nobody.";
    // The frames give late work a chance to bring somebody back, which must not happen.
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_EQ(CountFigures(), 0);
    EXPECT_FALSE(spawn->GetBrain());
    EXPECT_EQ(spawn->MarkUpVal()->markupObject, nullptr);
}

TEST_F(SpawnTest, ControllerKeepsSoManyAlive)
{
    // Names and delays belong together by position. "Out" has the delay -1 and is not used, and
    // "Nowhere" has no spawn point and must be passed over. That leaves Left and Right to keep two
    // figures alive until four have come.
    Load(R"({
        "spawnPoints": [
            {"markupID": "Left", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "spawnType": 1},
            {"markupID": "Right", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "spawnType": 1},
            {"markupID": "Out", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "spawnType": 1}
        ],
        "spawnControllers": [{"markupID": "Waves", "spawnNodeNames": ["Out", "Left", "Nowhere", "Right"], "spawnDelays": [-1, 0, 0, 1],
                              "respawnDelay": 3, "targetSpawnCount": 2, "totalSpawns": 4}],
        "emptyMarkUps": [{"markupID": "Lamp"}, {"markupID": "Book"}],
        "messages": [{"fromMarkupName": "Waves", "toMarkupName": "Lamp", "messageParams": "ON:EXPIRE->LEVEL_SLEEP"},
                     {"fromMarkupName": "Waves", "toMarkupName": "Book",
                      "messageParams": "ON:COUNT@0->NOTE:0 ON:COUNT@1->NOTE:1 ON:COUNT@2->NOTE:2 ON:COUNT@3->NOTE:3 ON:COUNT@4->NOTE:4"}]
    })");
    // Empties the notes, so that the later call returns just those of this run.
    NotingAction::Take();
    std::string course;
    for (int second = 0; second < 30; ++second) {
        // The records are updated by hand without World::Frame, so the length of a step has to be
        // set here. The controller goes before the points, which can then act on its orders in the
        // same second.
        Time::delta = 1;
        scenario.spawnControllerList.at(0)->SMk_Update();
        int living = 0;
        for (const auto& spawn : scenario.spawnList) {
            spawn->SMk_Update();
            living += spawn->NumberActiveBrains();
        }
        course += std::to_string(living);
        if (second % 10 == 9)
            for (const auto& spawn : scenario.spawnList)
                while (AIBrain* brain = spawn->GetFirstSpawnedBrain())
                    brain->DieOf(*std::make_shared<HitInfo>());
    }
    // One digit a second, noted before the killing at seconds 9, 19 and 29. A first figure comes
    // at second 2 and another 3 seconds later, as respawnDelay says. The same follows from second
    // 10 on; then the four of totalSpawns are used up and it stays at 0.
    EXPECT_EQ(course, "001112222200111222220000000000");
    EXPECT_EQ(NotingAction::Take(), "Book:1 Book:2 Book:3 Book:4 ") << "Whether he comes at once or later.";
    EXPECT_FALSE(scenario.FindSpawnByMarkupID("Out")->GetBrain());
    EXPECT_FALSE(scenario.GetEmptyByName("Lamp")->MarkUpVal()->GetSceneObject().IsActive());
}

TEST_F(SpawnTest, OrderedFigureComesEvenIfAnotherCameBefore)
{
    Load(R"({
        "spawnPoints": [{"markupID": "Camp", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "spawnType": 1}],
        "spawnControllers": [{"markupID": "Waves", "spawnNodeNames": ["Camp"], "spawnDelays": [2]}]
    })");
    const auto& camp = scenario.spawnList.at(0);
    // Two seconds of delay leave one figure pending. The direct spawn that follows must not be
    // taken for it.
    ASSERT_TRUE(camp->SpawnDelayed(2, scenario.spawnControllerList.at(0)));
    EXPECT_TRUE(camp->Spawn(nullptr, ""));
    EXPECT_EQ(camp->NumberPendingSpawns(), 1);
    Time::delta = 1;
    // Three steps of one second are enough for the delay of 2.
    for (int second = 0; second < 3; ++second)
        camp->SMk_Update();
    EXPECT_EQ(camp->NumberPendingSpawns(), 0) << "Its controller would wait for it for good.";
    EXPECT_EQ(camp->NumberActiveBrains(), 2);
    EXPECT_EQ(camp->spawnController, scenario.spawnControllerList.at(0));

    // Removal is ordered, then the point is cleared and used again. An order that outlived the
    // clearing would take the new figure at the next update.
    camp->RemoveSpawnedBrains();
    camp->DestroySpawnNode();
    ASSERT_TRUE(camp->Spawn(nullptr, ""));
    camp->SMk_Update();
    EXPECT_EQ(camp->NumberActiveBrains(), 1) << "He came after those who were to go.";
}

TEST_F(SpawnTest, APlayerComesWithAllHisFigures)
{
    Load(R"({"playerMarkups": [{"markupID": "Start", "markUpPos": {"x": 3}, "markupRot": {"x": 20, "y": 90}, "editorCameraID": "Cam1"}]})");
    const auto& start = scenario.FirstPlayerSpawn();
    EXPECT_TRUE(start->CreateSpawnNode(-1, true).empty()) << "Nobody is known to come.";
    // Two figures are bound to the start. The argument -1 brings both, while 3 does not fit the
    // two and brings none.
    start->Bind({"guard", "guard"}, {}, "P1", "PRESET: sethealth");
    EXPECT_TRUE(start->CreateSpawnNode(3, true).empty()) << "They come all or not at all.";

    // A pushed binding hides the one below until it is popped. The second pop finds nothing pushed
    // any more and must leave the binding made by Bind.
    start->PushBinding({"guard"}, {}, "", "");
    EXPECT_EQ(start->CreateSpawnNode(-1, true).size(), 1);
    start->PopBinding();
    start->PopBinding();
    const auto figures = start->CreateSpawnNode(-1, true);
    ASSERT_EQ(figures.size(), 2);
    // The marker is tilted by 20 degrees, which would make forward.x about 0.94 if the figures
    // took it over. They take just the turn about y.
    EXPECT_NEAR(figures[1]->GetTransform().GetForward().x, 1, 0.001f) << "They stand upright, wherever they look.";
    EXPECT_TRUE(figures[1]->GetName().ends_with("P1 : T : 0 : Cam1")) << figures[1]->GetName();
    // One from the pushed binding and two from the first: a further call adds figures and does not
    // replace those before.
    EXPECT_EQ(CountFigures(), 3);

    SceneObject& truck = SceneObject::Create("truck");
    start->ParentTo(truck.GetTransform(), truck);
    EXPECT_EQ(truck.GetTransform().GetChildren().size(), 3);
    start->DestroySpawnNode();
    // A second release finds nobody and must do no harm.
    start->DestroySpawnNode();
    EXPECT_EQ(CountFigures(), 0);
    // A disabled start brings nobody, though its binding is still there.
    start->enabled = false;
    EXPECT_TRUE(start->CreateSpawnNode(-1, true).empty());
}

} // namespace
