/*
 * Checks a civilian who turns into an alien, both when he is killed and when he is revealed alive.
 * The fixture loads the looks, reads a small scenario and spawns its first point, which carries
 * the civiliantoalien action. TransformToAlien then fills the second point, so GetAlien has
 * something to return after that call. From there the tests let time run and look at who is dead,
 * what the level was told and how many kills the mission counted.
 */
#include "ai/hits/AIAction_CivilianToAlien.h"

#include "ai/brain/AIBrain.h"
#include "ai/character/BrainOverrides.h"
#include "content/GameAssetManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Files.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/support/ScenarioLevel.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/weapons/HitInfo.h"

namespace
{

class CivilianToAlienTest : public testing::Test
{
protected:
    CivilianToAlienTest() : scenario(MakeScenarioLevel())
    {
        GameAssetManager& assets = *GameAssetManager::Instance();
        // Must come before the loop, which asks for factories by asset name. All looks of the
        // guard are loaded and awaited, so whichever one a spawn picks is ready.
        assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
        for (const std::string& look : EnemyManager::Instance()->AllEnemyAssets("guard", 1, ""))
            SampleFigures::Await(*assets.GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll)->Load());
        // The order of the points matters, as the tests reach them by index. The second doesn't
        // spawn by itself. The message puts the lamp to sleep on TRANSFORMED, which makes the
        // change visible from outside.
        scenario.LoadScenario(ScenarioData::Read(R"({
            "spawnPoints": [
                {"markupID": "Well", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "markUpPos": {"x": 3},
                 "aiPreset": "PRESET: addcomponent_charcontroller brain:hud=false sethealth hit civiliantoalien"},
                {"markupID": "Well_Transform", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "autoSpawn": false,
                 "aiPreset": "PRESET: addcomponent_charcontroller brain:hud=false sethealth hit"}
            ],
            "emptyMarkUps": [{"markupID": "Lamp"}],
            "messages": [{"fromMarkupName": "Well", "toMarkupName": "Lamp", "messageParams": "ON:TRANSFORMED->LEVEL_SLEEP"}]
        })",
                                                 "test"),
                              nullptr, 0);
        scenario.spawnList.at(0)->CreateSpawnNode();
        civilian = scenario.spawnList.at(0)->GetBrain();
        Run(0.1f);
    }

    // Runs whole frames of 0.02 seconds and can go one over through rounding, so the tests keep
    // their limits well clear of the moment they look for.
    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.02f)
            World::Frame(0.02f);
    }
    AIAction_CivilianToAlien& GetAction() const { return *civilian->FindAction<AIAction_CivilianToAlien>(); }
    AIBrain* GetAlien() const { return scenario.spawnList.at(1)->GetBrain(); }
    void Hit(HitTestType test) const
    {
        // 1000 is far more than the figure's health, so it is the type of test that decides
        // whether he survives.
        const auto hit = std::make_shared<HitInfo>();
        hit->damage = 1000;
        hit->hitTestType = test;
        civilian->HitBrain(*hit);
    }

    // Declared first, so the sample figures are there before the level is made and go after the
    // other members.
    const SampleFigures figures;
    ScenarioManager& scenario;
    Ref<AIBrain> civilian;
};

} // namespace

TEST_F(CivilianToAlienTest, TheShotThatKillsTheCivilianKillsTheAlien)
{
    ASSERT_TRUE(civilian);
    EXPECT_TRUE(civilian->isDisguised && civilian->IsEnemy(false, false));
    EXPECT_EQ(civilian->overrides->tagID, "TX_EnemyTag_civilian");
    civilian->RemoveDisguise();
    EXPECT_EQ(civilian->overrides->tagID, "TX_EnemyTag_alien");

    // A kill shot test merely asks: the same damage kills with the normal hit that follows.
    Hit(HitTestType::KillShotTest);
    EXPECT_FALSE(civilian->IsDead());
    Hit(HitTestType::Normal);
    EXPECT_TRUE(civilian->IsDead());
    Hit(HitTestType::KillShotTest); // Somebody aims at the body.
    EXPECT_TRUE(GetAction().TransformToAlien());
    AIBrain* alien = GetAlien();
    ASSERT_TRUE(alien);
    EXPECT_EQ(alien->GetTransform().GetPosition(), civilian->GetTransform().GetPosition());
    EXPECT_FALSE(alien->IsDead()) << "It only lies there.";
    // The alien's death has to fall between about 0.4 and 0.6 seconds after the change.
    Run(0.4f);
    EXPECT_FALSE(alien->IsDead());
    Run(0.2f);
    EXPECT_TRUE(alien->IsDead());
}

TEST_F(CivilianToAlienTest, WhoIsRevealedLivesOnAsAnAlien)
{
    const auto isLampOn = [this] { return scenario.GetEmptyByName("Lamp")->MarkUpVal()->GetSceneObject().IsActive(); };
    GetAction().MessageActivateTransform();
    GetAction().TransformToAlien();
    AIBrain* alien = GetAlien();
    ASSERT_TRUE(alien);
    EXPECT_EQ(alien->GetHealth(), 100);
    EXPECT_FALSE(isLampOn()) << "The level's script hears of it.";
    GetAction().RemoveCivilianCharacter();
    // Longer than the 0.6 seconds within which the alien of a killed civilian dies, so this one
    // isn't merely still waiting.
    Run(1);
    EXPECT_FALSE(civilian->GetSceneObject().IsActive());
    EXPECT_FALSE(alien->IsDead());
}

TEST_F(CivilianToAlienTest, BothAreOneKill)
{
    const TemporaryPackageFolder package;
    // The campaign has to be in place before LoadDataBoot reads it. Its region and mission names
    // match those of the data and the instance below.
    Files::ReplaceInCache(package.path / "data/Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills"}])");
    MissionManager& manager = *MissionManager::Instance();
    PackageFileProvider provider("Boot");
    manager.LoadDataBoot(provider);
    provider.Finalize();
    World::Frame(0);
    // Nine kills are asked for, so neither one nor a mistaken two would complete the objective.
    manager.OnRegionDataLoaded("Coast", R"({"data": [{"UID": "hills", "missionID": "1", "objective1": "enemyKills>=9"}]})");
    const auto mission = manager.currentMissionInstance = std::make_shared<MissionInstance>("Coast", "hills", "1");
    mission->RequestStartMission();
    mission->missionStarted = true;
    civilian->KillMe();
    ASSERT_TRUE(GetAction().TransformToAlien());
    // Long enough for the alien to die as well: two deaths, of which the mission counts one.
    Run(0.7f);
    EXPECT_TRUE(GetAlien()->IsDead());
    EXPECT_EQ(mission->objectives.GetCriteriaParameterValue("enemyKills"), 1);
}
