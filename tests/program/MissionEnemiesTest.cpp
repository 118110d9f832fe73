#include "ai/brain/AIBrain.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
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

} // namespace
