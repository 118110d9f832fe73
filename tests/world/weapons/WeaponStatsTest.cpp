/*
 * Checks how a weapon's stats are put together from its card, the cards of its parts and the
 * definitions of projectiles, and how heat and zoom are reckoned. The fixture defines the same
 * small set of cards and projectiles anew for each test. The first three tests ask
 * FromProfileWeapon for a weapon by its friendlyID, some with a skin for its bullets, and compare
 * the result with those definitions. The last two need no cards: they work on stats made by hand
 * and on static functions.
 */
#include "world/weapons/WeaponStats.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "tests/support/CardsTest.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/WeaponManager.h"

namespace
{

class WeaponStatsTest : public CardsTest
{
protected:
    WeaponStatsTest()
    {
        // The rifle names its parts, projectile, settings and sound. The bow has a type and a fire
        // mode that are expected to end as Other and Semi, and no settings, so it shows what
        // stands in for them.
        Define<WeaponCardDefinition>(R"([
            {"friendlyID": "rifle", "weaponType": "Rifle", "fireMode": "Bolt", "rof": 0.5, "initialParts": ["grip", "magsize", "sights"],
                "projectileID": "slug", "weaponTypeSettingsID": "long", "wpnShotSound": "Bang", "wpnShotLooping": true},
            {"friendlyID": "bow", "weaponType": "bow", "fireMode": "pull", "projectileID": "slug", "ignoreBulletSkin": true},
            {"friendlyID": "hands", "weaponType": "None"}
        ])");
        Define<WeaponPartCardDefinition>(R"([
            {"friendlyID": "grip", "wpart": "grip", "accuracy": 0.75},
            {"friendlyID": "magsize", "wpart": "magsize", "mag": 5},
            {"friendlyID": "sights", "wpart": "sights", "zoom": 8, "prefabSet": "scope"}
        ])");
        UseDefinitions();
        // The slug leaves bullet and speed to its base but has a blastCount of its own. The
        // explosive round names no bullet, and its blastCount is the largest 32-bit int, to reach
        // the upper limit.
        ProjectileManager::SetProjectileDefs(FromJson<std::vector<ProjectileDef>>(R"([
            {"friendlyID": "base", "bullet": "PF:Bullet", "bulletSpeed": 300, "blastCount": 4, "splashRadius": 9},
            {"friendlyID": "slug", "baseID": "base", "blastDamageCount": 2, "blastCount": 1, "hasHitDecal": true},
            {"friendlyID": "frost", "bullet": "PF:Ice", "bulletSpeed": 100, "fireSound": "Crack", "instantHit": true},
            {"friendlyID": "projectileNone", "bullet": "PF:Nothing"},
            {"friendlyID": "projectileExplosiveRound", "splashRadius": 3, "blastDamageCount": 1, "blastCount": 2147483647}
        ])",
                                                                                  {.handWritten = true}));
        WeaponManager::SetPrefabSets({{.friendlyID = "scope", .scopeOverlayPrefab = "Overlay"}});
        // Two settings share one ID on purpose: the later one is expected to win.
        WeaponManager::SetWeaponTypeSettings({{.friendlyID = "long", .ikMode = "First"}, {.friendlyID = "long", .ikMode = "Last"}});
    }
};

TEST_F(WeaponStatsTest, PutsTheWeaponsCardAndItsPartsTogether)
{
    // Stats come back even for a weapon that isn't owned, but without what its sights would add.
    // So this has to run before Own.
    EXPECT_FALSE(WeaponStats::FromProfileWeapon("rifle", "")->hasScopeOverlay) << "The player doesn't have it.";
    Own("rifle");
    const auto stats = WeaponStats::FromProfileWeapon("rifle", "");
    EXPECT_EQ(stats->weaponType, WeaponStats::WeaponType::Rifle);
    EXPECT_EQ(stats->firingMode, WeaponStats::FiringMode::Bolt);
    // The grip's accuracy of 0.75 leaves 1 - 0.75 = 0.25.
    EXPECT_EQ(stats->shotRecoil, 0.25f);
    EXPECT_EQ(std::tuple(stats->opticalZoomMin, stats->opticalZoomMax, stats->clipCapacity), std::tuple(2.f, 8.f, 5));
    EXPECT_EQ(stats->scopeOverlayPrefab, "Overlay");
    EXPECT_EQ(stats->weaponTypeSettings->ikMode, "Last");
    EXPECT_EQ(stats->AnalyticsWeaponData().at("mag"), "5");

    const auto bow = WeaponStats::FromProfileWeapon("bow", "");
    EXPECT_EQ(bow->weaponType, WeaponStats::WeaponType::Other);
    EXPECT_EQ(bow->firingMode, WeaponStats::FiringMode::Semi);
    EXPECT_EQ(bow->weaponTypeSettings->GetIKADSOffset_4_3(), Vector3(0, 0, 0.085f)) << "It names no settings.";
    EXPECT_EQ(WeaponStats::FromProfileWeapon("hands", "")->weaponType, WeaponStats::WeaponType::Unarmed);
    // An unknown ID gives the stats of a default weapon, not null.
    EXPECT_EQ(WeaponStats::FromProfileWeapon("lost", "")->baseID, "DefaultSniperRifle");
}

TEST_F(WeaponStatsTest, BulletsHaveNumbersOfTheirBaseAndTheWeaponsSound)
{
    // The rifle isn't owned here: its projectile doesn't depend on that.
    const auto stats = WeaponStats::FromProfileWeapon("rifle", "");
    const ProjectileInfo& shot = *stats->projectileInfo;
    EXPECT_EQ(shot.bullet, "PF:Bullet");
    // The speed is the base's, the blastCount of 1 is the slug's own instead of the base's 4, and
    // a blastDamageCount of 2 is kept as its inverse, 1 / 2 = 0.5.
    EXPECT_EQ(std::tuple(shot.bulletSpeed, shot.blastCount, shot.ooBlastDamageCount), std::tuple(300.f, 1, 0.5f));
    EXPECT_EQ(shot.splashRadius, 0) << "That isn't inherited.";
    EXPECT_EQ(shot.fireSound, "Bang");
    EXPECT_TRUE(shot.fireLooping);
    EXPECT_EQ(stats->projectileInfoER->splashRadius, 3);
    EXPECT_EQ(stats->projectileInfoER->blastCount, 16) << "More can't hit.";
    EXPECT_EQ(stats->projectileInfoER->ooBlastDamageCount, 1);
    // The explosive round names none, so it looks like the weapon's own bullet, which the slug in
    // turn has from its base.
    EXPECT_EQ(stats->projectileInfoER->bullet, "PF:Bullet");
    EXPECT_EQ(stats->GetProjectileID(), "slug");
}

TEST_F(WeaponStatsTest, SkinsOfBulletsChangeOnlyWhatTheyHave)
{
    const auto stats = WeaponStats::FromProfileWeapon("rifle", "");
    // Holding the old info shows that a skin puts a new object in its place and doesn't write into
    // the shared one.
    const std::shared_ptr<const ProjectileInfo> inFlight = stats->projectileInfo;
    stats->SetProjectileInfo("frost");
    const ProjectileInfo& shot = *stats->projectileInfo;
    // The skin's sound brings its own looping along: "Bang" looped, "Crack" doesn't.
    EXPECT_EQ(std::tuple(shot.bullet, shot.bulletSpeed, shot.fireSound, shot.fireLooping), std::tuple("PF:Ice", 100.f, "Crack", false));
    // The decal is still the slug's, and the skin's instantHit is left out, since a skin mustn't
    // change how a shot hits.
    EXPECT_TRUE(shot.hasHitDecal && !shot.instantHit);
    EXPECT_EQ(stats->GetProjectileID(), "frost");
    EXPECT_EQ(inFlight->bullet, "PF:Bullet") << "Shots in flight stay as they were.";

    // This ID means no skin, so the bullet of its definition isn't used.
    EXPECT_EQ(WeaponStats::FromProfileWeapon("rifle", "projectileNone")->projectileInfo->bullet, "PF:Bullet");
    const auto bow = WeaponStats::FromProfileWeapon("bow", "frost");
    EXPECT_EQ(bow->projectileInfo->bullet, "PF:Bullet") << "It takes no skins.";
    EXPECT_EQ(bow->projectileInfoER->splashRadius, 3) << "Explosive rounds it does.";
}

TEST_F(WeaponStatsTest, WeaponsHeatUpAndCoolDown)
{
    WeaponStats stats;
    float heat = 0;
    stats.UpdateHeatOnFire(heat, 5);
    EXPECT_EQ(heat, 0) << "This one doesn't.";
    stats.canOverheat = true;
    stats.overheatPerShot = 0.5f;
    stats.overheatCoolDownTime = 4;
    stats.Finalise();
    // Three shots of 0.5 make 1.5, and 2 of the 4 seconds of cooling take off 0.5, which leaves 1.
    // Heat therefore isn't cut at 1 when firing.
    stats.UpdateHeatOnFire(heat, 3);
    stats.UpdateHeat(heat, 2);
    EXPECT_FLOAT_EQ(heat, 1);
    // This would take off 25, but heat stops at 0.
    stats.UpdateHeat(heat, 100);
    EXPECT_EQ(heat, 0);
}

TEST_F(WeaponStatsTest, ZoomNarrowsTheView)
{
    EXPECT_FLOAT_EQ(WeaponStats::ConvertOpticalZoomToFOV(60, 1), 60);
    // The tangent of half the angle is divided by the zoom: tan 30° / 2 = 0.2887, which is 16.1°
    // and doubled 32.2°.
    EXPECT_NEAR(WeaponStats::ConvertOpticalZoomToFOV(60, 2), 32.2f, 0.01f);
    // Pieces are trimmed, and those with nothing left, between the commas and at the end, are
    // dropped.
    EXPECT_EQ(WeaponStats::SplitAndTrimSuffixes("MG, STND_SA,,  "), (std::vector<std::string>{"MG", "STND_SA"}));
}

} // namespace
