/*
 * Checks how a weapon and its parts combine into levels, costs, stats, weapon points and bonuses.
 * The parts form chains through levelUpID, and the player's cards decide which rank of a chain
 * counts and how far it has risen; without a card the weapon's initial part does. Most numbers lie
 * between two ranks and are interpolated by level. The buff tests put a weapon's buffs in force
 * for a moment and must find the player's own ones afterwards.
 */
#include "cards/WeaponParts.h"

#include "cards/CardServices.h"
#include "cards/PurchaseItem.h"
#include "cards/ThemeManager.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

using enum WeaponStatID;

namespace
{

/// A rifle with a barrel of three ranks, a grip and a thermal sight.
class WeaponPartsTest : public CardsTest
{
protected:
    WeaponPartsTest()
    {
        // "lost" has no definition, so the weapon has to do with three parts. "AlienDamage=none"
        // is a bonus that isn't a number.
        Define<WeaponCardDefinition>(R"([
            {"friendlyID": "rifle", "initialParts": ["barrel1", "grip1", "thermal1", "lost"], "deliveryTimes": [60, 600], "weaponPoints": 100,
                "damageBonuses": ["RobotDamage=0.5", "RobotDamageFull=1", "ZombieCoins=2", "AlienDamage=none"], "levelBuffID": "level",
                "buffs": ["trophies:50", "trophies", "trophies:1:2"], "purchaseID": "buy"}
        ])");
        // A part without a level begins at 0. Both thermal ranks therefore begin at the same
        // level, which leaves no distance to interpolate over.
        Define<WeaponPartCardDefinition>(R"([
            {"friendlyID": "barrel1", "wpart": "barrel", "baseWeaponID": "rifle", "levelUpID": "barrel2", "damage": 10, "weaponPoints": 5,
                "levelUpCost": ["commodityCash:1000"], "costIncrement": 10},
            {"friendlyID": "barrel2", "wpart": "barrel", "baseWeaponID": "rifle", "level": 4, "levelUpID": "barrel3", "damage": 20,
                "weaponPoints": 25, "levelUpCost": ["commodityGold:250"]},
            {"friendlyID": "barrel3", "wpart": "barrel", "baseWeaponID": "rifle", "level": 6, "damage": 30, "weaponPoints": 50},
            {"friendlyID": "grip1", "wpart": "grip", "level": 0, "levelUpID": "grip2", "accuracy": 0.5},
            {"friendlyID": "grip2", "wpart": "grip", "level": 10, "accuracy": 0.6, "weaponPoints": 10},
            {"friendlyID": "thermal1", "wpart": "thermal", "thermal": 5, "weaponPoints": 1000, "levelUpID": "thermal2"},
            {"friendlyID": "thermal2", "wpart": "thermal", "thermal": 8, "weaponPoints": 2000}
        ])");
        // A local one, so it ends with the constructor and covers only what UseDefinitions logs.
        const LogCapture log; // One part is missing.
        UseDefinitions();
    }

    const WeaponPartCardDefinition& Part(const char* id) { return Get<WeaponPartCardDefinition>(id); }
};

} // namespace

TEST_F(WeaponPartsTest, FindsTheRankThatThePlayerHas)
{
    EXPECT_EQ(GetPartDefForStat("rifle", Damage)->friendlyID, "barrel1");
    Own("barrel2", 1);
    EXPECT_EQ(GetPartDefForStat("rifle", Damage)->friendlyID, "barrel2");
    EXPECT_EQ(GetPartDefFromType("rifle", "grip")->friendlyID, "grip1");
    EXPECT_EQ(GetPartDefForStat("rifle", Zoom), nullptr);
    EXPECT_EQ(GetPartDefForStat("pistol", Damage), nullptr);
    // The rank begins at level 4 and the card's value adds 1. The maximum is the level at which
    // the last rank of the chain begins.
    EXPECT_EQ(GetPartLevel(Part("barrel2")), 5);
    EXPECT_EQ(GetPartMaxLevel(Part("barrel1")), 6);

    EXPECT_EQ(GetWeaponTotalUpgradePercent(Get<WeaponCardDefinition>("rifle")), 0) << "The player has none.";
    Own("rifle");
    // Levels reached over levels possible: the barrel has 5 of 6 and the grip 0 of 10.
    EXPECT_FLOAT_EQ(GetWeaponTotalUpgradePercent(Get<WeaponCardDefinition>("rifle")), 5 / 16.f);
}

TEST_F(WeaponPartsTest, UpgradesCostMoneyAndTime)
{
    const WeaponPartCardDefinition& barrel = Part("barrel1");
    // The cost grows by 10 percent with each level: 1000 * 1.1 at level 1, 1000 * 1.1 * 1.1 * 1.1
    // = 1331 at level 3. A rank without an increment keeps its cost, and one without a cost gives
    // an empty text.
    EXPECT_EQ(GetPartLevelUpCost(barrel, 1), "commodityCash:1100");
    EXPECT_EQ(GetPartLevelUpCost(barrel, 3), "commodityCash:1331");
    EXPECT_EQ(GetPartLevelUpCost(barrel, 6), "") << "There is no further level.";
    EXPECT_EQ(GetPartLevelUpCost(Part("barrel2"), 5), "commodityGold:250");
    EXPECT_EQ(GetPartLevelUpCost(Part("grip1"), 0), "");
    EXPECT_EQ(GetLevelUpCost(*Own("barrel1", 2)), "commodityCash:1210");

    VIPManager::vipData = {{.weaponUpgradeInc = 25}};
    VIPManager::Create();
    ProfileManager::Instance()->logInStatus = ProfileManager::LogInStatus::Ended;
    Own("miscSub2");
    World::Frame(0);
    // The subscription takes 25 percent off the delivery time of 60 seconds. A level outside the
    // list, below or above, takes no time.
    EXPECT_EQ(GetPartLevelUpSeconds(barrel, 0), 45);
    EXPECT_EQ(GetPartLevelUpSeconds(barrel, 1), 450);
    EXPECT_EQ(GetPartLevelUpSeconds(barrel, 2), 0);
    EXPECT_EQ(GetPartLevelUpSeconds(barrel, -1), 0);

    // Pairs of an amount and its price, with straight lines between them. 1000 cash cost 10 and 45
    // seconds cost 4.5, which comes to 15 in whole units. The 450 seconds of the next level lie
    // beyond the last pair.
    MetaConstsManager::metaConsts->cashToHard = {0, 0, 2000, 20};
    MetaConstsManager::metaConsts->timeToHard = {0, 0, 100, 10};
    EXPECT_EQ(GetPartLevelUpCostImmediate(barrel, 0), "commodityHard:15");
    EXPECT_EQ(GetPartLevelUpCostImmediate(barrel, 1), "") << "The server has no price for such a long time.";
}

TEST_F(WeaponPartsTest, StatsRiseFromRankToRank)
{
    // Level 2 is halfway between the ranks at 0 and 4, so halfway between 10 and 20. Above the
    // last rank the stat stays as it is.
    EXPECT_EQ(Part("barrel1").GetStat(Damage, 2), 15);
    EXPECT_EQ(Part("barrel3").GetStat(Damage, 9), 30);
    EXPECT_EQ(Part("thermal1").GetStat(Thermal, 5), 5) << "Both ranks begin at the same level.";
    EXPECT_EQ(Part("grip1").GetStatID(), Stability);
    // Shown in percent and for the level after the given one: level 5 of 10 gives 0.55, one more
    // than the 54 of level 4.
    EXPECT_EQ(GetPartLevelUpNextStat(Part("grip1"), 4), 55);
    EXPECT_EQ(GetPartLevelUpStatIncrease(Part("grip1"), 4), 1);
}

TEST_F(WeaponPartsTest, WeaponPointsCountAllButTheThermalPart)
{
    const auto& rifle = Get<WeaponCardDefinition>("rifle");
    // The weapon's 100 with the first ranks (5 + 0), and below with the last ones (50 + 10).
    EXPECT_EQ(rifle.GetMinWeaponPoints(), 105);
    EXPECT_EQ(rifle.GetMaxWeaponPoints(), 160);
    EXPECT_EQ(rifle.GetCurrentWeaponPoints(), 105);
    // The weapon's own points count once more for each unit of its value: 100 * 3. The barrel at
    // level 2 adds 15, halfway from 5 to 25.
    Own("rifle", 2);
    Own("barrel1", 2);
    EXPECT_EQ(rifle.GetCurrentWeaponPoints(), 315);
    Lose("barrel1");
    Own("barrel3");
    EXPECT_EQ(rifle.GetCurrentWeaponPoints(), 350);
}

TEST_F(WeaponPartsTest, BonusesGrowWhenAllPartsAreUpgraded)
{
    const auto& rifle = Get<WeaponCardDefinition>("rifle");
    EXPECT_EQ(rifle.GetDamageBonus("RobotDamage"), 0.5f);
    EXPECT_EQ(rifle.GetDamageBonusFull("RobotDamage"), 1);
    EXPECT_EQ(rifle.GetDamageBonusOrFull("RobotDamage"), 0.5f);
    EXPECT_EQ(ThemeManager::GetWeaponThemeMult(rifle), std::pair(ThemeManager::Theme::Robot, 0.5f));
    // The key is made of the mission type and the name, "ZombieCoins". It has no "Full" variant
    // here, so the plain bonus is given.
    EXPECT_EQ(rifle.GetEventBonusFull("zombie", "Coins"), 2);
    EXPECT_EQ(rifle.GetEventBonus("", "Coins"), 0) << "There is no mission.";
    // An empty mission type stands for the current mission, which this callback supplies.
    CardServices::missionType = Bind([] { return std::string("zombie"); });
    EXPECT_EQ(rifle.GetEventBonus("", "Coins"), 2);

    Own("barrel3");
    EXPECT_FALSE(rifle.IsFullyUpgraded());
    // Barrel and grip are at their last rank now. The thermal part is still at its first and
    // doesn't hold this up.
    Own("grip2");
    EXPECT_TRUE(rifle.IsFullyUpgraded());
    EXPECT_EQ(rifle.GetDamageBonusOrFull("RobotDamage"), 1);
}

TEST_F(WeaponPartsTest, TriesItsBuffsOnAlone)
{
    BuffManager& buffs = *BuffManager::Instance();
    buffs.SetBuffList({{.friendlyID = "trophies", .modifyStats = {"PVPTrophy"}, .defaultValues = {0}, .effects = {"[0]%"}},
                       {.friendlyID = "bosses", .modifyStats = {"RaidBossDamage"}, .defaultValues = {0}, .effects = {"[0]%"}}});
    buffs.SetWeaponLevelBuffs({{.weaponBuffID = "level", .buffType = "bosses", .weaponLevels = {2}, .buffValues = {20}}});
    // A buff that the player already has. Its 900 percent must not enter the weapon's own bonus:
    // 30 trophies and 50 percent make 45.
    buffs.EquipBuff("trophies", {.values = {900}, .sourceType = EquippedBuff::weapon});
    MetaConstsManager::metaConsts->pvpBaseWinTrophies = 30;
    const auto& rifle = Get<WeaponCardDefinition>("rifle");

    EXPECT_EQ(rifle.GetPVPBonus(), 45);
    EXPECT_EQ(rifle.GetRaidDamageBonus(), 1);
    Own("rifle", 2);
    // At level 2 the level buff adds 20 percent.
    EXPECT_FLOAT_EQ(rifle.GetRaidDamageBonus(), 1.2f);
    // The exception must come through, and the player's buffs must still be put back on the way
    // out.
    EXPECT_THROW(rifle.TempEquipWeaponBuffs([] { throw std::runtime_error("The screen is gone."); }), std::runtime_error);
    ASSERT_EQ(buffs.GetEquippedBuffs().size(), 1);
    EXPECT_EQ(buffs.GetEquippedBuffs()[0].variables[0], 900) << "The player's own are in force again.";

    // The level shows only when the tuning values are loaded and the option is on, and then only
    // for a value above 0.
    EXPECT_FALSE(GetShowWeaponLevel(*Own("rifle", 2)));
    MetaConstsManager::isLoaded = true;
    MetaConstsManager::metaConsts->uiShowWeaponLevels = true;
    EXPECT_TRUE(GetShowWeaponLevel(*Own("rifle", 2)));
    EXPECT_EQ(buffs.GetWeaponBuffValue("rifle", BuffManager::RaidBossDamageHash), 20);
    // Only the level buffs count here, not the trophies in the weapon's own list.
    EXPECT_EQ(buffs.GetWeaponBuffValue("rifle", BuffManager::PVPTrophyHash), 0);
    EXPECT_FALSE(GetShowWeaponLevel(*Own("rifle", 0)));
}

TEST_F(WeaponPartsTest, PremiumIsWhatCashDoesNotBuy)
{
    const auto& rifle = Get<WeaponCardDefinition>("rifle");
    EXPECT_TRUE(rifle.GetIsPremiumWeapon()) << "It isn't for sale.";
    // The weapon finds its price through its purchaseID, so each round replaces the item of that
    // name.
    for (const auto& [cost, isPremium] : {std::pair("commodityCash:5", false), std::pair("commodityHard:5", true)}) {
        MetaPurchaseManager::SetPurchaseItems({{.costs = {cost}, .id = "buy"}});
        EXPECT_EQ(rifle.GetIsPremiumWeapon(), isPremium) << cost;
    }
}
