/*
 * Fires at the last enemies of a mission and checks when a shell becomes the kill shot, which the
 * camera follows. It may be found in flight, whereupon the bullet starts again from the muzzle, or
 * by a test before firing. Then the victims must die once and be counted once, whether the flight
 * is watched or skipped. The tests wait frame by frame, because the search goes along with the
 * bullet.
 */
#include "tests/support/KillShotTest.h"

#include "engine/graphics/Camera.h"
#include "flow/sessions/MissionCriteria.h"
#include "timeline/TimelineController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/killcamera/ProjectileCameraParts.h"
#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

TEST_F(KillShotTest, IsFoundInFlightAndFliesAgain)
{
    const std::vector<AIBrain*> victims{&MakeEnemy({0, 0, 40}), &MakeEnemy({0, 0, 42})};
    WeaponController& weapon = MakeWeapon(bullet);
    const auto shell = Fire(weapon);
    weapon.InitBuffFlags();
    // For the first 0.38 s the bullet is too far away. Within the next five frames it must be
    // found, before it has killed anyone.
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
    // 0.4 s at speed 300 is 120 units, well past both enemies.
    for (int i = 0; i < 20; ++i)
        World::Frame(0.02f);
    EXPECT_FALSE(shell->IsActive());
    for (const AIBrain* victim : victims)
        EXPECT_TRUE(victim->IsDead());
    EXPECT_EQ(CountKills(), 2) << "Each counts once.";
    EXPECT_FALSE(mission->lastShot.GetCriteriaFailsafe());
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
    // No frame follows before the checks: the deaths and the count must be done when this returns.
    shells.KillshotForceComplete();
    EXPECT_FALSE(shells.GetKillshotShell());
    EXPECT_TRUE(first.IsDead() && second.IsDead());
    EXPECT_EQ(CountKills(), 2);
}

TEST_F(KillShotTest, TheAttackerFindsItBeforeHeFires)
{
    // Once with the enemy almost at the muzzle and once far away.
    for (const float distance : {0.6f, 40.f}) {
        const AIBrain& first = MakeEnemy({0, 0, distance});
        const AIBrain& second = MakeEnemy({0, 0, distance + 2});
        ProjectileTraits atOnce = bullet;
        atOnce.instantHit = true;
        WeaponController& weapon = MakeWeapon(atOnce);
        RCHit anyHit, killingHit;
        MissionCriteriaUpdate expected;
        std::vector<MissionCriteria::Entry> entries;
        // The count goes on from round to round, so the check uses the difference.
        const std::int64_t before = CountKills();
        // Fires nothing, but fills in the hits and what the mission would count. The lines below
        // hand these over before the real shot, which is then a kill shot from the start.
        ASSERT_TRUE(weapon.TestFireMissionCriteria({}, {0, 0, distance}, anyHit, killingHit, expected, entries));
        ShellManager::Instance()->StashKillShotRaycastHits();
        mission->lastShot.SetCriteriaFailsafe(expected);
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

TEST_F(KillShotTest, CountsThePelletsThatHaveHitBefore)
{
    const AIBrain& first = MakeEnemy({0, 0, 5});
    ProjectileTraits atOnce = bullet;
    atOnce.instantHit = true;
    Fire(MakeWeapon(atOnce));
    ASSERT_TRUE(first.IsDead());
    World::DestroyImmediate(&first.GetSceneObject());

    AIBrain& second = MakeEnemy({0, 0, 40});
    // More than the three pellets can take together, 102, so no pellet may be taken for the
    // killing one.
    second.SetFullHealth(150, 150);
    SceneObject& cloak = SceneObject::Create("cloak", &second.GetTransform()); // Which the other pellets reach later.
    cloak.SetLayer(static_cast<int>(Layers::CharHitZone));
    // Behind him, and wide enough for pellets that spread past his body. As his child it counts as
    // part of him.
    cloak.GetTransform().SetLocalPosition({0, 0, 5});
    cloak.AddComponent<BoxCollider>().SetSize({20, 20, 1});
    ProjectileTraits pellets = bullet;
    pellets.blastCount = 3;
    pellets.blastSpreadMode = 2;
    pellets.blastAngle = 3;
    const auto shell = Fire(MakeWeapon(pellets));
    for (int i = 0; i < 40; ++i) {
        World::Frame(0.02f);
        ASSERT_FALSE(shell->IsKillshot()) << "A single one can hurt him, which isn't enough.";
    }
    EXPECT_FALSE(second.IsDead());
    EXPECT_EQ(Action(second).taken, 102);
}

/// An explosive bullet strikes the wall beside the last two enemies.
TEST_F(KillShotTest, WhoKillsBySplashIsFollowedToWhereItBursts)
{
    // The camera hangs below an object of its own, and the timeline moves that parent. So the
    // check at the end reads the position of mover, not of the camera.
    SceneObject& mover = SceneObject::Create("mover");
    auto& camera = SceneObject::Create("camera", &mover.GetTransform()).AddComponent<Camera>();
    auto& timeline = SceneObject::Create("timeline").AddComponent<TimelineController>();
    timeline.endTime = 4;
    camera.GetSceneObject().AddComponent<ProjectileCameraTimeline>().timelineAssets = {{"Camera01_Campaign", &timeline}};
    CameraManager::Instance()->RegisterCamera(CameraManager::cameraProjectile, &camera);

    MakeWall(40);
    // The bullet flies between the two along x = 30 and meets the wall at 40. Both are about 2.2
    // from that point, within the radius of 5, but neither is hit directly.
    MakeEnemy({28, 0, 39});
    MakeEnemy({32, 0, 39});
    ProjectileTraits explosive = bullet;
    explosive.splashRadius = 5;
    explosive.splashDamage = 1;
    WeaponController& weapon = MakeWeapon(explosive);
    weapon.GetTransform().SetPosition({30, 0, 0});
    const auto shell = Fire(weapon, {30, 0, 1000});
    for (int i = 0; i < 40 && !shell->IsKillshot(); ++i)
        World::Frame(0.02f);
    ASSERT_TRUE(shell->IsKillshot());
    // The camera takes over in the frame after the kill shot is found.
    World::Frame(0.02f);
    ASSERT_TRUE(CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile));
    EXPECT_NEAR(mover.GetTransform().GetPosition().z, 30, 1) << "Without a bullet to follow, it stands 10 m before the wall.";
}

/// They reach a slanted wall one after the other.
TEST_F(KillShotTest, TestsOfPelletsEnd)
{
    // The slant gives the pellets ways of different length, so they don't end together.
    MakeWall(30).GetTransform().SetRotation(Quaternion::Euler(0, 80, 0));
    ProjectileTraits pellets = bullet;
    pellets.blastCount = pellets.blastDamageCount = 8;
    pellets.blastSpreadMode = 2;
    pellets.blastAngle = 3;
    WeaponController& weapon = MakeWeapon(pellets);
    const auto shell = Fire(weapon);
    const Shell* used = nullptr; // The tests take this one first.
    {
        // Released at once and left by the shared pointer at the end of the block, so that it is
        // free to be taken again. The plain pointer then shows whether the tests gave it back.
        const auto spare = ShellManager::Instance()->CreateShell(&weapon, HitTestType::KillShotTest, false);
        spare->DummyRelease();
        used = spare.get();
    }
    // Four seconds, in which the shot and its tests must have ended.
    for (int i = 0; i < 200; ++i)
        World::Frame(0.02f);
    ASSERT_FALSE(shell->IsActive());
    EXPECT_FALSE(used->IsActive());
}
