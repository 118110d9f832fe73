// KillShotTest.h: for tests of the shot that decides a mission.
#pragma once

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

/// In a mission that is won by killing two enemies.
class KillShotTest : public ShotTest
{
protected:
    // The order matters: the campaign file is written before the provider reads it, and the
    // mission is made and started only after its region's data is there.
    KillShotTest()
    {
        Files::ReplaceInCache(package.path / "data/Campaign.JSON", R"([{"regionID": "Coast", "rifleMissions": "hills"}])");
        PackageFileProvider provider("Boot");
        MissionManager& manager = *MissionManager::Instance();
        manager.LoadDataBoot(provider);
        const auto request = provider.Finalize();
        // A frame in which no time passes comes between Finalize and the look at the outcome.
        World::Frame(0);
        EXPECT_FALSE(request->AckResponse());
        manager.OnRegionDataLoaded("Coast", R"({"data": [{"UID": "hills", "missionID": "1", "objective1": "guard_kills>=2"}]})");
        mission = manager.currentMissionInstance = std::make_shared<MissionInstance>("Coast", "hills", "1");
        mission->RequestStartMission();
        mission->missionStarted = true;
        MakeScenarioLevel();
    }

    // A sphere on the hit zone layer stands in for a whole character. The spawn's instance ID is
    // the word before "_kills" in the mission's objective, and its class ID the one in the
    // parameter that CountKills reads.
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
    std::int64_t CountKills() const { return mission->objectives.GetCriteriaParameterValue("enemyKills"); }

    static inline const ProjectileTraits bullet{
        .bulletSpeed = 100, .bulletLifetime = 2, .blastCount = 1, .blastDamageCount = 1, .potentialMultiKills = 9};

    // Members are made before the constructor's body runs, so the folder exists when the campaign
    // file is written into it. Being declared before the mission, it also outlives it.
    const TemporaryPackageFolder package;
    std::shared_ptr<MissionInstance> mission;
};
