/*
 * Checks how a weapon's figures are worked out from the cards a player owns, and how they are
 * shown. A shared fixture defines two rifles, their parts and two bullet skins, and prices the
 * rifles; the tests then own cards or equip buffs and compare the results with numbers that follow
 * from these definitions. Damage can depend on three things in turn: the rank and level of a part,
 * the theme of an event, and the buffs.
 */
#include "cards/WeaponStatValues.h"

#include "cards/PurchaseItem.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using enum WeaponStatID;

namespace
{

/// A rifle whose barrel has three ranks, and another one that costs no cash.
class WeaponStatValuesTest : public CardsTest
{
protected:
    WeaponStatValuesTest()
    {
        Define<WeaponCardDefinition>(R"([
            {"friendlyID": "rifle", "weaponType": "rifle", "initialParts": ["grip", "barrel0", "spare"], "damageBonuses": ["ZombieDamage=1.5"],
                "purchaseID": "buyRifle", "recommended": true, "minRegion": 1, "maxRegion": 3, "reloadTime": 2, "reloadTacTime": 1},
            {"friendlyID": "golden", "weaponType": "rifle", "purchaseID": "buyGolden", "recommended": true, "minRegion": 3, "maxRegion": 3,
                "buffs": ["strong:10"]}
        ])");
        // levelUpID chains barrel0, barrel10 and barrel12, so that damage is 100, 200 and 300 at
        // levels 0, 10 and 12. "spare" stands behind barrel0 in the rifle's parts: a result of 999
        // would show that the wrong part was taken.
        Define<WeaponPartCardDefinition>(R"([
            {"friendlyID": "grip", "wpart": "grip", "baseWeaponID": "rifle", "accuracy": 0.5},
            {"friendlyID": "barrel0", "wpart": "barrel", "baseWeaponID": "rifle", "damage": 100, "levelUpID": "barrel10"},
            {"friendlyID": "barrel10", "wpart": "barrel", "baseWeaponID": "rifle", "level": 10, "damage": 200, "levelUpID": "barrel12",
                "prtShotSound": "Boom"},
            {"friendlyID": "barrel12", "wpart": "barrel", "baseWeaponID": "rifle", "level": 12, "damage": 300},
            {"friendlyID": "spare", "wpart": "barrel", "baseWeaponID": "rifle", "damage": 999}
        ])");
        Define<BulletSkinCardDefinition>(R"([{"friendlyID": "tracer", "projectileID": "red"}, {"friendlyID": "plain"}])");
        UseDefinitions();
        // The currency tells a premium weapon from a plain one: cash for the rifle, gold for the
        // other.
        MetaPurchaseManager::SetPurchaseItems(
            {{.costs = {"commodityCash:5"}, .id = "buyRifle"}, {.costs = {"commodityGold:5"}, .id = "buyGolden"}});
    }
};

TEST_F(WeaponStatValuesTest, StatsFollowTheLevelOfTheFirstPartThatHasThem)
{
    EXPECT_EQ(GetWeaponStat("rifle", Damage), 100) << "The player has upgraded nothing yet.";
    // The value owned counts from the rank's own level, and damage grows in a straight line up to
    // the next rank. Three on barrel0 give 100 + 3/10 * 100 = 130, and one on barrel10 gives 200 +
    // 1/2 * 100 = 250. It stops at the next rank: 15 on barrel0 gives 200, and the last rank stays
    // at 300.
    const struct {
        const char* card;
        int value;
        float damage;
    } steps[] = {{"barrel0", 3, 130}, {"barrel0", 15, 200}, {"barrel10", 1, 250}, {"barrel12", 4, 300}};
    for (const auto& step : steps) {
        Own(step.card, step.value);
        EXPECT_FLOAT_EQ(GetWeaponStat("rifle", Damage), step.damage) << step.card << " " << step.value;
        Lose(step.card);
    }
    EXPECT_EQ(GetMaxWeaponStat("rifle", Damage), 300);
    EXPECT_EQ(GetMinWeaponStat("rifle", Damage), 100);
    for (const auto& [weapon, stat] : {std::pair("rifle", Zoom), std::pair("rifle", None), std::pair("bow", Damage)})
        EXPECT_EQ(GetWeaponStat(weapon, stat) + GetMaxWeaponStat(weapon, stat) + GetMinWeaponStat(weapon, stat), 0) << weapon;

    Own("barrel10", 1);
    // Level 1 on barrel10 is level 11 of the whole chain, which ends at 12.
    const WeaponStatProgress progress = GetLevelAndStats("rifle", Damage);
    EXPECT_EQ(std::tuple(progress.level, progress.maxLevel, progress.value, progress.maxValue), std::tuple(11, 12, 250.f, 300.f));
    EXPECT_EQ(GetWeaponPartShotSoundOverride(Get<WeaponCardDefinition>("rifle")), "Boom");
}

TEST_F(WeaponStatValuesTest, APartsStatFollowsTheRankInWhichTheLevelLies)
{
    // Here the level counts from the start of the chain, though the question names barrel0: 11
    // lies halfway between barrel10 and barrel12 and gives 250.
    for (const auto& [level, damage] :
         {std::pair(0, 100.f), std::pair(5, 150.f), std::pair(10, 200.f), std::pair(11, 250.f), std::pair(12, 300.f), std::pair(20, 300.f)})
        EXPECT_FLOAT_EQ(GetPartStat("barrel0", Damage, level), damage) << level;
    EXPECT_EQ(GetPartMaxStat("barrel0", Damage), 300);
    EXPECT_EQ(GetPartStat("lost", Damage, 1), 0);
}

TEST_F(WeaponStatValuesTest, OnlyDamageGrowsInTheEventsOfATheme)
{
    // The bonus of 1.5 applies to the current value and to the highest alike: 100 becomes 150 and
    // 300 becomes 450.
    EXPECT_EQ(GetWeaponStat("rifle", Damage, "zombie"), 150);
    EXPECT_EQ(GetMaxWeaponStat("rifle", Damage, "zombie"), 450);
    EXPECT_EQ(GetPartStat("barrel0", Damage, 0, "zombie"), 150);
    EXPECT_EQ(GetWeaponStat("rifle", Damage, "robot"), 100) << "It is no weapon for that event.";
    EXPECT_EQ(GetWeaponStat("rifle", Stability, "zombie"), 0.5f);
}

TEST_F(WeaponStatValuesTest, OnlyItsOwnCopiesMakeAWeaponStronger)
{
    BuffManager& buffs = *BuffManager::Instance();
    buffs.SetBuffList({{.friendlyID = "strong", .modifyStats = {"EnemyDamage"}, .defaultValues = {0}, .effects = {"[0]%"}}});
    buffs.EquipBuff("strong", {.values = {20}, .sourceType = EquippedBuff::perk});
    buffs.EquipBuff("strong", {.values = {50}, .sourceType = EquippedBuff::weaponLevel}); // Of the one that he carries.
    EXPECT_FLOAT_EQ(GetBuffedStat("rifle", Damage, 100), 120);
    EXPECT_EQ(GetBuffedStat("rifle", Damage, 112), 134) << "The player sees no fractions.";
    // Its own buff of 10 multiplies what the perk gave, 100 * 1.2 * 1.1; adding the two
    // percentages would give 130.
    EXPECT_FLOAT_EQ(GetBuffedStat("golden", Damage, 100), 132);
    EXPECT_EQ(GetBuffedStat("golden", Zoom, 4), 4);
}

TEST_F(WeaponStatValuesTest, BuffsShortenReloads)
{
    BuffManager& buffs = *BuffManager::Instance();
    buffs.SetBuffList({{.friendlyID = "quick", .modifyStats = {"PlyReloadTime"}, .defaultValues = {50}, .effects = {"-[0]%"}}});
    // No values are given, so the default of 50 applies, and the minus sign in the effect makes it
    // a cut by half.
    buffs.EquipBuff("quick", {.sourceType = EquippedBuff::perk});
    EXPECT_FLOAT_EQ(GetReloadTime("rifle"), 1);
    EXPECT_FLOAT_EQ(GetReloadTacTime("rifle"), 0.5f);
    EXPECT_EQ(GetReloadTime("bow"), 0);
}

TEST_F(WeaponStatValuesTest, ShowsStatsWithTheirUnits)
{
    TextManager::Load({{"TX_UNITSVALUE_Metres", "<VALUE>m"}, {"TX_UNITSVALUE_Percent", "<VALUE>%"}}, "en");
    // Stability is a fraction shown in hundredths. The first flag allows one decimal, and the
    // second adds the unit.
    EXPECT_EQ(FormatStatValue(Stability, 0.456f, true, false), "45.6");
    EXPECT_EQ(FormatStatValue(Stability, 0.5f, true, true), "50%");
    EXPECT_EQ(FormatStatValue(Range, 312.7f, false, true), "313m");
    EXPECT_EQ(FormatStatValue(Damage, 12.25f, true, true), "12.3");
    EXPECT_EQ(FormatStatValue(MissShots, 3, true, true), "");
}

TEST_F(WeaponStatValuesTest, RecommendsPremiumWeaponsToThoseWhoHaveOne)
{
    ASSERT_TRUE(GetRecommendedWeapon(3, "rifle"));
    EXPECT_EQ(GetRecommendedWeapon(3, "rifle")->friendlyID, "rifle");
    EXPECT_FALSE(GetRecommendedWeapon(4, "rifle"));
    Own("golden");
    EXPECT_EQ(GetRecommendedWeapon(3, "rifle")->friendlyID, "golden");
    // The owner of a premium weapon gets no plain one instead: golden is only for region 3, and
    // the rifle, which would fit region 2, is not offered.
    EXPECT_FALSE(GetRecommendedWeapon(2, "rifle"));
}

TEST_F(WeaponStatValuesTest, TellsOfWeaponsAndSkins)
{
    TextManager::Load({{"TX_WeaponTypePremium_rifle", "Premium rifle"},
                       {"TX_WeaponType_rifle", "Rifle"},
                       {"TX_MISSION_Region_ShortSingle", "Region <MIN>"},
                       {"TX_MISSION_Region_ShortRange", "Regions <MIN> to <MAX>"}},
                      "en");
    EXPECT_EQ(GetResolvedWeaponTypeTextWithPremium("rifle") + ", " + GetResolvedWeaponRegionText("rifle"), "Rifle, Regions 1 to 3");
    EXPECT_EQ(GetResolvedWeaponTypeTextWithPremium("golden") + ", " + GetResolvedWeaponRegionText("golden"), "Premium rifle, Region 3");
    EXPECT_EQ(GetResolvedWeaponTypeTextWithPremium("bow") + GetResolvedWeaponRegionText("bow"), "");

    // Two entries name the rifle type, and the later one wins.
    MetaConstsManager::metaConsts->weaponFallbacks = {"rifle:old", "pistol:pistol1", "rifle:rifle1"};
    EXPECT_EQ(FallbackWeaponID("golden"), "rifle1");
    EXPECT_EQ(FallbackWeaponID("bow"), "");
    // Only one rarity is taken off: Common goes and Epic stays.
    EXPECT_EQ(StripTypeAndRarity("rifle", "rifleCommonEpic"), "Epic");
    EXPECT_EQ(GetAllBulletSkinCardNames(), std::vector<std::string>{"tracer"});
    EXPECT_TRUE(GetIsPremiumBulletSkin({})) << "It isn't for sale.";
    BulletSkinCardDefinition forCash;
    forCash.purchaseID = "buyRifle";
    EXPECT_FALSE(GetIsPremiumBulletSkin(forCash));
}

} // namespace
