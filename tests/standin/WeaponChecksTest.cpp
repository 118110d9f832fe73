/*
 * Writes a folder of small data files with mistakes planted in them, lets FindMistakes go through
 * it, and compares the texts it returns. The files refer to each other by friendly id, so a change
 * to one entry can add or remove mistakes in another file. The expected texts must match in full,
 * wording included; the last loop names what must not be reported.
 */
#include "standin/CardContent.h"
#include "tests/support/Mistakes.h"
#include "tests/support/TemporaryFolder.h"

TEST(WeaponChecksTest, NamesWhatWeaponsLack)
{
    const TemporaryFolder folder;
    const auto write = [&](const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); };
    // "arow" is no projectile, as the one below is called "arrow", and of type settings there is
    // only "short".
    write("SniperWeapon.JSON", R"([{"friendlyID": "bow", "cardType": "weapon", "projectileID": "arow", "weaponTypeSettingsID": "long",
        "wpnShotSound": "Twang", "weaponType": "bow", "prefabs": ["Bow.json"]}])");
    write("WeaponSkinCards.JSON", R"([{"friendlyID": "gold", "cardType": "wpnskin", "skinImage": "Gold"}])");
    write("BulletSkinCards.JSON", R"([{"friendlyID": "flint", "cardType": "bltskin", "projectileID": "stone"}])");
    // The step from 2.5 to 2.52 is too small to count as an improvement.
    write("SniperWeaponPart.JSON", R"([{"friendlyID": "sights0", "cardType": "wpart", "levelUpID": "sights2", "prefabSet": "scope",
        "zoom": 2.5},
        {"friendlyID": "sights2", "cardType": "wpart", "level": 2, "zoom": 2.52}])");
    // Neither entry gives level 1, which is what sights0 is told.
    write("SniperPrefabSets.JSON", R"([{"friendlyID": "scope", "prefab": "Scope.json"}, {"level": 2}])");
    write("SniperWeaponTypeSettings.JSON", R"([{"friendlyID": "short", "ikMode": "Upright"}])");
    // arrow and bolt are based on each other, which makes the circle. stone, pebble and gravel
    // form a chain: pebble gets the lifetime 2 from stone, but gravel, two steps away, is left
    // with 0. The 17 of arrow is just above the limit of 16.
    write("ProjectileDefs.JSON", R"({"data": [{"friendlyID": "arrow", "baseID": "bolt", "blastCount": 17},
        {"friendlyID": "bolt", "baseID": "arrow", "bullet": "Bolt.json"},
        {"friendlyID": "stone", "bulletLifetime": 2, "blastDamageCount": 1}, {"friendlyID": "pebble", "baseID": "stone"},
        {"friendlyID": "gravel", "baseID": "pebble", "blastDamageCount": 8}]})");
    const std::vector<std::string> mistakes = FindMistakes(folder.path);
    // Order doesn't matter, and further mistakes don't fail the test, except those ruled out
    // below.
    for (const char* mistake : {
             "BulletSkinCards.JSON:1: flint: projectileID: stone has no bulletKillShot, so there is nothing to see when it's won",
             "ProjectileDefs.JSON: arrow: baseID: it leads round a circle",
             "ProjectileDefs.JSON: arrow: blastCount: more than 16 can't hit",
             "ProjectileDefs.JSON: gravel: bulletLifetime: it is 0, as that of stone only reaches those based on it directly",
             "ProjectileDefs.JSON: bolt: assets: Bolt.json must begin with PF:",
             "SniperPrefabSets.JSON:1: scope: prefab: there is no asset Scope.json",
             "SniperWeapon.JSON:1: bow: weaponType: there is no text TX_WeaponType_bow",
             "SniperWeapon.JSON:1: bow: prefabs: there is no asset Bow.json",
             "SniperWeapon.JSON:1: bow: projectileID: there is no projectile arow",
             "SniperWeapon.JSON:1: bow: weaponTypeSettingsID: there is no type settings long",
             "SniperWeapon.JSON:1: bow: wpnShotSound: there is no sound Twang",
             "SniperWeaponPart.JSON:1: sights0: levelUpID: level 2 brings nothing: 2.5 stays",
             "SniperWeaponPart.JSON:1: sights0: prefabSet: scope has no level 1",
             "SniperWeapon.JSON:1: bow: cardIcon: it has no picture",
             "WeaponSkinCards.JSON:1: gold: skinImage: there is no asset Gold.json",
             "WeaponSkinCards.JSON:1: gold: skinImage: there is no asset Gold_UI.json",
             "SniperWeaponTypeSettings.JSON:1: short: ikMode: there is no mode Upright",
         })
        EXPECT_TRUE(std::ranges::count(mistakes, mistake)) << mistake << "\nis not among\n" << testing::PrintToString(mistakes);
    // pebble is based on stone directly and so lacks nothing, and the 8 of gravel is allowed. The
    // colon limits the search to mistakes of pebble itself.
    for (const std::string& mistake : mistakes)
        EXPECT_FALSE(mistake.find("pebble:") != mistake.npos || mistake.find("gravel: blastDamageCount") != mistake.npos) << mistake;
}
