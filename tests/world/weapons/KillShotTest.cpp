#include "data/PackageFileProvider.h"
#include "engine/Files.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "tests/support/ScenarioLevel.h"
#include "tests/support/ShotTest.h"
#include "tests/support/TemporaryFolder.h"
#include "world/weapons/killcamera/KillShotCameraCreator.h"

namespace
{

/// In a mission that is won by killing two enemies.
class KillShotTest : public ShotTest
{
protected:
    KillShotTest()
    {
        Files::ReplaceInCache(package.path / "data/Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills"}])");
        PackageFileProvider provider("Boot");
        MissionManager& manager = *MissionManager::Instance();
        manager.LoadDataBoot(provider);
        const auto request = provider.Finalize();
        World::Frame(0);
        EXPECT_FALSE(request->AckResponse());
        manager.OnRegionDataLoaded("Coast", R"({"data": [{"UID": "hills", "missionID": "1", "objective1": "guard_kills>=2"}]})");
        mission = manager.currentMissionInstance = std::make_shared<MissionInstance>("Coast", "hills", "1");
        mission->RequestStartMission();
        mission->missionStarted = true;
        MakeScenarioLevel();
    }

    static AIBrain& MakeEnemy(Vector3 place)
    {
        SceneObject& figure = SceneObject::Create("enemy");
        figure.SetLayer(static_cast<int>(Layers::CharHitZone));
        figure.GetTransform().SetPosition(place);
        figure.AddComponent<SphereCollider>();
        const auto spawn = std::make_shared<SMk_Spawn>();
        spawn->instanceID = "guard";
        spawn->classID = "enemy";
        AIBrain& brain = MakeBrain("sethealth testtarget", figure, spawn);
        brain.SetFullHealth(10, 10);
        brain.hasHitAction = true;
        World::Frame(0.001f);
        return brain;
    }
    std::int64_t CountKills() const { return mission->GetCriteriaParameterValue("enemyKills"); }

    const TemporaryPackageFolder package;
    std::shared_ptr<MissionInstance> mission;
};

const ProjectileTraits bullet{.bulletSpeed = 100, .bulletLifetime = 2, .blastCount = 1, .blastDamageCount = 1, .potentialMultiKills = 9};

} // namespace

TEST_F(KillShotTest, IsFoundInFlightAndFliesAgain)
{
    const std::vector<AIBrain*> victims{&MakeEnemy({0, 0, 40}), &MakeEnemy({0, 0, 42})};
    WeaponController& weapon = MakeWeapon(bullet);
    const auto shell = Fire(weapon);
    weapon.InitBuffFlags();
    for (int i = 0; i < 19; ++i) {
        World::Frame(0.02f);
        ASSERT_FALSE(shell->IsKillshot()) << i;
    }
    for (int i = 0; i < 5 && !shell->IsKillshot(); ++i)
        World::Frame(0.02f);
    ASSERT_TRUE(shell->IsKillshot());
    EXPECT_TRUE(KillShotCameraCreator::Instance()->HasKillCamBeenTriggered());
    EXPECT_EQ(shell, ShellManager::Instance()->GetKillshotShell());
    EXPECT_EQ(shell->GetProjectileCore(0)->state.pos, Vector3::zero) << "The camera follows it all the way.";
    EXPECT_EQ(shell->GetProjectileCore(0)->speed, 300);
    EXPECT_EQ(CountKills(), 0);
    for (int i = 0; i < 20; ++i)
        World::Frame(0.02f);
    EXPECT_FALSE(shell->IsActive());
    for (const AIBrain* victim : victims)
        EXPECT_TRUE(victim->IsDead());
    EXPECT_EQ(CountKills(), 2) << "Each counts once.";
    EXPECT_FALSE(ScenarioManager::Instance()->GetCriteriaFailsafe());
}

TEST_F(KillShotTest, ArrivesAtOnceWhenItIsSkipped)
{
    const AIBrain& first = MakeEnemy({0, 0, 40});
    const AIBrain& second = MakeEnemy({0, 0, 42});
    Fire(MakeWeapon(bullet));
    ShellManager& shells = *ShellManager::Instance();
    for (int i = 0; i < 40 && !shells.GetKillshotShell(); ++i)
        World::Frame(0.02f);
    ASSERT_TRUE(shells.GetKillshotShell());
    shells.KillshotForceComplete();
    EXPECT_FALSE(shells.GetKillshotShell());
    EXPECT_TRUE(first.IsDead() && second.IsDead());
    EXPECT_EQ(CountKills(), 2);
}

TEST_F(KillShotTest, TheAttackerFindsItBeforeHeFires)
{
    for (const float distance : {0.6f, 40.f}) {
        const AIBrain& first = MakeEnemy({0, 0, distance});
        const AIBrain& second = MakeEnemy({0, 0, distance + 2});
        ProjectileTraits atOnce = bullet;
        atOnce.instantHit = true;
        WeaponController& weapon = MakeWeapon(atOnce);
        RCHit anyHit, killingHit;
        MissionCriteriaUpdate expected;
        std::vector<MissionCriteria::Entry> entries;
        const std::int64_t before = CountKills();
        ASSERT_TRUE(weapon.TestFireMissionCriteria({}, {0, 0, distance}, anyHit, killingHit, expected, entries));
        ShellManager::Instance()->StashKillShotRaycastHits();
        ScenarioManager::Instance()->SetCriteriaFailsafe(expected);
        weapon.SetObjectiveInfo(true, true, true, killingHit);
        const auto shell = Fire(weapon, {0, 0, distance});
        EXPECT_TRUE(shell->IsKillshot());
        EXPECT_FALSE(first.IsDead()) << "It is seen to fly.";
        const Collider& wall = MakeWall(distance - 0.55f); // What comes between doesn't matter any more.
        for (int i = 0; i < 30; ++i)
            World::Frame(0.02f);
        EXPECT_TRUE(first.IsDead() && second.IsDead()) << distance;
        EXPECT_EQ(CountKills() - before, 2);
        EXPECT_FALSE(shell->IsActive());
        World::DestroyImmediate(&wall.GetSceneObject());
    }
}
