/*
 * Plays a mission against its spawned enemies, first to see who is there as time passes, then to
 * see what a shot does to one of them. Spawns are looked up by their markup name, and the kills
 * are read from the mission both as a criteria value and as a plain count.
 */
#include "ai/brain/AIBrain.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "program/range/Marksman.h"
#include "tests/support/MissionTest.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/WeaponController.h"

namespace
{

class MissionEnemiesTest : public MissionTest
{
};

TEST_F(MissionEnemiesTest, AGuardStandsAtTheGateAndOthersFollow)
{
    ASSERT_TRUE(Play());
    const auto count = [](const char* spawn) { return ScenarioManager::Instance()->FindSpawnByMarkupID(spawn)->NumberActiveBrains(); };
    EXPECT_EQ(count("Guard"), 1);
    EXPECT_EQ(count("Left") + count("Right"), 0);
    Run(8);
    EXPECT_EQ(count("Guard"), 1);
    EXPECT_EQ(count("Left"), 1);
    EXPECT_EQ(count("Right"), 1);
    EXPECT_EQ(count("Hidden"), 0);
    const AIBrain* guard = ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    ASSERT_TRUE(guard && guard->GetWeapon());
    EXPECT_EQ(guard->GetWeapon()->GetBaseID(), "weaponPistol");
}

TEST_F(MissionEnemiesTest, WhoIsShotFallsAndCounts)
{
    ASSERT_TRUE(Play());
    Run(1);
    AIBrain& guard = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    CharController& figure = *guard.OwnerChar();
    auto* marksman = World::FindObject<Marksman>();
    // The chest's place is read anew at each call, so the second shot follows the fallen figure.
    // The ray starts 1.5 before the chest on z and runs forward through it.
    const auto shoot = [&] {
        const Vector3 chest = figure.GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
        marksman->Shoot({chest + Vector3{0, 0, -1.5f}, Vector3::forward});
    };
    const auto countKills = [] { return GetMission().GetCriteriaParameterValue("enemyKills"); };
    EXPECT_GT(figure.GetHeadPos().y, 1.2f);
    shoot();
    EXPECT_TRUE(guard.IsDead());
    Run(4);
    EXPECT_LT(figure.GetHeadPos().y, 0.6f);
    EXPECT_EQ(countKills(), 1);
    // A shot and a forced kill both strike a guard who is already dead, since either could raise
    // the count again.
    shoot();
    guard.HitBrainWithKillDamage(DamageType::ForceKill, nullptr);
    Run(0.1f);
    EXPECT_EQ(countKills(), 1) << "Nobody dies twice.";
    EXPECT_EQ(GetMission().numKills, 1);
}

} // namespace
