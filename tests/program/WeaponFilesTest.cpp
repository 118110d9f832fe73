/*
 * Boots to the menu and checks that a shotgun's stats carry their projectile data, hit effect and
 * the type settings that WeaponManager holds.
 */
#include "tests/support/ProgramTest.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"

class WeaponFilesTest : public ProgramTest
{
};

TEST_F(WeaponFilesTest, EachBootBringsWhatWeaponsFire)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    const auto shotgun = WeaponStats::FromProfileWeapon("weaponShotgun", "");
    EXPECT_EQ(shotgun->projectileInfo->blastCount, 8);
    EXPECT_EQ(shotgun->projectileInfo->hitEffect, "PF:templates/shots/HitWall.json");
    EXPECT_EQ(shotgun->weaponTypeSettings, WeaponManager::GetWeaponTypeSettings("shotgun"));
}
